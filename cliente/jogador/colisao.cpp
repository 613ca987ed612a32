/*
 * Keeps round bodies apart by bending a velocity instead of moving anybody. Overlaps with the
 * given circles are summed into a push, the push joins the velocity under two limits, and whatever
 * still leads into a circle is then taken out. Nothing is kept between calls; switches and
 * strengths come from RegrasColisao.
 */
#include "cliente/jogador/colisao.h"

#include "comum/regras/monstros/regras_colisao.h"

#include <cmath>

namespace {

constexpr double MESMO_PONTO = 0.5;  // closer than this there is no direction from one to the other

// Two on the very same point part to their sides, or in a direction that both work out alike.
Vec2 para_fora(const Circulo& c, Vec2 pos, double d) {
    if (d > MESMO_PONTO) return (pos - c.centro) / d;
    if (c.lado != 0) return {static_cast<double>(c.lado), 0};
    return Vec2::do_angulo(std::fmod(c.centro.x * 7 + c.centro.y * 13, 628) / 100);
}

}  // namespace

Vec2 ColisaoMacia::empurrao(Vec2 pos, double r, std::span<const Circulo> circulos, bool com_monstros) {
    Vec2 soma;
    if (!RegrasColisao::agora().ativo) return soma;
    for (const Circulo& c : circulos) {
        if (c.monstro && !com_monstros) continue;
        const double d = pos.distancia(c.centro), dentro = r + c.raio - d;
        if (dentro > 0) soma += para_fora(c, pos, d) * dentro;
    }
    return soma;
}

Vec2 ColisaoMacia::aplicar(Vec2 vel, Vec2 emp, double vel_max) {
    if (emp.nulo()) return vel;
    const RegrasColisao& c = RegrasColisao::agora();
    const Vec2 nova = vel + (emp * c.ganho).limitado(c.empurrao_max);
    return vel_max > 0 ? nova.limitado(vel_max) : nova;
}

Vec2 ColisaoMacia::antecipa(Vec2 vel, Vec2 pos, double r, std::span<const Circulo> circulos, double dt) {
    const RegrasColisao& regras = RegrasColisao::agora();
    if (!regras.ativo || !regras.antecipar || dt <= 0) return vel;
    dt = std::min(dt, 0.5);
    for (const Circulo& c : circulos) {
        const double d = pos.distancia(c.centro);
        if (d < MESMO_PONTO || d > r + c.raio + vel.comprimento() * dt) continue;
        const Vec2 para_la = (c.centro - pos) / d;
        // The approach may use up no more than the free gap in this step. With radii 6 and 6,
        // distance 15 and dt 0.1, the gap of 3 allows 30 a second, so 110 of 140 straight ahead
        // are removed. Sideways speed stays.
        const double chega = vel.escalar(para_la), livre = std::max(0.0, d - (r + c.raio)) / dt;
        if (chega > 0 && chega > livre) vel = vel - para_la * (chega - livre);
    }
    return vel;
}
