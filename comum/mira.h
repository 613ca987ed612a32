// Mira is a piece of the ground: what a skill is aimed at, or what a boss strikes. Pixels and radians.
#pragma once

#include "motor/valores/vec2.h"

struct Mira {
    Vec2 onde = {};                       // the middle of a disc; where a band or a cone begins
    double raio = 0;                      // … of the disc; …
    double livre = 0;                     // … nobody is struck so near its middle
    double ang = 0, longe = 0, meia = 0;  // length, half width
    double cone = 0;                      // half opening; 0: a straight band
    // Does it reach that point? `beira`: also when whoever stands there is seen so far off.
    bool contem(Vec2 p, double beira = 0) const;
};
