// Still to be built.
//
// Sala is a room behind a door: its walls, its things and the people in it, with coordinates of its own.
#pragma once

#include "motor/palco/visual.h"

class Sala : public Visual {
  public:
    Valor def;
    Visual *pecas = nullptr, *nomes = nullptr;  // things and figures, and what is written above them
};
