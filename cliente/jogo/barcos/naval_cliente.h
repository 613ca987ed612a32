// Still to be built; until then it changes nothing and forbids nothing.
//
// NavalCliente is the crew of somebody else's ship.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "motor/palco/geometria.h"
#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class Jogo;

class NavalCliente : public No {
  public:
    explicit NavalCliente(Jogo& jogo) : jogo_(jogo) {}

    Valor a_bordo;                              // {dono, donoNome, tipo, canhoes, posto}; null
    Valor perto() const { return {}; }          // {id, nome}
    void lugares(std::string /*dono*/ = "") {}  // its places
    void embarcar(std::string /*dono*/, std::string /*posto*/ = {}, int /*canhao*/ = -1) {}
    void posto(std::string /*qual*/, int /*canhao*/ = -1) {}
    Tarefa<void> desembarcar() { co_return; }
    Tarefa<void> largar() { co_return; }  // wherever the ship is
    Valor modo() const { return {}; }
    std::optional<Vec2> leme_remoto() const { return {}; }  // a helmsman's steering, 700 ms old at most

  private:
    Jogo& jogo_;
};
