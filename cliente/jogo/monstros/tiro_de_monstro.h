// TiroDeMonstro is an arrow, a stone or a fireball that a monster throws at the hero. It is only seen:
// whether it hits is for the server to say.
#pragma once

#include <vector>

#include "cliente/jogo/monstros/mob.h"
#include "motor/palco/sprite.h"
#include "motor/tempo/cronometro.h"

class Jogo;

class TiroDeMonstro : public Sprite {
  public:
    // Both give how long the monster's own gesture lasts before it lets go, in ms.
    static double atirar(Jogo& jogo, const Alvo& m);
    // The ground where its great blow will land in a moment: one can still leave it.
    static double marcar_area(Jogo& jogo, const Alvo& m);

    TiroDeMonstro(Jogo& jogo, const Alvo& m, Valor proj);
    void ao_quadro(double dt) override;

  private:
    Vec2 meta() const;

    Jogo& jogo_;
    Valor proj_;
    std::vector<Textura> quadros_;
    Vec2 vel_;
    Cronometro relogio_;  // it lands when the server says so, on slow machines too
    double resta_ms_ = 0, idade_ms_ = 0, giro_ = 0;
    bool aponta_ = false;
};
