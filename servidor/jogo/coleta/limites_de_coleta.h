// How fast, and from how far, players may gather (`servidor.coleta`).
#pragma once

#include "comum/ajustes.h"

struct LimitesDeColeta {
    double distancia_px = 192;
    double fator_tempo_min = 0.6;  // the share of a stroke's time that must pass before the next
    size_t por_minuto = 130, raios_por_hora = 6;

    struct Pesca {
        double folga_tiles = 6, validade_ms = 120000, tempo_min_ms = 2000;
        void campos(auto&& f) {
            f.ou("folgaTiles", folga_tiles), f.ou("validadeMs", validade_ms),
                f.ou("tempoMinMs", tempo_min_ms);
        }
    } pesca;

    void campos(auto&& f) {
        f.ou("distanciaMaxPx", distancia_px), f.ou("fatorTempoMin", fator_tempo_min);
        f.ou("porMinuto", por_minuto), f.ou("raioPorHora", raios_por_hora), f("pesca", pesca);
    }
    static const LimitesDeColeta& agora() { return ajustes<LimitesDeColeta>("servidor", "coleta"); }
};
