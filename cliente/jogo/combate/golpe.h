// Golpe says how a hit of the hero's lands on a monster. Ferida is a hit that lands on the hero.
#pragma once

#include "cliente/jogo/monstros/mob.h"

struct Golpe {
    bool magico = false;  // magic defence answers, not the armour
    Cor cor = BRANCO;     // of the number
    // --- who strikes; the hero himself when nothing is said ---
    bool clone = false;       // his illusion or clone; spirit and guild pet too
    bool pet = false;         // his companion
    bool pet_guilda = false;  // at most a share of the monster's life
    bool falcao = false;      // his falcon: it leaves no new mark
    // --- how ---
    bool dot = false;          // a tick without distance and difficulty of the level; bleeding is a whole hit
    bool sem_efeitos = false;  // the skill's talents do not act on it again; for kits only
    bool respinga = false;     // meant for somebody else, beside it; for kits only
};

struct Ferida {
    double dano = 0;
    bool esquivou = false, bloqueou = false, aparou = false;
    bool dot = false;            // a tick of something that lasts
    bool verdadeiro = false;     // no reduction, no shield
    bool redirecionado = false;  // taken over from an ally: never passed on again
    Alvo de;                     // the monster; false when a player or nobody did it
    std::string nome;            // for "Você foi derrotado por …"
    std::string id;              // of the server's pending hit; "" when it knows of none
};
