// The four ways in which a body looks: "down", "left", "right" and "up", and the arrows that they are.
#pragma once

#include <cmath>
#include <string_view>

#include "motor/palco/geometria.h"

inline Vec2 seta_de(std::string_view dir) {
    return dir == "left" ? Vec2(-1, 0) : dir == "right" ? Vec2(1, 0) : dir == "up" ? Vec2(0, -1) : Vec2(0, 1);
}
// … and of an arrow the nearest of them.
inline const char* direcao_de(Vec2 v) {
    return std::abs(v.x) > std::abs(v.y) ? (v.x < 0 ? "left" : "right") : (v.y < 0 ? "up" : "down");
}
