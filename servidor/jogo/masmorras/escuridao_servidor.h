// Still to be built; until then it changes nothing and forbids nothing.
//
// EscuridaoServidor is the dungeon where only light counts.
#pragma once

#include <vector>

#include "servidor/jogo/monstros/mob.h"

class Servidor;

class EscuridaoServidor {
  public:
    explicit EscuridaoServidor(Servidor& s) : s_(s) {}

    // Does it stand in the dark? Then hits on it do not count. Null means the boss.
    bool apagado(const MobRef& /*alvo*/) { return {}; }
    int64_t rodada() { return {}; }  // whose boss is there now; 0: it is away until the next one
    void marcar_morto(int64_t /*rodada*/) {}
    // Until then only these points give light.
    void iniciar_eclipse(double /*ini*/, double /*fim*/, const std::vector<PontoDeMob>& /*pontos*/,
                         double /*raio*/) {}

    void tick() {}  // each second

  private:
    Servidor& s_;
};
