#include "comum/regras/coleta/regras_coleta.h"

#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"

double RegrasColeta::xp_to_next(double nivel) {
    const Valor curva = dados().obter("game")["xpCurve"];
    return JS::round(curva["base"].real() * std::pow(curva["growth"].real(), nivel - 1));
}

double RegrasColeta::xp_prof_nivel(std::string_view profissao, double nivel) {
    const Valor game = dados().obter("game"), lista = game["xpProf"][profissao];
    const auto lugar = static_cast<int64_t>(nivel) - 1;
    const Valor dito = lugar >= 0 ? lista[static_cast<size_t>(lugar)] : Valor();
    const double xp = JS::ou(dito, xp_to_next(nivel));
    return JS::round(xp * JS::ou(game["xpMultProf"], JS::ou(game["xpMult"], 1.0)));
}
