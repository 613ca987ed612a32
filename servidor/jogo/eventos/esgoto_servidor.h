// Still to be built; until then it changes nothing and forbids nothing.
//
// EsgotoServidor is a merchant who shows up in some sewer, sells what is forbidden, and is gone.
#pragma once

#include "servidor/rede/conexao.h"
#include "servidor/rede/resultado.h"

class Servidor;

class EsgotoServidor {
  public:
    explicit EsgotoServidor(Servidor& s) : s_(s) {}

    Valor comprar(const Conexao::Ref& /*cx*/, const Valor& /*m*/) {  // {ok, total}
        return recusa("O mercador não está aqui.");
    }

    void tick() {}  // each second
    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
