// Still to be built; until then it changes nothing and forbids nothing.
//
// EscuridaoServidor is the dungeon where only light counts.
#pragma once

#include "servidor/rede/conexao.h"

class Servidor;

class EscuridaoServidor {
  public:
    explicit EscuridaoServidor(Servidor& s) : s_(s) {}

    // hits on it do not count
    bool apagado(const Conexao::Ref& /*cx*/, const Valor& /*alvo*/) { return {}; }
    Valor rodada() { return {}; }  // today's rounds
    bool boss_viva() { return {}; }
    void marcar_morto(const Valor& /*rodada*/) {}
    void iniciar_eclipse(double /*ini*/, double /*fim*/, const Valor& /*pontos*/, double /*raio*/) {}

    void tick() {}  // each second

  private:
    Servidor& s_;
};
