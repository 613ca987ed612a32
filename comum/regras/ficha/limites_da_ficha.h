// What a character's record may hold, and how fast it may grow: `servidor.seguranca.save`.
#pragma once

#include "comum/ajustes.h"

struct LimitesDaFicha {
    double bronze_max = 1e15, lugares_max = 1000;
    double minutos_min = 1, niveis_hora = 12, niveis_folga = 2;
    // What a player's game may add by itself: so much a minute, and so much at once.
    double bronze_minuto = 0, bronze_folga = 0, itens_minuto = 0, itens_folga = 0;

    void campos(auto&& f) {
        f("bronzeMax", bronze_max), f("slotsMax", lugares_max), f("minutosMin", minutos_min);
        f("niveisPorHora", niveis_hora), f("niveisFolga", niveis_folga);
        f("bronzePorMinuto", bronze_minuto), f("bronzeFolga", bronze_folga);
        f("itensPorMinuto", itens_minuto), f("itensFolga", itens_folga);
    }
    static const LimitesDaFicha& agora() { return ajustes<LimitesDaFicha>("servidor", "seguranca", "save"); }
};
