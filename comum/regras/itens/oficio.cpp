// What smiths and workshops go by: the chances of +N, runes, what work costs and what it gives back.
#include <algorithm>
#include <array>
#include <cmath>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

// Divides the level in reforjar_custo, so the power is 1 and the cost reaches custoMax at this
// level.
constexpr double NIVEL_MAX = 60;

template <size_t N>
bool um_de(const std::array<const char*, N>& nomes, std::string_view nome) {
    return std::ranges::find(nomes, nome) != nomes.end();
}

// Stations hold a list of recipes, or a single one.
template <class F>
Valor achar_receita(F serve) {
    // The first recipe that serve accepts is given, and null when there is none.
    const Valor estacoes = dados().obter("crafting")["recipes"];
    for (const auto& [nome, receitas] : estacoes.itens()) {
        if (receitas.eh_dic() && serve(receitas)) return receitas;
        for (const Valor& r : receitas.elementos())
            if (serve(r)) return r;
    }
    return {};
}

Valor niveis_do_martelo() { return JS::nz(dados().obter("game")["martelo"]["niveis"], lista({1})); }

}  // namespace

std::string RegrasItens::mel_cat(const Valor& d) {
    constexpr std::array ARMADURA{"cabeca", "peito", "luvas", "botas", "capa"};
    constexpr std::array ACESSORIO{"colar", "brinco1", "brinco2", "anel1", "anel2"};
    if (!de_vestir(d)) return {};
    const std::string_view slot = d["slot"].vista();
    if (slot == "arma") return "arma";
    // The type decides for the off hand: Escudo is improved as armour, everything else there as a
    // weapon.
    if (slot == "offhand") return d["type"].vista() == "Escudo" ? "armadura" : "arma";
    return um_de(ARMADURA, slot) ? "armadura" : um_de(ACESSORIO, slot) ? "acessorio" : "";
}

double RegrasItens::mel_chance(double alvo) {
    // The chance of +1 is at index 0. NaN fails the comparison below and ends as 0.
    const double chance =
        JS::num(dados().obter("game")["melhoria"]["chances"][static_cast<int64_t>(alvo) - 1]);
    return chance > 0 ? std::min(chance, 1.0) : 0;
}

double RegrasItens::mel_queda(double n) {
    const Valor marcos = JS::nz(dados().obter("game")["melhoria"]["marcos"], lista({5, 10, 15}));
    double fica = 0;
    for (const Valor& m : marcos.elementos())
        if (m.real() <= n) fica = std::max(fica, m.real());
    // With marks at 5, 10 and 15, a +12 falls to 10, a +10 keeps 10 and a +4 falls to 0.
    return fica;
}

double RegrasItens::encaixes(const Valor& meta) {
    return dados().obter("game")["gemas"]["encaixes"][JS::ou(meta["rarity"], "Comum")].real();
}

Valor RegrasItens::reforjar_custo(std::string_view id) {
    const Valor regra = dados().obter("game")["atributosItem"]["reforjar"], ouro = regra["custoOuro"];
    const double nivel = JS::ou(def(id)["level"], 1);
    // With the defaults a piece of level 30 costs 3000 * 0.5^1.5, rounded to 1061. Without a
    // custoOuro record the price grows in a straight line with the level.
    const double bronze =
        ouro.eh_dic() ? std::max(JS::ou(ouro["minimo"], 1),
                                 JS::round(JS::ou(ouro["custoMax"], 3000) *
                                           std::pow(nivel / NIVEL_MAX, JS::ou(ouro["expoente"], 1.5))))
                      : std::max(1.0, JS::round(nivel * regra["bronzePorNivel"].real()));

    const Valor& pedra = regra["pedra"];
    // The stone is in force unless switched off, but one without a definition does not count; then
    // bars are asked for below.
    if (pedra.eh_dic() && pedra["ativo"].logico(true) && !def(pedra["item"].vista()).nulo())
        return dic({{"barra", pedra["item"]},
                    {"qtd", std::max(1.0, pedra["qtd"].real(1))},
                    {"bronze", bronze},
                    {"pedra", true}});
    double da_barra = 1;
    // The keys of barras are levels written as text, and the highest one within the piece's level
    // wins: with 1, 10 and 20, level 15 takes the bar of 10.
    for (const auto& [de, barra] : regra["barras"].itens())
        if (const double n = JS::num(Valor(de)); n <= nivel) da_barra = std::max(da_barra, n);
    return dic(
        {{"barra", regra["barras"][JS::texto(da_barra)]}, {"qtd", regra["qtdBarras"]}, {"bronze", bronze}});
}

Valor RegrasItens::destruir(std::string_view id) {
    const Valor regra = dados().obter("game")["destruir"];
    if (!regra.eh_dic()) return {};
    // The twin is matched too, so a piece made for fights between players gives back what the
    // ordinary one's recipe took.
    const Valor receita = achar_receita([&](const Valor& r) {
        return JS::v(r["armaPlano"]) &&
               (r["out"].vista() == id || def(r["out"].vista())["pvpId"].vista() == id);
    });
    const double parte = JS::ou(regra["pct"], 0.2);
    const Valor itens = dic();
    std::string maior;
    double quantos = 0;
    for (const auto& [que, qtd] : receita["need"].itens()) {
        const Valor d = def(que);
        if (d.nulo() || d["use"].vista() == "equip") continue;
        // On a tie the ingredient named first stays, since only a larger amount replaces it.
        if (qtd.real() > quantos) quantos = qtd.real(), maior = que;
        // The small addend makes up for binary fractions: 100 * 0.29 comes out just under 29 and
        // would be floored to 28.
        if (const double volta = std::floor(qtd.real() * parte + 1e-9); volta > 0) itens.por(que, volta);
    }
    if (maior.empty()) return {};
    // With 4 and 3 asked for and a fifth given back, both round down to nothing, so one of the
    // first is given instead.
    if (itens.vazio() && regra["minimoUm"].logico(true)) itens.por(maior, 1);
    return dic({{"receita", receita["id"]}, {"itens", itens}});
}

bool RegrasItens::sem_martelo(const Valor& receita) {
    return dados().obter("game")["martelo"]["semMarteloFerramentas"].logico() &&
           JS::v(def(receita["out"].vista())["ferramenta"]);
}

std::string RegrasItens::martelo_falta(const Valor& ch, const Valor& receita) {
    const Valor regra = dados().obter("game")["martelo"], niveis = niveis_do_martelo();
    if (!JS::v(regra["exigido"]) || !JS::v(receita["armaPlano"]) || sem_martelo(receita)) return {};
    const double nivel = JS::ou(receita["nivelCraft"], JS::ou(receita["nivel"], 1));
    double grau = -1;
    // Counts the levels reached, so in an ascending list grau is the index of the last one. With
    // 1, 10, 20 and 30, a recipe of level 25 gives 2; the default tolerance lowers that to 1, and
    // a hammer of level 10 will do. The hammer's tier is compared with the same index, so tiers
    // count from 0.
    for (const Valor& n : niveis.elementos()) grau += n.real() <= nivel;
    const double quer = std::max(0.0, std::max(0.0, grau) - regra["folgaNiveis"].real(1));
    const Valor do_grau = niveis[static_cast<int64_t>(quer)],
                martelo = def(ch["equipment"]["martelo"].vista());
    if (martelo["ferramenta"].vista() != "MARTELO")
        return frase("Equipe um martelo (Nv %s ou melhor) para craftar.", do_grau);
    if (martelo["tier"].real() < quer)
        return frase("Precisa de um martelo Nv %s ou melhor (o seu: Nv %s).", do_grau, martelo["level"]);
    return {};
}

Valor RegrasItens::base_craft(const Valor& receita, const Valor& lugares) {
    if (!dados().obter("game")["herancaMelhoria"]["ativo"].logico(true)) return {};
    for (const auto& [id, qtd] : receita["need"].itens()) {
        if (!de_vestir(def(id))) continue;
        const std::vector<std::string> servem = equivalentes(id);
        const Valor cands = lista();
        bool melhorada = false;
        for (size_t i = 0; i < lugares.tamanho(); ++i) {
            const Valor& s = lugares[i];
            if (std::ranges::find(servem, s["id"].texto()) == servem.end() || travado(s["meta"])) continue;
            const double mel = mel_nivel(s["meta"]);
            melhorada |= mel > 0;
            cands.juntar(dic({{"i", i}, {"s", s}, {"mel", mel}}));
        }
        // Returning inside the loop means that only the first wearable ingredient counts. In a
        // candidate, i is its place in lugares, good only while the list keeps its order. A choice
        // is called for when there are several candidates and at least one has a +N.
        return dic(
            {{"id", id}, {"q", qtd}, {"cands", cands}, {"escolher", cands.tamanho() > 1 && melhorada}});
    }
    return {};
}

double RegrasItens::taxa_craft(const Valor& receita) {
    const Valor regra = dados().obter("game")["taxaCraft"];
    if (!regra.eh_dic() || !JS::v(receita["armaPlano"])) return 0;
    // nivel goes before nivelCraft here, while martelo_falta reads them the other way round. A
    // fator of 2 at level 10 with the default exponent makes 200.
    const double nivel = JS::ou(receita["nivel"], JS::ou(receita["nivelCraft"], 1));
    return std::max(0.0, JS::round(regra["fator"].real() * std::pow(nivel, JS::ou(regra["expoente"], 2))));
}

bool RegrasItens::receita_liberada(const Valor& receita, const Valor& ch) {
    const Valor& so = receita["soMissao"];
    // Without quests named the recipe is open to everyone; otherwise having one of them is enough.
    if (so.vazio()) return true;
    return std::ranges::any_of(so.elementos(), [&](const Valor& missao) {
        const auto minhas = ch["quests"].elementos();
        return std::ranges::find(minhas, missao) != minhas.end();
    });
}
