// Still to be built; until then it changes nothing and forbids nothing.
//
// PescaCliente is shoals, the line, and the fight with the fish.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/palco/geometria.h"
#include "motor/palco/no.h"
#include "motor/valores/valor.h"

class Jogo;

class PescaCliente : public No {
  public:
    explicit PescaCliente(Jogo& jogo) : jogo_(jogo) {}

    std::vector<Valor> lista() const { return {}; }  // shoals, with live place and phase
    std::string aqui() const { return {}; }          // "Pescar", "Jogar ração" or ""
    bool lancar_aqui() { return {}; }                // whichever is due
    void puxar() {}
    bool pescando() const { return {}; }
    std::optional<Vec2> mordeu() const { return {}; }  // the float, while a fish waits to be struck
    void fim() {}
    void racao_posicionar(std::string /*item*/) {}

  private:
    Jogo& jogo_;
};
