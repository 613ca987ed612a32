// How strong a monster is to somebody of another level, and classes against each other.
#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"

namespace {

// Between pairs [level, factor] in ascending order; the padrao without any.
double entre(const Valor& pares, double nivel, double padrao) {
    if (pares.vazio()) return padrao;
    for (size_t i = 1; i < pares.tamanho(); ++i) {
        const double a = pares[i - 1][0].real(), b = pares[i][0].real();
        if (b < nivel) continue;
        const double fa = pares[i - 1][1].real(), fb = pares[i][1].real();
        // From [10, 1] to [20, 1.5], level 14 gives 1.2. Two pairs at the same level would divide
        // by zero, so the later factor is taken.
        return b > a ? fa + (fb - fa) * (nivel - a) / (b - a) : fb;
    }
    // Beyond the last pair its factor holds, and a single pair serves for every level.
    return pares[pares.tamanho() - 1][1].real();
}

}  // namespace

// Damage dealt falls back on the class's flat factor and damage taken on 1. The third value tells
// whether the class has damage figures by level.
RegrasCombate::FatorPvp RegrasCombate::pvp_classe(std::string_view classe, double nivel) {
    const Valor balanco = dados().obter("game")["pvp"]["balanco"];
    const double n = std::clamp(nivel, 1.0, 60.0);
    const Valor& por_nivel = balanco["danoPorClasseNivel"][classe];
    return {entre(por_nivel, n, balanco["danoPorClasse"][classe].real(1)),
            entre(balanco["danoRecebidoPorClasseNivel"][classe], n, 1), !por_nivel.vazio()};
}

// Null when switched off, when a level is not finite or when no band fits; forca_monstro turns
// that into 1.
Valor RegrasCombate::dificuldade(double jogador, double monstro) {
    const Valor cfg = dados().obter("game")["dificuldadeMonstro"];
    const double dif = monstro - jogador;
    if (!cfg["ativo"].logico(true) || !std::isfinite(dif)) return {};
    for (const Valor& faixa : cfg["faixas"].elementos()) {
        // The first band whose min is reached wins, so the bands must be listed from the highest
        // min down.
        if (!(dif >= faixa["min"].real())) continue;
        const Valor r = faixa.clonar();
        r.por("dif", dif);
        // With forca 1.2, porNivel 0.1 and min 3, a difference of 5 gives 1.2 + 0.1 × 2 = 1.4.
        r.por("mult",
              faixa["forca"].real(1) + faixa["porNivel"].real() * std::max(0.0, dif - faixa["min"].real()));
        return r;
    }
    return {};
}

double RegrasCombate::forca_monstro(double jogador, double monstro) {
    return dificuldade(jogador, monstro)["mult"].real(1);
}

// The lowest positive level among the player and the group. Zeros and negatives are passed over,
// and 1 stands in for a player without a level.
double RegrasCombate::nivel_ref(double jogador, const std::vector<double>& grupo) {
    double menor = jogador > 0 ? jogador : 1;
    for (const double nivel : grupo)
        if (nivel > 0) menor = std::min(menor, nivel);
    return menor;
}
