// Corpo is a thing that walks and does not go through walls; Muro is a set of walls.
//
//   auto& muro = pedaco.criar<Muro>(std::vector{Ret(0, 64, 320, 32)});   // in the chunk's own space
//   class Jogador : public Corpo { … caixa = {-7, -10, 14, 10}; mover(velocidade * dt); … };
//
// A body slides along what it meets. One that stands inside a wall, because a tree grew back or a teleport
// missed, steps out to the nearest free place. Walls go with their node, and let everybody through while
// their branch is switched off.
#pragma once

#include <cstdint>
#include <vector>

#include "motor/palco/visual.h"

class Muro : public Visual {
  public:
    // `camadas`: one bit for each kind of wall; bodies choose which of them stop them.
    explicit Muro(std::vector<Ret> rets = {}, uint32_t camadas = 1);
    ~Muro() override;

    void trocar(std::vector<Ret> rets);
    const std::vector<Ret>& rets() const { return rets_; }
    uint32_t camadas;

    // Is there a wall in this rectangle of the world?
    static bool bloqueia(const Ret& mundo, uint32_t camadas = ~0U);

  private:
    friend class Corpo;
    static void perto(const Ret& mundo, uint32_t camadas, std::vector<Ret>& achados);
    std::vector<Ret> rets_;
    Ret limites_;
};

class Corpo : public Visual {
  public:
    Ret caixa{-8, -8, 16, 16};  // what hits the walls, around `posicao`
    uint32_t bate_em = 1;       // kinds of walls; 0 goes through all

    // Goes `passo` pixels as far as the walls let it. True when it met one.
    bool mover(Vec2 passo);
    // Steps out of the walls that it stands in. False when there is no free place near.
    bool sair_dos_muros();
};
