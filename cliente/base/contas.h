// One of the hero's statistics: as this game counts it or as the server does, whichever knows of more.
//
//   const double orcs = contou("best:Orc");
#pragma once

#include <algorithm>
#include <string_view>

#include "cliente/base/estado.h"

inline double contou(std::string_view conta) {
    return std::max(ficha()["stats"][conta].real(), ficha()["statsSrv"][conta].real());
}
