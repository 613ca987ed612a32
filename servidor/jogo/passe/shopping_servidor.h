// Still to be built; until then it changes nothing and forbids nothing.
//
// ShoppingServidor is the shop for diamonds.
#pragma once

#include "servidor/rede/conexao.h"

class Servidor;

class ShoppingServidor {
  public:
    explicit ShoppingServidor(Servidor& s) : s_(s) {}

    int64_t saldo(int64_t /*conta*/) { return {}; }
    // inside the caller's transaction; false: undo it
    bool debitar(int64_t /*conta*/, int64_t /*n*/) { return {}; }
    bool creditar(int64_t /*conta*/, int64_t /*n*/) { return {}; }

  private:
    Servidor& s_;
};
