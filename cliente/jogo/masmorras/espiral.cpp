/*
 * Paints the whirlpool as two dark ellipses under four spiral arms, worked out from the stage's
 * clock at each drawing, so it keeps no state.
 */
#include "cliente/jogo/masmorras/espiral.h"

#include <cmath>

#include "motor/palco/palco.h"
#include "motor/palco/pintor.h"

// In squares, like all pictures of this world; seen from above at a slant.
void Espiral::desenhar(Pintor& p) {
    constexpr int BRACOS = 4, PASSOS = 65;
    constexpr double RAIO = 78, TRACO = 6, ACHATADA = 0.62, VOLTAS = 0.75, POR_S = 0.35;
    constexpr Cor CLARA = "#bfe9f7", ESCURA = "#2c6f9e", FUNDO = "#0d2238";
    const double gira = palco().tempo() * POR_S * 2 * PI;
    p.elipse({}, {RAIO, RAIO * ACHATADA}, FUNDO.com_alfa(0.55));
    p.elipse({}, {RAIO * 0.55, RAIO * 0.55 * ACHATADA}, FUNDO.com_alfa(0.8));
    for (int b = 0; b < BRACOS; ++b)
        for (int i = 0; i < PASSOS; ++i) {
            // An arm lags further behind towards the rim, by nearly three quarters of a turn.
            const double t = static_cast<double>(i) / PASSOS, r = RAIO * (0.12 + 0.88 * t),
                         a = gira + 2 * PI * b / BRACOS - t * VOLTAS * 2 * PI;
            // Snapped to a grid of 6: 20 becomes 18.
            const Vec2 onde = (Vec2(std::cos(a), std::sin(a) * ACHATADA) * r / TRACO).arredondado() * TRACO;
            p.ret(Ret::ao_redor(onde, {TRACO, TRACO}), misturar(CLARA, ESCURA, t));
        }
}
