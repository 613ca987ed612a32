/*
 * Draws things for yards and camps, from a washing line and a hammock to a campfire, a statue and
 * an open shaft. Each function starts an empty Quadro, paints from back to front so that later
 * shapes cover earlier ones, and ends by setting the foot point and the shadow; the fire, the
 * statue and the shaft also add a light. Nothing is kept between calls, and variety comes from the
 * argument alone, mostly by taking remainders of it to choose colours and sizes.
 */
#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/coisas.h"
#include "ferramentas/arte_mundo/arte/moldes.h"
#include "ferramentas/arte_mundo/arte/pedras.h"
#include "ferramentas/base/sorteio.h"

namespace arte {

namespace {

// Chosen by remainder of the seed. The washing line takes neighbours in this order, so its cloths
// differ in colour.
constexpr std::array<Escala, 5> PANOS = {ROSE, SEA, GOLD, SAND, VIOLET};

// How far a rope sags between two ends.
int curva_da_corda(int k, int n, int fundo) {
    // Half a sine wave: 0 at both ends and fundo in the middle. The .5 rounds to the nearest
    // point, which holds for k from 0 to n, where the sine is not negative. With n 36 and fundo 3,
    // k 9 gives 2.62 and so 2.
    return static_cast<int>(std::sin(3.141592653589793 * k / n) * fundo + .5);
}

}  // namespace

Quadro varal(int semente) {
    Quadro p(44, 30);
    for (int k : {1, 40}) poste(p, k, 4, 24);
    for (int x = 4; x < 40; ++x) p.ponto(x, 6 + curva_da_corda(x - 4, 36, 3), sand4);
    int x = 6;
    for (int k = 0; k < 4; ++k) {
        const Escala t = PANOS[(semente + k) % PANOS.size()];
        // Keeps the last cloth off the right post at x 40. With seed 1 the cloths are 7 wide and
        // start at 6, 15, 24 and 33, the last ending at 39; with seed 2 they are 8 wide and the
        // fourth, due at 36, is left out.
        if (x > 33) break;
        // y takes the sag under the middle of the cloth, one row below the rope there, so the top
        // edge stays level while the rope curves.
        const int w = 6 + (k * 3 + semente) % 3, h = 9 + (k * 5 + semente * 3) % 7,
                  y = 7 + curva_da_corda(x + w / 2 - 4, 36, 3);
        p.caixa(x, y, w, h, t[4]), p.caixa(x + w - 2, y + 1, 2, h - 1, t[3]),
            p.caixa(x, y + h - 1, w, 1, t[2]);
        if (k == 1)
            p.caixa(x - 2, y, w + 4, 4, t[4]), p.caixa(x - 2, y + 3, 2, 1, t[3]),
                p.caixa(x + w, y + 3, 2, 1, t[2]);  // a shirt
        p.ponto(x + 1, y - 1, wood5), p.ponto(x + w - 2, y - 1, wood5);
        x += w + 2;
    }
    p.pe = {22, 27};
    p.sombra = {2, 0, 21, 2};
    return p;
}

Quadro rede(int semente) {
    Quadro p(42, 26);
    const Escala t = PANOS[semente % PANOS.size()];
    for (int k : {1, 38}) poste(p, k, 2, 22);
    for (int x = 4; x < 38; ++x) {
        const int k = x - 4, y = 6 + curva_da_corda(k, 33, 9);
        // Four columns at each end are bare rope; the cloth fills the 26 between them.
        if (k < 4 || k > 29) {
            p.ponto(x, y, sand5);
            continue;
        }
        // The cloth thickens upwards from the rope's curve, from 2 rows at its ends to 6 in the
        // middle. At k 17 y is 15, so the cloth covers rows 11 to 16, with a light edge at 10 and
        // a dark one at 17. Stripes are four columns wide.
        const int alto = 2 + curva_da_corda(k - 4, 26, 4);
        p.caixa(x, y - alto + 2, 1, alto, t[k / 4 % 2 ? 4 : 3]), p.ponto(x, y - alto + 1, t[5]);
        p.ponto(x, y + 2, t[2]);
        if (k % 2) p.ponto(x, y + 3, sand4);
    }
    p.pe = {21, 23};
    p.sombra = {2, 0, 20, 2.4};
    return p;
}

Quadro lenha(int semente) {
    Quadro p(28, 18);
    for (int fila = 0; fila < 3; ++fila)
        for (int k = 0; k < 4 - (fila == 2); ++k) {
            // Rows go from the ground up, 5 points apart, and the middle one is set 2 to the right
            // so that its logs lie between the others. It would start logs at 7, 13, 19 and 25;
            // the check below drops the last, which would stick out past the log at 23.
            const int x = 5 + k * 6 + (fila % 2) * 3 - (fila == 1), y = 13 - fila * 5;
            if (x > 24) continue;
            p.elipse(x, y, 3, 3, wood2), p.elipse(x, y, 2.2, 2.2, (k + fila + semente) % 3 ? wood5 : wood6),
                p.ponto(x, y, wood3);
        }
    p.caixa(2, 16, 23, 1, wood1);
    p.pe = {14, 15};
    p.sombra = {2, 0, 13, 3};
    return p;
}

Quadro vaso(int semente) {
    Quadro p(16, 20);
    const std::array<Escala, 3> barro = {SKIN_A, SEA, SAND};
    // The seed must not be negative, as its remainder is an index here and for the flower.
    // Remainders by 3 and by 4 together give twelve different pots before they repeat.
    const Escala t = barro[semente % 3];
    constexpr std::array LARGURAS = {3, 4, 5, 5, 5, 5, 4, 4, 3};
    for (int y = 0; y < 9; ++y)
        for (int x = -LARGURAS[y]; x <= LARGURAS[y]; ++x) {
            // u runs from -1 at the left edge to 1 at the right whatever the row's width, so the
            // shading follows the belly of the pot. In the top row, 3 to each side, the seven
            // points take shades 4, 4, 3, 3, 2, 2 and 1.
            const double u = static_cast<double>(x) / LARGURAS[y];
            p.ponto(8 + x, 9 + y, t[u < -.5 ? 4 : u < .3 ? 3 : u < .75 ? 2 : 1]);
        }
    p.caixa(4, 8, 9, 2, t[4]), p.caixa(4, 10, 9, 1, t[1]), p.caixa(5, 8, 7, 1, wood1);
    const Cor flor = std::array<Cor, 4>{rose4, gold4, violet4, sand5}[semente % 4];
    // Leaves come first so that the flowers lie over them.
    for (auto [x, y] : {std::pair{4, 5}, {7, 3}, {10, 5}, {6, 6}, {9, 7}})
        p.caixa(x, y, 3, 2, grass3), p.ponto(x, y, grass5);
    for (auto [x, y] : {std::pair{4, 3}, {8, 1}, {11, 4}, {6, 5}})
        p.caixa(x, y, 2, 2, flor), p.ponto(x + 1, y + 1, flor - 1);
    p.pe = {8, 17};
    p.sombra = {2, 0, 7, 2.4};
    return p;
}

Quadro tenda(int semente) {
    Quadro p(48, 38);
    // The offset of 3 gives a tent other cloth than a hammock with the same seed.
    const Escala t = PANOS[(semente + 3) % PANOS.size()];
    const int cx = 23, topo = 4, chao = 33;
    for (int y = topo; y <= chao; ++y) {
        const double k = static_cast<double>(y - topo) / (chao - topo);
        // Half the width grows from 2 at the top to 22 on the ground. The power above 1 makes it
        // grow slowly at first, so the sides hang slightly hollow.
        const int meia = 2 + static_cast<int>(20 * std::pow(k, 1.15));
        for (int x = -meia; x <= meia; ++x) {
            // Seven strips, numbered 0 to 6, with the odd ones a shade darker. The .01 keeps the
            // rightmost point in strip 6; without it x equal to meia would give 7.
            const int gomo = static_cast<int>((x / (meia + .01) + 1) * 3.5);  // seams run up to the pole
            int c = x < -meia / 3 ? 4 : x < meia / 3 ? 3 : 2;
            if (gomo % 2) --c;
            if (y > chao - 2) c = 1;
            p.ponto(cx + x, y, t[c]);
        }
    }
    p.poligono({{1. * cx, 12}, {cx - 7., 1. * chao}, {cx + 7., 1. * chao}}, wood0);
    p.linha(cx, 12, cx - 7, chao, t[5]), p.linha(cx, 12, cx + 7, chao, t[1]);
    p.poligono({{cx + 1., 14}, {cx + 7., 1. * chao}, {cx + 10., 1. * chao}}, t[3]);
    p.caixa(cx, 0, 1, 6, wood4), p.caixa(cx + 1, 0, 5, 3, t[3]);
    for (int s : {-1, 1})
        p.linha(cx + s * 20, chao - 4, cx + s * 23, chao + 2, sand4),
            p.caixa(cx + s * 23, chao + 1, 1, 3, wood3);
    p.pe = {cx, chao};
    p.sombra = {3, 0, 23, 6};
    return p;
}

Quadro fogueira(int quadro) {
    Quadro p(26, 26);
    for (int k = 0; k < 9; ++k) {
        const double a = k * 6.2832 / 9;
        const int x = 13 + static_cast<int>(std::cos(a) * 9.5), y = 20 + static_cast<int>(std::sin(a) * 3.6);
        // Stones with a negative sine lie on the far side of the ring and must be painted before
        // the logs and flames. The loop near the end adds the near ones, over the fire's foot.
        if (std::sin(a) < 0) p.elipse(x, y, 2, 1.6, stone3), p.ponto(x - 1, y - 1, stone5);
    }
    p.linha(6, 21, 18, 16, wood3, 2), p.linha(20, 21, 8, 16, wood2, 2), p.linha(6, 20, 17, 15, wood4);
    // Four frames that go out, back, to the other side and back, so frame 3 runs smoothly into
    // frame 0. The frame number must not be negative.
    const int dx = std::array{0, 1, 0, -1}[quadro % 4], alto = std::array{0, 1, 0, -1}[quadro % 4];
    auto chama = [&](int x, int base, int h, int meia, Cor c) {
        for (int y = 0; y < h; ++y) {
            const double k = static_cast<double>(y) / h;
            // A flame is widest about halfway up and narrows to its tip. The sway grows with
            // height, so the base stays on the logs while the tip of a tall flame moves by 2
            // points.
            const int w = static_cast<int>(meia * std::sin(std::pow(1 - k, .75) * 2.6) + .6),
                      passo = static_cast<int>(dx * k * 2.2);
            p.caixa(x - w + passo, base - y, 2 * w + 1, 1, c);
        }
    };
    // From the outermost flame to the core, each smaller than the one before. Only the two outer
    // ones change height with the frame.
    chama(13, 19, 15 + alto, 6, ember2), chama(13, 19, 12 + alto, 5, ember3), chama(13, 19, 9, 3, ember5),
        chama(13, 18, 5, 1, ember6);
    p.ponto(9 + dx, 6, ember4), p.ponto(17 - dx, 4 + quadro % 2, ember5);
    for (int k = 0; k < 9; ++k) {
        const double a = k * 6.2832 / 9;
        const int x = 13 + static_cast<int>(std::cos(a) * 9.5), y = 20 + static_cast<int>(std::sin(a) * 3.6);
        if (std::sin(a) >= 0)
            p.elipse(x, y, 2, 1.6, stone3), p.elipse(x - .5, y - .6, 1.4, 1, stone4),
                p.ponto(x - 1, y - 1, stone5);
    }
    p.brilhos.push_back({13, 14, 22});
    p.pe = {13, 22};
    p.sombra = {1, 0, 12, 4};
    return p;
}

Quadro ossada(int forma) {
    Quadro p(30, 20);
    const Cor a = sand5, b = sand4, c = sand2;
    // forma 1 is a skull alone, in the middle and with horns; forma 2 is ribs alone; other values
    // give ribs with a hornless skull at their right end.
    if (forma != 1) {  // ribs that stand in the ground
        for (int k = 0; k < 4; ++k) {
            // The ribs are 9, 11, 9 and 7 high. The tallest leans 0, 0, 1, 1 and then 2 points to
            // the right as it rises.
            const int x = 5 + k * 5, h = 11 - std::abs(k - 1) * 2;
            for (int y = 0; y < h; ++y) {
                const int dx = static_cast<int>(3 * std::sin(static_cast<double>(y) / h * 2.4));
                p.ponto(x + dx, 16 - y, a), p.ponto(x + dx + 1, 16 - y, y % 3 ? b : c);
            }
        }
        p.caixa(3, 16, 21, 2, b), p.caixa(3, 16, 21, 1, a), p.caixa(4, 18, 19, 1, c);
    }
    if (forma != 2) {  // a skull with horns
        const int x = forma == 1 ? 15 : 25, y = 11;
        p.elipse(x, y, 4, 4, a), p.elipse(x + 1, y + 1, 3, 3, b), p.caixa(x - 2, y + 3, 5, 4, b),
            p.caixa(x - 2, y + 3, 2, 3, a);
        p.caixa(x - 2, y, 2, 2, wood0), p.caixa(x + 1, y, 2, 2, wood0), p.ponto(x, y + 3, wood1),
            p.ponto(x - 1, y + 6, c), p.ponto(x + 1, y + 6, c);
        if (forma == 1)
            for (int s : {-1, 1})
                p.linha(x + s * 4, y - 1, x + s * 8, y - 3, b, 2),
                    p.linha(x + s * 8, y - 3, x + s * 9, y - 7, a);
    }
    p.pe = {14, 17};
    p.sombra = {2, 0, 13, 2.4};
    return p;
}

Quadro mastro(Povo povo) {
    Quadro p(20, 50);
    p.caixa(5, 44, 9, 3, de<Cor>(povo, stone3, sand2, stone2)),
        p.caixa(5, 44, 9, 1, de<Cor>(povo, stone5, sand5, snow5));
    poste(p, 8, 3, 41, 3);
    p.caixa(2, 6, 16, 2, wood4), p.caixa(2, 6, 16, 1, wood5), p.caixa(8, 1, 3, 3, gold4),
        p.ponto(8, 1, gold5);
    const Escala t = pano_do_povo(povo);
    for (int y = 0; y < 26; ++y)
        for (int x = 0; x < 13; ++x) {
            // Cuts a notch into the lower edge that widens downwards by 1, 3, 5 and 7 points,
            // centred on column 6 of the 13.
            if (y > 21 && std::abs(x - 6) < y - 21) continue;
            p.ponto(3 + x, 8 + y, t[x < 3 ? 4 : x < 9 ? 3 : 2]);
        }
    p.caixa(3, 8, 13, 1, t[2]), p.caixa(3, 27, 13, 1, gold4);
    p.poligono({{9, 12}, {12, 17}, {9, 22}, {6, 17}}, gold4),
        p.poligono({{9, 14}, {10, 17}, {9, 20}, {8, 17}}, gold5);
    p.pe = {9, 45};
    p.sombra = {2, 0, 7, 2.4};
    return p;
}

// A figure that holds up a lamp; in the north it has a book, in the east a pair of scales.
Quadro estatua(Povo povo) {
    Quadro p(32, 62);
    const Escala t = povo == Povo::rerez ? SAND : STONE;
    // The shade that g counts from. Offsets run from -3 to 1, so b may not go below 3, or g(-3)
    // would fall before the start of the scale.
    const int b = povo == Povo::vyrthen ? 3 : 4;
    auto g = [&](int i) { return t[b + i]; };
    p.caixa(4, 48, 24, 9, g(-1)), p.caixa(4, 48, 3, 9, g(1)), p.caixa(25, 48, 3, 9, g(-2)),
        p.caixa(2, 45, 28, 4, g(0));
    p.caixa(2, 45, 28, 1, g(1)), p.caixa(2, 56, 28, 3, g(0)), p.caixa(2, 58, 28, 1, g(-3)),
        p.caixa(10, 51, 12, 3, g(-2));
    for (int y = 22; y < 45; ++y) {  // a coat that widens to the ground
        // Half the width goes from 4 at the shoulders to 7 at the hem.
        const int meia = 4 + (y - 22) / 6;
        for (int x = -meia; x <= meia; ++x)
            p.ponto(15 + x, y, g(x < -meia / 2 ? 1 : x < meia / 3 ? 0 : x < meia - 1 ? -1 : -2));
        if (y > 28) p.ponto(15 + (y - 28) / 8, y, g(-2)), p.ponto(12 - (y - 28) / 9, y, g(-1));
    }
    p.elipse(15, 17, 4.5, 5, g(0)), p.elipse(14, 16, 3, 3.6, g(1)), p.caixa(18, 16, 2, 5, g(-1)),
        p.caixa(10, 11, 11, 3, g(0)), p.caixa(12, 9, 7, 3, g(1)), p.caixa(10, 14, 11, 1, g(-2));
    p.linha(19, 24, 25, 12, g(0), 3), p.linha(19, 24, 25, 12, g(1)), p.caixa(24, 5, 6, 8, g(-2)),
        p.caixa(25, 6, 4, 6, gold4), p.caixa(25, 6, 2, 3, gold5), p.caixa(25, 3, 4, 2, g(0));
    p.brilhos.push_back({27, 9, 10});
    // Painted last, so that what the figure carries lies over the coat. The snow5 row replaces the
    // light top edge of the plinth. Any other people gets an arm that hangs down with a hand at
    // its end.
    if (povo == Povo::vyrthen)
        p.caixa(6, 27, 7, 8, g(1)), p.caixa(6, 27, 1, 8, g(-2)), p.caixa(8, 29, 4, 1, g(-1)),
            p.caixa(8, 31, 4, 1, g(-1)), p.caixa(2, 45, 28, 1, snow5);
    else if (povo == Povo::rerez)
        p.caixa(4, 26, 9, 1, g(-2)), p.caixa(4, 27, 1, 4, g(-1)), p.caixa(12, 27, 1, 4, g(-1)),
            p.caixa(2, 31, 5, 2, gold3), p.caixa(10, 31, 5, 2, gold3), p.caixa(8, 24, 1, 8, g(-1));
    else
        p.linha(11, 24, 7, 34, g(1), 3), p.caixa(6, 33, 4, 3, g(0));
    p.pe = {16, 56};
    p.sombra = {4, 0, 16, 5};
    return p;
}

Quadro bueiro() {
    Quadro p(34, 36);
    p.elipse(16.5, 26, 16, 7, stone1), p.elipse(16.5, 25, 16, 7, stone3), p.elipse(16, 24.6, 14.6, 6, stone4),
        p.elipse(16.5, 25.4, 12.4, 5, ink0);
    for (int k = 0; k < 11; ++k) {  // the stones of the rim
        const double a = k * 6.2832 / 11;
        // Points on a flatter ellipse, 14 by 6, just inside the rim's outer edge.
        p.ponto(16 + static_cast<int>(std::cos(a) * 14), 25 + static_cast<int>(std::sin(a) * 6), stone2);
    }
    // The lid leans behind it; a ladder comes up, and a little green light with it.
    p.elipse(16, 11, 13, 9.5, stone1), p.elipse(16, 10, 12.4, 9, ink4), p.elipse(15, 9, 10.4, 7.4, ink5),
        p.elipse(16, 10, 9, 6, ink4);
    for (int x = 9; x < 24; x += 4) p.caixa(x, 6, 2, 8, ink2), p.caixa(x, 6, 1, 8, ink3);
    p.caixa(0, 19, 0, 0, nada);
    // The glow goes into the dark opening first, then the ladder's sides, then the rungs across
    // them. All this follows the lid, whose lowest rows reach the top of the ladder and would
    // cover it.
    p.elipse(16.5, 26, 8, 2.6, teal1), p.caixa(12, 20, 2, 9, wood4), p.caixa(20, 20, 2, 9, wood3);
    for (int y : {21, 24, 27}) p.caixa(13, y, 8, 1, wood5);
    p.brilhos.push_back({16, 24, 9});
    p.pe = {17, 31};
    p.sombra = {2, 0, 17, 4};
    return p;
}

}  // namespace arte
