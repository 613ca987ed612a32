// Still to be built; until then it changes nothing and forbids nothing.
//
// CombateCliente works out what the hero's hits do. Each gives the damage that landed, 0 for none.
//
//   if (jogo.combate->hit_mob(m, raw, {.magico = true, .cor = "#c58cf0"})) …
#pragma once

#include <functional>

#include "cliente/jogo/combate/golpe.h"

class Jogo;

class CombateCliente : public No {
  public:
    explicit CombateCliente(Jogo& jogo) : jogo_(jogo) {}

    // A hit with all that it depends on.
    double hit_mob(const Alvo& /*m*/, double /*raw*/, const Golpe& /*g*/ = {}) { return {}; }
    // One that ignores level, critical chance and the factors of the class.
    double dano_sem_desvio(const Alvo& /*m*/, double /*raw*/, Cor /*cor*/ = BRANCO) { return {}; }
    // Just that much: a blow thrown back.
    double dano_direto(const Alvo& /*m*/, double /*dano*/, Cor /*cor*/ = BRANCO) { return {}; }
    double mob_mdef(const Mob& /*m*/) const { return {}; }

    Valor AP() const { return {}; }        // the basic attack as the hero carries it, with his skin
    double vel_mult() const { return 1; }  // how fast he strikes, 1 to 4: his attack pictures follow
    // Flies a shot of that attack.
    void bolha(const Valor& /*ap*/, const Alvo& /*m*/, std::function<void()> /*ao_acertar*/,
               std::function<Vec2()> /*mao*/ = {}) {}

    Alvo auto_alvo;          // whom he strikes by himself
    Alvo ultimo_golpe_alvo;  // whom he hit last, clones aside
    double ultimo_golpe = 0;

  private:
    Jogo& jogo_;
};
