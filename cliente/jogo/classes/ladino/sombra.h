// Sombra is the shadow that a rogue leaves behind when he vanishes. Monsters that lose him turn on it, and
// their blows wear it down; it fights on as he would.
#pragma once

#include <functional>

#include "cliente/jogo/classes/companheiro.h"
#include "cliente/jogo/classes/uso.h"

class Sombra : public Companheiro {
  public:
    // `golpe_forte` does his own shadow strike, now and then.
    Sombra(Jogo& jogo, Efeito e, Vec2 onde, std::function<void(const Alvo&)> golpe_forte);

    void ferir(double dano);

    void golpear(const Alvo& m) override;
    void sumir(double ms = 300) override;
    void ao_quadro(double dt) override;
    void ao_sair() override;

  private:
    const Efeito e_;
    std::function<void(const Alvo&)> golpe_forte_;
    double hp_ = 0, max_ = 0, forte_em_ = 0;
};
