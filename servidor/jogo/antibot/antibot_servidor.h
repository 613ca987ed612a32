// Still to be built; until then it changes nothing and forbids nothing.
//
// AntiBotServidor asks somebody who farms, every hour or so, to prove that he is a person.
#pragma once

#include <optional>
#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

class AntiBotServidor {
  public:
    explicit AntiBotServidor(Servidor& s) : s_(s) {}

    // Nothing: go on. Else the answer instead: the guard `humano` asks before work that pays.
    std::optional<Valor> conferir(const Conexao::Ref& /*cx*/, const std::string& /*tipo*/) { return {}; }
    void tick() {}  // each second

  private:
    Servidor& s_;
};
