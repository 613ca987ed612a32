// MarcaDeMapa is something that a room wants to see on both maps.
#pragma once

#include <string>

#include "motor/palco/geometria.h"

struct MarcaDeMapa {
    Vec2 tile;
    std::string nome, glifo = "M";
    Cor cor = "#b36bff";
    bool na_beira = true;  // beyond the edge of the minimap it stays at the edge
};
