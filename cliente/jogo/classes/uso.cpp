#include "cliente/jogo/classes/uso.h"

#include <cmath>

bool Mira::contem(Vec2 p) const {
    const Vec2 v = p - onde, rumo = Vec2::do_angulo(ang);
    if (longe <= 0) return v.comprimento() <= raio;
    const double adiante = v.escalar(rumo), ao_lado = std::abs(v.x * rumo.y - v.y * rumo.x);
    if (cone > 0)
        return v.comprimento() >= 1 && v.comprimento() <= longe && std::atan2(ao_lado, adiante) <= cone;
    return adiante >= 0 && adiante <= longe && ao_lado <= meia;
}
