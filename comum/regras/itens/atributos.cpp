/*
 * Works out the numbers on equipment: the value of an attribute at a level, the value of a stored
 * line, the capped sum of lines, runes and enchantments, and the factor of an upgrade. Limits and
 * tables come from "game" on each call.
 */
#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr double ENTRE_NIVEIS = 59;  // values are authored for the levels 1 and 60
constexpr double MEL_MAX = 20, MEL_BONUS = 0.005;

}  // namespace

double RegrasItens::attr_valor(std::string_view atributo, double nivel) {
    const Valor a = dados().obter("game")["atributos"][atributo];
    if (a.nulo()) return 0;
    const double v1 = JS::num(a["v1"]), v60 = JS::num(a["v60"]), acima = std::max(1.0, nivel) - 1;
    // A straight line through both levels: v1 10 and v60 128 give 10 + 118 * 29 / 59 = 68 at level
    // 30. Levels below 1 count as 1; above 60 the line goes on.
    return JS::round((v1 + (v60 - v1) * acima / ENTRE_NIVEIS) * 10000) / 10000;
}

double RegrasItens::attr_linha_v(const Valor& linha, const Valor& def) {
    const std::string k = JS::texto(linha["k"]);
    // The line of a set follows the table, so that old pieces keep up with the game's balance.
    if (def.eh_dic() && JS::v(linha["conj"]) && JS::v(dados().obter("game")["atributos"][k]["valorAtual"]))
        return attr_valor(k, JS::ou(def["level"], 1));
    return JS::ou(linha["v"], 0.0);
}

Valor RegrasItens::soma_equip(const Valor& linhas, const Valor& runas, const Valor& encantos) {
    const Valor tetos = dados().obter("game")["atributosItem"]["tetos"];
    const Valor &teto_runas = tetos["gemasPorAtributo"], &teto_total = tetos["equipamentoTotal"];
    const Valor r = dic();
    for (const Valor* soma : {&linhas, &runas, &encantos})
        for (const auto& [k, valor] : soma->itens()) {
            // An attribute may stand in only one of the three, so all are walked; its first
            // appearance already adds up all three.
            if (r.tem(k)) continue;
            double runa = runas[k].real();
            if (teto_runas.eh_numero()) runa = std::min(runa, teto_runas.real());
            double total = linhas[k].real() + runa + encantos[k].real();
            if (teto_total.eh_numero() && contem(tetos["equipamentoTotalChaves"], k))
                total = std::min(total, teto_total.real());
            r.por(k, total);
        }
    return r;
}

double RegrasItens::mel_nivel(const Valor& meta) {
    const double n = std::floor(JS::num(meta["mel"]));
    // NaN fails the comparison and ends as level 0, like negative numbers.
    return n > 0 ? std::min(n, JS::ou(dados().obter("game")["melhoria"]["max"], MEL_MAX)) : 0;
}

double RegrasItens::mel_fator(const Valor& meta) {
    const double n = mel_nivel(meta);
    return n > 0 ? 1 + n * JS::ou(dados().obter("game")["melhoria"]["bonusPorNivel"], MEL_BONUS) : 1;
}
