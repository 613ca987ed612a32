// LinhaDePesca is the rod in the hero's hand, the line and the float: it flies out, bobs on the water, and
// goes under when a fish bites.
#pragma once

#include <vector>

#include "motor/palco/sprite.h"
#include "motor/palco/visual.h"
#include "motor/tempo/relogio.h"

class Jogo;

class LinhaDePesca : public Visual {
  public:
    LinhaDePesca(Jogo& jogo, Vec2 alvo, const Valor& vara);

    const Vec2 alvo;  // where the float lands
    void morder();    // it sinks
    bool mordeu() const { return mordeu_; }

    void ao_quadro(double dt) override;
    void desenhar(Pintor& p) override;

  private:
    Vec2 mao() const;
    Vec2 boia(Vec2 ponta) const;

    Jogo& jogo_;
    Textura vara_;
    std::vector<Textura> quadros_;
    double voo_ = 0;     // 1: it has landed
    double quadro_ = 0;  // of the float's pictures
    bool mordeu_ = false;
};
