// Still to be built; until then it changes nothing and forbids nothing.
//
// EsgotoServidor is a merchant who shows up in some sewer, sells what is forbidden, and is gone.
#pragma once

#include "servidor/rede/conexao.h"

class Servidor;

class EsgotoServidor {
  public:
    explicit EsgotoServidor(Servidor& s) : s_(s) {}

    Valor comprar(const Conexao::Ref& /*cx*/, const Valor& /*m*/) { return {}; }  // {ok, total}

    void tick() {}  // each second
    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
