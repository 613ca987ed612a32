// Still to be built; until then it changes nothing and forbids nothing.
//
// TeleUniversal is home from anywhere; and who stands on water without a boat drowns.
#pragma once

#include "motor/palco/no.h"

class Jogo;

class TeleUniversal : public No {
  public:
    explicit TeleUniversal(Jogo& jogo) : jogo_(jogo) {}

    void usar() {}
    void cancelar() {}

  private:
    Jogo& jogo_;
};
