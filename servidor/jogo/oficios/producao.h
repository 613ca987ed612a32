// Still to be built; until then it changes nothing and forbids nothing.
//
// Producao makes things of materials: workshops, the furnace, runes, and what is destroyed.
#pragma once

#include <array>

#include "servidor/jogo/oficios/atendimento.h"

class Servidor;

class Producao {
  public:
    explicit Producao(Servidor& s) : s_(s) {}

    static constexpr std::array<Servico<Producao>, 0> TIPOS{};  // becomes: Servico<Producao> TIPOS[] = {…}

  private:
    Servidor& s_;
};
