// Still to be built; until then it changes nothing and forbids nothing.
//
// Barreira is the hero's shield: one pool that hits use up before his life. What is given for a time leaves
// it when the time is over; gifts add up, and a new one never shortens an old one.
//
//   jogo.barreira->dar(0.1 * max_hp, 5000, {.nome = "Barreira Mental"});
//   jogo.barreira->dar(sobra);                                              // until it is used up
#pragma once

#include <functional>

#include "cliente/jogo/combate/na_luta.h"

struct ComoBarreira {
    std::string nome = "Barreira";  // on the buff bar, with the points
    Cor cor = "#8cc2ff";
    Valor quebra{};                  // the skill record whose pictures show it break
    std::function<void()> ao_fim{};  // once, when its time is over or it is used up
    bool troca = false;              // ends the one that runs first, without its end action
};

class Jogo;

class Barreira : public No, public NaLuta {
  public:
    explicit Barreira(Jogo& jogo) : jogo_(jogo) {}

    void dar(double /*pontos*/, double /*ms*/ = 0, const ComoBarreira& /*como*/ = {}) {}
    double resta() const { return {}; }  // ms; 0 when no timed one runs
    double pontos() const { return {}; }

  private:
    Jogo& jogo_;
};
