/*
 * Turns a skill's `vale` into a `Jeito`, and reads from the table `rendimentos` how much a class
 * makes of its skills and how much it wastes.
 */
#include "comum/regras/habilidades/jeitos.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/regras/habilidades/vale.h"

namespace {

// The table says nothing of a class that an administrator has just made.
double medido(std::string_view classe, const char* qual, double senao) {
    return dados().obter("rendimentos")["classes"][classe][qual].real(senao);
}

}  // namespace

Jeito jeito(const Valor& skill) {
    const Valor& vale = skill["vale"];
    // `numero` gets the skill as well, since an entry may name its fields instead of holding a
    // number. An absent key keeps the default given here, which has to match that of `Jeito`.
    const auto n = [&](const char* k, double senao = 0) {
        return vale.tem(k) ? numero(vale[k], skill) : senao;
    };
    return {.golpes = n("golpes", 1),
            .cada_ms = n("cadaMs"),
            .fator = n("fator", 1),
            .dot = vale["dot"].texto(),
            .acumulos = n("acumulos"),
            .dot_ms = n("dotMs"),
            .dano = n("dano"),
            .velocidade = n("velocidade"),
            .dura_ms = n("duraMs"),
            .companheiro = vale["companheiro"].logico(),
            .do_basico = vale["doBasico"].logico(),
            .devolve = n("devolve"),
            .outros = n("outros", -1)};
}

// Blends between the two measured levels and stays flat outside them: level 35 takes a quarter of
// the way from `aos30` to `aos50`, level 60 just `aos50`.
double ao_longo(std::string_view classe, double nivel) {
    return std::lerp(medido(classe, "aos30", 1.4), medido(classe, "aos50", 1.4),
                     std::clamp((nivel - 30) / 20, 0.0, 1.0));
}

double desperdicio(std::string_view classe) { return medido(classe, "desperdicio", 0.3); }
