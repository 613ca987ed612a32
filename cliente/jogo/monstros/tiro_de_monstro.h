// TiroDeMonstro is an arrow, a stone or a fireball that a monster throws at the hero. It is only seen:
// whether it hits is for the server to say.
#pragma once

#include "cliente/jogo/monstros/mob.h"

class Jogo;

struct TiroDeMonstro {
    // Both give how long the monster's own gesture lasts before it lets go, in ms.
    static double atirar(Jogo& jogo, const Alvo& m);
    // The ground where its great blow will land in a moment: one can still leave it.
    static double marcar_area(Jogo& jogo, const Alvo& m);
};
