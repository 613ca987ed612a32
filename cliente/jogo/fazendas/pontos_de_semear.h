// PontosDeSemear are the dots with a plus on free soil round the hero, for fingers: one touch, and he chooses what
// to sow there.
#pragma once

#include <optional>
#include <vector>

#include "comum/regras/fazendas/quina.h"
#include "motor/palco/visual.h"

class Jogo;
class Lavoura;

class PontosDeSemear : public Visual {
  public:
    PontosDeSemear(Jogo& jogo, const Lavoura& lavoura);

    std::optional<Quina> em(Vec2 ponto) const;  // the tile of the dot there
    void ao_quadro(double dt) override;
    void desenhar(Pintor& p) override;

  private:
    static constexpr int LADO = 2;  // tiles: a block, or a young tree
    static Vec2 meio(Quina tile);

    Jogo& jogo_;
    const Lavoura& lavoura_;
    std::vector<Quina> tiles_;  // of the world
    double desde_ = 0;
};
