// How a hero strikes by himself (`game.combat.autoAtaque`).
#pragma once

#include "comum/ajustes.h"
#include "comum/medidas.h"

struct AtaqueAutomatico {
    bool ativo = true, segue = true;    // goes after whom the player has pressed
    double corpo_m = 0, metro = METRO;  // how far hands and blades reach
    double folga_perto = 7,
           folga_longe = 0.9;  // pixels; share of a shot's reach: he stops nearer than he must
    double folga_do_alvo = 6;  // pixels by which the next one may stand farther off
    double segue_tiles = 14, parada_ms = 250;

    void campos(auto&& f) {
        f("ativo", ativo), f("seguirClique", segue), f("alcanceCorpoM", corpo_m), f.ou("metroCorpoPx", metro);
        f("folgaPerto", folga_perto), f("folgaDistancia", folga_longe),
            f("alvoProximoFolgaPx", folga_do_alvo);
        f("seguirTiles", segue_tiles), f("paradaMs", parada_ms);
    }
    double de_perto() const { return (corpo_m > 0 ? corpo_m * metro : 1.5 * TILE) - folga_perto; }
    static const AtaqueAutomatico& agora() {
        return ajustes<AtaqueAutomatico>("game", "combat", "autoAtaque");
    }
};
