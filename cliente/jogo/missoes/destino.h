// Destino is a place to which the guide leads; Perto finds the nearest of several.
//
//   Perto perto(eu);
//   for (const Destino& d : todos)
//       if (perto.ganha(d.pe)) melhor = d;
#pragma once

#include <limits>
#include <string>

#include "cliente/jogo/monstros/mob.h"
#include "comum/medidas.h"
#include "motor/valores/vec2.h"

struct Destino {
    Vec2 pe;  // in pixels of the world
    std::string nome;
    Alvo mob = {};        // when it is a monster in sight
    bool pessoa = false;  // somebody stands there
    bool lugar = false;   // a place that the quest names, or a shoal inland
    bool planta = false;  // a tree, rock or plant in sight
    bool antes = false;   // to be gathered or hunted for what the quest asks for
};

// The first of equals wins.
class Perto {
  public:
    explicit Perto(Vec2 de) : de_(de) {}
    bool ganha(Vec2 pe) {
        const double d = pe.distancia(de_);
        if (d >= px) return false;
        px = d;
        return true;
    }
    double px = std::numeric_limits<double>::infinity();

  private:
    Vec2 de_;
};

inline Vec2 meio_do_tile(Vec2 tile) { return (tile.piso() + Vec2(0.5, 0.5)) * TILE; }
