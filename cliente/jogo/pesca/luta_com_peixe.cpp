/*
 * Does the sums of the fight and nothing else: the constructor takes strength and pace from the
 * tables, andar() moves cursor and clocks, tentar() judges a pull. It never stops by itself, so
 * its owner has to ask venceu() and acabou_o_tempo(). The Acaso is held by reference and must
 * outlive it.
 */
#include "cliente/jogo/pesca/luta_com_peixe.h"

#include <algorithm>
#include <cmath>

#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/js.h"

namespace {

constexpr double ZONA = 0.24, RAPIDEZ = 1, TEMPO_S = 20, VERMELHO = 0.3, CRITICO = 2, FROUXA_S = 0.4;

}  // namespace

LutaComPeixe::LutaComPeixe(const RegrasPesca::Peixe& peixe, double dano_, Acaso& acaso)
    : dano(dano_), acaso_(acaso) {
    const Valor regra = dados().obter("fishing")["minigame"];
    const std::string_view raridade = peixe.especie["rarity"].vista();
    // Level 1 has just the base: with base 100 and growth 1.1, level 3 has 100 × 1.1² = 121,
    // before rarity.
    max = hp = JS::round(regra["hpBase"].real() * std::pow(regra["hpGrowth"].real(), peixe.nivel - 1) *
                         JS::ou(regra["rarityHp"][raridade], 1.0));
    const Valor dela = regra["byRarity"][raridade];
    largura = dela["zone"].real(ZONA), rapidez_ = dela["speed"].real(RAPIDEZ),
    tempo = dela["time"].real(TEMPO_S);
    vermelho = largura * JS::ou(regra["crit"]["width"], VERMELHO);
    critico = JS::ou(regra["crit"]["mult"], CRITICO);
    cursor = acaso_();
    rumo_ = acaso_() < 0.5 ? -1 : 1;
    nova_zona();
}

// Leaves room for the width, so the green never runs over the end of the track.
void LutaComPeixe::nova_zona() { zona = acaso_() * (1 - largura); }

void LutaComPeixe::andar(double dt) {
    passou += dt;
    frouxa_ -= dt;
    cursor += rumo_ * rapidez_ * dt;
    if (cursor > 1) cursor = 1, rumo_ = -1;
    if (cursor < 0) cursor = 0, rumo_ = 1;
}

LutaComPeixe::Golpe LutaComPeixe::tentar() {
    Golpe g;
    if (frouxa()) {
        frouxa_ = FROUXA_S;
        g.cedo = true;
        return g;
    }
    if (cursor >= zona && cursor <= zona + largura) {
        // With the green from 0.5 and 0.24 wide, the red is 0.072 wide around 0.62: 0.584 to
        // 0.656.
        g.critico = std::abs(cursor - (zona + largura / 2)) <= vermelho / 2;
        g.dano = JS::round(g.critico ? dano * critico : dano);
        hp = std::max(0.0, hp - g.dano);
    } else {
        frouxa_ = FROUXA_S;
    }
    if (!venceu()) nova_zona();
    return g;
}
