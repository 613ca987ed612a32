// Still to be built; until then it changes nothing and forbids nothing.
//
// ColetaServidor keeps what trees, rocks and herbs still hold, and the trunks that lightning struck.
#pragma once

#include "servidor/rede/conexao.h"

class Servidor;

class ColetaServidor {
  public:
    explicit ColetaServidor(Servidor& s) : s_(s) {}

  private:
    Servidor& s_;
};
