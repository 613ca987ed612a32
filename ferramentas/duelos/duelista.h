// Duelista plays the hero of this process against another player as a person would who knows his class: he has chosen
// him, and uses whatever is ready and reaches. Heals wait until he needs them. He neither runs away nor drinks.
//
//   estado().character.fundir(Duelista::ficha("mage", 0, 35));
//   Duelista eu(jogo, "p2");
//   eu.passo();                 // each frame
#pragma once

#include <string>
#include <vector>

#include "cliente/jogo/jogo.h"
#include "motor/valores/valor.h"

class Duelista {
  public:
    Duelista(Jogo& jogo, std::string contra);

    void passo();

    // That class in plain gear of its level, with its first talents and passives; `jeito` 1: with the next ones, and so
    // on through all that are open to him.
    static Valor ficha(const std::string& classe, size_t jeito, double nivel);

  private:
    bool serve_agora(const Valor& sk, double longe) const;

    Jogo& jogo_;
    std::string contra_;
    std::vector<Valor> barra_;
    double livre_ = 0;  // his fingers are
};
