// What stands inside houses, and the floors and walls that rooms are laid with.
#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/chao.h"
#include "ferramentas/arte_mundo/arte/coisas.h"
#include "ferramentas/arte_mundo/arte/moldes.h"
#include "ferramentas/arte_mundo/arte/partes.h"
#include "ferramentas/arte_mundo/arte/receitas.h"
#include "ferramentas/base/sorteio.h"

namespace arte {

namespace {

// ---------------------------------------------------------------- floors and walls
// Pictures of several tiles, which rooms are laid with side by side.

constexpr int PANO = 4 * TILE, PE_DIREITO = 3 * TILE;

// Boards 8 rows high, with the seed taken from the tone so that two tones get joints of their own.
// t is read from b - 1 to b + 1, so b must leave a tone on either side.
Quadro piso_tabua(Escala t, int b) {
    constexpr int TABUA = 8;
    Quadro p(PANO, PANO, t[b]);
    Sorteio r(b);
    for (int y = 0; y < PANO; y += TABUA) {
        p.caixa(0, y + TABUA - 1, PANO, 1, t[b - 1]);
        // The second joint lies 26 to 38 pixels after the first. Both wrap round at PANO, so that
        // the picture meets itself when laid side by side: x = 0 with d = -2 puts the nail at PANO
        // - 2.
        const int emenda = r.inteiro(0, PANO - 1);
        for (const int x : {emenda, emenda + r.inteiro(26, 38)})
            for (const int d : {-2, 0, 2})  // where two boards meet, each has a nail
                p.caixa((x + d + PANO) % PANO, d ? y + 3 : y, 1, d ? 1 : TABUA, t[b - 1]);
        // Grain: one light stroke and two dark ones. They start at PANO - 9 at the latest and are
        // at most 8 long, so they need no wrapping.
        for (int k = 0; k < 3; ++k)
            p.caixa(r.inteiro(0, PANO - 9), y + r.inteiro(1, 5), r.inteiro(3, 8), 1, t[k ? b - 1 : b + 1]);
    }
    return p;
}

// Big light tiles with a small bright one where four of them meet.
Quadro piso_ladrilho(Escala t, int b, Escala flor) {
    Quadro p(TILE, TILE, t[b]);
    // Joints are drawn at the top and left alone; the tiles to the right and below bring the other
    // two.
    p.caixa(0, 0, TILE, 1, t[b - 1]), p.caixa(0, 0, 1, TILE, t[b - 1]);
    p.caixa(5, 1, 7, 1, t[b + 1]), p.caixa(1, 5, 1, 4, t[b + 1]);
    // The small diamond is centred on the corner (0, 0) and wrapped, so its quarters sit in the
    // four corners of the picture and close up when tiles meet. Distance 4 is the rim; nearer
    // cells are lit from the upper left: (-1, -2) has the sum -3, takes flor[4] and lands at (TILE
    // - 1, TILE - 2).
    for (int y = -4; y <= 4; ++y)
        for (int x = -4; x <= 4; ++x)
            if (const int d = std::abs(x) + std::abs(y); d < 5)
                p.ponto((x + TILE) % TILE, (y + TILE) % TILE,
                        d == 4 ? t[b - 1]
                               : flor[x + y < -1  ? 4
                                      : x + y > 1 ? 2
                                                  : 3]);
    return p;
}

// A piece of wall to be repeated sideways. reboco and the last kind have a post at the left rim
// alone, as the next piece brings the one that closes it; arenito has none.
Quadro parede(Muro tipo) {
    Quadro p(PANO, PE_DIREITO, sand5);
    if (tipo == Muro::reboco) {  // plaster between posts, boards as high as a table
        Sorteio r(3);
        for (int k = 0; k < 9; ++k) {
            // y stops at 30 so that a mark of two rows ends above the rail at row 33.
            const int x = r.inteiro(6, PANO - 8), y = r.inteiro(7, 30);
            p.caixa(x, y, 4, 1, sand4), p.caixa(x + 1, y + 1, 3, 1, sand4);
        }
        constexpr int RODAPE = 34;
        p.caixa(0, RODAPE, PANO, PE_DIREITO - RODAPE, wood4);
        for (int x = 0; x < PANO; x += 8)
            p.caixa(x, RODAPE, 1, 14, wood3), p.caixa(x + 1, RODAPE, 1, 14, wood5);
        p.caixa(0, RODAPE - 1, PANO, 2, wood5), p.caixa(0, RODAPE + 1, PANO, 1, wood2);
        poste(p, 0, 0, PE_DIREITO, 5);
    } else if (tipo == Muro::arenito) {  // a painted band runs round the room
        p.colar(calcada(sand4, sand5, sand3, true), 0, 0);
        p.caixa(0, 30, PANO, 7, skinA2), p.caixa(0, 30, PANO, 1, skinA4), p.caixa(0, 36, PANO, 1, skinA1);
        // A zigzag of four gold and four teal columns. The distance from 2 gives 2, 1, 0, 1, so
        // each colour makes a small peak, and with strokes two high it keeps to rows 32 to 35,
        // inside the band's light and dark edges.
        for (int x = 0; x < PANO; x += 8)
            for (int k = 0; k < 4; ++k)
                p.caixa(x + k, 32 + std::abs(2 - k), 1, 2, gold4),
                    p.caixa(x + 4 + k, 32 + std::abs(2 - k), 1, 2, teal3);
    } else {
        p.colar(calcada(stone2, stone3, stone1, false), 0, 0);
        poste(p, 0, 0, PE_DIREITO, 5);
    }
    return p;
}

// ---------------------------------------------------------------- furniture

void caixa_de_madeira(Quadro& p, int x, int y, int w, int h, int topo) {
    // topo is the depth of the upper face in rows, and the rest of h is the front. With y 3, h 16
    // and topo 13, as in mesa_de_jantar, the top takes rows 3 to 15 and the front 16 to 18. Faces
    // go first, or they would cover the lines and edges.
    p.caixa(x, y, w, topo, wood5), p.caixa(x, y, w, 1, wood6), p.caixa(x, y + topo, w, h - topo, wood3);
    // For that table the lines fall on rows 6, 10 and 14, and k % 5 moves the short stroke
    // sideways by 1, 0 and 4, so the boards differ.
    for (int k = y + 3; k < y + topo - 1; k += 4)  // boards, and what years have done to them
        p.caixa(x + 1, k, w - 2, 1, wood4), p.caixa(x + w / 3 + k % 5, k - 2, w / 5, 1, wood4);
    p.caixa(x, y + topo - 1, w, 1, wood4), p.caixa(x, y + topo, w, 1, wood1);
    p.caixa(x, y + topo + 1, 1, h - topo - 1, wood4), p.caixa(x + w - 1, y + topo, 1, h - topo, wood2),
        p.caixa(x, y + h - 1, w, 1, wood1);
}

// A field of wood, set back in its frame.
void almofada(Quadro& p, int x, int y, int w, int h) {
    // Dark at the top and left and light at the bottom and right make the frame read as a hollow.
    // The field inside has its light the other way round and seems to rise. w and h must be more
    // than 3 for a field to remain.
    p.caixa(x, y, w, h, wood4), p.caixa(x, y, w, 1, wood1), p.caixa(x, y, 1, h, wood2);
    p.caixa(x + 2, y + 2, w - 3, h - 3, wood3), p.caixa(x + 2, y + 2, w - 3, 1, wood5),
        p.caixa(x + 2, y + 2, 1, h - 3, wood5), p.caixa(x + w - 1, y + 1, 1, h - 1, wood5),
        p.caixa(x + 1, y + h - 1, w - 1, 1, wood5);
}

Quadro cama(Escala pano) {
    Quadro p(24, 40);
    p.caixa(3, 2, 18, 11, wood3), p.caixa(5, 1, 14, 1, wood4), p.caixa(8, 0, 8, 1, wood5),
        p.caixa(3, 2, 18, 1, wood5);
    for (const int x : {6, 10, 14}) p.caixa(x, 4, 3, 5, wood2), p.caixa(x + 2, 4, 1, 5, wood4);
    for (const int x : {0, 21})
        p.caixa(x, 1, 3, 36, wood4), p.caixa(x, 1, 1, 36, wood5), p.caixa(x + 2, 1, 1, 36, wood2),
            p.caixa(x, 0, 3, 2, gold4), p.ponto(x, 0, gold5);
    // Bedding is laid from below upwards: mattress, pillow, sheet, cover. The foot board comes
    // last and hides the cover's lowest row, 34.
    p.caixa(3, 10, 18, 26, snow4), p.caixa(3, 10, 1, 26, snow5);
    p.caixa(5, 9, 14, 7, snow5), p.caixa(6, 8, 12, 1, snow5), p.caixa(5, 15, 14, 1, snow3),
        p.caixa(18, 10, 1, 5, snow3), p.caixa(8, 11, 5, 1, snow4), p.caixa(12, 12, 3, 1, snow4);
    p.caixa(2, 18, 20, 3, snow5), p.caixa(2, 20, 20, 1, snow3);  // the sheet, turned down
    for (int y = 0; y < 14; ++y)
        for (int x = 0; x < 20; ++x) {  // patches, one from each coat that was
            // Squares of 4 by 4 take tones 4 and 3 in turn, one less at the right and lower rim. x
            // = 5, y = 1 gives pano[4]; x = 18, y = 1 gives pano[3 - 1].
            const int tom = (x / 4 + y / 4) % 2 ? 4 : 3, sombra = x > 16 || y > 11;
            p.ponto(2 + x, 21 + y, pano[tom - sombra]);
        }
    p.caixa(0, 34, 24, 5, wood4), p.caixa(0, 34, 24, 1, wood6), p.caixa(0, 35, 24, 1, wood5),
        p.caixa(8, 36, 8, 1, wood2), p.caixa(0, 38, 24, 1, wood1);
    p.pe = {12, 38};
    return p;
}

Quadro bau(Escala metal) {
    Quadro p(20, 18);
    p.caixa(1, 3, 18, 6, wood4), p.caixa(2, 1, 16, 3, wood5), p.caixa(2, 1, 16, 1, wood6),
        p.caixa(1, 9, 18, 8, wood3), p.caixa(1, 8, 18, 1, wood1), p.caixa(1, 16, 18, 1, wood1);
    p.caixa(2, 5, 16, 1, wood3), p.caixa(2, 12, 16, 1, wood2);
    // The bands come after lid and front, so they run across the seam between them; the lock goes
    // on top.
    for (int x : {3, 15}) p.caixa(x, 1, 2, 16, metal[3]), p.caixa(x, 1, 1, 16, metal[4]);
    p.caixa(8, 7, 4, 5, metal[4]), p.caixa(8, 7, 4, 1, metal[5]), p.caixa(9, 9, 2, 2, ink0);
    p.pe = {10, 16};
    p.sombra = {1, 0, 10, 2};
    return p;
}

Quadro mesa_de_jantar(int semente) {
    Quadro p(36, 26);
    // The legs start at row 16, but the box drawn next hides them down to row 18.
    for (int x : {2, 30})
        p.caixa(x, 16, 4, 9, wood3), p.caixa(x, 16, 1, 9, wood4), p.caixa(x + 3, 16, 1, 9, wood1),
            p.caixa(x, 24, 4, 1, wood1);
    caixa_de_madeira(p, 1, 3, 34, 16, 13);
    // Odd numbers give the laid table and even ones the desk, so the two pictures of the recipe
    // show one each.
    if (semente % 2) {  // a cloth, bread, a jug, a cup
        p.caixa(12, 3, 12, 16, rose3), p.caixa(12, 3, 1, 16, rose4), p.caixa(23, 3, 1, 16, rose2),
            p.caixa(14, 3, 1, 15, sand5), p.caixa(21, 3, 1, 15, sand5), p.caixa(12, 16, 12, 3, rose2);
        for (int x = 12; x < 24; x += 2) p.ponto(x, 19, sand5);
        p.elipse(18, 9, 5.4, 3.2, stone4), p.elipse(17.8, 8.6, 4.8, 2.6, stone6),
            p.elipse(18, 7.6, 3.4, 2, wood4), p.caixa(16, 6, 4, 1, wood6), p.ponto(17, 7, wood6),
            p.ponto(19, 8, wood6);
        p.elipse(28, 7, 2.8, 3.4, skinA2), p.caixa(27, 1, 3, 3, skinA3), p.caixa(26, 5, 1, 4, skinA4),
            p.caixa(31, 3, 1, 4, skinA1), p.caixa(5, 7, 4, 4, wood2), p.caixa(5, 7, 4, 1, sea4),
            p.caixa(5, 8, 1, 3, wood4), p.ponto(9, 9, wood2);
    } else {  // somebody writes here by candlelight
        p.caixa(7, 5, 11, 7, sand4), p.caixa(7, 5, 5, 7, sand5), p.caixa(13, 5, 5, 7, sand5),
            p.caixa(7, 12, 11, 1, wood2);
        for (int y : {6, 8, 10}) p.caixa(8, y, 3, 1, sand2), p.caixa(14, y, 3 - y % 3, 1, sand2);
        p.caixa(28, 6, 3, 3, ink2), p.caixa(28, 6, 3, 1, ink4), p.linha(29, 5, 32, 0, snow5),
            p.ponto(31, 2, snow3);
        p.caixa(21, 8, 6, 2, gold3), p.caixa(21, 8, 6, 1, gold4), p.caixa(22, 3, 3, 5, sand5),
            p.caixa(24, 3, 1, 5, sand4), p.caixa(23, 1, 1, 2, ember5), p.ponto(23, 0, ember6);
        p.brilhos.push_back({23, 1, 10});
    }
    p.pe = {18, 24};
    p.sombra = {1, -1, 18, 3};
    return p;
}

Quadro cadeira(bool de_costas) {
    Quadro p(14, 20);
    // The back is drawn before the seat when the chair faces us and after it when it is turned
    // away, so that the nearer part covers the other. Turned away it also starts 5 rows lower.
    auto encosto = [&](int y) {
        p.caixa(2, y, 10, 11, wood3), p.caixa(3, y - 1, 8, 1, wood5), p.caixa(2, y, 10, 2, wood5),
            p.caixa(2, y, 2, 11, wood4), p.caixa(10, y, 2, 11, wood2);
        for (const int x : {5, 8}) p.caixa(x, y + 3, 1, 7, wood1);
        p.caixa(2, y + 10, 10, 1, wood2);
    };
    for (const int x : {2, 10}) p.caixa(x, 13, 2, 6, wood3), p.caixa(x, 18, 2, 1, wood1);
    if (!de_costas) encosto(1);
    p.caixa(1, 10, 12, 4, wood5), p.caixa(1, 10, 12, 1, wood6), p.caixa(1, 14, 12, 1, wood2);
    p.caixa(3, 11, 8, 2, rose3), p.caixa(3, 11, 8, 1, rose4);
    if (de_costas) encosto(6);
    p.pe = {7, 18};
    p.sombra = {1, 0, 6, 1.6};
    return p;
}

// The order counts: MOV_ESTANTE turns its picture numbers 1 to 4 into these by n - 1.
enum class Cheia { livros, potes, panos, ferramentas };

Quadro estante(Cheia de) {
    Quadro p(32, 46);
    p.caixa(1, 2, 30, 42, wood1), p.caixa(0, 0, 32, 3, wood5), p.caixa(0, 0, 32, 1, wood6),
        p.caixa(0, 3, 2, 42, wood4), p.caixa(30, 3, 2, 42, wood2), p.caixa(0, 43, 32, 3, wood3);
    constexpr std::array<Escala, 6> CORES = {ROSE, SEA, GRASS, GOLD, VIOLET, SAND};
    for (int fila = 0; fila < 3; ++fila) {
        // Shelf boards lie at rows 14, 28 and 42; what stands on one is measured upwards from
        // base.
        const int base = 14 + fila * 14;
        p.caixa(2, base, 28, 2, wood4), p.caixa(2, base, 28, 1, wood5);
        for (int k = 0, x = 3; x < 28; ++k) {
            // Remainders take the place of chance, so no seed is needed. On the top shelf the
            // colour index runs 0, 5, 4, 3, 2, 1 and starts over.
            const Escala t = CORES[(k * 5 + fila * 2) % 6];
            // Books are 2, 3 and 4 wide on the first, second and third shelf; other things take 5
            // or 6.
            const int largo = de == Cheia::livros ? 2 + (k * 3 + fila) % 3 : 5 + (k + fila) % 2;
            // The right side board begins at column 30; a thing that would run into it ends the
            // row.
            if (x + largo > 30) break;
            // A remainder of 5 leaves the place empty while x still moves on; on the second shelf
            // that is the third place.
            if ((k * 7 + fila * 3) % 6 != 5) {
                const int alto = de == Cheia::livros  ? 7 + (k * 5 + fila) % 3
                                 : de == Cheia::panos ? 5
                                                      : 6 + (k + fila) % 3;
                if (de == Cheia::ferramentas)
                    p.caixa(x + 1, base - 8, 1, 8, wood5), p.caixa(x, base - 9, 4, 3, ink4),
                        p.caixa(x, base - 9, 4, 1, ink6);
                else if (de == Cheia::potes)
                    p.elipse(x + 2, base - 3, 2.4, 3, t[3]), p.caixa(x + 1, base - 7, 2, 2, t[4]),
                        p.ponto(x + 1, base - 4, t[5]);
                else
                    p.caixa(x, base - alto, largo, alto, t[3]), p.caixa(x, base - alto, 1, alto, t[4]),
                        p.caixa(x, base - alto + 2, largo, 1, de == Cheia::livros ? gold4 : t[2]);
            }
            x += largo + (de == Cheia::livros ? 0 : 1);
        }
    }
    p.pe = {16, 44};
    p.sombra = {2, 0, 16, 2};
    return p;
}

// Flat on the floor: low enough to lie down by itself in any room.
Quadro tapete(Escala t, Escala u) {
    Quadro p(46, 26);
    // Rectangles laid one inside the other, each leaving a rim of the one before in sight. Columns
    // 0, 1, 44 and 45 stay free for the fringe.
    p.caixa(2, 0, 42, 26, t[1]), p.caixa(2, 0, 42, 25, t[2]), p.caixa(4, 2, 38, 22, u[4]),
        p.caixa(5, 3, 36, 20, t[3]), p.caixa(8, 6, 30, 14, u[3]), p.caixa(9, 7, 28, 12, t[2]);
    for (int x = 6; x < 41; x += 3) p.ponto(x, 4, u[4]), p.ponto(x, 21, u[4]);
    for (int y = 7; y < 20; y += 3) p.ponto(6, y, u[4]), p.ponto(39, y, u[4]);
    // The fractions turn x into a double, since braces refuse the narrowing from int. The middle
    // diamond comes later and covers the inner tips of these two.
    for (const int x : {13, 33}) p.poligono({{x + 0., 9}, {x + 4., 13}, {x + 0., 17}, {x - 4., 13}}, t[4]);
    p.poligono({{23, 7}, {31, 13}, {23, 19}, {15, 13}}, u[4]),
        p.poligono({{23, 9}, {28, 13}, {23, 17}, {18, 13}}, t[3]), p.caixa(22, 12, 3, 3, u[5]);
    for (int y = 1; y < 26; y += 3) p.caixa(0, y, 2, 1, u[5]), p.caixa(44, y, 2, 1, u[5]);
    p.pe = {23, 25};
    return p;
}

Quadro caldeirao(int quadro) {
    Quadro p(28, 34);
    for (int x : {5, 13, 20}) p.caixa(x, 28, 3, 4, ink1);
    // The two flames stand closer together on odd frames, and the belly painted afterwards hides
    // their tops.
    p.caixa(6, 29, 15, 3, ember2), p.caixa(8 + quadro % 2, 27, 4, 4, ember4),
        p.caixa(14 - quadro % 2, 28, 4, 3, ember5);
    p.elipse(13.5, 20, 13, 10, ink1), p.elipse(12.5, 19, 11, 8.4, ink2), p.elipse(9.5, 17, 5, 5, ink3),
        p.elipse(13.5, 12, 13, 4.6, ink4), p.elipse(13.5, 12, 10.6, 3.3, teal2),
        p.elipse(12.5, 12, 8, 2.2, teal4);
    constexpr std::array<std::array<Lugar, 3>, 4> BOLHAS = {{{{{9, 11}, {16, 12}, {13, 8}}},
                                                             {{{10, 9}, {17, 11}, {12, 12}}},
                                                             {{{8, 12}, {15, 9}, {18, 12}}},
                                                             {{{11, 11}, {14, 6}, {17, 10}}}}};
    // The frame picks one row of BOLHAS, so the bubbles jump between four sets of places; the
    // recipe asks for four frames to match.
    for (const Lugar& b : BOLHAS[quadro % 4])
        p.elipse(b.x, b.y, 1.8, 1.8, teal3), p.ponto(b.x - 1, b.y - 1, teal5);
    p.brilhos.push_back({13, 26, 14});
    p.pe = {14, 31};
    p.sombra = {1, 0, 13, 3};
    return p;
}

Quadro lareira(int quadro) {
    Quadro p(44, 52);
    p.colar(calcada(stone3, stone4, stone2, false).recorte(0, 0, 36, 37), 4, 14);
    p.colar(calcada(stone3, stone4, stone2, false).recorte(20, 10, 24, 11), 10, 0);
    p.caixa(10, 0, 1, 10, stone5), p.caixa(33, 0, 1, 10, stone1), p.caixa(4, 16, 1, 35, stone5),
        p.caixa(39, 16, 1, 35, stone1);
    p.caixa(0, 10, 44, 5, wood4), p.caixa(0, 10, 44, 1, wood6), p.caixa(0, 14, 44, 1, wood2),
        p.caixa(4, 15, 36, 2, stone1);
    for (const int x : {3, 37}) p.caixa(x, 15, 4, 3, wood3), p.caixa(x, 15, 1, 3, wood5);
    // The ellipses shape the arch. From about row 32 down, rectangles carry them on as straight
    // sides, with 3 columns of lighter stone on each side of the opening.
    Mascara boca = p.mascara_vazia(), arco = boca;
    arco.elipse(22, 32, 13.5, 11.5), boca.elipse(22, 32, 10.5, 8.5);
    p.pintar(arco, stone4), p.caixa(9, 32, 27, 18, stone4), p.pintar(boca, ink0),
        p.caixa(12, 31, 21, 19, ink0);
    for (int k = 0; k < 7; ++k) {  // the stones that hold the arch
        // Angles run from pi to twice pi, which is the upper half, as y grows downwards. The
        // middle stone, k = 3, has 1.5 pi, and its line goes straight up from row 23.5 to row 21.
        const double a = 3.141592653589793 * (1 + (k + .5) / 7);
        p.linha(22 + std::cos(a) * 10.5, 32 + std::sin(a) * 8.5, 22 + std::cos(a) * 13, 32 + std::sin(a) * 11,
                stone2);
    }
    for (int y = 36; y < 49; y += 5) p.caixa(9, y, 3, 1, stone2), p.caixa(33, y, 3, 1, stone2);
    p.caixa(14, 44, 17, 5, ink1), p.caixa(7, 49, 30, 3, stone5), p.caixa(7, 49, 30, 1, stone6),
        p.caixa(7, 51, 30, 1, stone2);
    // The fire is the one part that depends on quadro. It is pasted after the opening has been
    // blackened, or it would be painted out.
    const Quadro f = fogueira(quadro);
    p.colar(f.recorte(4, 0, 18, 20), 13, 30);
    p.caixa(5, 5, 4, 5, gold3), p.caixa(5, 5, 1, 5, gold5), p.caixa(6, 3, 2, 2, grass4), p.ponto(5, 2, rose4),
        p.ponto(8, 3, rose4);  // a pot of flowers, a plate, somebody's ship in a frame
    p.elipse(37, 6, 3.6, 3.6, sea3), p.elipse(37, 6, 2, 2, snow5);
    p.caixa(16, 1, 12, 8, gold2), p.caixa(17, 2, 10, 6, sea4), p.caixa(17, 6, 10, 2, sea2),
        p.caixa(20, 5, 4, 1, wood3), p.caixa(21, 3, 2, 2, snow5);
    p.brilhos.push_back({22, 42, 22});
    p.pe = {22, 50};
    return p;
}

Quadro balcao(bool com_portinhola) {
    Quadro p(64, 28);
    caixa_de_madeira(p, 0, 2, 64, 25, 9);
    // Five panels, at x 3, 15, 27, 39 and 51, the last ending at column 60 of 64.
    for (int x = 3; x < 60; x += 12) almofada(p, x, 13, 10, 11);
    p.caixa(6, 2, 11, 6, sand4), p.caixa(6, 2, 5, 6, sand5), p.caixa(12, 2, 5, 6, sand5),
        p.caixa(6, 8, 11, 1, wood2);
    for (int y : {3, 5}) p.caixa(7, y, 3, 1, sand2), p.caixa(13, y, 3, 1, sand2);  // who owes what
    p.elipse(42, 6, 3, 2.6, gold3), p.caixa(40, 4, 2, 2, gold5), p.caixa(39, 8, 7, 1, gold2),
        p.ponto(42, 2, gold5);
    for (int x : {50, 55})
        p.caixa(x, 2, 4, 6, wood3), p.caixa(x, 2, 1, 6, wood5), p.caixa(x, 1, 4, 2, snow5),
            p.ponto(x + 4, 4, wood3), p.caixa(x, 8, 4, 1, wood2);
    // The flap is drawn last, over the finished counter, with two dark lines running down the
    // front to mark out a door.
    if (com_portinhola)
        p.caixa(26, 2, 10, 9, wood3), p.caixa(26, 2, 10, 1, wood5), p.caixa(26, 2, 1, 25, wood1),
            p.caixa(35, 2, 1, 25, wood1);
    p.pe = {32, 26};
    p.sombra = {1, 0, 32, 2};
    return p;
}

Quadro escada_de_casa(bool sobe) {
    Quadro p(28, sobe ? 44 : 24);
    // Nine steps from row 39 up to row 7, or five from row 2 down to row 18. A step takes 4 rows,
    // 2 for the tread and 2 for the riser, so both flights fit their heights of 44 and 24.
    const int n = sobe ? 9 : 5, h = p.altura();
    p.caixa(0, 0, 28, h, ink0);
    for (int k = 0; k < n; ++k) {  // into the dark, up or down
        const int y = sobe ? 39 - k * 4 : 2 + k * 4, tom = sobe ? 5 - k / 3 : 5 - k;
        p.caixa(3, y, 22, 2, WOOD[tom]), p.caixa(3, y, 22, 1, WOOD[tom + 1]),
            p.caixa(3, y + 2, 22, 2, WOOD[tom - 2]);
        p.caixa(10, y, 8, 2, ROSE[tom - 1]), p.caixa(10, y + 2, 8, 2, ROSE[tom - 3]);
    }
    // The rails come after the steps and cover their ends, which reach one column under each. The
    // lower posts are measured from h, so they suit both heights.
    for (int x : {0, 24}) {
        p.caixa(x, 0, 4, h, wood3), p.caixa(x, 0, 1, h, wood5), p.caixa(x + 3, 0, 1, h, wood1);
        for (int y = 5; y < h - 4; y += 5) p.caixa(x + 1, y, 2, 2, wood1);
        p.caixa(x, h - 8, 4, 8, wood4), p.caixa(x, h - 8, 1, 8, wood6), p.caixa(x, h - 10, 4, 3, gold4),
            p.caixa(x, h - 10, 2, 1, gold5), p.caixa(x, h - 1, 4, 1, wood1);
    }
    p.pe = {14, h - 1};
    return p;
}

// Three candles on a stand as high as a man.
Quadro castical(int quadro) {
    Quadro p(18, 36);
    p.caixa(8, 14, 2, 19, gold3), p.caixa(8, 14, 1, 19, gold5);
    p.caixa(5, 33, 8, 2, gold2), p.caixa(5, 33, 8, 1, gold4), p.caixa(7, 20, 4, 2, gold2);
    p.caixa(2, 17, 14, 2, gold3), p.caixa(2, 17, 14, 1, gold5), p.caixa(2, 14, 2, 3, gold3),
        p.caixa(14, 14, 2, 3, gold2);
    // The third number shifts the phase of a flame: in frame 0 the tips stand at -1, 0 and 1, in
    // frame 1 at 0, 1 and 0. The tip alone moves, while the body of the flame keeps its place.
    for (auto [x, y, n] : {std::array{1, 9, 0}, {7, 7, 1}, {13, 9, 2}}) {
        p.caixa(x, y + 4, 4, 1, gold4), p.caixa(x + 1, y, 2, 4, sand5), p.caixa(x + 2, y, 1, 4, sand4);
        const int sopro = (quadro + n) % 4 == 0   ? -1
                          : (quadro + n) % 4 == 2 ? 1
                                                  : 0;  // each flame for itself
        p.caixa(x, y - 4, 4, 3, ember4), p.caixa(x + 1, y - 1, 2, 1, ember4),
            p.caixa(x + 1, y - 4, 2, 3, ember6), p.caixa(x + 1 + sopro, y - 6, 1, 2, ember5);
    }
    p.brilhos.push_back({9, 5, 18});
    p.pe = {9, 34};
    p.sombra = {1, 0, 5, 1.4};
    return p;
}

Quadro tear() {
    Quadro p(38, 40);
    for (int x : {2, 32}) poste(p, x, 2, 36, 4);
    p.caixa(2, 4, 34, 3, wood4), p.caixa(2, 4, 34, 1, wood6), p.caixa(2, 28, 34, 3, wood3);
    for (int x = 7; x < 31; x += 2) p.caixa(x, 7, 1, 12, sand5);
    // Woven rows change colour in pairs, the even one lighter: row 20 gives 10 % 4 = 2, SEA in
    // tone 4, and row 21 the same in tone 3.
    for (int y = 19; y < 28; ++y)
        p.caixa(7, y, 24, 1, std::array<Escala, 4>{ROSE, GOLD, SEA, GOLD}[y / 2 % 4][y % 2 ? 3 : 4]);
    // Lies over rows 17 and 18, the last of the bare threads, just above the cloth.
    p.caixa(5, 17, 28, 2, wood5);
    p.pe = {19, 37};
    p.sombra = {2, 0, 18, 2};
    return p;
}

Quadro fornalha(int quadro) {
    Quadro p(40, 48);
    const Quadro tijolo = calcada(skinA1, skinA2, skinA0, false);
    p.colar(tijolo.recorte(0, 0, 32, 31), 4, 16), p.colar(tijolo.recorte(9, 5, 14, 13), 13, 0);
    p.caixa(4, 16, 1, 31, skinA3), p.caixa(35, 16, 1, 31, skinA0), p.caixa(13, 0, 1, 12, skinA3),
        p.caixa(26, 0, 1, 12, skinA0);
    p.caixa(2, 12, 36, 5, stone4), p.caixa(2, 12, 36, 1, stone6), p.caixa(2, 16, 36, 1, stone1);
    // Built like the mouth of lareira: ellipses for the arch, rectangles for the straight sides,
    // light stone first and the black opening inside it.
    Mascara boca = p.mascara_vazia(), arco = boca;
    arco.elipse(19.5, 29, 12.5, 9), boca.elipse(19.5, 30, 10, 7.5);
    p.pintar(arco, stone4), p.caixa(7, 29, 26, 12, stone4), p.pintar(boca, ink0),
        p.caixa(10, 29, 20, 12, ink0);
    // The fire swells and shrinks about column 20. For w = 15 the wide glow covers columns 13 to
    // 27, and the hot core, 15 / 2 = 7 wide, covers 17 to 23.
    const int w = std::array{12, 15, 10}[quadro % 3];
    p.caixa(11, 33, 18, 8, ember1), p.caixa(12, 35, 16, 6, ember2), p.caixa(20 - w / 2, 35, w, 4, ember4),
        p.caixa(20 - w / 4, 36, w / 2, 2, ember6);
    for (int x = 13; x < 28; x += 4) p.caixa(x, 29, 1, 12, ink2);  // bars
    p.caixa(6, 41, 28, 3, stone5), p.caixa(6, 41, 28, 1, stone6), p.caixa(6, 44, 28, 3, stone2);
    p.brilhos.push_back({20, 34, 22});
    p.pe = {20, 46};
    return p;
}

Quadro bigorna() {
    Quadro p(24, 22);
    p.caixa(6, 13, 12, 8, wood3), p.caixa(6, 13, 12, 2, wood5), p.caixa(6, 20, 12, 1, wood1);
    // The iron comes after the block and covers its top row, 13.
    p.caixa(3, 3, 17, 5, ink4), p.caixa(3, 3, 17, 1, ink6), p.caixa(0, 4, 4, 2, ink4),
        p.caixa(8, 8, 8, 3, ink3), p.caixa(6, 11, 12, 3, ink4), p.caixa(6, 13, 12, 1, ink2);
    p.pe = {12, 20};
    p.sombra = {1, 0, 9, 2};
    return p;
}

// ---------------------------------------------------------------- court and jail

Quadro bancada_do_juiz() {
    Quadro p(72, 46);
    caixa_de_madeira(p, 4, 14, 64, 31, 6);
    // The plinth is 4 columns wider than the desk on each side and covers its lowest rows; the
    // raised middle reaches above the desk top.
    p.caixa(0, 40, 72, 5, wood4), p.caixa(0, 40, 72, 1, wood6), p.caixa(22, 4, 28, 12, wood4),
        p.caixa(22, 4, 28, 2, wood6);
    for (int x : {8, 51}) almofada(p, x, 23, 14, 15);
    p.caixa(27, 22, 18, 17, rose2), p.caixa(27, 22, 3, 17, rose3), p.caixa(34, 25, 4, 10, gold4),
        p.caixa(30, 27, 12, 1, gold4), p.caixa(29, 28, 3, 3, gold3), p.caixa(40, 28, 3, 3, gold3);
    p.caixa(54, 11, 6, 4, wood3), p.linha(58, 12, 64, 9, wood5, 2), p.caixa(10, 12, 12, 4, sand5);
    p.pe = {36, 44};
    p.sombra = {2, 0, 36, 2};
    return p;
}

// The same for a room where somebody sits behind it: he is seen above the desk, before the back of his chair.
Quadro tribuna() {
    Quadro p(72, 28);
    // As wide as bancada_do_juiz, with the same footprint in the recipes, but its front is cut
    // down so that the picture is 28 rows high instead of 46.
    caixa_de_madeira(p, 4, 5, 64, 22, 5);
    p.caixa(0, 23, 72, 4, wood4), p.caixa(0, 23, 72, 1, wood6);
    for (int x : {8, 51}) almofada(p, x, 12, 14, 10);
    p.caixa(27, 10, 18, 13, rose2), p.caixa(27, 10, 3, 13, rose3), p.caixa(35, 12, 2, 9, gold4),
        p.caixa(30, 13, 12, 1, gold4), p.caixa(29, 14, 3, 3, gold3), p.caixa(40, 14, 3, 3, gold3);
    p.caixa(54, 3, 6, 4, wood3), p.linha(58, 4, 64, 1, wood5, 2), p.caixa(10, 4, 12, 4, sand5);
    p.pe = {36, 26};
    p.sombra = {2, 0, 36, 2};
    return p;
}

Quadro espaldar() {
    Quadro p(30, 36);
    p.caixa(2, 3, 26, 32, wood3), p.caixa(2, 3, 26, 2, wood6), p.caixa(2, 3, 2, 32, wood5),
        p.caixa(26, 3, 2, 32, wood2);
    p.caixa(6, 8, 18, 26, rose2), p.caixa(6, 8, 18, 1, rose4), p.caixa(6, 8, 2, 26, rose3);
    // y moves by 5, so its parity changes from row to row, and with it the start at 12 or 9: the
    // studs are staggered. The dark point to the lower right of each makes it stand out.
    for (int y = 11; y < 32; y += 5)
        for (int x = 9 + y % 2 * 3; x < 23; x += 6) p.ponto(x, y, gold4), p.ponto(x + 1, y + 1, rose1);
    for (int x : {0, 26}) p.caixa(x, 0, 4, 4, gold4), p.caixa(x, 0, 4, 1, gold5);
    p.pe = {15, 34};
    return p;
}

Quadro cadeira_de_jurado() {
    Quadro p(16, 22);
    p.caixa(2, 0, 12, 13, rose2), p.caixa(2, 0, 12, 2, wood5), p.caixa(2, 2, 2, 11, rose3),
        p.caixa(1, 11, 14, 5, rose3), p.caixa(1, 11, 14, 1, rose4), p.caixa(0, 8, 2, 9, wood4),
        p.caixa(14, 8, 2, 9, wood2), p.caixa(1, 16, 14, 2, wood3), p.caixa(2, 18, 2, 3, wood2),
        p.caixa(12, 18, 2, 3, wood2);
    p.pe = {8, 20};
    return p;
}

Quadro grade() {
    Quadro p(32, 40);
    p.caixa(0, 2, 32, 3, ink4), p.caixa(0, 2, 32, 1, ink6), p.caixa(0, 34, 32, 3, ink3),
        p.caixa(0, 34, 32, 1, ink5);
    // Uprights come after the crossbars and so pass in front of them: five, 6 columns apart.
    for (int x = 2; x < 32; x += 6) p.caixa(x, 0, 2, 39, ink4), p.caixa(x, 0, 1, 39, ink6);
    p.pe = {16, 38};
    return p;
}

}  // namespace

void receitas_dos_moveis(Receitas& r) {
    // Adds a recipe for still pictures and returns it, so that a caller can set what the helper
    // leaves out, as MOV_TAPETE does with deitado. Use the reference at once, before another
    // recipe is pushed. The drawers below count their picture number from 1.
    auto peca = [&](std::string familia, int quantas, int pegada, std::function<Quadro(int)> f) -> Receita& {
        r.push_back({.familia = std::move(familia),
                     .quantos = quantas,
                     .categoria = "vila",
                     .pegada_l = pegada,
                     .desenhar = cada(std::move(f))});
        return r.back();
    };
    // Adds a recipe for something that burns or boils. The picture number is ignored and the frame
    // of Momento goes to f, so quadros has to agree with the remainder f takes: 4 in caldeirao and
    // castical, 3 in fornalha.
    auto movel = [&](std::string familia, int pegada, int quadros, double ritmo, int luz, Quadro (*f)(int)) {
        r.push_back({.familia = std::move(familia),
                     .categoria = "vila",
                     .pegada_l = pegada,
                     .desenhar = [f](int, Momento m) { return f(m.quadro); },
                     .quadros = quadros,
                     .ritmo = ritmo,
                     .luz = luz});
    };
    peca("PISO_TABUA", 2, 0, [](int n) { return n == 1 ? piso_tabua(WOOD, 4) : piso_tabua(WOOD, 3); });
    peca("PISO_LAJE", 4, 0, [](int n) {
        constexpr std::array<std::array<Cor, 3>, 4> CORES = {{{sand3, sand4, sand2},
                                                              {stone3, stone4, stone2},
                                                              {skinA2, skinA3, skinA1},
                                                              {moss2, moss3, moss1}}};
        // n - 1 indexes CORES, so the count given to peca must not exceed its rows.
        return calcada(CORES[n - 1][0], CORES[n - 1][1], CORES[n - 1][2], false);
    });
    peca("PISO_LADRILHO", 3, 0, [](int n) {
        return n == 1   ? piso_ladrilho(SAND, 4, SEA)
               : n == 2 ? piso_ladrilho(SAND, 4, ROSE)
                        : piso_ladrilho(STONE, 3, VIOLET);
    });
    // The number is cast straight to Muro, so the three pictures follow the order in which that
    // enum is declared.
    peca("PAREDE", 3, 0, [](int n) { return parede(static_cast<Muro>(n - 1)); });
    // Static, so that the lambda can index it without a capture, which a local array of automatic
    // storage would need.
    static constexpr std::array<Escala, 4> PANOS = {SEA, ROSE, VIOLET, GRASS};
    peca("MOV_CAMA", 4, 1, [](int n) { return cama(PANOS[n - 1]); });
    peca("MOV_BAU", 2, 1, [](int n) { return bau(n == 1 ? GOLD : INK); });
    peca("MOV_MESA", 2, 2, mesa_de_jantar), peca("MOV_CADEIRA", 2, 1, [](int n) { return cadeira(n == 2); });
    peca("MOV_ESTANTE", 4, 2, [](int n) { return estante(static_cast<Cheia>(n - 1)); });
    peca("MOV_TAPETE", 3, 0, [](int n) {
        return n == 1 ? tapete(ROSE, GOLD) : n == 2 ? tapete(SEA, SAND) : tapete(VIOLET, SNOW);
    }).deitado = true;
    peca("MOV_BALCAO", 2, 4, [](int n) { return balcao(n == 2); });
    peca("MOV_ESCADA", 2, 1, [](int n) { return escada_de_casa(n == 1); });
    peca("MOV_TEAR", 1, 2, [](int) { return tear(); }),
        peca("MOV_BIGORNA", 1, 1, [](int) { return bigorna(); });
    peca("MOV_JUIZ", 1, 4, [](int) { return bancada_do_juiz(); }),
        peca("MOV_TRIBUNA", 1, 4, [](int) { return tribuna(); }),
        peca("MOV_ESPALDAR", 1, 2, [](int) { return espaldar(); }),
        peca("MOV_JURADO", 1, 1, [](int) { return cadeira_de_jurado(); });
    peca("MOV_GRADE", 1, 2, [](int) { return grade(); });
    // The numbers are footprint, frames, pace and light, in that order.
    movel("MOV_CALDEIRAO", 1, 4, 5, 80, caldeirao), movel("MOV_LAREIRA", 3, 4, 8, 120, lareira),
        movel("MOV_FORNALHA", 2, 3, 5, 120, fornalha), movel("MOV_VELA", 1, 4, 6, 90, castical);
}

}  // namespace arte
