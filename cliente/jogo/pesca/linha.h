// LinhaDePesca is the rod in somebody's hand, the line and the float: it flies out, bobs on the water, and
// goes under when a fish bites.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "motor/palco/sprite.h"
#include "motor/palco/visual.h"
#include "motor/tempo/relogio.h"

class LinhaDePesca : public Visual {
  public:
    LinhaDePesca(Vec2 alvo, const Valor& vara, std::function<Vec2()> mao);
    // Where who stands there holds the rod; `navio` is the kind of ship that he fishes from.
    static Vec2 mao(Vec2 pes, std::string_view dir, std::string_view navio);

    const Vec2 alvo;  // where the float lands
    void morder();    // it sinks
    bool mordeu() const { return mordeu_; }

    void ao_quadro(double dt) override;
    void desenhar(Pintor& p) override;

  private:
    Vec2 boia(Vec2 ponta) const;

    std::function<Vec2()> mao_;
    Textura vara_;
    std::vector<Textura> quadros_;
    double voo_ = 0;     // 1: it has landed
    double quadro_ = 0;  // of the float's pictures
    bool mordeu_ = false;
};
