// Still to be built; until then it changes nothing and forbids nothing.
//
// ServicosServidor is behind the counters of people: craft, smelt, improve, runes, bank and vaults,
// blessings, travel, trade packages. Nobody calls it.
#pragma once

#include "servidor/rede/conexao.h"

class Servidor;

class ServicosServidor {
  public:
    explicit ServicosServidor(Servidor& s) : s_(s) {}

  private:
    Servidor& s_;
};
