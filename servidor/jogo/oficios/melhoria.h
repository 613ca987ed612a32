// Still to be built; until then it changes nothing and forbids nothing.
//
// Melhoria changes a piece that a hero has: +N, new lines, fusion, runes and enchantments.
#pragma once

#include <array>

#include "servidor/jogo/oficios/atendimento.h"

class Servidor;

class Melhoria {
  public:
    explicit Melhoria(Servidor& s) : s_(s) {}

    static constexpr std::array<Servico<Melhoria>, 0> TIPOS{};  // becomes: Servico<Melhoria> TIPOS[] = {…}

  private:
    Servidor& s_;
};
