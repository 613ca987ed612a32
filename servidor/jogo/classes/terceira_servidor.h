// Still to be built; until then it changes nothing and forbids nothing.
//
// TerceiraServidor is the third class of a hero, with its aura and its ultimate.
#pragma once

#include "servidor/rede/conexao.h"

class Servidor;

class TerceiraServidor {
  public:
    explicit TerceiraServidor(Servidor& s) : s_(s) {}

    Valor pub(const Conexao::Ref& /*cx*/) { return {}; }  // {t3, aura} for his card, or null

  private:
    Servidor& s_;
};
