// Sketches of what happens outside the towns' windows.
#pragma once

#include "ferramentas/galeria/esbocos/esbocos.h"

// Where they take place, in tiles.
inline constexpr Vec2 EM_TERRA_VERMELHA{1503, 303};

void esboco_perigo(Hud& hud);
