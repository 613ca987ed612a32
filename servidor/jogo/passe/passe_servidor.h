// Still to be built; until then it changes nothing and forbids nothing.
//
// PasseServidor is the season: missions, levels, prizes.
#pragma once

#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

class PasseServidor {
  public:
    explicit PasseServidor(Servidor& s) : s_(s) {}

    // inside a change of that character
    void ao_evento(int64_t /*id*/, const Valor& /*ch*/, const Valor& /*d*/) {}
    bool tem_beneficio(int64_t /*id*/, const std::string& /*bonus*/) { return {}; }  // claimed this season

    void esquecer() {}  // tables were published
    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
