// Still to be built; until then it changes nothing and forbids nothing.
//
// CrimeCliente is jail, reports and juries; and the reminder that a farm's tax is due.
#pragma once

#include <string>
#include <string_view>

#include "motor/palco/no.h"

class Jogo;

class Coluna;

class CrimeCliente : public No {
  public:
    explicit CrimeCliente(Jogo& jogo) : jogo_(jogo) {}

    static bool preso() { return {}; }
    bool bloqueia_janela(std::string_view /*id*/) { return {}; }  // and says why
    bool bloqueia_chat(std::string_view /*canal*/, std::string_view /*texto*/) { return {}; }
    bool em_sessao() const { return {}; }
    void fila_do_juri(Coluna& /*em*/) {}

  private:
    Jogo& jogo_;
};
