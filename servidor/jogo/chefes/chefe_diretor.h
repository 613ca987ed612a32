// Still to be built; until then it changes nothing and forbids nothing.
//
// ChefeDiretor is the hand that moves a boss.
#pragma once

#include "servidor/rede/conexao.h"

class Servidor;

class ChefeDiretor {
  public:
    explicit ChefeDiretor(Servidor& s) : s_(s) {}

    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
