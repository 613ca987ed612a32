// Olhar is what the camera follows while a boss fights: a point between the hero and the boss, so that one sees
// what its body tells, and still has the hero before one's eyes, above all words. One that is out of sight moves
// nothing.
#pragma once

#include "motor/palco/visual.h"

struct Chefe;

class Olhar : public Visual {
  public:
    explicit Olhar(const Chefe& c);
    void ao_quadro(double dt) override;
    void ao_sair() override;  // back to the hero

  private:
    void afastar() const;
    double ate_as_palavras(double lado) const;

    const Chefe& c_;
    Vec2 passo_;  // from the hero
};
