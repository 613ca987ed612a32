// Where in its region a monster lives: the families share the land in strips, the first one at its southern
// edge.
#pragma once

#include <string>

#include "motor/valores/valor.h"

// The family that lives in that row of tiles; "" where all of them do. `regiao` is a record of `regions`.
std::string familia_da_faixa(const Valor& regiao, double tile_y);
