// Still to be built; until then it changes nothing and forbids nothing.
//
// ChaoServidor is packages and fish that a death or a sinking leaves behind. Nobody calls it.
#pragma once

#include "servidor/rede/conexao.h"

class Servidor;

class ChaoServidor {
  public:
    explicit ChaoServidor(Servidor& s) : s_(s) {}

    void entrou(const Conexao::Ref& /*cx*/) {}
    void limpar() {}  // each minute

  private:
    Servidor& s_;
};
