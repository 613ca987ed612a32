/*
 * Adds up how long each `segura` line keeps monsters away, a metre pushed counting as 300 ms, and
 * lengthens the sum.
 */
#include "comum/regras/habilidades/amarras.h"

#include <algorithm>

#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/habilidades/vale.h"

namespace {

constexpr double VOLTA_UM_METRO_MS = 300;
constexpr double COM_SORTE = 1.15;  // a good minute is better than the usual one

}  // namespace

double amarra_um_uso(const Valor& ch, const Valor& sk) {
    double ms = 0, estica = std::max(0.0, RegrasHab::mods(ch, sk).duration);
    for (const auto& [l, dele] : linhas_de_vale(ch, sk, "segura")) {
        ms += (numero(l["ms"], dele) + numero(l["metros"], dele) * VOLTA_UM_METRO_MS) * l["quantos"].real(1);
        // Gathered first and applied after the loop, so it lengthens the lines before it too.
        estica += numero(l["estica"], dele);
    }
    return ms * COM_SORTE * (1 + estica);
}
