// Still to be built; until then it changes nothing and forbids nothing.
//
// PetsOutros is the companions of others.
#pragma once

#include <string>
#include <string_view>

#include "motor/palco/no.h"
#include "motor/valores/valor.h"

class Jogo;

class PetsOutros : public No {
  public:
    explicit PetsOutros(Jogo& jogo) : jogo_(jogo) {}

    void receber(const Valor& /*p*/, std::string_view /*de*/) {}

  private:
    Jogo& jogo_;
};
