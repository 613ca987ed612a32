// What one can gather, by level band: ten ores, ten woods, ten herbs. Whoever sees one knows from afar what
// it gives.
#pragma once

#include "ferramentas/arte_mundo/arte/quadro.h"

namespace arte {

inline constexpr int NIVEIS[] = {1, 7, 13, 20, 26, 33, 40, 46, 53, 60};

// `faixa` 0 to 9, `forma` from 1.
Quadro veio(int faixa, int forma);
Quadro madeira_de_lei(int faixa, int forma);
Quadro erva_de_lei(int faixa, int forma);

}  // namespace arte
