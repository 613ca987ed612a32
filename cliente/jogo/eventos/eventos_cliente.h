// Still to be built; until then it changes nothing and forbids nothing.
//
// EventosCliente is arenas.
#pragma once

#include <string>
#include <string_view>

#include "motor/palco/no.h"

class Jogo;

class EventosCliente : public No {
  public:
    explicit EventosCliente(Jogo& jogo) : jogo_(jogo) {}

    bool no_campo() const { return {}; }
    bool inimigo(std::string_view /*jid*/) const { return {}; }

  private:
    Jogo& jogo_;
};
