/*
 * Keeps the running offers in one vector, sorted by price and id, and answers searches from it.
 * Offers of the same item and own rarity share one entry in `tipos_`, so achar tests name, level
 * and category once per entry and then only walks the list. por marks the entries stale when it
 * adds one, and achar renews them before reading.
 */
#include "servidor/jogo/leilao/ofertas.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"

namespace {

bool entre(const Valor& quais, const Valor& v) {
    return v.eh_texto() && std::ranges::any_of(quais.elementos(), [&](const Valor& q) { return q == v; });
}

std::string categoria_de(const Valor& def) {
    const Valor regras = dados().obter("servidor")["leilao"];
    // The first category that matches by slot, use or field wins, so their order in the table
    // decides.
    for (const Valor& c : regras["categorias"].elementos())
        if (entre(c["slots"], def["slot"]) || entre(c["uses"], def["use"]) ||
            std::ranges::any_of(c["campos"].elementos(), [&](const Valor& campo) {
                const Valor& v = def[campo.vista()];
                return !v.nulo() && v.logico(true);
            }))
            return c["id"].texto();
    return JS::ou(regras["categoriaPadrao"], "outros");
}

}  // namespace

Ofertas::Coisa Ofertas::coisa(std::string_view item, const Valor& meta) {
    const Valor def = RegrasItens::def(item);
    const double nivel = JS::num(JS::ou(JS::ou(def["level"], def["nivel"]), def["nivelMin"]));
    return {.nome = RegrasItens::nome(item),
            .raridade = JS::ou(JS::ou(JS::ou(meta["rarity"], def["rarity"]), def["raridade"]), "Comum"),
            .categoria = categoria_de(def),
            .nivel = std::isfinite(nivel) ? nivel : 0};
}

void Ofertas::por(int64_t id, std::string_view item, const Valor& meta, double preco, int64_t expira) {
    const std::string raridade = meta["rarity"].texto();
    const auto [tipo, novo] =
        qual_.try_emplace({std::string(item), raridade}, static_cast<uint32_t>(tipos_.size()));
    if (novo) {
        tipos_.push_back({std::string(item), raridade.empty() ? Valor() : dic({{"rarity", raridade}}), {}});
        // Makes renovar fill the new entry at the next achar, as long as the tables never carry
        // version 0 themselves. Entries are never removed, not even by esvaziar, so the index in
        // each offer stays good.
        versao_ = 0;
    }
    const Oferta o{preco, id, expira, tipo->second};
    lista_.insert(std::ranges::upper_bound(lista_, o, std::less()), o);
    proxima_ = std::min(proxima_, expira);
}

void Ofertas::tirar(int64_t id, double preco) {
    // The price must be the one given to por, since the search goes by price and id. The check on
    // the id keeps a neighbour from being erased when nothing matches.
    const auto o = std::ranges::lower_bound(lista_, Oferta{preco, id}, std::less());
    if (o != lista_.end() && o->id == id) lista_.erase(o);
}

std::vector<int64_t> Ofertas::vencidas(int64_t agora) const {
    if (agora < proxima_) return {};
    std::vector<int64_t> r;
    // Reckoned anew from the whole list. Overdue offers stay on it, so they come back at each call
    // until tirar takes them.
    proxima_ = std::numeric_limits<int64_t>::max();
    for (const Oferta& o : lista_) {
        if (o.expira <= agora) r.push_back(o.id);
        proxima_ = std::min(proxima_, o.expira);
    }
    return r;
}

void Ofertas::renovar() {
    if (versao_ == dados().versao()) return;
    versao_ = dados().versao();
    for (Tipo& t : tipos_) {
        t.coisa = coisa(t.item, t.meta);
        t.coisa.nome = texto::sem_acentos(t.coisa.nome);
    }
}

Ofertas::Achadas Ofertas::achar(const Busca& b, size_t de, size_t quantas) {
    renovar();
    const std::string nome = texto::sem_acentos(b.nome);
    std::vector<uint8_t> serve(tipos_.size());
    std::ranges::transform(tipos_, serve.begin(), [&](const Tipo& t) {
        const Coisa& c = t.coisa;
        return c.nivel >= b.nivel_min && c.nivel <= b.nivel_max &&
               (b.categoria.empty() || c.categoria == b.categoria) &&
               (b.raridade.empty() || c.raridade == b.raridade) && c.nome.find(nome) != std::string::npos;
    });
    Achadas r;
    for (const Oferta& o : lista_) {
        if (!serve[o.tipo]) continue;
        // `total` is still this match's place, counted from 0: with de 40 and quantas 40, places
        // 40 to 79 are taken. Counting goes on once the page is full.
        if (r.total >= de && r.ids.size() < quantas) r.ids.push_back(o.id);
        ++r.total;
    }
    return r;
}
