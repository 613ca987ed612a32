// Still to be built; until then it changes nothing and forbids nothing.
//
// Pacotes is trade between towns: packages that are packed in one and paid for in another.
#pragma once

#include <array>

#include "servidor/jogo/oficios/atendimento.h"

class Servidor;

class Pacotes {
  public:
    explicit Pacotes(Servidor& s) : s_(s) {}

    static constexpr std::array<Servico<Pacotes>, 0> TIPOS{};  // becomes: Servico<Pacotes> TIPOS[] = {…}

  private:
    Servidor& s_;
};
