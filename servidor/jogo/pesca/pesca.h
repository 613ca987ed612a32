// Still to be built; until then it changes nothing and forbids nothing.
//
// Pesca is the line in the water: cast and catch, judged by the server.
#pragma once

#include "servidor/rede/conexao.h"

class Servidor;

class Pesca {
  public:
    explicit Pesca(Servidor& s) : s_(s) {}

  private:
    Servidor& s_;
};
