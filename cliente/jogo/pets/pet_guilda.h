// Still to be built; until then it changes nothing and forbids nothing.
//
// PetGuilda is a guild's companion.
#pragma once

#include <string>
#include <string_view>

#include "motor/palco/no.h"

class Jogo;

class Ator;

class PetGuilda : public No {
  public:
    explicit PetGuilda(Jogo& jogo) : jogo_(jogo) {}

    void usar(std::string /*item*/) {}
    Ator* ator() const { return {}; }

  private:
    Jogo& jogo_;
};
