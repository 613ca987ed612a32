// Dungeons: one sheet of tiles each, and the doors by which one gets in.
#pragma once

#include <string_view>
#include <vector>

#include "ferramentas/arte_mundo/arte/quadro.h"

namespace arte {

// The dungeons' ids, in the order of the table `masmorras`.
const std::vector<std::string_view>& masmorras();

// 14 cells a row. Row 0: floor, bare to marked. Rows 1 to 4 like a cliff's sheet: wall, and under each cell
// what hangs into the tile below, twice. Row 5: 0-2 the top of a wall, 3-6 what flows there (moving), 7-8
// gate, 9-10 gate open, 11 rubble, 12 steps, 13 grating.
Quadro folha_da_masmorra(std::string_view id);

enum class Entrada { luz, vento, mar };
inline constexpr int QUADROS_DA_ENTRADA = 6;
Quadro entrada_da_masmorra(Entrada tipo, int quadro);  // 64 x 60

}  // namespace arte
