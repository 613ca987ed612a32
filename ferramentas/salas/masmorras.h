// A dungeon is drawn by hand as a plan, one sign a tile (table `masmorras`, key `planta`):
//
//   #  rock            E  where one comes in      a b c d  a monster of the list `bando`
//   .  floor           C  its lord                F V      campfire and seller of the darkness
//   G  gate
//
// Rock is at least two tiles thick from side to side and three from top to bottom, so that it has a top and a
// face.
#pragma once

#include "motor/valores/valor.h"

// The dungeon as the game reads it: walls, tiles, places, and the things of its list `enfeites` along the
// walls. `coisas` are the props of assets_catalog. Throws std::runtime_error when the plan lacks a place.
Valor assentar_masmorra(const Valor& escrita, const Valor& coisas);
