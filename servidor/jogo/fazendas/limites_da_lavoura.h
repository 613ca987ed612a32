// How fast, and from how far, players may work the land (`servidor.coleta.fazenda`).
#pragma once

#include "comum/ajustes.h"

struct LimitesDaLavoura {
    double distancia_px = 224;
    double folga_ms = 3000;     // a player's clock may be ahead by so much
    size_t por_minuto = 600;    // one feeds a flock as fast as one presses F, and sows two beds a second
    double publicas_px = 2400;  // from so far plants on public land are seen

    void campos(auto&& f) {
        f.ou("distanciaMaxPx", distancia_px), f.ou("folgaMs", folga_ms), f.ou("acoesPorMinuto", por_minuto);
        f.ou("pubRaioPx", publicas_px);
    }
    static const LimitesDaLavoura& agora() {
        return ajustes<LimitesDaLavoura>("servidor", "coleta", "fazenda");
    }
};
