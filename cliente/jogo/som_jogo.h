// SomJogo listens for the hero: it makes his footsteps, and tells Som where he is, so that music, rain and
// the bells of a town follow him.
#pragma once

#include <string>

#include "motor/palco/no.h"

class Jogo;

class SomJogo : public No {
  public:
    explicit SomJogo(Jogo& jogo) : jogo_(jogo) {}
    void ao_quadro(double dt) override;

  private:
    bool em_casa() const;
    bool em_masmorra() const;
    void passos(double dt_ms);
    void olhar_em_volta();
    void sinos(Vec2 tile);

    Jogo& jogo_;
    double proximo_passo_ms_ = 0, proximo_olhar_s_ = 0;
    std::string vila_;  // whose bells rang last; "" outside
};
