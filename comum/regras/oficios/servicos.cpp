/*
 * Prices healing and the mending of vehicles, and names blessings after their scrolls. Both prices
 * follow the same path: a rate from the table `game`, or the default beside it, times the damage,
 * rounded and then held above a minimum.
 */
#include <algorithm>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/oficios/regras_balcao.h"

double RegrasBalcao::preco_cura(double falta) {
    constexpr double MIN = 1, MAX = 2000, POR_PONTO = 0.004;
    const Valor regra = dados().obter("game")["servicosNpc"]["curar"];
    // The minimum is applied last. At the default rate 100 missing points come to 0.4, round to 0
    // and cost 1, while 100000 cost 400.
    return std::max(JS::ou(regra["min"], MIN),
                    std::min(JS::ou(regra["max"], MAX),
                             JS::round(std::max(0.0, falta) * JS::ou(regra["porPonto"], POR_PONTO))));
}

double RegrasBalcao::preco_conserto(double inteiro) {
    constexpr double POR_CENTO = 0.06;
    // Wear is charged in whole percent: a vehicle at 0.5 has 50 and pays 3 by default, one at
    // 0.996 rounds to 0 and pays nothing.
    const double gasto = JS::round((1 - inteiro) * 100);
    if (gasto <= 0) return 0;
    return std::max(
        1.0, JS::round(gasto * JS::ou(dados().obter("game")["vehicleWear"]["repairCostPerPct"], POR_CENTO)));
}

std::string RegrasBalcao::nome_da_bencao(std::string_view qual) {
    constexpr std::string_view PERGAMINHO = "Pergaminho ", BENCAO = "Bênção ";
    std::string nome = JS::ou(dados().obter("game")["pergaminhosBuff"][qual]["nome"], qual);
    // Only the leading word is exchanged; a name that begins otherwise stays whole.
    if (nome.starts_with(PERGAMINHO)) nome.replace(0, PERGAMINHO.size(), BENCAO);
    return nome;
}
