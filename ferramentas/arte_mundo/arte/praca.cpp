// What one town has and no other: its trade, its pride or its excuse, set up where everybody passes.
#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/coisas.h"
#include "ferramentas/arte_mundo/arte/moldes.h"
#include "ferramentas/arte_mundo/arte/pedras.h"
#include "ferramentas/arte_mundo/arte/plantas.h"
#include "ferramentas/arte_mundo/arte/receitas.h"
#include "ferramentas/base/sorteio.h"

namespace arte {

namespace {

// Cloth colours shared by the parasol, the hives, the fig tree's ribbons, the pinwheel and the
// flower arch. Their order decides which version gets which colour. Hives, ribbons and arch wrap
// the index with % 5; the parasol uses n - 1 and the pinwheel 0 to 3, so the table can't shrink
// without touching those two.
constexpr std::array<Escala, 5> PANOS = {ROSE, SEA, GOLD, TEAL, VIOLET};

// Paints a flame row by row from `chao` upward, centred on `x`, and leaves its own light in
// `brilhos`, so a caller needs no other. It goes over what is already there: call it after the
// bowl or oven mouth it burns in.
void chama(Quadro& p, int x, int chao, int quadro) {
    // Sway and height go round in four frames: upright 9, right 10, upright 8, left 10. `quadro`
    // must not be negative, or the index leaves the arrays.
    const int dx = std::array{0, 1, 0, -1}[quadro % 4], h = std::array{9, 10, 8, 10}[quadro % 4];
    for (int y = 0; y < h; ++y) {
        const double k = static_cast<double>(y) / h;
        // The sine gives a narrow foot, a belly and a narrower tip: with h = 9, half-widths are 2
        // at y = 0, 4 at y = 4 and 2 at y = 8. `passo` truncates, so the lean shows from k of
        // about .56 up: with h = 10, row 5 gives .9, so 0, and row 6 gives 1.08, so 1.
        const int meia = static_cast<int>(4 * std::sin(std::pow(1 - k, .8) * 2.5) + .5),
                  passo = static_cast<int>(dx * k * 1.8);
        p.caixa(x - meia + passo, chao - y, 2 * meia + 1, 1, ember3);
        // The lighter heart is one pixel narrower on both sides and stops at 70 % of the height,
        // which leaves the tip and the rim dark.
        if (y < h * .7 && meia > 1) p.caixa(x - meia + 1 + passo, chao - y, 2 * meia - 1, 1, ember5);
    }
    p.caixa(x - 1, chao - 2, 2, 2, ember6), p.brilhos.push_back({x, chao - 4, 18});
}

// A round table in the shade of its parasol.
Quadro mesinha(int n) {
    Quadro p(40, 46);
    // `n` counts from 1: n - 1 must stay within the five cloths, which is why the recipe below
    // asks for five of these.
    const Escala t = PANOS[n - 1];
    p.caixa(19, 8, 2, 32, wood4), p.caixa(20, 8, 1, 32, wood2);
    // The table top goes over the pole, hiding it where it passes through; the last box of the
    // next line then brings the leg back in front of the rim.
    p.elipse(19.5, 34, 11, 4, wood2), p.elipse(19.5, 32.5, 11, 4, wood5), p.elipse(19, 32, 9.5, 3, sand5);
    p.caixa(13, 30, 3, 3, t[3]), p.caixa(23, 31, 4, 2, gold4), p.caixa(19, 36, 2, 6, wood3);
    for (int x : {2, 31})
        p.caixa(x, 35, 7, 3, wood5), p.caixa(x, 37, 7, 1, wood2), p.caixa(x + 1, 38, 1, 4, wood3),
            p.caixa(x + 5, 38, 1, 4, wood2);
    // The canopy is part of an ellipse. Dividing by 210 instead of 14 * 14 = 196 keeps the crown
    // blunt: row 0 gets a half-width of 4 where 196 would give 0, and row 14 reaches the full 18.
    for (int y = 0; y < 15; ++y) {
        const int meia = static_cast<int>(18 * std::sqrt(1 - (14. - y) * (14. - y) / 210));
        for (int x = -meia; x <= meia; ++x) {
            // Cuts the row into six gores, 0 to 5, by its own width, so the seams run together
            // towards the top. The .01 keeps the right end below 6: x = meia = 18 gives 5.998, so
            // 5. Odd gores are sand, even ones the cloth.
            const int gomo = static_cast<int>((x / (meia + .01) + 1) * 3);
            p.ponto(19 + x, 4 + y,
                    gomo % 2 ? (x < meia / 3 ? sand5 : sand4)
                             : t[x < -meia / 3  ? 4
                                 : x < meia / 2 ? 3
                                                : 2]);
        }
    }
    // The fringe hangs on row 19, just under the canopy's last row, 18. Two columns in six stay
    // empty, and the colour changes from one tuft to the next.
    for (int x = 2; x < 37; ++x)
        if (x % 6 > 1) p.ponto(x, 19, x / 6 % 2 ? sand3 : t[2]);
    p.caixa(19, 2, 2, 3, gold4);
    p.pe = {20, 41};
    p.sombra = {2, -1, 18, 5};
    return p;
}

// A stage under a round roof; somebody always tunes an instrument here.
Quadro coreto(int) {
    Quadro p(76, 84);
    // Four discs, the later ones higher and smaller, so that a strip of the one below stays
    // visible as the edge of a step. Keep the order from the ground up.
    p.elipse(37.5, 70, 35, 10, stone2), p.elipse(37.5, 66, 35, 10, stone4), p.elipse(37.5, 64, 34, 9, wood3),
        p.elipse(37.5, 63, 32, 8, wood5);
    for (int x = 10; x < 66; x += 7) p.caixa(x, 61, 1, 5, wood4);
    // The floor is an ellipse, whose front edge comes lower towards the middle; the two inner
    // posts are therefore given 43 and the outer ones 36.
    for (int x : {10, 26, 47, 63}) poste(p, x, 26, x == 10 || x == 63 ? 36 : 43, 3);
    for (int x = 12; x < 26; x += 3) p.caixa(x, 56, 1, 9, wood5);
    for (int x = 51; x < 64; x += 3) p.caixa(x, 56, 1, 9, wood5);
    p.caixa(11, 55, 16, 2, wood6), p.caixa(49, 55, 16, 2, wood6);
    p.elipse(33, 58, 3, 4, ember3), p.caixa(32, 48, 2, 8, wood3);  // a viola leans on its chair
    p.caixa(40, 56, 6, 2, wood4), p.caixa(40, 58, 1, 5, wood3), p.caixa(45, 58, 1, 5, wood3);
    // A cone of 24 rows from y = 6. The half-width grows from 4 to 4 + 23 * 33 / 23 = 37, so the
    // last row fills columns 0 to 74, the same 75 that the gold trim below runs along.
    for (int y = 0; y < 24; ++y) {
        const int meia = 4 + y * 33 / 23;
        for (int x = -meia; x <= meia; ++x) {
            // Times 3.5 gives seven gores, 0 to 6. An odd number makes both outer ones green and
            // puts a sand one in the middle.
            const int gomo = static_cast<int>((x / (meia + .01) + 1) * 3.5);
            p.ponto(37 + x, 6 + y,
                    gomo % 2 ? (x < meia / 3 ? sand5 : sand4)
                             : GRASS[x < -meia / 4  ? 5
                                     : x < meia / 2 ? 4
                                                    : 3]);
        }
    }
    // The trim takes rows 30 and 31, right under the roof's last row, 29. Blocks of five columns
    // alternate above, and a bright stud sits at every fifth column below.
    for (int x = 0; x < 75; ++x)
        p.ponto(x, 30, x / 5 % 2 ? gold4 : gold3), p.ponto(x, 31, x % 5 ? gold2 : gold4);
    p.elipse(37.5, 5, 3, 3, gold4), p.ponto(36, 4, gold5);
    p.pe = {38, 76};
    p.sombra = {4, -6, 37, 11};
    return p;
}

// The number is left unnamed: there is one version, but `coisa` takes a pointer to a function with
// an int, so the drawing must accept one.
Quadro sino(int) {
    Quadro p(36, 48);
    p.caixa(2, 42, 32, 4, stone3), p.caixa(2, 42, 32, 1, stone5), p.caixa(2, 45, 32, 1, stone1);
    for (int x : {4, 28}) poste(p, x, 6, 37, 4);
    p.caixa(1, 4, 34, 4, wood4), p.caixa(1, 4, 34, 1, wood6), p.caixa(1, 8, 34, 1, wood1);
    p.caixa(17, 8, 2, 4, ink4);
    for (int y = 0; y < 18; ++y) {
        // The outline is the sum of a shoulder and a lip: the half-width is 4 at the top, 6 from
        // row 2 to row 12, then one more per row up to 11 at row 17.
        const int meia = 4 + (y > 12 ? y - 12 : 0) + (y > 2 ? 2 : y);
        // Tones are steps counted from gold0, so the golds must stay consecutive. Row 15 takes one
        // off for a dark band above the lip; the darkest result is gold0 + 1, still a gold.
        for (int x = -meia; x <= meia; ++x)
            p.ponto(18 + x, 12 + y,
                    gold0 +
                        (x < -meia / 2  ? 4
                         : x < 0        ? 5
                         : x < meia / 2 ? 3
                                        : 2) -
                        (y == 15));
    }
    // Bell rows end at 29, so the clapper starts at 30 and the rope hangs from under it.
    p.caixa(16, 30, 4, 3, ink3), p.linha(18, 33, 22, 41, sand4);
    p.pe = {18, 44};
    p.sombra = {3, 0, 17, 3};
    return p;
}

// Boxes full of bees, each family under its own colour.
Quadro colmeia(int n) {
    Quadro p(22, 28);
    // Versions 1 to 4 take indexes 2, 3, 4 and 0: gold, teal, violet and rose.
    const Escala t = PANOS[(n + 1) % 5];
    for (int x : {3, 16}) p.caixa(x, 21, 3, 5, wood2);
    // Odd versions have three boxes, even ones two. They are stacked upwards, six pixels apart, at
    // y = 15, 9 and 3.
    for (int k = 0; k < 2 + n % 2; ++k) {
        const int y = 15 - k * 6;
        p.caixa(2, y, 18, 6, k % 2 ? sand4 : sand5), p.caixa(2, y, 2, 6, snow5), p.caixa(18, y, 2, 6, sand2),
            p.caixa(2, y + 5, 18, 1, sand2), p.caixa(8, y + 2, 6, 1, wood2);
    }
    // The lid is three pixels high and must rest on the top box: that box starts at 3 in a stack
    // of three, so the lid is at 0, and at 9 in a stack of two, so 6. Change it together with the
    // number of boxes.
    const int y = n % 2 ? 0 : 6;
    p.caixa(0, y, 22, 3, t[3]), p.caixa(0, y, 22, 1, t[4]), p.caixa(0, y + 3, 22, 1, t[1]);
    // One of the bees follows the lid with y + 5; the others keep their places whatever the height
    // of the stack.
    for (auto [x, b] : {std::pair{1, 12}, {20, 8}, {12, y + 5}, {17, 22}})
        p.ponto(x, b, gold5), p.ponto(x + 1, b, ink1);
    p.pe = {11, 25};
    p.sombra = {2, 0, 10, 2.4};
    return p;
}

Quadro relogio_de_sol(int) {
    Quadro p(56, 40);
    p.elipse(27.5, 26, 27, 12, stone2), p.elipse(27.5, 23, 27, 12, stone5),
        p.elipse(27.5, 23, 23, 9.6, sand5);
    // Twelve marks on an ellipse squashed like the dial itself, 19 by 7.6. Every third is taller
    // and ember, which gives four main ones.
    for (int k = 0; k < 12; ++k) {
        const double a = k * 3.141592653589793 / 6;
        p.caixa(27 + static_cast<int>(std::cos(a) * 19), 23 + static_cast<int>(std::sin(a) * 7.6), 2,
                k % 3 ? 1 : 2, k % 3 ? sand2 : ember3);
    }
    // The shadow is painted before the pointer, so the pointer's foot covers the place where the
    // two meet.
    p.poligono({{28, 23}, {47, 26}, {46, 28}}, sand3), p.poligono({{26, 24}, {29, 24}, {29, 2}}, gold3),
        p.linha(28, 3, 26, 23, gold5);
    p.pe = {28, 35};
    p.sombra = {3, -9, 28, 12};
    return p;
}

// Version 3 is a bollard; the others are a coil of rope, and version 2 adds a loose end to it.
Quadro corda(int n) {
    Quadro p(24, 18);
    if (n == 3) {  // a bollard that nobody will ever get free
        p.caixa(8, 4, 8, 13, ink3), p.caixa(8, 4, 2, 13, ink5), p.caixa(14, 4, 2, 13, ink2);
        p.elipse(11.5, 3.4, 6.4, 2.8, ink2), p.elipse(11.5, 2.8, 6.4, 2.4, ink4), p.caixa(8, 1, 5, 1, ink6);
        // Three turns, at y = 8, 11 and 14. The dark box is three high and the light one over it
        // two, so a dark line is left between one turn and the next.
        for (int y = 8; y < 16; y += 3)
            p.caixa(6, y, 12, 3, wood2), p.caixa(6, y, 12, 2, sand4), p.caixa(7, y, 6, 1, sand5);
        p.linha(17, 14, 22, 16, wood2, 2), p.linha(17, 13, 22, 15, sand4, 2);
    } else {
        // Rings go from the ground up, 3.4 pixels apart and with radii 10, 9 and 8. The order
        // matters: a higher ring covers the back of the one beneath.
        for (int k = 0; k < 3; ++k) {
            const double y = 13. - k * 3.4;
            p.elipse(11.5, y, 10 - k, 4, sand1), p.elipse(11.5, y - 1, 10 - k, 4, k % 2 ? sand3 : sand4);
            for (int x = 3 + k; x < 20 - k; x += 3) p.ponto(x, static_cast<int>(y) + 2, sand2);
        }
        // The dark hollow comes after the three rings, since it has to lie on top of the last one.
        p.elipse(11.5, 5.2, 4.6, 1.8, wood1);
        if (n == 2) p.linha(19, 12, 23, 15, sand4, 2);
    }
    p.pe = {12, 15};
    p.sombra = {2, 0, 10, 2.4};
    return p;
}

// Version 1 is the big heap, 24 rows high; version 2 is lower, with 17, and has a shovel stuck in
// it.
Quadro monte_de_sal(int n) {
    Quadro p(40, 30);
    const int h = n == 1 ? 24 : 17;
    for (int y = 0; y < h; ++y) {
        const double k = static_cast<double>(y) / h;
        // The row at the top has k = 0 and so a half-width of 0, a single pixel. The exponent .8
        // makes the sides bulge a little compared with a straight cone.
        const int meia = static_cast<int>((n == 1 ? 18 : 13) * std::pow(k, .8));
        for (int x = -meia; x <= meia; ++x) {
            // A fixed pattern of grains instead of a draw, so the heap comes out the same on each
            // run. Multiplying by x > 0 keeps them off the lit side; there they darken by one
            // tone, to snow2 at the lowest.
            const bool grao = (x * 7 + y * 5) % 11 == 0;
            p.ponto(19 + x, 28 - h + y,
                    (x < -meia / 4  ? snow5
                     : x < meia / 2 ? snow4
                                    : snow3) -
                        grao * (x > 0));
        }
    }
    if (n == 2) p.linha(24, 10, 30, 25, wood4, 2), p.caixa(28, 23, 6, 4, ink4), p.caixa(28, 23, 6, 1, ink6);
    p.pe = {20, 27};
    p.sombra = {3, 0, n == 1 ? 18. : 13., 3};
    return p;
}

// A shallow basin in which the sea is left to think it over.
Quadro tanque_de_sal(int n) {
    Quadro p(64, 40);
    p.caixa(0, 0, 64, 40, sand5), p.caixa(0, 38, 64, 2, sand2), p.caixa(62, 0, 2, 40, sand2);
    // Version 2 is the same basin with rose water; bottom, upper edge and glints all have to
    // change together.
    p.caixa(3, 3, 58, 33, n == 2 ? rose4 : sea5), p.caixa(3, 3, 58, 1, n == 2 ? rose3 : sea3);
    for (auto [x, y, w] : {std::array{8, 10, 14}, {36, 16, 18}, {14, 25, 10}, {44, 30, 10}})
        p.caixa(x, y, w, 1, n == 2 ? rose5 : sea6);
    // Salt crusts, spread without a draw. Multiples of three lie along the far edge, y = 5 to 8,
    // the rest at 32 or 33 along the near one. The furthest right is k = 7: x = 57 and width 4 end
    // at column 60, the last of the water.
    for (int k = 0; k < 14; ++k) {
        const int x = 4 + (k * 23) % 54, y = k % 3 ? 33 - k % 2 : 5 + k % 4;
        p.caixa(x, y, 3 + k % 3, 2, snow5);
    }
    p.pe = {32, 39};
    return p;
}

Quadro figueira(int) {
    Quadro p(124, 116);
    // A fixed seed: there is one fig tree, and it must come out the same each time it is drawn.
    Sorteio r(31);
    tronco(p, 62, 66, 111, 20, WOOD, 9);
    for (int s : {-1, 1})  // roots and ribbons, one for every promise
        p.linha(62 + s * 8, 104, 62 + s * 24, 111, wood3, 3),
            p.linha(62 + s * 8, 103, 62 + s * 22, 109, wood4);
    // Seven ribbons and five cloths, so the first two colours come again. They are painted before
    // the leaves, which then fall over them where the two meet.
    for (int k = 0; k < 7; ++k) p.caixa(54 + k * 3, 74 + (k * 5) % 12, 1, 9 + (k * 3) % 6, PANOS[k % 5][4]);
    std::vector<Tufo> tufos;
    // The rows are arrays of int; adding 0. further down turns them into double, since braces
    // refuse an int variable where `Tufo` holds a double. The last number is `luz`, -1 for the
    // clumps on the shaded right and underneath.
    for (auto [x, y, rx, ry, luz] : {std::array{62, 16, 28, 14, 0},
                                     {98, 36, 22, 16, -1},
                                     {26, 34, 24, 16, 0},
                                     {108, 58, 15, 12, -1},
                                     {15, 56, 15, 12, 0},
                                     {62, 34, 30, 18, 0},
                                     {86, 62, 24, 15, -1},
                                     {38, 60, 25, 15, 0},
                                     {62, 64, 24, 13, -1}})
        tufos.push_back({x + 0., y + 0., rx + 0., ry + 0., luz});
    folhagem(p, tufos, CAMPO, r, 3);
    // Figs go on after the leaves, or the crown would hide them. The multipliers scatter them over
    // x 14 to 109 and y 20 to 69 without touching the draw.
    for (int k = 0; k < 14; ++k) {
        const int x = 14 + (k * 37) % 96, y = 20 + (k * 29) % 50;
        p.caixa(x, y, 2, 3, violet3), p.ponto(x, y, violet4);
    }
    p.pe = {62, 110};
    p.sombra = {6, -4, 54, 18};
    return p;
}

Quadro catavento(int quadro) {
    Quadro p(28, 44);
    p.caixa(13, 12, 2, 30, wood4), p.caixa(14, 12, 1, 30, wood2);
    for (int k = 0; k < 4; ++k) {
        // A frame turns the blades by a quarter of 90 degrees. After four frames, the number in
        // the recipe, the outline falls on itself again and the loop closes.
        const double a = (k + quadro / 4.) * 3.141592653589793 / 2;
        const double cx = 13.5, cy = 13;
        // A point seen from the hub: `g` is the angle counted from the blade's own direction, `d`
        // the distance.
        auto em = [&](double g, double d) {
            return Ponto{cx + std::cos(a + g) * d, cy + std::sin(a + g) * d};
        };
        // The whole blade first, then a lighter and narrower piece over it along the same leading
        // edge, which reads as the fold in the paper.
        p.poligono({{cx, cy}, em(-.1, 12), em(.75, 10)}, PANOS[k][3]);
        p.poligono({{cx, cy}, em(-.1, 12), em(.3, 7)}, PANOS[k][4]);
    }
    p.elipse(13.5, 13, 2, 2, gold4);
    p.pe = {14, 41};
    p.sombra = {2, 0, 5, 2};
    return p;
}

// Shout into it and come back tomorrow for the answer.
Quadro corneta(int n) {
    Quadro p(50, 44);
    for (int x : {14, 26}) p.linha(20, 20, x, 41, wood3, 2);
    p.linha(20, 20, 19, 42, wood4, 2);
    for (int x = 4; x < 46; ++x) {
        // The half-width opens slowly and then fast: 2 at the mouthpiece, about 4.4 halfway and
        // over 12 at the bell. Below, `k * 4` lifts the axis by up to three pixels, so the horn
        // points slightly upwards.
        const double k = (x - 4) / 42., meia = 2 + 11 * std::pow(k, 2.2);
        for (int y = static_cast<int>(-meia); y <= static_cast<int>(meia); ++y) {
            // The place across the tube, from -1 to 1, so the bands of light widen along with the
            // horn.
            const double u = y / meia;
            p.ponto(x, 18 - static_cast<int>(k * 4) + y, gold0 + (u < -.5 ? 5 : u < .1 ? 4 : u < .6 ? 3 : 2));
        }
    }
    p.elipse(45, 14, 3, 13, gold2), p.elipse(45.5, 14, 2, 11, ink1), p.caixa(2, 16, 3, 4, gold5);
    p.pe = {20, 41};
    p.sombra = {6, -1, 20, 3};
    // Version 2 is the same horn pointing the other way; whatever is painted must come before this
    // line to be turned with it.
    return n == 2 ? p.espelhado() : p;
}

Quadro ancora(int n) {
    Quadro p(40, 46);
    const Escala t = n == 1 ? INK : SKIN_A;
    // Base tone of the anchor. The code reads from b - 1 to b + 2, so 3 to 6 in INK and 0 to 3 in
    // SKIN_A; a smaller `b` for SKIN_A would read before its start.
    const int b = n == 1 ? 4 : 1;
    p.caixa(18, 8, 4, 32, t[b]), p.caixa(18, 8, 1, 32, t[b + 2]), p.caixa(21, 8, 1, 32, t[b - 1]);
    p.elipse(19.5, 5, 5, 5, t[b]), p.elipse(19.5, 5, 2.6, 2.6, nada), p.caixa(8, 12, 24, 3, wood4),
        p.caixa(8, 12, 24, 1, wood6);
    // The arms are two arcs from the foot of the shank at (19, 40), ending at (34, 27) and (4,
    // 27). A step moves less than two pixels and the blocks are three wide, so no gap opens. The
    // left arm takes the lighter tone.
    for (int s : {-1, 1})
        for (int k = 0; k <= 16; ++k) {
            const double a = k * 1.45 / 16;
            const int x = 19 + s * static_cast<int>(std::sin(a) * 16),
                      y = 40 - static_cast<int>((1 - std::cos(a)) * 15);
            p.caixa(x, y, 3, 3, t[s < 0 ? b + 1 : b - 1]);
        }
    for (int s : {-1, 1}) p.poligono({{19. + s * 15, 20}, {19. + s * 19, 29}, {19. + s * 10, 28}}, t[b]);
    // The sand comes last, to bury the foot of the anchor.
    p.elipse(19.5, 43, 15, 2.6, sand4);
    p.pe = {20, 43};
    p.sombra = {3, 0, 17, 3};
    return p;
}

Quadro carvao(int n) {
    Quadro p(34, 24);
    for (int k = 0; k < 22; ++k) {
        // Rows of 9, 7, 4 and 2 lumps, 22 in all. The counts are written into these limits, so
        // changing the total means changing them as well.
        const int fila = k < 9 ? 0 : k < 16 ? 1 : k < 20 ? 2 : 3;
        // A higher row begins three pixels further in and spreads over six columns less: 25, 19,
        // 13 and 7. That keeps the heap a heap. The odd lumps sit one pixel higher.
        const int x = 5 + fila * 3 + (k * 7) % (25 - fila * 6), y = 19 - fila * 4 - (k % 2);
        p.caixa(x - 1, y - 2, 5, 4, ink2), p.caixa(x - 1, y - 2, 3, 1, ink4), p.ponto(x + 3, y + 1, ink0);
        // In version 2 one lump in four glows: six of them, from k = 0 to k = 20.
        if (n == 2 && k % 4 == 0) p.caixa(x, y, 2, 1, ember4), p.ponto(x + 2, y, ember2);
    }
    if (n == 2) p.brilhos.push_back({17, 16, 12});
    p.pe = {17, 20};
    p.sombra = {2, 0, 15, 3};
    return p;
}

Quadro balanca(int n) {
    Quadro p(64, 58);
    // The tilt. With d = 3 the left end of the beam is at y = 15 and the right one at 9, so the
    // heap outweighs the iron; -3 in version 2 turns it round.
    const int d = n == 2 ? -3 : 3;
    p.caixa(22, 50, 20, 5, stone3), p.caixa(22, 50, 20, 1, stone5), p.caixa(22, 54, 20, 1, stone1);
    p.caixa(30, 8, 4, 43, gold3), p.caixa(30, 8, 1, 43, gold5), p.caixa(33, 8, 1, 43, gold1);
    p.linha(8, 12 + d, 55, 12 - d, gold4, 3), p.linha(8, 12 + d, 55, 12 - d, gold5),
        p.elipse(31.5, 9, 4, 4, gold4);
    for (int s : {-1, 1}) {
        // The strings start from the ends of the beam, so the same `d` enters here with the sign
        // of the side: for d = 3, y is 16 on the left and 10 on the right. Change the beam and
        // this must follow.
        const int x = 31 + s * 23, y = 13 - s * d;
        p.linha(x, y, x - 8, y + 18, sand2), p.linha(x, y, x + 8, y + 18, sand2);
        p.elipse(x, y + 20, 9, 3.4, gold2), p.elipse(x, y + 19, 9, 2.8, gold4);
        if (s > 0)
            p.caixa(x - 3, y + 13, 7, 5, ink4), p.caixa(x - 3, y + 13, 7, 1, ink6),
                p.caixa(x - 1, y + 10, 3, 3, ink5);
        else
            for (int k = 0; k < 5; ++k)
                p.elipse(x - 4 + k * 2, y + 17 - k % 2 * 2, 2, 1.4, k % 2 ? gold5 : sand5);
    }
    p.pe = {32, 53};
    p.sombra = {4, 0, 14, 3};
    return p;
}

// A clerk's window. It opens as soon as he is back.
Quadro guiche(int n) {
    Quadro p(44, 54);
    // Any number other than 1 or 2 falls to ROSE, which is how version 3 gets its colour.
    const Escala t = n == 1 ? SEA : n == 2 ? VIOLET : ROSE;
    p.caixa(3, 12, 38, 38, wood3), p.caixa(3, 12, 2, 38, wood5), p.caixa(39, 12, 2, 38, wood1);
    p.caixa(8, 17, 28, 14, wood0), p.caixa(10, 19, 24, 12, gold3), p.caixa(10, 19, 24, 3, gold2);
    // In version 2 the face gets `nada`, the value the plant drawings use for having no colour:
    // the window is there, the clerk is not.
    p.elipse(22, 26, 4, 4, n == 2 ? nada : skinA4), p.caixa(18, 29, 9, 3, t[3]), p.caixa(19, 21, 7, 2, wood1);
    p.caixa(5, 31, 34, 3, wood5), p.caixa(5, 31, 34, 1, wood6), p.caixa(5, 34, 34, 1, wood1);
    p.caixa(9, 28, 6, 3, sand5), p.caixa(29, 27, 3, 4, rose2), p.caixa(28, 26, 5, 1, wood5);
    for (int x : {8, 19, 30})
        p.caixa(x, 37, 8, 10, wood2), p.caixa(x + 1, 38, 6, 8, wood4), p.ponto(x + 4, 42, gold4);
    p.caixa(0, 5, 44, 7, t[2]), p.caixa(0, 5, 44, 2, t[4]), p.caixa(0, 12, 44, 1, t[0]);
    for (int x = 2; x < 42; x += 5) p.caixa(x, 7, 3, 4, t[3]);
    p.caixa(12, 0, 20, 7, sand5), p.caixa(12, 6, 20, 1, sand2), p.caixa(15, 2, 3, 3, ink2),
        p.caixa(20, 2, 2, 3, ink2), p.caixa(24, 2, 5, 1, ink2), p.caixa(24, 4, 4, 1, ink2);
    p.caixa(3, 49, 38, 2, wood1);
    p.pe = {22, 50};
    p.sombra = {3, 0, 21, 3};
    return p;
}

Quadro braseiro(int quadro) {
    Quadro p(24, 34);
    for (auto [x, y] : {std::pair{5, 31}, {18, 31}, {12, 32}}) p.linha(12, 20, x, y, ink3, 2);
    // Two discs make the bowl and a smaller one the embers. The flame must come after them, since
    // its foot stands on the embers at y = 17.
    p.elipse(11.5, 19, 10, 5, ink2), p.elipse(11.5, 17, 10, 4, ink4), p.elipse(11.5, 17, 8, 2.6, ember2);
    p.caixa(2, 18, 3, 1, ink6);
    chama(p, 12, 17, quadro);
    p.pe = {12, 31};
    p.sombra = {2, 0, 9, 2.6};
    return p;
}

Quadro tina(int n) {
    Quadro p(32, 26);
    // One dye for each of four versions, counted from 1; the recipe's count and this array must
    // agree.
    const Escala t = std::array<Escala, 4>{SEA, ROSE, VIOLET, INK}[n - 1];
    for (int y = 8; y < 23; ++y) {
        // The tub narrows by one pixel on both sides every six rows: 14, then 13 from y = 14, then
        // 12 from y = 20.
        const int meia = 14 - (y - 8) / 6;
        // Joints between staves fall where x is a multiple of 5, counted from the middle; the test
        // for 0 also holds for negative x.
        for (int x = -meia; x <= meia; ++x)
            p.ponto(15 + x, y, x % 5 == 0 ? wood2 : x < -meia / 2 ? wood5 : x < meia / 2 ? wood4 : wood3);
    }
    for (int y : {12, 19}) p.caixa(2, y, 27, 1, ink4), p.caixa(3, y, 8, 1, ink6);
    // The rim and the dye go over the staves, and the stirring stick over the dye, so it seems to
    // stand in it.
    p.elipse(15, 23, 12, 1.6, wood1), p.elipse(15, 8, 14.6, 5, wood5), p.elipse(15, 8.4, 12.6, 3.8, t[2]),
        p.elipse(14, 8.4, 9, 2.2, t[3]), p.caixa(9, 7, 6, 1, t[4]);
    p.linha(20, 8, 27, 0, wood4, 2);
    p.pe = {15, 22};
    p.sombra = {2, 0, 15, 4};
    return p;
}

// Somebody who waited; or a swan, from further off.
Quadro gelo(int n) {
    Quadro p(30, 50);
    p.caixa(4, 42, 22, 5, snow3), p.caixa(4, 42, 22, 1, snow5), p.caixa(4, 46, 22, 1, snow1);
    // A rounded block of ice: the same ellipse again, shrunk and shifted up and to the left in
    // lighter tones, then a spark of snow. The light comes from the upper left, and a dark edge
    // stays at the lower right.
    auto massa = [&](double x, double y, double rx, double ry) {
        p.elipse(x, y, rx, ry, sea4), p.elipse(x - .8, y - .8, rx - .8, ry - .8, sea5),
            p.elipse(x - 1.6, y - 1.8, rx * .6, ry * .6, sea6),
            p.caixa(static_cast<int>(x - rx * .5), static_cast<int>(y - ry * .4), 1, 3, snow5);
    };
    if (n == 1) {
        massa(15, 34, 8, 9), massa(15, 24, 6.6, 8), massa(15, 13, 5, 5.4);
        p.caixa(8, 8, 14, 2, sea5), p.caixa(10, 4, 10, 4, sea6), p.caixa(20, 24, 4, 9, sea4),
            p.caixa(22, 31, 6, 7, sea5);
    } else if (n == 2) {
        massa(13, 34, 11, 8), massa(21, 25, 3.4, 8), massa(19, 15, 4, 3.6), massa(7, 28, 6, 4);
        p.caixa(22, 15, 5, 2, ember4);
    } else {
        // Three pillars of different heights, all standing on the snow at y = 42.
        for (auto [x, w, h] : {std::array{6, 6, 18}, {12, 8, 34}, {20, 5, 24}})
            for (int y = 0; y < h; ++y) {
                // Sharpens the first rows. For the pillar 8 wide, 3, 2, 1 and then 0 pixels are
                // cut from both sides, so its tip is two pixels wide.
                const int e = y < 4 ? (4 - y) * w / 10 : 0;
                for (int k = e; k < w - e; ++k)
                    p.ponto(x + k, 42 - h + y, k < w / 3 ? snow5 : k < w * 2 / 3 ? sea6 : sea4);
            }
    }
    p.pe = {15, 44};
    p.sombra = {3, 0, 12, 3};
    return p;
}

Quadro obelisco(int n) {
    Quadro p(30, 76);
    const Escala t = n == 1 ? STONE : INK;
    // The middle tone. The code reads from b - 2 to b + 3: 1 to 6 in STONE, 0 to 5 in INK. With 2
    // it already touches the start of the scale.
    const int b = n == 1 ? 3 : 2;
    p.caixa(2, 66, 26, 6, t[b]), p.caixa(2, 66, 26, 1, t[b + 2]), p.caixa(2, 71, 26, 1, t[b - 2]),
        p.caixa(5, 60, 20, 6, t[b]), p.caixa(5, 60, 20, 1, t[b + 2]);
    for (int y = 0; y < 58; ++y) {
        // A point over the first eight rows, then a shaft that widens by one pixel on both sides
        // every 18 rows, from 5 to 8.
        const int meia = y < 8 ? y * 5 / 8 : 5 + y / 18;
        for (int x = -meia; x <= meia; ++x) p.ponto(15 + x, 3 + y, t[x < 0 ? b + 1 : b - 1]);
        p.ponto(15 - meia, 3 + y, t[b + 3]);
    }
    // Five signs out of four moulds, so the first one comes back at the bottom. The letter 'a' in
    // the mould receives the colour.
    for (int k = 0; k < 5; ++k) p.estampar(RUNA[k % 4], {{'a', n == 1 ? teal4 : ember4}}, 11, 16 + k * 8);
    p.pe = {15, 70};
    p.sombra = {5, 0, 14, 4};
    return p;
}

// Built round a trunk that was there first.
Quadro casa_na_arvore(int n) {
    Quadro p(112, 132);
    // The version is part of the seed, so the two trees have different leaves but come out the
    // same on every run. The draw is shared by both calls of `folhagem`; a draw put between them
    // changes the leaves in front.
    Sorteio r(40 + n);
    // From back to front: trunk, crown, platform, house, railing, ladder, and at the end two
    // clumps that hide the ends of the platform.
    tronco(p, 56, 60, 127, 22, WOOD, 8);
    folhagem(p, {{56, 20, 34, 18, 0}, {92, 42, 18, 15, -1}, {20, 40, 19, 15, 0}}, n == 1 ? CAMPO : FUNDO, r,
             3);
    p.caixa(18, 78, 76, 5, wood4), p.caixa(18, 78, 76, 1, wood6), p.caixa(18, 83, 76, 1, wood1);
    for (int x : {24, 84}) p.linha(x, 84, x < 50 ? 48 : 64, 98, wood3, 3);
    muro(p, 32, 50, 48, 28, Muro::reboco, n);
    // `telhado` paints the roof and gives back the height of its ridge, which the chimney needs;
    // the two can't change places.
    const int cume = telhado(p, 32, 48, 50, Povo::zavivu, n, Cobertura::palha);
    chamine(p, 66, cume - 4, Povo::zavivu, 11, 7);
    janela(p, 38, 58, Povo::zavivu, false, {.flores = true}),
        janela(p, 66, 58, Povo::zavivu, false, {.flores = true});
    p.caixa(50, 59, 12, 19, wood3), p.caixa(50, 59, 12, 1, wood5), p.caixa(51, 60, 10, 18, wood4),
        p.ponto(59, 69, gold4);
    // No bars from x = 46 to 64: that is the way from the ladder to the door. The handrail below
    // has the same gap.
    for (int x = 20; x < 94; x += 6)
        if (x < 46 || x > 64) p.caixa(x, 71, 2, 8, wood5);
    p.caixa(18, 70, 28, 2, wood5), p.caixa(66, 70, 28, 2, wood5);
    for (int y = 84; y < 126; y += 5) p.caixa(50, y, 11, 2, wood6), p.caixa(50, y + 2, 11, 1, wood2);
    p.caixa(49, 80, 2, 46, wood5), p.caixa(60, 80, 2, 46, wood5);
    folhagem(p, {{14, 68, 13, 10, 0}, {100, 70, 12, 10, -1}}, n == 1 ? FRESCO : CAMPO, r, 2.6);
    // The way in is set at the foot of the ladder, on the ground, and not at the door painted up
    // on the platform.
    p.portas.push_back({56, 128});
    p.pe = {56, 126};
    p.sombra = {6, -2, 44, 13};
    return p;
}

Quadro placar(int) {
    Quadro p(56, 50);
    for (int x : {6, 46}) poste(p, x, 10, 37, 4);
    p.caixa(1, 4, 54, 28, wood3), p.caixa(1, 4, 54, 2, wood6), p.caixa(1, 31, 54, 2, wood1),
        p.caixa(4, 8, 22, 21, sea2), p.caixa(30, 8, 22, 21, rose2), p.caixa(4, 8, 22, 2, sea3),
        p.caixa(30, 8, 22, 2, rose3);
    // Both halves show the same figure, a one: stem, flag and foot. So the score is level.
    for (int x : {14, 40})
        p.caixa(x, 12, 3, 13, sand5), p.caixa(x - 2, 14, 2, 2, sand5), p.caixa(x - 2, 25, 7, 2, sand5);
    p.caixa(27, 17, 2, 3, gold4);
    p.pe = {28, 45};
    p.sombra = {3, 0, 26, 3};
    return p;
}

// A candle for each who is still out there.
Quadro velario(int quadro) {
    Quadro p(40, 36);
    // Tiers go from back to front: 7 pixels lower and two wider from one to the next, with widths
    // 32, 34 and 36. The nearer tier covers the foot of the one behind.
    for (int fila = 0; fila < 3; ++fila) {
        const int y = 14 + fila * 7, x0 = 2 + (2 - fila);
        p.caixa(x0, y + 4, 36 - 2 * (2 - fila), 6, ink3), p.caixa(x0, y + 4, 36 - 2 * (2 - fila), 1, ink5);
        for (int k = 0; k < 6; ++k) {
            // Candle heights run from 4 to 8, mixed by the multipliers so that neighbours differ.
            const int x = x0 + 2 + k * 5 + fila, h = 4 + (k * 5 + fila * 3) % 5;
            p.caixa(x, y + 4 - h, 3, h, sand5), p.caixa(x + 2, y + 4 - h, 1, h, sand3);
            // Two of the eighteen stay unlit: the fifth in the middle tier and the third in the
            // front one. The others move up and down by one pixel, neighbours in opposite time,
            // which takes two frames.
            if ((k + fila * 2) % 7 != 6)
                p.caixa(x + 1, y + 1 - h - (k + quadro) % 2, 1, 3, ember5), p.ponto(x + 1, y + 2 - h, ember6);
        }
    }
    p.caixa(1, 33, 38, 1, ink1), p.brilhos.push_back({20, 12, 24});
    p.pe = {20, 33};
    p.sombra = {2, 0, 19, 3};
    return p;
}

// What lies on leaves after a night of snow.
void nevar(Quadro& p, int grossa) {
    // Makes the lower edge of the snow wavy, two columns to a step. Since -1 occurs, `grossa`
    // should be at least 1, or `ate` may fall below 0 and look as if it had not been set.
    constexpr std::array ONDA = {0, 1, 1, 0, -1, 0};
    // The outline is taken before any snow is painted. It is asked for y = -1 and for two columns
    // past the right edge, so a `Mascara` has to answer outside the picture.
    const Mascara m = p.solido();
    for (int x = 0; x < p.largura(); ++x)
        for (int y = 0, ate = -1; y < p.altura(); ++y) {
            // Snow begins at the first solid pixel of the column and `ate` is then fixed, so
            // ledges further down stay bare. With grossa = 3 and a top at y = 10, the snow covers
            // rows 10 to 12, one more or less by the wave.
            if (m(x, y) && !m(x, y - 1) && ate < 0)
                ate = y + grossa + ONDA[static_cast<size_t>(x / 2) % ONDA.size()];
            // The last row is darker, as the underside of the snow; snow4 marks the places where
            // the plant ends within two columns to the right.
            if (m(x, y) && y < ate) p.ponto(x, y, y == ate - 1 ? snow3 : m(x + 2, y) ? snow5 : snow4);
        }
}

// A hedge cut square: its top catches the light, its face is leaves in the shade.
Quadro cerca_viva(Povo povo, int tiles) {
    const int w = tiles * 16;
    constexpr int TOPO = 11, FIM = 25;
    Quadro p(w, FIM + 2);
    // The seed is the length, so hedges of one length have the same leaves for every people.
    Sorteio r(tiles);
    Mascara m = p.mascara_vazia();
    m.poligono({{2, 4}, {w - 3., 4}, {w - 3., FIM - 2.}, {2, FIM - 2.}});
    // Small domes along the top, and then down both sides, break the straight edges of the block.
    // They belong to the mask and not to the paint, so light and outline follow them.
    for (int x = 5; x <= w - 5; x += 5) m.elipse(x, 4, 3.4, 1.6 + r.real());
    for (int y = 5; y <= FIM - 4; y += 5) m.elipse(3, y, 2.4, 3), m.elipse(w - 4, y, 2.4, 3);
    const Escala t = povo == Povo::rerez ? MOSS : GRASS;
    p.pintar(m, t[2]);
    m.cada([&](int x, int y) {
        // The border between the lit top and the face waves around row 11, by one pixel up or
        // down.
        if (y < TOPO + std::array{0, 1, 1, 0, -1, 0, 1}[static_cast<size_t>(x / 2) % 7]) p.ponto(x, y, t[3]);
    });
    // Scatters `n` sprigs of one colour with their corner between rows `de` and `ate`. The calls
    // share one draw, so changing their order or number moves all the sprigs after them.
    auto folhas = [&](int n, int de, int ate, Cor c) {
        for (; n > 0; --n) {
            const Molde& ramo = r.um_de(RAMINHO);
            const int x = r.inteiro(2, w - 6), y = r.inteiro(de, ate);
            p.estampar(ramo, {{'a', c}}, x, y);
        }
    };
    // On the face, one tone lighter and one darker than the base; on the top, darker ones first
    // and the lightest last and fewest. For two tiles, w = 32, that is 8, 8, 8, 10 and 4 sprigs.
    folhas(w / 4, TOPO + 2, FIM - 6, t[3]), folhas(w / 4, TOPO + 3, FIM - 5, t[1]);
    folhas(w / 4, 4, TOPO - 2, t[2]), folhas(w / 3, 3, TOPO - 3, t[4]), folhas(w / 8, 3, TOPO - 5, t[5]);
    // The dark outline, along the bottom and the right end, comes after the sprigs, which would
    // otherwise break it.
    m.cada([&](int x, int y) {
        if (!m(x, y + 1) || (x > w - 6 && !m(x + 1, y))) p.ponto(x, y, t[0]);
    });
    // Snow goes last, because it measures the picture as it stands, sprigs included.
    if (povo == Povo::vyrthen) nevar(p, 7);
    p.pe = {w / 2, FIM - 2};
    p.sombra = {2, 0, w / 2., 4};
    return p;
}

Quadro poda(Povo povo, int n) {  // a bush that somebody cut into shape
    Quadro p(24, 40);
    Sorteio r(n);
    const Folhagem& folhas = povo == Povo::vyrthen ? FUNDO : CAMPO;
    // Version 1 is two balls, one on the other; the other version is three tiers that narrow
    // towards the top.
    if (n == 1)
        folhagem(p, {{12, 20, 9, 9, 0}, {12, 8, 5.5, 5.5, 0}}, folhas, r, 1.6);
    else
        folhagem(p, {{12, 24, 9, 6, -1}, {12, 17, 7, 6, 0}, {12, 9, 4.6, 6, 0}}, folhas, r, 1.6);
    // Before the pot is painted: the snow is measured on the bush alone, and the pot then covers
    // whatever reached its place.
    if (povo == Povo::vyrthen) nevar(p, 3);
    const Escala vaso = povo == Povo::zavivu ? SEA : povo == Povo::rerez ? SKIN_A : STONE;
    p.caixa(6, 29, 13, 8, vaso[2]), p.caixa(6, 29, 3, 8, vaso[3]), p.caixa(16, 29, 3, 8, vaso[1]);
    p.caixa(5, 28, 15, 3, vaso[3]), p.caixa(5, 28, 15, 1, vaso[4]), p.caixa(7, 37, 11, 1, vaso[0]);
    p.pe = {12, 36};
    p.sombra = {2, 0, 9, 2.4};
    return p;
}

// Who came early, in the colours of his side; somebody always jumps up.
void torcedor(Quadro& p, int x, int chao, int quem, Escala time, int quadro, bool de_costas = false) {
    constexpr std::array<Cor, 5> CABELOS = {wood2, ember3, ink2, gold3, stone5};
    // One jump in four frames for each person. In the stands, neighbours differ by 7, so they jump
    // one after the other: 0 in frame 0, 7 in frame 1, 14 in frame 2, like a wave.
    const bool pula = (quem + quadro) % 4 == 0;
    // A jump lifts the whole figure by two pixels. The body reaches one row below `chao`, so the
    // bench has to be painted afterwards to cover it.
    const int y = chao - 15 - 2 * pula;
    const Escala pele = quem % 3 ? SKIN_A : SKIN_B;
    const Cor cabelo = CABELOS[static_cast<size_t>(quem) % CABELOS.size()];
    p.caixa(x, y + 8, 9, 9, time[3]), p.caixa(x, y + 8, 1, 9, time[4]), p.caixa(x + 7, y + 8, 2, 9, time[2]);
    // Arms are bare and raised beside the head in a jump, sleeved and down otherwise.
    for (const int braco : {x - 1, x + 9})
        p.caixa(braco, pula ? y + 3 : y + 9, 1, 6, pula ? pele[3] : time[2]);
    p.caixa(x + 1, y + 1, 7, 7, de_costas ? cabelo : pele[4]),
        p.caixa(x + 7, y + 2, 1, 6, de_costas ? cabelo : pele[3]);
    p.caixa(x + 2, y, 5, 1, cabelo), p.caixa(x + 1, y + 1, 7, 2, cabelo);
    if (quem % 4 == 2)
        p.caixa(x, y + 1, 9, 2, time[4]), p.caixa(x + 2, y - 1, 5, 2, time[3]);  // his lucky hat
    // Seen from behind there is no face, so eyes and mouth are skipped; the head was already
    // filled with the colour of the hair.
    if (de_costas) return;
    p.caixa(x + 2, y + 4, 1, 2, ink0), p.caixa(x + 5, y + 4, 1, 2, ink0);
    if (pula) p.caixa(x + 3, y + 6, 2, 1, rose1);
}

// Benches under an awning, for those who do not fight tonight.
Quadro arquibancada(Escala time, int quadro) {
    // This FUNDO is the height of the stand and hides the leaf colours of the same name.
    constexpr int W = 76, FUNDO = 58;
    Quadro p(W, FUNDO + 2);
    p.caixa(2, 8, W - 4, 40, wood1);
    // The back row first, and in both rows the people before the bench, whose boards then cover
    // their legs.
    for (int fila = 0; fila < 2; ++fila) {
        const int y = 30 + fila * 14;
        // `quem` decides hair, skin, hat and the time of the jump. The number 21 is the fourth
        // seat at the back; the front row has 5, 12, 19 and so on, so one seat in the whole stand
        // is empty.
        for (int k = 0; k < 6; ++k)
            if (const int quem = k * 7 + fila * 5; quem != 21)  // gone for something to drink
                torcedor(p, 6 + k * 11 + fila * 2, y, quem, time, quadro);
        p.caixa(2, y, W - 4, 2, wood5), p.caixa(2, y, W - 4, 1, wood6), p.caixa(2, y + 2, W - 4, 12, wood3),
            p.caixa(2, y + 2, W - 4, 1, wood1);
    }
    for (int x = 5; x < W - 10; x += 13) {  // pennants along the front
        p.poligono({{x + 0., 48}, {x + 11., 48}, {x + 5.5, 55}}, x / 13 % 2 ? sand5 : time[3]);
        p.caixa(x, 47, 12, 1, gold3);
    }
    for (int x : {0, W - 4}) poste(p, x, 6, FUNDO - 6, 4);
    // The awning in stripes of eight columns. The first and last column of a stripe hang one pixel
    // and the six between them three, which makes the scalloped edge. It comes after the posts and
    // covers their tops.
    for (int x = 0; x < W; ++x) {
        const bool clara = x / 8 % 2;
        p.caixa(x, 0, 1, 9, clara ? sand5 : time[3]), p.caixa(x, 0, 1, 2, clara ? sand5 : time[4]),
            p.caixa(x, 8, 1, x % 8 > 0 && x % 8 < 7 ? 3 : 1, clara ? sand4 : time[2]);
    }
    p.caixa(0, FUNDO - 1, W, 1, wood1);
    p.pe = {W / 2, FUNDO - 1};
    p.sombra = {4, -1, W / 2. + 2, 6};
    return p;
}

// The same seen from behind, by who stands at the other end.
Quadro arquibancada_de_costas(int quadro) {
    constexpr int W = 76, TOPO = 18, FUNDO = 46;
    Quadro p(W, FUNDO + 2);
    // Three of one side, three of the other. They are painted before the boards, which hide all
    // but their upper part; the last argument leaves out the faces.
    for (int k = 0; k < 6; ++k)
        torcedor(p, 7 + k * 11, TOPO + 2, k * 7 + 1, k < 3 ? ROSE : SEA, quadro, true);
    p.caixa(2, TOPO, W - 4, FUNDO - TOPO, wood2), p.caixa(2, TOPO, W - 4, 2, wood6);
    // Planks five high every seven rows; the dark back shows through in the two rows between.
    for (int y = TOPO + 2; y < FUNDO; y += 7) p.caixa(2, y, W - 4, 5, wood4), p.caixa(2, y, W - 4, 1, wood5);
    for (int x = 2; x < W - 14; x += 24)
        p.linha(x, FUNDO - 2, x + 23, TOPO + 3, wood3, 2), p.linha(x, TOPO + 3, x + 23, FUNDO - 2, wood3, 2);
    for (int x : {0, 24, 48, W - 4}) poste(p, x, TOPO - 2, FUNDO - TOPO + 2, 4);
    p.caixa(0, FUNDO - 1, W, 1, wood1);
    p.pe = {W / 2, FUNDO - 1};
    p.sombra = {4, -1, W / 2. + 2, 6};
    return p;
}

Quadro arco_de_flores(int n) {
    Quadro p(56, 54);
    const Escala t = PANOS[(n + 3) % 5];
    for (int x : {4, 48}) p.caixa(x, 16, 3, 34, wood4), p.caixa(x, 16, 1, 34, wood6);
    for (int k = 0; k < 60; ++k) {
        // Dividing by 29 and not 30 makes the thirty steps reach both ends of the half circle, 0
        // and pi, where the posts stand.
        const double a = 3.141592653589793 * (k % 30) / 29;
        // Leaves 0 to 29 go along the outer arc and 30 to 59 along the inner one; together they
        // make the garland thick.
        const int d = k < 30 ? 23 : 20;
        const int x = 27 + static_cast<int>(std::cos(a) * d),
                  y = 24 - static_cast<int>(std::sin(a) * d * .95);
        p.elipse(x, y, 2.6, 2.4, k % 3 ? grass3 : grass4);
        if (k % 4 == 1) p.caixa(x - 1, y - 1, 2, 2, t[4]), p.ponto(x, y, t[3]);
    }
    // The posts get leaves after the arc. Rows step by five, so odd and even alternate, and with
    // them the side on which the flower sits.
    for (int x : {4, 48})
        for (int y = 22; y < 48; y += 5)
            p.elipse(x + 1, y, 3, 2.4, grass3), p.caixa(x + (y % 2) * 2 - 1, y - 1, 2, 2, t[4]);
    p.pe = {28, 50};
    return p;
}

Quadro mural(int n) {  // notices, each answering the one before
    Quadro p(40, 40);
    for (int x : {4, 32}) poste(p, x, 6, 31, 3);
    p.caixa(2, 6, 36, 20, wood3), p.caixa(2, 6, 36, 2, wood5), p.caixa(2, 25, 36, 1, wood1);
    for (int k = 0; k < 6; ++k) {
        // Three notices by two rows, shifted a little out of line: version 1 moves the columns by
        // 0, 1, 2 and version 2 by 0, 2, 1. The furthest right starts at 28 and ends at 35, still
        // on the board.
        const int x = 4 + k % 3 * 11 + (k * n) % 3, y = 9 + k / 3 * 8;
        p.caixa(x, y, 8, 7, k % 2 ? sand5 : sand4), p.caixa(x + 1, y + 2, 5, 1, sand2),
            p.caixa(x + 1, y + 4, 4, 1, sand2), p.ponto(x + 3, y, k % 3 ? rose3 : sea3);
    }
    p.caixa(0, 3, 40, 3, wood4), p.caixa(0, 3, 40, 1, wood6);
    p.pe = {20, 36};
    p.sombra = {2, 0, 18, 2.4};
    return p;
}

Quadro papelada(int n) {
    Quadro p(26, 28);
    // The pile grows from the ground up: 8, 10 or 12 bundles. With 12 the top one is at y = 2, so
    // there is room for no more than one extra in this picture.
    for (int k = 0; k < 6 + n * 2; ++k) {
        const int y = 24 - k * 2, x = 3 + (k * 5 + n) % 4;
        p.caixa(x, y, 18, 2, k % 3 ? sand5 : sand4), p.caixa(x, y + 1, 18, 1, sand3),
            p.caixa(x + 17, y, 1, 2, sand2);
        if (k % 4 == 2) p.caixa(x + 3, y, 3, 2, rose3);
    }
    p.pe = {13, 25};
    p.sombra = {2, 0, 11, 2.4};
    return p;
}

Quadro espelho(int) {
    Quadro p(28, 46);
    p.caixa(4, 40, 20, 3, gold2), p.caixa(4, 40, 20, 1, gold4);
    p.elipse(13.5, 21, 12, 19, gold3), p.elipse(13, 20.6, 11, 18, gold4), p.elipse(13.5, 21, 9, 16, sea5),
        p.elipse(14.5, 23, 7, 13, sea6);
    p.linha(8, 26, 15, 12, snow5, 2), p.linha(11, 31, 19, 16, snow5);
    p.pe = {14, 42};
    p.sombra = {2, 0, 11, 2.4};
    return p;
}

Quadro forno(int quadro) {
    Quadro p(44, 44);
    for (int y = 0; y < 28; ++y) {
        // A dome: half-width 5 in the first row and 20 in the last. Dividing by 28 and not 27
        // keeps the top from ending in a point, since the chimney has to stand on it.
        const int meia = static_cast<int>(20 * std::sqrt(1 - std::pow((27. - y) / 28, 2)));
        for (int x = -meia; x <= meia; ++x)
            p.ponto(21 + x, 12 + y,
                    SKIN_A[(x < -meia / 3  ? 4
                            : x < meia / 3 ? 3
                                           : 2) -
                           ((x * 3 + y * 7) % 17 == 0)]);
    }
    p.caixa(17, 4, 9, 10, skinA2), p.caixa(17, 4, 3, 10, skinA4), p.caixa(16, 3, 11, 2, skinA4);
    // Mouth, darkness, embers and flame go on in this order, all after the dome; the flame's
    // tallest frame, ten rows up from 37, stays inside the mouth.
    p.elipse(21.5, 31, 10, 9, skinA1), p.elipse(21.5, 32, 8, 7, ink0), p.caixa(12, 38, 20, 2, stone4);
    p.caixa(15, 34, 13, 4, ember2), chama(p, 21, 37, quadro);
    p.pe = {22, 39};
    p.sombra = {3, 0, 20, 4};
    return p;
}

// Coffee for everybody who has not yet said good morning.
Quadro cafe(int quadro) {
    Quadro p(48, 62);
    p.elipse(23.5, 52, 20, 6, stone2), p.elipse(23.5, 50, 20, 6, stone4);
    // The fire goes before the pot, so the pot covers any tongue that rises behind its bottom.
    p.caixa(14, 44, 20, 7, wood1), p.caixa(17, 45, 14, 5, ember2), chama(p, 23, 49, quadro);
    for (int y = 0; y < 26; ++y) {
        const int meia = 8 + y * 8 / 26;
        for (int x = -meia; x <= meia; ++x)
            p.ponto(23 + x, 19 + y, SEA[x < -meia / 2 ? 5 : x < meia / 4 ? 4 : x < meia * 3 / 4 ? 3 : 2]);
    }
    p.caixa(8, 43, 31, 2, sea1), p.caixa(13, 16, 21, 4, sea3), p.caixa(13, 16, 21, 1, sea6),
        p.elipse(23.5, 14, 4, 3, gold4);
    for (int k = 0; k < 12; ++k) p.caixa(37 + k / 2, 34 - k, 3, 3, sea3), p.ponto(37 + k / 2, 34 - k, sea5);
    // The handle is an arc from -1.5 to 1.5 radians bulging to the left: x is 8 at both ends and
    // about 4 in the middle, y runs from 22 to 38.
    for (int k = 0; k < 16; ++k) {
        const double a = k * 3.0 / 15 - 1.5;
        p.caixa(5 - static_cast<int>(std::cos(a) * 4) + 3, 30 + static_cast<int>(std::sin(a) * 9), 3, 2,
                sea2);
    }
    for (int y : {26, 36}) p.caixa(13, y, 20, 1, sand5);
    for (int k = 0; k < 3; ++k) {
        // Puffs rise two pixels a frame and start again from below after 10. The second goes 5, 7,
        // 9, 0; above 6 they turn a darker white, as if thinning out.
        const int s = (k * 5 + quadro * 2) % 11;
        p.elipse(44 + k % 2 * 2 - 1, 20 - s, 2.2, 1.6, s > 6 ? snow3 : snow5);
    }
    p.pe = {24, 53};
    p.sombra = {4, -2, 21, 6};
    return p;
}

// The rose in the middle of a square, laid of the people's own stones.
Quadro mosaico(Povo povo, int rx, int ry) {
    struct Pedras {
        Cor fundo, clara, escura, junta;
        Escala estrela, ponta;
    };
    // One set of stones per people, in the order `de` expects; the last two are the scales of the
    // big and the small star.
    const Pedras c = de(povo, Pedras{sand4, sand5, sand2, sand1, SEA, GOLD},
                        Pedras{skinA4, sand5, skinA2, skinA1, EMBER, ROSE},
                        Pedras{stone4, stone5, stone2, stone1, VIOLET, SEA});
    constexpr double PI = 3.141592653589793;
    Quadro p(2 * rx + 1, 2 * ry + 2);
    for (int y = 0; y <= 2 * ry; ++y)
        for (int x = 0; x <= 2 * rx; ++x) {
            // Position as a part of the radius: r is 1 at the rim, whatever the size. `volta`
            // counts the angle in slabs, 0 to 32. The extra .5 keeps the outermost pixels of both
            // axes inside.
            const double u = (x - rx) / (rx + .5), v = (y - ry) / (ry + .5), r = std::hypot(u, v),
                         volta = (std::atan2(v, u) + PI) / (2 * PI) * 32;
            if (r > 1) continue;
            // Distance to the nearest joint, in pixels and not in degrees, so a joint is as thin
            // near the centre as at the rim. With rx = 44 and r = .8 a slab is about 6.9 pixels
            // long.
            const double junta = std::abs(volta - std::round(volta)) * r * rx * 2 * PI / 32;
            // The tests below go from the rim inwards and the first that fits wins; whatever fits
            // none, the middle and the gaps, keeps this colour.
            Cor cor = c.fundo;
            if (r > .96)
                cor = v > 0 ? c.junta : c.clara;
            else if (r > .88)
                cor = c.clara;
            else if (r > .85 || (r > .60 && r < .63))
                cor = c.junta;
            else if (r > .63)
                cor = junta < .55 ? c.junta : static_cast<int>(volta) % 2 ? c.escura : c.fundo;
            p.ponto(x, y, cor);
        }
    // From angle and part of the radius to a pixel, squashed by rx and ry, so the star lies flat
    // like the rest of the floor.
    auto em = [&](double angulo, double r) {
        return Ponto{rx + std::cos(angulo) * r * rx, ry + std::sin(angulo) * r * ry};
    };
    const Ponto meio{1. * rx, 1. * ry};
    // The small star on the diagonals first, then the big one on the axes, whose points cover the
    // roots of the small.
    for (int grande : {0, 1})
        for (int k = 0; k < 4; ++k) {
            const double a = k * PI / 2 + (grande ? 0 : PI / 4), r = grande ? .58 : .42;
            const Escala t = grande ? c.estrela : c.ponta;
            // A point is two halves that meet along its middle, a light one here and a dark one
            // next, which makes it look raised. Points facing right and up are the brightest.
            p.poligono({meio, em(a - PI / 4, .17), em(a, r)}, t[k == 0 || k == 3 ? 4 : 3]);
            p.poligono({meio, em(a + PI / 4, .17), em(a, r)}, t[2]);
        }
    p.elipse(rx, ry, 3.4, 2.6, c.clara), p.elipse(rx, ry, 2, 1.4, c.estrela[3]);
    p.pe = {rx, ry};
    return p;
}

// Where the teleport stone stands: a ring of the town's own slabs with runes cut into it.
Quadro circulo(Povo povo) {
    struct Pedras {
        Cor meio, fundo, clara, escura, junta, runa;
    };
    const Pedras c = de(povo, Pedras{sand4, sand3, sand5, sand2, sand1, teal3},
                        Pedras{skinA4, skinA3, sand5, skinA2, skinA1, ember3},
                        Pedras{stone4, stone3, stone5, stone2, stone1, teal4});
    constexpr double PI = 3.141592653589793;
    constexpr int RX = 52, RY = 40;
    Quadro p(2 * RX + 1, 2 * RY + 3);
    for (int y = 0; y <= 2 * RY; ++y)
        for (int x = 0; x <= 2 * RX; ++x) {
            const double u = (x - RX) / (RX + .5), v = (y - RY) / (RY + .5), r = std::hypot(u, v);
            if (r > 1) continue;
            const double volta = (std::atan2(v, u) + PI) / (2 * PI);
            // True within about half a pixel of a joint in a ring of `partes` slabs; `giro` turns
            // the joints by a part of a slab. With 24 slabs at r = .9 one is about 12 pixels long.
            auto junta = [&](int partes, double giro) {
                const double k = volta * partes + giro;
                return std::abs(k - std::round(k)) * r * RX * 2 * PI / partes < .55;
            };
            Cor cor = c.fundo;
            if (r > .965)
                cor = v > 0 ? c.junta : c.escura;
            else if (r > .80)  // the kerb
                cor = junta(24, 0) ? c.escura : static_cast<int>(volta * 24) % 2 ? c.clara : c.meio;
            else if (r > .775 || (r > .42 && r < .445))
                cor = c.escura;
            else if (r > .61)
                cor = junta(16, .5) ? c.escura : c.fundo;
            else if (r > .59)
                cor = c.escura;
            else if (r > .445)
                cor = junta(10, 0) ? c.escura : c.fundo;
            else
                cor = c.meio;
            p.ponto(x, y, cor);
        }
    // Eight runes in the ring between .61 and .775. That ring has 16 slabs turned by half a slab,
    // so the runes, at 22.5 degrees and then every 45, sit in the middle of every second slab;
    // without the turn a joint would cut through them.
    for (int k = 0; k < 8; ++k) {
        const double a = (k + .5) * PI / 4;
        p.estampar(RUNA[static_cast<size_t>(k) % RUNA.size()], {{'a', c.runa}},
                   static_cast<int>(RX + std::cos(a) * .70 * RX) - 1,
                   static_cast<int>(RY + std::sin(a) * .70 * RY) - 3);
    }
    p.pe = {RX, RY};
    return p;
}

}  // namespace

// Adds the drawings above to the list of recipes. The counts given here must match what the
// drawings accept: `mesinha` and `tina` use the number as an index.
void receitas_da_praca(Receitas& r) {
    // A still thing: `f` receives the version. The reference returned is to the newest recipe, so
    // set its extra fields at once, before another is added.
    auto coisa = [&](const char* familia, int quantas, int pegada_l, int pegada_a,
                     Quadro (*f)(int)) -> Receita& {
        r.push_back({.familia = std::string("VIL_").append(familia),
                     .quantos = quantas,
                     .categoria = "vila",
                     .pegada_l = pegada_l,
                     .pegada_a = pegada_a,
                     .desenhar = cada(f)});
        return r.back();
    };
    // A moving thing: one version, and the int that `f` receives is the frame. It builds on
    // `coisa` and then replaces `desenhar`. `quadros` has to fit the cycle of the drawing: 4 where
    // `chama` or the jumping people are used, 2 for the candles.
    auto viva = [&](const char* familia, int pegada_l, int pegada_a, int quadros, double ritmo, int luz,
                    Quadro (*f)(int)) {
        Receita& v = coisa(familia, 1, pegada_l, pegada_a, f);
        v.desenhar = [f](int, Momento m) { return f(m.quadro); };
        v.quadros = quadros, v.ritmo = ritmo, v.luz = luz;
    };
    coisa("MESINHA", 5, 2, 1, mesinha), coisa("CORETO", 1, 4, 2, coreto), coisa("SINO", 1, 2, 1, sino);
    coisa("COLMEIA", 4, 1, 1, colmeia), coisa("RELOGIO", 1, 3, 2, relogio_de_sol),
        coisa("CORDA", 3, 1, 1, corda);
    // `deitado` is set for the basin alone: the comma separates two recipes, and the heap of salt
    // keeps the default.
    coisa("SAL", 2, 2, 1, monte_de_sal), coisa("SALINA", 2, 4, 2, tanque_de_sal).deitado = true;
    coisa("FIGUEIRA", 1, 2, 1, figueira), coisa("CORNETA", 2, 2, 1, corneta),
        coisa("ANCORA", 2, 2, 1, ancora);
    coisa("CARVAO", 2, 2, 1, carvao).luz = 0, coisa("BALANCA", 2, 2, 1, balanca),
                             coisa("GUICHE", 3, 2, 1, guiche);
    coisa("TINA", 4, 2, 1, tina), coisa("GELO", 3, 1, 1, gelo), coisa("OBELISCO", 2, 2, 1, obelisco);
    coisa("CASA_ALTA", 2, 2, 1, casa_na_arvore), coisa("PLACAR", 1, 3, 1, placar);
    coisa("ARCO_FLOR", 3, 0, 1, arco_de_flores), coisa("MURAL", 2, 2, 1, mural);
    coisa("PAPEL", 3, 1, 1, papelada), coisa("ESPELHO", 1, 1, 1, espelho);
    for (const Povo povo : POVOS) {
        // The same for things that differ by people, with the name in capitals at the end of the
        // family. The change of case is plain arithmetic, so it needs names made of a to z. The
        // drawings capture `povo` by value, because they are called after this loop has gone on.
        auto do_povo = [&](std::string familia, int quantas, int pegada_l,
                           std::function<Quadro(int)> f) -> Receita& {
            for (const char letra : nome_do_povo(povo)) familia += static_cast<char>(letra - 'a' + 'A');
            r.push_back({.familia = std::move(familia),
                         .quantos = quantas,
                         .categoria = "vila",
                         .cultura = std::string(nome_do_povo(povo)),
                         .pegada_l = pegada_l,
                         .desenhar = cada(std::move(f))});
            return r.back();
        };
        // 1 for small squares, 3 for the capitals
        do_povo("VIL_MOSAICO_", 3, 0, [povo](int n) {
            // Radii 44 by 30 for version 1, 58 by 40 for version 2 and 72 by 50 for version 3.
            return mosaico(povo, 30 + n * 14, 20 + n * 10);
        }).deitado = true;
        do_povo("VIL_CIRCULO_", 1, 0, [povo](int) { return circulo(povo); }).deitado = true;
        do_povo("VIL_CERCA_VIVA_2_", 1, 2, [povo](int) { return cerca_viva(povo, 2); });
        do_povo("VIL_CERCA_VIVA_4_", 1, 4, [povo](int) { return cerca_viva(povo, 4); });
        do_povo("VIL_PODA_", 2, 1, [povo](int n) { return poda(povo, n); });
    }
    viva("ARQUIBANCADA_REREZ", 4, 2, 4, 5, 0, [](int q) { return arquibancada(ROSE, q); });
    // One frame ahead of the other stand, so the same seats on the two sides don't jump together.
    viva("ARQUIBANCADA_ZAVIVU", 4, 2, 4, 5, 0, [](int q) { return arquibancada(SEA, q + 1); });
    viva("ARQUIBANCADA_COSTAS", 4, 2, 4, 5, 0, arquibancada_de_costas);
    // The number before the function is `luz`: 0 for what gives no light, 90 to 130 for what has
    // fire in it.
    viva("CATAVENTO", 1, 1, 4, 6, 0, catavento), viva("BRASEIRO", 1, 1, 4, 8, 110, braseiro);
    viva("VELARIO", 2, 1, 2, 4, 130, velario), viva("FORNO", 2, 1, 4, 8, 100, forno),
        viva("CAFE", 2, 1, 4, 6, 90, cafe);
}

}  // namespace arte
