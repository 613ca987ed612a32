// Still to be built; until then it changes nothing and forbids nothing.
//
// GuiaMissao is the way to the next deed.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "motor/palco/geometria.h"
#include "motor/palco/no.h"

class Jogo;

class GuiaMissao : public No {
  public:
    explicit GuiaMissao(Jogo& jogo) : jogo_(jogo) {}

    struct Rota {
        Vec2 alvo;  // in tiles
        std::string nome, glifo = "!";
        std::vector<Vec2> pontos = {};
        Cor cor;
        bool pessoa = false;  // shown also while the guide is off
    };
    std::vector<Rota> rotas() const { return {}; }

  private:
    Jogo& jogo_;
};
