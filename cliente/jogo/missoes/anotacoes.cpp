/*
 * Keeps a player's noted recipes in the `anotacoes` list of his character, as plain item ids.
 * `acao` offers the button that adds or strikes out an id, and `todas` works out names, workshop
 * and materials afresh from the game data at each call. Asking also tidies: `todas` writes the
 * list back without what he now owns or what has no recipe. The buttons emit `mudou` after a
 * change; `tirar` by itself does not, so another caller has to tell the listeners.
 */
#include "cliente/jogo/missoes/anotacoes.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr double MAXIMO = 3;

struct Receita {
    std::string estacao;
    Valor precisa;  // {material: how many}
};

// The first that makes it, or its twin for fights among players.
std::optional<Receita> receita(std::string_view item) {
    // The first match in the table's order wins. If a recipe makes "espada" and that thing's
    // `pvpId` is "espada_pvp", asking for either id finds this recipe.
    const Valor todas = dados().obter("crafting")["recipes"];
    for (const auto& [estacao, receitas] : todas.itens())
        for (const Valor& r : receitas.elementos())
            if (const std::string_view faz = r["out"].vista();
                faz == item || RegrasItens::def(faz)["pvpId"].vista() == item)
                return Receita{std::string(estacao), r["need"]};
    return {};
}

bool tem(std::string_view item) {
    const Valor& ch = ficha();
    // Any equivalent of the thing counts as having it, whether carried, stored or worn. An
    // equipment slot may hold a dictionary with an id or the bare id, so both are read.
    return std::ranges::any_of(RegrasItens::equivalentes(item), [&](const std::string& id) {
        for (const char* onde : {"inventory", "bankItems", "houseChest"})
            if (RegrasItens::contar(ch[onde], id) > 0) return true;
        const Valor& usa = ch["equipment"];
        return std::ranges::any_of(usa.chaves(), [&](const std::string& lugar) {
            return (usa[lugar].eh_dic() ? usa[lugar]["id"] : usa[lugar]).vista() == id;
        });
    });
}

std::string oficina(const std::string& estacao) {
    const Valor lojas = dados().obter("items")["shops"];
    for (const auto& [id, loja] : lojas.itens())
        if (loja["craft"].vista() == estacao) return loja["name"].texto();
    // A station that no shop claims is shown by its own id.
    return estacao;
}

bool anotada(std::string_view item) {
    return std::ranges::any_of(ficha()["anotacoes"].elementos(),
                               [&](const Valor& v) { return v.vista() == item; });
}

void anotar(Jogo& jogo, const std::string& item) {
    const Valor notas = ficha().lista_em("anotacoes");
    const double max = JS::ou(dados().obter("game")["anotacoes"]["max"], MAXIMO);
    notas.juntar(item);
    // Added first, trimmed after: with a limit of 3 the fourth note makes the size 4, and the one
    // at index 0, the oldest, goes. Its name must be read before it is removed.
    if (static_cast<double>(notas.tamanho()) > max) {
        jogo.dizer(frase("Até %s %{anotação|anotações}: a mais antiga (%s) saiu.", max,
                         nome_do_item(notas[0].vista())));
        notas.tirar_em(0);
    }
    jogo.dizer(frase("Anotado: %s — os materiais estão no canto, junto das missões.", nome_do_item(item)));
    jogo.missoes->mudou.emitir();
}

}  // namespace

bool Anotacoes::Nota::pronta() const {
    return std::ranges::all_of(materiais, [](const Material& m) { return m.tem >= m.quer; });
}

std::vector<Anotacoes::Nota> Anotacoes::todas() {
    std::vector<Nota> notas;
    if (!ficha()["anotacoes"].eh_lista()) return notas;
    const Valor ainda = lista();
    for (const Valor& id : ficha()["anotacoes"].elementos()) {
        const auto r = receita(id.vista());
        if (!r || tem(id.vista())) continue;
        ainda.juntar(id);
        Nota n{id.texto(), nome_do_item(id.vista()), oficina(r->estacao), {}};
        for (const auto& [material, quer] : r->precisa.itens())
            n.materiais.push_back(
                {nome_do_item(material),
                 std::min(quer.real(), RegrasItens::contar_need(ficha()["inventory"], material)),
                 quer.real()});
        notas.push_back(std::move(n));
    }
    if (ainda.tamanho() != ficha()["anotacoes"].tamanho()) ficha().por("anotacoes", ainda);
    return notas;
}

void Anotacoes::tirar(std::string_view item) {
    const Valor notas = ficha().lista_em("anotacoes");
    // Backwards, so that a removal doesn't shift entries still to be looked at; duplicates go too.
    for (size_t i = notas.tamanho(); i-- > 0;)
        if (notas[i].vista() == item) notas.tirar_em(i);
}

std::optional<AcaoDeItem> Anotacoes::acao(Jogo& jogo, std::string_view item) {
    // The buttons run later, when the view passed in may no longer be valid, so they hold their
    // own copy.
    const std::string id(item);
    // Asked first, so that a note can be crossed out even when the thing is already his.
    if (anotada(id))
        return AcaoDeItem{"✕ Tirar anotação", [&jogo, id] {
                              tirar(id);
                              jogo.missoes->mudou.emitir();
                          }};
    if (!receita(id) || tem(id)) return {};
    return AcaoDeItem{"📝 Anotar", [&jogo, id] { anotar(jogo, id); }};
}
