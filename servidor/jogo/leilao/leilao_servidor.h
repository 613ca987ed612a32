// Still to be built; until then it changes nothing and forbids nothing.
//
// LeilaoServidor sells goods of players at a fixed price. Nobody calls it.
#pragma once

#include "servidor/rede/conexao.h"

class Servidor;

class LeilaoServidor {
  public:
    explicit LeilaoServidor(Servidor& s) : s_(s) {}

  private:
    Servidor& s_;
};
