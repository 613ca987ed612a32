// The two lengths of the game, in pixels: whoever reckons in tiles or metres multiplies by one of them.
#pragma once

inline constexpr double TILE = 32;   // of the map: places, ways, sight
inline constexpr double METRO = 29;  // of skills and blows: reach, areas, leaps
