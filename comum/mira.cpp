/*
 * Tests a point against a disc or ring when there is no length, a cone when there is an opening,
 * and otherwise a straight band, each narrowed by beira.
 */
#include "comum/mira.h"

#include <algorithm>
#include <cmath>

bool Mira::contem(Vec2 p, double beira) const {
    const Vec2 v = p - onde, rumo = Vec2::do_angulo(ang);
    const double d = v.comprimento();
    if (longe <= 0) return d <= raio - beira && (livre <= 0 || d >= livre + beira);
    const double adiante = v.escalar(rumo), ao_lado = std::abs(v.x * rumo.y - v.y * rumo.x);
    // Sideways, beira spans about beira / d radians; d is at least 1 here, so the division holds.
    if (cone > 0)
        return d >= std::max(1.0, beira) && d <= longe - beira &&
               std::atan2(ao_lado, adiante) <= cone - beira / d;
    return adiante >= beira && adiante <= longe - beira && ao_lado <= meia - beira;
}
