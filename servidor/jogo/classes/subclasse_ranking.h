// Still to be built; until then it changes nothing and forbids nothing.
//
// SubclasseRanking lets a hero choose what he becomes, and lists who is first.
#pragma once

#include "servidor/rede/conexao.h"

class Servidor;

class SubclasseRanking {
  public:
    explicit SubclasseRanking(Servidor& s) : s_(s) {}

    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
