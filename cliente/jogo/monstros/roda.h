// Whoever strikes the hero from near is shown in a ring round him, so that nobody hides him or lies over
// another. The server knows only points; this is for the eye. The places right behind him and before his face
// stay free.
#pragma once

#include <span>
#include <vector>

#include "motor/palco/geometria.h"

// One place for each of them, in their order.
std::vector<Vec2> lugares_na_roda(Vec2 heroi, std::span<const Vec2> atacantes);
