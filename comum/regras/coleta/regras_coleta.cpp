/*
 * Reckons how professions grow and whether gathering goes on by itself. somar_xp_prof pays for
 * levels one after another at the price of xp_prof_nivel, which takes a profession's own list
 * first and the common curve of xp_to_next where that has no entry.
 */
#include "comum/regras/coleta/regras_coleta.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/listas.h"

namespace {

constexpr double NIVEL_MAX = 60;

}  // namespace

double RegrasColeta::xp_to_next(double nivel) {
    const Valor curva = dados().obter("game")["xpCurve"];
    // The exponent is nivel - 1, so level 1 costs exactly the base before rounding.
    return JS::round(curva["base"].real() * std::pow(curva["growth"].real(), nivel - 1));
}

double RegrasColeta::xp_prof_nivel(std::string_view profissao, double nivel) {
    const Valor game = dados().obter("game"), lista = game["xpProf"][profissao];
    // The list starts with level 1 at index 0; a level below 1 has no entry and takes the curve.
    const auto lugar = static_cast<int64_t>(nivel) - 1;
    const Valor dito = lugar >= 0 ? lista[static_cast<size_t>(lugar)] : Valor();
    const double xp = JS::ou(dito, xp_to_next(nivel));
    // xpMultProf replaces xpMult, the two are not multiplied.
    return JS::round(xp * JS::ou(game["xpMultProf"], JS::ou(game["xpMult"], 1.0)));
}

double RegrasColeta::teto_prof() { return JS::ou(dados().obter("game")["levelCap"], NIVEL_MAX); }

Valor RegrasColeta::profs_padrao() {
    const Valor todas = dic(), profissoes = dados().obter("game")["professions"];
    for (const char* lista : {"gathering", "crafting"})
        for (const Valor& p : profissoes[lista].elementos())
            todas.por(p["id"].vista(), dic({{"level", 1}, {"xp", 0}}));
    return todas;
}

int RegrasColeta::somar_xp_prof(const Valor& registro, std::string_view profissao, double xp) {
    const double teto = teto_prof();
    // A negative gain counts as nothing, so experience cannot be taken away here.
    double nivel = JS::ou(registro["level"], 1.0),
           tem = JS::ou(registro["xp"], 0.0) + std::max(0.0, JS::round(xp));
    int subiu = 0;
    for (; nivel < teto; ++nivel, ++subiu) {
        const double custo = xp_prof_nivel(profissao, nivel);
        // Without the test for a cost above 0, a free level would carry the profession straight to
        // the ceiling.
        if (!(custo > 0 && tem >= custo)) break;
        tem -= custo;
    }
    registro.por("level", nivel), registro.por("xp", tem);
    return subiu;
}

double RegrasColeta::rebrota_ms() { return JS::ou(dados().obter("resources")["regrowMin"], 30) * MINUTO_MS; }

bool RegrasColeta::sozinha(std::string_view tipo) {
    const Valor a = dados().obter("game")["coletaAutomatica"];
    if (!a.eh_dic() || !a["ativo"].logico(true)) return false;
    // Without a list of kinds, all of them go on by themselves.
    return !a["tipos"].eh_lista() || contem(a["tipos"], tipo);
}
