// RegrasDoCouro is what both halves reckon alike about taking hides: who can take which, how often a carcass
// gives. It holds what the table `game.coureiro` says of it.
#pragma once

#include <string>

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

    // Which band of animals that level belongs to, and the level which it asks of knife and hand.
    struct Faixa {
        double qual = 0, nivel = 1;
    };
    Faixa faixa(double nivel) const;
    // Why the hide of that animal (of `animals.wild`) is too much for this character or his knife, or "".
    std::string falta(const Valor& ch, const Valor& animal) const;

    static const RegrasDoCouro& agora() { return ajustes<RegrasDoCouro>("game", "coureiro"); }
};
