// Where a picture is on its way: for `cada` of OpcoesDeFx.
//
//   fx("FRASCO", de, {.dur = 680, .cada = trajeto(de, para, 680, 130)});    // 130 px high
#pragma once

#include <algorithm>
#include <cmath>
#include <functional>

#include "motor/palco/visual.h"

inline std::function<void(Visual&, double)> trajeto(Vec2 de, Vec2 para, double ms, double arco = 0) {
    return [=](Visual& v, double t) {
        const double k = std::clamp(t / ms, 0.0, 1.0);
        v.posicao = de + (para - de) * k - Vec2(0, std::sin(PI * k) * arco);
    };
}

// … and of what falls: faster and faster.
inline std::function<void(Visual&, double)> queda(Vec2 de, Vec2 para, double ms) {
    return [=](Visual& v, double t) {
        const double k = std::clamp(t / ms, 0.0, 1.0);
        v.posicao = de + (para - de) * (k * k);
    };
}
