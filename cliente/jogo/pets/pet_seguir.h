// Still to be built; until then it changes nothing and forbids nothing.
//
// PetSeguir is how every companion keeps up with the hero.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "motor/palco/geometria.h"
#include "motor/palco/no.h"

class Jogo;

class PetSeguir : public No {
  public:
    explicit PetSeguir(Jogo& jogo) : jogo_(jogo) {}

    struct Seguidor {  // keep one for each companion
        bool andando = false;
        std::optional<Vec2> livre;
        double proximo = 0, vel_min = 0;
    };
    struct Rumo {
        Vec2 para;
        bool anda = false, parado = false;
        double vel = 1, vel_min = 0;
    };
    Rumo seguir(Seguidor& /*s*/, Vec2 /*onde*/, int /*vaga*/ = 0) { return {}; }
    static std::string virar(std::string_view /*dir*/, Vec2 /*passo*/) { return {}; }

  private:
    Jogo& jogo_;
};
