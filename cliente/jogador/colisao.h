// ColisaoMacia is how bodies make room for each other: nobody walks into anybody, and who stands too close
// is gently pushed away. Walls are another matter (Corpo, in the stage).
//
//   vel = ColisaoMacia::aplicar(vel, ColisaoMacia::empurrao(centro, r, circulos, false), 140);
//   vel = ColisaoMacia::antecipa(vel, centro, r, circulos, dt);
#pragma once

#include <cstdint>
#include <span>

#include "motor/palco/geometria.h"

// A kind of wall (`Muro::camadas`): people of the map, whom one walks around instead of standing before them.
constexpr uint32_t PESSOA = 2;

struct Circulo {
    Vec2 centro;
    double raio = 0;
    int lado = 0;  // -1 or 1: where to, when two stand on the very same point
    bool monstro = false;
};

class ColisaoMacia {
  public:
    // Out of everything that overlaps a body.
    static Vec2 empurrao(Vec2 pos, double r, std::span<const Circulo> circulos, bool com_monstros);
    // The velocity under that push, no faster than `vel_max`.
    static Vec2 aplicar(Vec2 vel, Vec2 emp, double vel_max);
    // The velocity without the part that would lead into somebody within this frame.
    static Vec2 antecipa(Vec2 vel, Vec2 pos, double r, std::span<const Circulo> circulos, double dt);
};
