/*
 * Draws a star within a dashed ring that marks the spark's exact radius, until it releases itself.
 */
#include "cliente/jogo/masmorras/fagulha.h"

#include <cmath>

#include "comum/js.h"
#include "motor/palco/pintor.h"

void Fagulha::ao_quadro(double dt) {
    idade_ += dt;
    // The end goes by the clock and not by `idade_`, which only drives the movement.
    if (JS::agora() >= ate_) liberar();
}

void Fagulha::desenhar(Pintor& p) {
    constexpr Cor LUZ = "#ffe3a0";
    constexpr int PARTES = 24;
    // Every second part is left out, giving 12 dashes.
    for (int i = 0; i < PARTES; i += 2) {
        const double a = idade_ * 0.3 + 2 * PI * i / PARTES;
        p.arco({}, raio_, a, a + 2 * PI / PARTES, LUZ.com_alfa(0.85), 2);
    }
    const double k = 6 + std::sin(idade_ * 7);
    p.disco({}, 16, LUZ.com_alfa(0.5), LUZ.com_alfa(0));
    p.poligono({{0, -k - 3}, {2.5, -2.5}, {k, 0}, {2.5, 2.5}, {0, k + 3}, {-2.5, 2.5}, {-k, 0}, {-2.5, -2.5}},
               "#fffbe8");
}
