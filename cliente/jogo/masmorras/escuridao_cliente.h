// Still to be built; until then it changes nothing and forbids nothing.
//
// EscuridaoCliente is where only light counts.
#pragma once

#include "cliente/jogo/monstros/mob.h"
#include "motor/palco/no.h"

class Jogo;

class EscuridaoCliente : public No {
  public:
    explicit EscuridaoCliente(Jogo& jogo) : jogo_(jogo) {}

    void entrou() {}
    void sair() {}
    bool bloqueia(Alvo /*m*/) { return {}; }
    bool vendedor_perto() const { return {}; }
    void loja() {}
    void eclipse(const Valor& /*e*/) {}
    bool eclipse_ativo() const { return {}; }

  private:
    Jogo& jogo_;
};
