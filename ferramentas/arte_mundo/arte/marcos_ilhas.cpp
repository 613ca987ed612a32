/*
 * Paints the landmarks of the islands pixel by pixel and lists them in a table for whoever places
 * them in the world. A painter starts from a blank Quadro and lays shapes over one another, so the
 * order of the calls is the depth: what comes later covers what came before. It then sets the foot
 * point and, where wanted, shadow, wall or glow, and returns the picture by value. Nothing is kept
 * between calls, so a frame depends on its number alone. The table holds pointers to the painters,
 * and no picture exists until one is called.
 */
#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/casas.h"
#include "ferramentas/arte_mundo/arte/coisas.h"
#include "ferramentas/arte_mundo/arte/marcos.h"
#include "ferramentas/arte_mundo/arte/moldes.h"
#include "ferramentas/arte_mundo/arte/pedras.h"
#include "ferramentas/arte_mundo/arte/plantas.h"

namespace arte {

namespace {

// A flat reef where every quarrel is settled at a game.
Quadro mesa_de_jogo(int) {
    Quadro p(128, 76);
    p.elipse(63.5, 60, 40, 10, stone1), p.poligono({{34, 40}, {46, 66}, {82, 66}, {94, 40}}, stone3),
        p.poligono({{70, 40}, {74, 66}, {82, 66}, {94, 40}}, stone2);
    p.elipse(63.5, 37, 60, 20, stone1), p.elipse(63.5, 33, 60, 20, stone4),
        p.elipse(62.5, 32, 57, 18, stone5), p.elipse(63.5, 33, 53, 16, stone4);
    // Integer division bends this row of dots along the front of the slab: x = 22 gives 50 - 42 /
    // 9 = 46, while x = 67 gives 50.
    for (int x = 22; x < 106; x += 9) p.ponto(x, 50 - std::abs(x - 64) / 9, stone3);
    // A piece lying down is 14 by 7 with its bar at x + 7, a standing one 8 by 12 with its bar at
    // y + 6. The counts a and b are the pips before and after the bar.
    auto domino = [&](int x, int y, bool deitado, int a, int b) {
        const int w = deitado ? 14 : 8, h = deitado ? 7 : 12;
        p.caixa(x, y, w, h, snow5), p.caixa(x, y + h, w, 2, stone5), p.caixa(x + w - 1, y, 1, h, stone6);
        if (deitado)
            p.caixa(x + 7, y + 1, 1, 5, ink3);
        else
            p.caixa(x + 1, y + 6, 6, 1, ink3);
        // Pips advance two columns at a time and zigzag between two rows. Three is the most a half
        // can hold: the third falls on x + 6, and a fourth would land beyond the bar of a lying
        // piece.
        for (int k = 0; k < a; ++k) p.caixa(x + 2 + k * 2, y + 2 + k % 2 * 2, 1, 1, ink0);
        for (int k = 0; k < b; ++k)
            p.caixa(x + (deitado ? 9 : 2) + k * 2, y + (deitado ? 2 : 8) + k % 2 * 2, 1, 1, ink0);
    };
    domino(24, 26, true, 2, 2), domino(39, 26, true, 2, 1), domino(54, 24, false, 1, 3),
        domino(63, 29, true, 3, 3), domino(78, 27, true, 3, 2), domino(93, 26, false, 2, 1);
    p.caixa(50, 42, 10, 8, sand5), p.caixa(51, 43, 3, 3, rose3), p.caixa(62, 43, 10, 8, sand5),
        p.caixa(66, 46, 3, 3, ink1);  // two cards
    for (auto [x, y] : {std::pair{4, 52}, {108, 52}, {24, 62}, {90, 62}})
        p.elipse(x + 8, y + 9, 9, 4, stone1), p.caixa(x, y + 2, 17, 7, stone3),
            p.elipse(x + 8, y + 2, 8.6, 3.4, stone5), p.caixa(x + 13, y + 4, 4, 5, stone2);
    p.pe = {64, 70};
    p.sombra = {4, -6, 60, 12};
    return p;
}

// A warm crater that gives good sleep.
Quadro poco_da_sesta(int quadro) {
    Quadro p(132, 82);
    p.elipse(65.5, 50, 62, 28, sand1), p.elipse(65.5, 47, 62, 28, sand3), p.elipse(64, 46, 58, 25, sand4),
        p.elipse(65.5, 49, 46, 19, teal2), p.elipse(65.5, 51, 44, 17, teal3), p.elipse(64, 52, 32, 11, teal4);
    // The glints move two pixels a frame, from -2 in frame 0 to +4 in frame 3.
    for (auto [x, y, w] : {std::array{40, 46, 9}, {78, 44, 11}, {60, 60, 10}, {90, 56, 7}})
        p.caixa(x + quadro * 2 - 2, y, w, 1, teal5);
    for (int k = 0; k < 8; ++k) {  // steam
        // s is how far a puff has risen, from 0 to 29, and the factor 9 sets neighbours at
        // different heights. For k = 2 in frame 1 it is 23: the puff stands at y = 21, swayed two
        // pixels to x = 54, and has already turned to the darker snow3.
        const int s = (k * 9 + quadro * 5) % 30, x = 34 + k * 9 + (s / 7 % 2) * 2;
        // The divisors are floating point so that puffs shrink smoothly. At s = 29 the radii are
        // still about 1.3 and 0.8; a longer rise than 30 needs larger divisors to keep them
        // positive.
        p.elipse(x, 44 - s, 3.4 - s / 14., 2.4 - s / 18., s > 18 ? snow3 : snow5);
    }
    // The top y - w + 6 plus the height w - 4 comes to y + 2, so y sets where a rock rests
    // whatever its width.
    for (auto [x, y, w] : {std::array{2, 58, 14}, {16, 68, 12}, {110, 64, 15}, {96, 72, 10}, {8, 36, 10}})
        p.colar(pedra(x + 1, w, w - 4, SAND, 2), x, y - w + 6);
    p.elipse(47, 53, 4, 3.4, skinA3), p.caixa(43, 49, 8, 3, rose3), p.caixa(44, 52, 2, 1, wood1),
        p.caixa(48, 52, 2, 1, wood1), p.elipse(47, 57, 7, 1.6, teal2);  // somebody slept in
    p.pe = {66, 76};
    return p;
}

// The meadow where the trial was opened and never closed: the gate of the arena.
Quadro campo_da_arena(int) {
    Quadro p(168, 108);
    const int f = 100;
    for (int lado : {0, 1}) {  // half the stand for each people
        // The right half starts at 96, which leaves columns 72 to 95 for the gate.
        const int x0 = lado ? 96 : 0;
        for (int k = 0; k < 5; ++k) {
            // Tiers climb 9 pixels and lose 3 in width. The shift of k * 3 on the right keeps that
            // side's outer end at 168, so both halves step back from the gate and stay flush with
            // the picture's edges.
            const int y = f - 12 - k * 9, x = x0 + (lado ? k * 3 : 0), w = 72 - k * 3;
            p.caixa(x, y, w, 9, wood4), p.caixa(x, y, w, 3, wood5), p.caixa(x, y, w, 1, wood6),
                p.caixa(x, y + 8, w, 1, wood2);
            const Escala t = lado ? ROSE : SEA;
            for (int c = x + 3; c < x + w - 4; c += 8)
                if ((c + k * 5) % 3)
                    p.caixa(c, y - 2, 6, 4, t[3]), p.caixa(c, y - 2, 6, 1, t[4]),
                        p.caixa(c, y + 1, 6, 1, t[2]);
        }
        p.caixa(x0, f - 4, 72, 4, wood3), p.caixa(x0, f - 1, 72, 1, wood1);
    }
    // The posts come after the stands and cover their inner ends; between them columns 79 to 89
    // stay open.
    for (int x : {72, 90})
        p.caixa(x, 26, 7, f - 26, stone4), p.caixa(x, 26, 2, f - 26, stone6),
            p.caixa(x + 5, 26, 2, f - 26, stone2), p.caixa(x - 1, f - 5, 9, 5, stone5),
            p.caixa(x - 1, f - 1, 9, 1, stone1);
    p.caixa(67, 16, 35, 12, wood3), p.caixa(67, 16, 35, 2, wood5), p.caixa(67, 27, 35, 1, wood1),
        p.caixa(71, 19, 27, 6, sand5);
    for (int k = 0; k < 4; ++k) p.caixa(73 + k * 6, 21, 4, 2, k % 2 ? rose2 : sea2);
    for (auto [x, t] : {std::pair{66, SEA}, {98, ROSE}}) {
        p.caixa(x, 0, 2, 18, wood4);
        // The flag is widest at its middle row: 10 pixels at k = 0, 13 at k = 6 and 11 at k = 11.
        for (int k = 0; k < 12; ++k) p.caixa(x + 2, 1 + k, 13 - std::abs(k - 6) / 2, 1, t[k < 4 ? 4 : 3]);
    }
    p.pe = {84, f};
    p.parede = Parede{2, 164};
    return p;
}

// The time book of the lighthouse, open at the last night: three signatures.
Quadro livro_de_ponto(int) {
    Quadro p(92, 78);
    p.caixa(30, 44, 32, 26, stone2), p.caixa(30, 44, 4, 26, stone4), p.caixa(56, 44, 6, 26, stone1),
        p.caixa(24, 68, 44, 5, stone3), p.caixa(24, 68, 44, 1, stone5), p.caixa(24, 72, 44, 1, stone0);
    p.poligono({{4, 12}, {45, 20}, {45, 52}, {2, 42}}, rose1),
        p.poligono({{88, 12}, {46, 20}, {46, 52}, {90, 42}}, rose0);
    // The pages lie a few pixels inside the covers painted just before, which leaves a red border
    // showing.
    p.poligono({{7, 10}, {45, 17}, {45, 48}, {5, 39}}, sand5),
        p.poligono({{85, 10}, {46, 17}, {46, 48}, {87, 39}}, sand4);
    p.linha(45, 17, 45, 50, sand1), p.linha(46, 17, 46, 50, sand2);
    for (int k = 0; k < 6; ++k) p.linha(11, 15 + k * 4, 40, 21 + k * 4, sand2);
    // Only two ruled lines on this page, to leave room below for the signatures.
    for (int k = 0; k < 2; ++k) p.linha(51, 21 + k * 4, 80, 15 + k * 4, sand2);
    for (auto [y, t] : {std::pair{30, sea2}, {35, rose2}, {40, violet2}})  // three hands, three inks
        for (int x = 0; x < 22; ++x)
            p.ponto(53 + x, y - x / 5 + static_cast<int>(2.2 * std::sin(x * (.8 + y * .01))), t),
                p.ponto(53 + x, y + 1 - x / 5 + static_cast<int>(2.2 * std::sin(x * (.8 + y * .01))), t);
    p.caixa(40, 2, 3, 12, sand5), p.caixa(39, 14, 5, 2, gold3),
        p.caixa(41, 0, 1, 2, ink1);  // a candle, out for 312 years
    p.caixa(70, 44, 2, 16, gold3), p.caixa(68, 58, 6, 4, rose2);
    p.pe = {46, 70};
    p.sombra = {4, 0, 32, 6};
    return p;
}

// The tower, whole but for its light.
Quadro farol_apagado(int quadro) {
    Quadro torre = construir("farol", Povo::vyrthen, false, 1);
    // The margin is for the rocks and the light at the door. Since the tower is pasted at (15, 0),
    // its own foot gives cx and f, and what follows is measured from them, except the rocks'
    // columns.
    Quadro p(torre.largura() + 30, torre.altura() + 6);
    p.colar(torre, 15, 0);
    const int cx = 15 + torre.pe.x, f = torre.pe.y;
    for (int y = 20; y < 50; ++y)  // what grew where the light had been
        for (int x = cx - 9; x < cx + 10; ++x)
            if (const Cor c = p.em(x, y); c >= snow1 && c <= snow5)
                p.ponto(x, y, (x + y + quadro) % 7 ? violet0 : violet1);
    p.caixa(cx - 4 + quadro % 2, f - 132, 2, 2, rose3), p.caixa(cx + 3 + quadro % 2, f - 132, 2, 2, rose3);
    for (int k = 0; k < 5; ++k) {  // cracks, and roots of shadow down the wall
        int x = cx - 12 + k * 6;
        // The lengths come out uneven without any dice: 26, 43, 60, 37 and 54 rows for k = 0 to 4.
        for (int y = f - 112; y < f - 112 + 26 + (k * 17) % 40; ++y) {
            // A crack steps right on rows divisible by 5 and otherwise left on about one row in
            // seven, so it wavers and slowly drifts right.
            x += (y * 7 + k * 5) % 5 == 0 ? 1 : (y * 3 + k) % 7 == 0 ? -1 : 0;
            p.caixa(x, y, 2, 1, violet0), p.ponto(x + 2, y, violet1);
        }
    }
    for (auto [x, y, w] : {std::array{4, 0, 16}, {60, 1, 18}, {20, 3, 10}, {52, 4, 9}})
        p.colar(pedra(x + 2, w, w - 5, INK, 3), x, f + y - w + 6);
    p.caixa(cx - 6, f - 2, 12, 2, ember6);  // somebody keeps a fire behind the door
    // The light on the ground grows from 6 to 8 pixels in frame 1 and stays centred, because its
    // start moves left by one as well.
    p.caixa(cx - 5, f, 10, 1, gold4), p.caixa(cx - 3 - quadro, f + 1, 6 + 2 * quadro, 1, gold4);
    p.brilhos.push_back({cx, f + 8, 16});  // below the door's handle, which does not shine
    p.pe = {cx, f};
    p.parede = Parede{cx - 20, 40};
    return p;
}

}  // namespace

const std::vector<Marco>& marcos_das_ilhas() {
    // Built at the first call and kept until the program ends, so the returned reference stays
    // valid. Rows that stop after the painter take the defaults of Marco: one frame, rhythm 5, no
    // light. The frame count must suit the painter's motion, as with the four frames of
    // poco_da_sesta.
    static const std::vector<Marco> todos = {
        {"TRU_60", 7, 2, mesa_de_jogo},
        {"TRU_61", 7, 3, poco_da_sesta, 4, 3},
        {"EMP_62", 10, 3, campo_da_arena},
        {"SOM_70", 3, 1, livro_de_ponto},
        {"SOM_71", 3, 2, farol_apagado, 2, 1, 60},
    };
    return todos;
}

}  // namespace arte
