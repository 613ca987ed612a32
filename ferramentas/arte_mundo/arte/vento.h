// Vento makes still pictures move: plants lean in a gust, cloth swings, chimneys smoke. Everything keeps its
// foot and its size, so that the pictures can take turns in one place.
#pragma once

#include "ferramentas/arte_mundo/arte/quadro.h"

namespace arte {

enum class Macio : uint8_t { nada, planta, pano };

// A gust in pictures 1 to 3: it takes hold, bends, lets go. Picture 0 is `q` itself.
inline constexpr int FASES_DO_VENTO = 4;
Quadro ao_vento(const Quadro& q, Macio como, int fase);

// The smoke of one chimney; its foot point lies on the chimney's mouth.
inline constexpr int FASES_DA_FUMACA = 8;
Quadro fumaca(int fase);

}  // namespace arte
