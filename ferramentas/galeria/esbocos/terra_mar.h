// Sketches of all that happens outside the towns' windows: bosses, farms, ships and carts.
#pragma once

#include "ferramentas/galeria/esbocos/esbocos.h"

// Where they take place, in tiles.
inline constexpr Vec2 NA_ROCA{457, 1317}, NO_CAIS{844.5, 1141}, NO_MAR{866, 1154}, NA_ESTRADA{842.6, 1128},
    EM_TERRA_VERMELHA{1503, 303};

void esboco_barco(Hud& hud);
void esboco_estaleiro(Hud& hud);
void esboco_lugares(Hud& hud);
void esboco_navegando(Hud& hud);
void esboco_canhao(Hud& hud);
void esboco_perigo(Hud& hud);
