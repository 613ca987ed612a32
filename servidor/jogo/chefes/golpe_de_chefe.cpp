/*
 * Matches the damage number a player's game reports against the boss's table and gives back either
 * that multiplier or a share of the whole life, or nothing when the table has no such blow. It
 * also reckons how long an ability lasts.
 */
#include "servidor/jogo/chefes/golpe_de_chefe.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"

namespace {

constexpr double IGUAL = 0.000001;

bool igual(double a, double b) { return std::abs(a - b) < IGUAL; }

// Is it one of the numbers whose keys begin with "dano"? A puddle takes its number in two beats.
bool tem(const Valor& d, double mult) {
    // Goes down into nested records, whatever their key. A danoPorSegundo of 0.8 answers to 0.8
    // and to 0.4.
    for (const auto& [k, v] : d.itens()) {
        if (v.eh_dic() && tem(v, mult)) return true;
        if (!v.eh_numero() || !k.starts_with("dano")) continue;
        if (igual(v.real(), mult) || (k == "danoPorSegundo" && igual(v.real() / 2, mult))) return true;
    }
    return false;
}

}  // namespace

double GolpeDeChefe::parte_da_vida(const Valor& h) {
    const double p = h["pctVidaMax"].real();
    // 0 means that it takes no share; anything above 1 is the whole life.
    return std::isfinite(p) && p > 0 ? std::min(1.0, p) : 0;
}

std::optional<GolpeDeChefe> GolpeDeChefe::achar(const Valor& chefe, double mult, std::string_view id) {
    if (!std::isfinite(mult) || mult <= 0) return {};
    const Valor &todas = chefe["habilidades"], ajudantes = dados().obter("bosses")["ajudantes"];
    if (!id.empty()) {
        for (const Valor& h : todas.elementos())
            if (h["id"].vista() == id) {
                // A named ability with a share is settled by its name; the number need only be
                // positive.
                if (const double p = parte_da_vida(h); p > 0) return GolpeDeChefe{.parte = p};
                return tem(h, mult) ? std::optional(GolpeDeChefe{.mult = mult}) : std::nullopt;
            }
        return {};
    }
    // A share of life only when nothing else of its strikes with that number.
    double parte = 0;
    // Abilities of 2 with shares 0.3 and 0.2 give 0.2, the smaller. If the plain blow or a helper
    // also has 2, the number is ambiguous and counts as a plain multiplier.
    bool outro = igual(chefe["basico"]["dano"].real(), mult);
    for (const auto& [k, a] : ajudantes.itens()) outro = outro || igual(a["dano"].real(), mult);
    for (const Valor& h : todas.elementos()) {
        if (!igual(h["dano"].real(), mult)) continue;
        const double p = parte_da_vida(h);
        outro = outro || p == 0;
        parte = parte > 0 ? std::min(parte, p) : p;
    }
    if (parte > 0 && !outro) return GolpeDeChefe{.parte = parte};
    const bool dele = tem(chefe["basico"], mult) || tem(ajudantes, mult) ||
                      std::ranges::any_of(todas.elementos(), [&](const Valor& h) { return tem(h, mult); });
    return dele ? std::optional(GolpeDeChefe{.mult = mult}) : std::nullopt;
}

double GolpeDeChefe::duracao(const Valor& h, bool fase2, double largura_px) {
    const std::string_view tipo = h["tipo"].vista();
    const auto da_fase = [&](const char* k, const char* k2, double padrao) {
        // The second phase falls back on the first where it has no value of its own.
        return fase2 ? JS::ou(h[k2], h[k].real(padrao)) : h[k].real(padrao);
    };
    const double n = std::max(1.0, tipo == "marcas" ? h["n"].real(1) : da_fase("n", "nFase2", 1));
    double ms = da_fase("aviso", "avisoFase2", 0);
    // The warning covers the first strike, so three with aviso 800 and intervalo 400 last 1600 ms.
    if (tipo == "cortes" || tipo == "avalanche") ms += (n - 1) * h["intervalo"].real();
    if (tipo == "eclipse") ms += h["dura"].real();
    // Adds the time to cross the width: 10 tiles at 5 a second are 2000 ms. A speed of 0 would
    // divide by zero.
    if (const double vel = h["velocidade"].real(); tipo == "onda" && vel > 0)
        ms += largura_px / (vel * TILE) * 1000;
    return std::max(ms, h["canaliza"].real());
}
