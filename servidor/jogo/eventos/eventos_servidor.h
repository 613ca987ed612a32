// Still to be built; until then it changes nothing and forbids nothing.
//
// EventosServidor holds arena games at fixed hours.
#pragma once

#include <optional>

#include "servidor/rede/conexao.h"

class Servidor;

class EventosServidor {
  public:
    explicit EventosServidor(Servidor& s) : s_(s) {}

    // may a hit b? Nothing: no game has a say
    std::optional<bool> permite(const Conexao::Ref& /*a*/, const Conexao::Ref& /*b*/) { return {}; }
    // What his game is told of a death in a game, {evento, renascerSeg}; null: it was none. `por` may be
    // null.
    Valor morreu(const Conexao::Ref& /*cx*/, const Conexao::Ref& /*por*/) { return {}; }
    bool jogando(int64_t /*id*/) { return {}; }  // is not called to a jury

    void saiu(const Conexao::Ref& /*cx*/) {}
    void tick() {}  // each second
    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
