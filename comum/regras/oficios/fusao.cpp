/*
 * Tells which pieces can be melted, how many of a rarity it takes and what they become. The order
 * of rarities in RegrasItens drives it: `vira` steps one up, and `precisa` asks `vira` first.
 */
#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_fusao.h"

bool RegrasFusao::ativa() { return dados().obter("game")["fusao"]["ativo"].logico(true); }

bool RegrasFusao::serve(std::string_view id) {
    const Valor def = RegrasItens::def(id);
    return RegrasItens::de_vestir(def) && !JS::v(def["skin"]);
}

// A rarity written on the piece itself goes before that of its definition.
std::string RegrasFusao::raridade(const Valor& it) {
    return JS::ou(JS::ou(it["meta"]["rarity"], RegrasItens::def(it["id"].vista())["rarity"]), "Comum");
}

double RegrasFusao::precisa(std::string_view raridade) {
    // The rarest and unknown rarities lead nowhere, so they need 0 whatever the table says.
    if (vira(raridade).empty()) return 0;
    return std::max(0.0, std::floor(dados().obter("game")["fusao"]["quantidades"][raridade].real()));
}

std::string RegrasFusao::vira(std::string_view raridade) {
    const Valor ordem = RegrasItens::raridades();
    // Writing i + 1 keeps an empty list from wrapping round, as its size minus 1 would.
    for (size_t i = 0; i + 1 < ordem.tamanho(); ++i)
        if (ordem[i].vista() == raridade) return ordem[i + 1].texto();
    return {};
}
