// Still to be built; until then it changes nothing and forbids nothing.
//
// PassivasJogo is what the skills on the passive bar do by themselves.
#pragma once

#include "cliente/jogo/combate/na_luta.h"
#include "motor/palco/no.h"

class Jogo;

class PassivasJogo : public No, public NaLuta {
  public:
    explicit PassivasJogo(Jogo& jogo) : jogo_(jogo) {}

  private:
    Jogo& jogo_;
};
