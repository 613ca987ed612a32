/*
 * Works out from the tables and the character who can make a recipe, what the forge charges, and
 * what furnaces can do. `sabe` rests on `profissao` for whose work it is and on `nivel` for how
 * good he is at it. A missing level counts as 1 on either side, so beginners and plain recipes
 * need no entry.
 */
#include "comum/regras/oficios/regras_oficios.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr const char* FERREIRO = "ferreiro";
constexpr double DESCONTO_MAX = 0.5, SORTE_POR_NIVEL = 0.05, SORTE_MAX = 3;

}  // namespace

Valor RegrasOficios::receita(std::string_view estacao, std::string_view id) {
    return com_id(dados().obter("crafting")["recipes"][estacao], id);
}

double RegrasOficios::nivel(const Valor& ch, std::string_view profissao) {
    return JS::ou(ch["professions"][profissao]["level"], 1.0);
}

std::string RegrasOficios::nome(std::string_view profissao) {
    const Valor todas = dados().obter("game")["professions"];
    // The id itself is the answer when neither list knows the trade.
    for (const char* lista : {"crafting", "gathering"})
        if (const Valor p = com_id(todas[lista], profissao); !p.nulo()) return p["name"].texto();
    return std::string(profissao);
}

std::string RegrasOficios::profissao(const Valor& receita) {
    // A recipe with `armaPlano` belongs to the smith even if it names another trade.
    return JS::v(receita["armaPlano"]) ? FERREIRO : receita["profissao"].texto();
}

bool RegrasOficios::sabe(const Valor& ch, const Valor& receita) {
    return nivel(ch, profissao(receita)) >= JS::ou(receita["nivelCraft"], 1.0);
}

double RegrasOficios::taxa(const Valor& ch, const Valor& receita) {
    // Food takes off half at most: a bonus of 0.7 still leaves 50 of a fee of 100.
    const double menos = std::min(DESCONTO_MAX, RegrasCombate::bonus_comida(ch, "taxa"));
    return JS::round(RegrasItens::taxa_craft(receita) * (1 - menos));
}

double RegrasOficios::sorte(const Valor& ch, const Valor& receita) {
    // This goes by the smith's level whatever trade the recipe names. Level 30 on a recipe of
    // level 10 gives 1 + 20 * 0.05 = 2; the cap of 3 is reached 40 levels above, and being below
    // the recipe costs nothing.
    const double acima = nivel(ch, FERREIRO) - JS::ou(receita["nivelCraft"], 1.0);
    return std::min(SORTE_MAX, 1 + std::max(0.0, acima) * SORTE_POR_NIVEL);
}

double RegrasOficios::fornadas(const Valor& lugares, const Valor& receita) {
    // Infinity lets the first material set the number. A recipe without materials starts at 0, or
    // it could be made without end.
    double n = receita["need"].vazio() ? 0 : HUGE_VAL;
    for (const auto& [id, quer] : receita["need"].itens())
        n = std::min(n, std::floor(RegrasItens::contar(lugares, id) / std::max(1.0, quer.real())));
    return n;
}

std::vector<RegrasOficios::Forno> RegrasOficios::fornos(const Valor& loja) {
    const Valor regra = dados().obter("game")["fornalhaAbas"];
    std::vector<Forno> l;
    if (JS::v(regra["todas"]) && !JS::v(loja["fundirSo"]))
        for (const Valor& a : regra["abas"].elementos()) l.push_back({a["tipo"].texto(), a["nome"].texto()});
    // Reached when the tabs are off, when the shop melts only its own kind, or when the list of
    // tabs is empty, so the result has at least one furnace.
    if (l.empty()) l.push_back({loja["fundir"].texto(), JS::ou(loja["fundirNome"], "Fundir")});
    return l;
}

std::string RegrasOficios::tipo_do_forno(const Valor& receita) { return JS::ou(receita["tipo"], "minerio"); }
