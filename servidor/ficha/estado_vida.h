// EstadoVida is the life of a character while it is in the world. A connection has one only once something
// asked for it: without it, the life stored in the record counts. Whoever comes back finds the same life, and
// the same blows wait for him.
#pragma once

#include <string>

#include "motor/valores/valor.h"

struct EstadoVida {
    static constexpr bool DO_PERSONAGEM = true;
    double hp = 0, mana = 0;
    bool morto = false;
    std::string por_quem;  // who killed the character, as players read it
    double ult_dano = 0;   // game time of the last damage
    Valor pend = dic();    // hits that were reported and not settled yet, by their number

    void campos(auto&& f) {
        f("hp", hp), f("mana", mana), f("morto", morto), f("porQuem", por_quem), f("ultDano", ult_dano);
        f("pend", pend);
    }
};
