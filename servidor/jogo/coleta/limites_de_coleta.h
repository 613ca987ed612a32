// How fast, and from how far, players may gather (`servidor.coleta`).
#pragma once

#include "comum/ajustes.h"

struct LimitesDeColeta {
    double distancia_px = 192;
    double fator_tempo_min = 0.6;  // the share of a stroke's time that must pass before the next
    size_t por_minuto = 130;
    size_t raios_por_hora = 60;  // a guild's orchard has a thousand trees

    void campos(auto&& f) {
        f.ou("distanciaMaxPx", distancia_px), f.ou("fatorTempoMin", fator_tempo_min);
        f.ou("porMinuto", por_minuto), f.ou("raioPorHora", raios_por_hora);
    }
    static const LimitesDeColeta& agora() { return ajustes<LimitesDeColeta>("servidor", "coleta"); }
};
