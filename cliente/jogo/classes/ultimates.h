// Still to be built; until then it changes nothing and forbids nothing.
//
// UltimatesCliente is the third class's great moment: charge, veil, banner and what follows.
#pragma once

#include "cliente/jogo/combate/na_luta.h"
#include "motor/palco/no.h"

class Jogo;

class UltimatesCliente : public No, public NaLuta {
  public:
    explicit UltimatesCliente(Jogo& jogo) : jogo_(jogo) {}

    void usar() {}

  private:
    Jogo& jogo_;
};
