// RegrasPvp is how a player's blow lands on another player, for his game, which claims it, and for the server,
// which rolls it. What the target's shields and skills then make of it, the target's game tells.
#pragma once

#include "motor/valores/valor.h"

class Acaso;

class RegrasPvp {
  public:
    static bool em_guerra();  // the two sides: no place is green then, and no blow between them a crime
    // What a plain blow of that strength, or one use of a skill, brings against a player, before any luck. 0:
    // that skill hurts nobody. `st` is what `RegrasCombate::status` made of `ch`.
    static double do_golpe(double ataque);
    static double da_skill(const Valor& ch, const Valor& sk, const Valor& st);
    // One that hits well: the factor, drawn anew for each player that is struck. 1: it is an ordinary one.
    static double critico(const Valor& st, Acaso& acaso);

    struct Golpe {
        double dano = 0;  // as it was claimed
        bool magico = false;
        double metros = 0;  // between the two
    };
    // {dano, bloqueou, aparou}, or {esquivou, dano 0}.
    static Valor rolar(const Valor& quem, const Valor& alvo, const Golpe& g, Acaso& acaso);
    // How much more or less everything hurts between these two: `game.pvp.balanco`.
    static double fator(const Valor& quem, const Valor& alvo);

    static double xp_ref(double nivel);  // what a common monster of about that level gives
};
