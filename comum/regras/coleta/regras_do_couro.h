// What the table `game.coureiro` says of taking hides.
#pragma once

#include "comum/ajustes.h"

struct RegrasDoCouro {
    double alcance = 2.5;  // tiles
    bool seguido = true;   // he goes on by himself until nothing is left
    double xp_base = 10, xp_por_nivel = 8;
    Valor niveis, cargas;  // where the bands of animals begin; how often each gives

    void campos(auto&& f) {
        f("alcanceTiles", alcance), f("seguido", seguido), f.ou("xpBase", xp_base);
        f.ou("xpPorNivel", xp_por_nivel), f("niveis", niveis), f("cargas", cargas);
    }
    static const RegrasDoCouro& agora() { return ajustes<RegrasDoCouro>("game", "coureiro"); }
};
