// Still to be built; until then it changes nothing and forbids nothing.
//
// ChefeCliente is a boss as the server plays it.
#pragma once

#include <string>
#include <string_view>

#include "cliente/jogo/monstros/mob.h"
#include "motor/palco/geometria.h"
#include "motor/palco/no.h"

class Jogo;

class ChefeCliente : public No {
  public:
    explicit ChefeCliente(Jogo& jogo) : jogo_(jogo) {}

    void chamar(std::string /*id*/, Vec2 /*ponto*/, const Ret& /*arena*/) {}
    void sumir() {}
    bool lutando() const { return {}; }
    bool visao_lucida() { return {}; }              // false: this boss knows no such thing
    bool morte_especial(Alvo /*m*/) { return {}; }  // minions and illusions; true: nothing more happens

  private:
    Jogo& jogo_;
};
