// Still to be built; until then it changes nothing and forbids nothing.
//
// EsgotoCliente is the hidden merchant.
#pragma once

#include <vector>

#include "cliente/jogo/mapa/marcas.h"
#include "motor/palco/no.h"

class Jogo;

class EsgotoCliente : public No {
  public:
    explicit EsgotoCliente(Jogo& jogo) : jogo_(jogo) {}

    bool perto() const { return {}; }
    void entrar() {}
    void saiu() {}  // when his room is left
    std::vector<MarcaDeMapa> marcas() const { return {}; }

  private:
    Jogo& jogo_;
};
