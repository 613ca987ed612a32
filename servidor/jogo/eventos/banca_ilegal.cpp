/*
 * Draws the merchant's stock from the game's tables and answers what is left of it and what an
 * account has taken. `sortear` fills `ofertas` once; after that the caller lowers `qtd` and writes
 * into `levou` at each sale, and the questions here are worked out from those two. Limits go by
 * account, so the heroes of one account share them.
 */
#include "servidor/jogo/eventos/banca_ilegal.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

struct Ajuste {
    double qtd, preco;
};
Ajuste ajuste(const Valor& de, double qtd, double preco) {
    return {de["qtd"].real(qtd), de["preco"].real(preco)};
}

std::vector<std::string> embaralhados(std::vector<std::string> v, Acaso& acaso) {
    // Shuffles from the back: place i - 1 swaps with one of the first i. The index stays in range
    // as long as `acaso()` stays below 1.
    for (size_t i = v.size(); i > 1; --i)
        std::swap(v[i - 1], v[static_cast<size_t>(acaso() * static_cast<double>(i))]);
    return v;
}

// Runes of which there is a heroic and an epic twin, without that end of their ids.
std::vector<std::string> runas() {
    constexpr std::string_view COMECO = "ITM_GEMA_", HEROICA = "_HER";
    std::vector<std::string> r;
    const Valor itens = dados().obter("items")["items"];
    for (const auto& [id, def] : itens.itens())
        if (id.starts_with(COMECO) && id.ends_with(HEROICA)) {
            std::string tipo(id.substr(0, id.size() - HEROICA.size()));
            // Without an epic twin the rune is left out, so `sortear` can add either ending to
            // what it gets.
            if (itens.tem(tipo + "_EPI")) r.push_back(std::move(tipo));
        }
    return r;
}

}  // namespace

// The order of the draws is fixed.
BancaIlegal BancaIlegal::sortear(Acaso& acaso) {
    const Valor loja = dados().obter("esgoto")["loja"];
    BancaIlegal b;
    // An id that the item table does not know is passed over, so a stall may hold fewer offers
    // than its settings name. Gear with a rarity is never `pilha`, which puts it under the limit
    // of one piece.
    const auto por = [&](const std::string& id, const Ajuste& a, const std::string& raridade = "") {
        if (RegrasItens::def(id).nulo()) return;
        b.ofertas.push_back(
            {id, a.qtd, a.preco, raridade, raridade.empty() && RegrasItens::pilha(id) > 1, a.qtd});
    };

    const Valor &heroico = loja["heroico"], &epico = loja["epico"];
    auto pecas = embaralhados(RegrasItens::equips_do_nivel(heroico["nivel"].real(60)), acaso);
    const auto de_vestir = [&](const Valor& qual, const Ajuste& a, const char* raridade) {
        // Here `a.qtd` is the number of different pieces, each offered once. A piece leaves
        // `pecas` when drawn, so the epic round cannot offer one that the heroic round took.
        for (double i = 0; i < a.qtd && !pecas.empty(); ++i) {
            por(pecas.front(), {1, a.preco}, JS::ou(qual["raridade"], std::string_view(raridade)));
            pecas.erase(pecas.begin());
        }
    };
    de_vestir(heroico, ajuste(heroico, 1, 9000), "Heroico");
    de_vestir(epico, ajuste(epico, 2, 3500), "Épico");

    if (const auto tipos = embaralhados(runas(), acaso); !tipos.empty()) {
        por(tipos.front() + "_HER", ajuste(loja["gemaHeroica"], 1, 1800));
        // The index is 1 when there are two kinds or more, so the epic rune differs from the
        // heroic one; with a single kind it is 0.
        por(tipos[tipos.size() > 1] + "_EPI", ajuste(loja["gemaEpica"], 1, 700));
    }
    por(JS::ou(loja["tronco"]["id"], "ITM_TRONCO_ENERGIZADO_v01"), ajuste(loja["tronco"], 5, 250));

    const Valor melhoria = dados().obter("game")["melhoria"]["pedrasChance"], &pedras = loja["pedras"];
    if (!melhoria.eh_dic() || !melhoria["ativo"].logico(true)) return b;
    const auto tipos = melhoria["pedras"].chaves();
    for (const char* chance : {"25", "50", "100"})
        if (const Valor& p = pedras[std::string("p") + chance]; !p.vazio() && !tipos.empty())
            por(melhoria["pedras"][tipos[acaso.qual(tipos.size())]][chance].texto(), ajuste(p, 1, 1000));
    if (const Valor& p = pedras["perfeita"]; !p.vazio())
        por(melhoria["perfeita"].texto(), ajuste(p, 1, 12000));
    return b;
}

// Points into `ofertas`, so it holds until that vector changes; null when he does not sell the
// thing.
BancaIlegal::Oferta* BancaIlegal::de(std::string_view id) {
    const auto o = std::ranges::find(ofertas, id, &Oferta::id);
    return o == ofertas.end() ? nullptr : &*o;
}

bool BancaIlegal::levou_equipamento(int64_t conta) const {
    const auto dele = levou.find(conta);
    return dele != levou.end() && std::ranges::any_of(ofertas, [&](const Oferta& o) {
               return !o.pilha && dele->second.contains(o.id);
           });
}

// Counts offers, not pieces: 5 trunks of which 2 are sold count as one.
int BancaIlegal::vendidas() const {
    return static_cast<int>(
        std::ranges::count_if(ofertas, [](const Oferta& o) { return o.qtd < o.inicial; }));
}

Valor BancaIlegal::vista_por(int64_t conta) const {
    const Valor itens = lista(), ja = lista();
    for (const Oferta& o : ofertas)
        itens.juntar(dic({{"id", o.id},
                          {"qtd", o.qtd},
                          {"preco", o.preco},
                          {"raridade", o.raridade.empty() ? Valor() : Valor(o.raridade)},
                          {"pilha", o.pilha}}));
    if (const auto dele = levou.find(conta); dele != levou.end())
        for (const std::string& id : dele->second) ja.juntar(id);
    return dic({{"itens", itens}, {"jaComprou", levou_equipamento(conta)}, {"jaItens", ja}});
}
