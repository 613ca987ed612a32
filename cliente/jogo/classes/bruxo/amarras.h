// Amarras is how the warlock's bonds look, for himself and for whoever watches him: the thread through which
// life runs to his hand, and the hands of shadow with their chains.
//
//   Amarras::fio(jogo, monstro, mao, [=] { return drenando; });
//   Amarras::grilhoes(jogo, onde, raio, 2500, alvos);
#pragma once

#include <functional>
#include <vector>

#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/monstros/mob.h"

class Amarras {
  public:
    static void fio(Jogo& jogo, const PontoDeFx& alvo, const PontoDeFx& mao,
                    const std::function<bool()>& enquanto);
    // Four hands come up around a rune, hold whom they have caught, and sink again.
    static void grilhoes(Jogo& jogo, Vec2 onde, double raio, double ms, const std::vector<Alvo>& presos);
};
