// What stands inside houses, and the floors and walls that rooms are laid with.
#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/chao.h"
#include "ferramentas/arte_mundo/arte/coisas.h"
#include "ferramentas/arte_mundo/arte/moldes.h"
#include "ferramentas/arte_mundo/arte/partes.h"
#include "ferramentas/arte_mundo/arte/receitas.h"

namespace arte {

namespace {

// ---------------------------------------------------------------- floors and walls, one tile each

Quadro piso_tabua(Escala t, int b) {
    Quadro p(TILE, TILE, t[b]);
    for (int k = 0; k < 4; ++k) {
        const int y = k * 4, emenda = k * 7 % 16;
        p.caixa(0, y, TILE, 1, t[b + 1]), p.caixa(0, y + 3, TILE, 1, t[b - 1]);
        p.caixa(emenda, y, 1, 4, t[b - 1]), p.caixa((emenda + 6) % 12, y + 2, 3, 1, t[b - 1]);
    }
    return p;
}

Quadro piso_laje(Cor base, Cor luz, Cor junta) {
    Quadro p(TILE, TILE, junta);
    p.estampar(CALCADA[0], {{'m', base}, {'l', luz}}, 0, 0);
    p.caixa(8, 0, 4, 1, luz), p.caixa(4, 5, 3, 1, luz);
    return p;
}

Quadro piso_ladrilho(Escala a, Escala b) {
    Quadro p(TILE, TILE);
    for (int j = 0; j < 2; ++j)
        for (int i = 0; i < 2; ++i) {
            const Escala t = (i + j) % 2 ? a : b;
            p.caixa(i * 8, j * 8, 8, 8, t[3]), p.caixa(i * 8, j * 8, 8, 1, t[4]),
                p.caixa(i * 8 + 7, j * 8, 1, 8, t[2]), p.caixa(i * 8, j * 8 + 7, 8, 1, t[2]);
        }
    return p;
}

Quadro parede(Muro tipo) {
    Quadro p(TILE, TILE);
    switch (tipo) {
        case Muro::reboco: {
            p.caixa(0, 0, TILE, TILE, sand5);
            for (auto [x, y] : {std::pair{3, 4}, {10, 11}})
                p.caixa(x, y, 4, 1, sand4), p.caixa(x + 1, y + 1, 3, 1, sand4);
            break;
        }
        case Muro::arenito:
            p = piso_laje(sand4, sand5, sand3);
            break;
        case Muro::pedra_clara:
        case Muro::pedra_escura:
            p = piso_laje(stone2, stone3, stone1);
            break;
    }
    return p;
}

// ---------------------------------------------------------------- furniture

void caixa_de_madeira(Quadro& p, int x, int y, int w, int h, int topo) {
    p.caixa(x, y, w, topo, wood5), p.caixa(x, y, w, 1, wood6), p.caixa(x, y + topo, w, h - topo, wood3);
    p.caixa(x, y + topo, 1, h - topo, wood4), p.caixa(x + w - 1, y + topo, 1, h - topo, wood2),
        p.caixa(x, y + h - 1, w, 1, wood1);
}

Quadro cama(Escala pano) {
    Quadro p(24, 40);
    p.caixa(1, 0, 22, 12, wood3), p.caixa(1, 0, 22, 2, wood5), p.caixa(1, 0, 2, 12, wood4);
    p.caixa(1, 8, 22, 30, wood4), p.caixa(3, 8, 18, 9, sand5), p.caixa(5, 9, 14, 6, snow5),
        p.caixa(5, 14, 14, 1, snow3);
    p.caixa(2, 17, 20, 17, pano[3]), p.caixa(2, 17, 20, 3, pano[4]), p.caixa(2, 17, 3, 17, pano[4]),
        p.caixa(19, 20, 3, 14, pano[2]);
    for (int y = 23; y < 33; y += 4) p.caixa(7, y, 9, 1, pano[2]);
    p.caixa(1, 33, 22, 6, wood3), p.caixa(1, 33, 22, 1, wood5), p.caixa(1, 38, 22, 1, wood1);
    p.pe = {12, 38};
    return p;
}

Quadro bau(Escala metal) {
    Quadro p(20, 18);
    p.caixa(1, 3, 18, 6, wood4), p.caixa(2, 1, 16, 3, wood5), p.caixa(2, 1, 16, 1, wood6),
        p.caixa(1, 9, 18, 8, wood3), p.caixa(1, 8, 18, 1, wood1), p.caixa(1, 16, 18, 1, wood1);
    for (int x : {3, 15}) p.caixa(x, 1, 2, 16, metal[3]), p.caixa(x, 1, 1, 16, metal[4]);
    p.caixa(8, 7, 4, 5, metal[4]), p.caixa(8, 7, 4, 1, metal[5]), p.caixa(9, 9, 2, 2, ink0);
    p.pe = {10, 16};
    p.sombra = {1, 0, 10, 2};
    return p;
}

Quadro mesa_de_jantar(int semente) {
    Quadro p(36, 26);
    caixa_de_madeira(p, 1, 3, 34, 16, 12);
    for (int x : {3, 29})
        p.caixa(x, 18, 4, 7, wood3), p.caixa(x, 18, 1, 7, wood4), p.caixa(x, 24, 4, 1, wood1);
    if (semente % 2) {
        p.elipse(10, 8, 5, 2.6, stone5), p.elipse(10, 7.6, 3, 1.4, sand5),
            p.caixa(8, 6, 4, 2, gold3);  // bread, a jug, a cup
        p.caixa(20, 2, 5, 7, skinA2), p.caixa(20, 2, 2, 7, skinA3), p.caixa(25, 4, 1, 3, skinA1),
            p.caixa(28, 6, 3, 4, wood2), p.caixa(28, 6, 3, 1, sea4);
    } else {
        p.caixa(7, 5, 9, 6, sand5), p.caixa(8, 6, 7, 1, sand2), p.caixa(8, 8, 5, 1, sand2),
            p.caixa(20, 2, 3, 7, sand5), p.caixa(21, 0, 1, 2, ember5), p.caixa(18, 9, 7, 1, gold3);
        p.brilhos.push_back({21, 1, 10});
    }
    p.pe = {18, 24};
    p.sombra = {1, -1, 18, 3};
    return p;
}

Quadro cadeira(bool de_costas) {
    Quadro p(14, 20);
    if (!de_costas)
        p.caixa(2, 0, 10, 11, wood4), p.caixa(2, 0, 10, 1, wood6), p.caixa(4, 3, 6, 2, wood2),
            p.caixa(4, 7, 6, 2, wood2);
    p.caixa(1, 9, 12, 5, wood5), p.caixa(1, 9, 12, 1, wood6), p.caixa(1, 14, 12, 1, wood2),
        p.caixa(2, 14, 2, 5, wood3), p.caixa(10, 14, 2, 5, wood2);
    if (de_costas)
        p.caixa(2, 5, 10, 11, wood3), p.caixa(2, 5, 10, 1, wood5), p.caixa(4, 8, 6, 2, wood1),
            p.caixa(4, 12, 6, 2, wood1);
    p.pe = {7, 18};
    p.sombra = {1, 0, 6, 1.6};
    return p;
}

enum class Cheia { livros, potes, panos, ferramentas };

Quadro estante(Cheia de) {
    Quadro p(32, 46);
    p.caixa(1, 2, 30, 42, wood1), p.caixa(0, 0, 32, 3, wood5), p.caixa(0, 0, 32, 1, wood6),
        p.caixa(0, 3, 2, 42, wood4), p.caixa(30, 3, 2, 42, wood2), p.caixa(0, 43, 32, 3, wood3);
    constexpr std::array<Escala, 6> CORES = {ROSE, SEA, GRASS, GOLD, VIOLET, SAND};
    for (int fila = 0; fila < 3; ++fila) {
        const int base = 14 + fila * 14;
        p.caixa(2, base, 28, 2, wood4), p.caixa(2, base, 28, 1, wood5);
        for (int k = 0, x = 3; x < 28; ++k) {
            const Escala t = CORES[(k * 5 + fila * 2) % 6];
            const int largo = de == Cheia::livros ? 2 + (k * 3 + fila) % 3 : 5 + (k + fila) % 2;
            if (x + largo > 30) break;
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
    p.caixa(2, 0, 42, 26, t[2]), p.caixa(4, 2, 38, 22, t[3]), p.caixa(6, 4, 34, 18, u[3]),
        p.caixa(8, 6, 30, 14, t[3]);
    p.poligono({{23, 7}, {33, 13}, {23, 19}, {13, 13}}, u[4]),
        p.poligono({{23, 10}, {28, 13}, {23, 16}, {18, 13}}, t[2]);
    for (int y = 1; y < 26; y += 3) p.caixa(0, y, 2, 1, u[5]), p.caixa(44, y, 2, 1, u[5]);
    p.pe = {23, 25};
    return p;
}

Quadro caldeirao(int quadro) {
    Quadro p(28, 34);
    for (int x : {5, 13, 20}) p.caixa(x, 28, 3, 4, ink1);
    p.caixa(6, 29, 15, 3, ember2), p.caixa(8 + quadro % 2, 27, 4, 4, ember4),
        p.caixa(14 - quadro % 2, 28, 4, 3, ember5);
    p.elipse(13.5, 20, 13, 10, ink1), p.elipse(12.5, 19, 11, 8.4, ink2), p.elipse(9.5, 17, 5, 5, ink3),
        p.elipse(13.5, 12, 13, 4.6, ink4), p.elipse(13.5, 12, 10.6, 3.3, teal2),
        p.elipse(12.5, 12, 8, 2.2, teal4);
    constexpr std::array<std::array<Lugar, 3>, 4> BOLHAS = {{{{{9, 11}, {16, 12}, {13, 8}}},
                                                             {{{10, 9}, {17, 11}, {12, 12}}},
                                                             {{{8, 12}, {15, 9}, {18, 12}}},
                                                             {{{11, 11}, {14, 6}, {17, 10}}}}};
    for (const Lugar& b : BOLHAS[quadro % 4])
        p.elipse(b.x, b.y, 1.8, 1.8, teal3), p.ponto(b.x - 1, b.y - 1, teal5);
    p.brilhos.push_back({13, 26, 14});
    p.pe = {14, 31};
    p.sombra = {1, 0, 13, 3};
    return p;
}

Quadro lareira(int quadro) {
    Quadro p(44, 52);
    p.caixa(4, 14, 36, 37, stone3), p.caixa(0, 10, 44, 6, stone5), p.caixa(0, 15, 44, 1, stone2),
        p.caixa(10, 0, 24, 10, stone3), p.caixa(10, 0, 3, 10, stone4);
    for (int y = 18; y < 50; y += 6)
        for (int x = 4 + (y / 6 % 2) * 4; x < 38; x += 9)
            p.caixa(x, y, 8, 1, stone2), p.caixa(x, y, 1, 5, stone2);
    p.caixa(11, 24, 22, 26, ink0), p.caixa(12, 22, 20, 2, ink0), p.caixa(9, 49, 26, 3, stone5);
    const Quadro f = fogueira(quadro);
    p.colar(f.recorte(4, 0, 18, 20), 13, 30);
    p.caixa(6, 5, 5, 5, gold3), p.caixa(33, 3, 6, 7, sea2), p.caixa(33, 3, 2, 7, sea4);
    p.brilhos.push_back({22, 42, 22});
    p.pe = {22, 50};
    return p;
}

Quadro balcao(bool com_portinhola) {
    Quadro p(64, 28);
    caixa_de_madeira(p, 0, 2, 64, 25, 8);
    for (int x = 6; x < 60; x += 13)
        p.caixa(x, 13, 10, 10, wood2), p.caixa(x + 1, 14, 8, 8, wood4), p.caixa(x + 1, 14, 8, 1, wood5);
    p.caixa(8, 0, 7, 6, ink4), p.caixa(8, 0, 7, 1, ink6), p.caixa(10, 6, 3, 1, gold4);  // scales and a ledger
    p.caixa(40, 3, 12, 5, sand5), p.caixa(46, 3, 1, 5, sand2), p.caixa(56, 1, 2, 5, snow5);
    if (com_portinhola) p.caixa(26, 2, 10, 8, wood3), p.caixa(26, 2, 10, 1, wood5);
    p.pe = {32, 26};
    p.sombra = {1, 0, 32, 2};
    return p;
}

Quadro escada_de_casa(bool sobe) {
    Quadro p(28, sobe ? 44 : 24);
    const int n = sobe ? 9 : 5;
    if (!sobe) p.caixa(0, 0, 28, 24, ink0);
    for (int k = 0; k < n; ++k) {
        const int y = sobe ? 40 - k * 5 : 2 + k * 4, x = sobe ? 0 : k;
        p.caixa(2 + x, y, 24 - 2 * x, 4, sobe ? wood5 : WOOD[5 - k]),
            p.caixa(2 + x, y, 24 - 2 * x, 1, sobe ? wood6 : WOOD[6 - k]),
            p.caixa(2 + x, y + 3, 24 - 2 * x, 1, wood2);
    }
    for (int x : {0, 25}) p.caixa(x, 0, 3, p.altura(), wood3), p.caixa(x, 0, 1, p.altura(), wood5);
    p.pe = {14, p.altura() - 1};
    return p;
}

// Three candles on a stand as high as a man.
Quadro castical(int quadro) {
    Quadro p(18, 36);
    p.caixa(8, 14, 2, 19, gold3), p.caixa(8, 14, 1, 19, gold5);
    p.caixa(5, 33, 8, 2, gold2), p.caixa(5, 33, 8, 1, gold4), p.caixa(7, 20, 4, 2, gold2);
    p.caixa(2, 17, 14, 2, gold3), p.caixa(2, 17, 14, 1, gold5), p.caixa(2, 14, 2, 3, gold3),
        p.caixa(14, 14, 2, 3, gold2);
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
    for (int y = 19; y < 28; ++y)
        p.caixa(7, y, 24, 1, std::array<Escala, 4>{ROSE, GOLD, SEA, GOLD}[y / 2 % 4][y % 2 ? 3 : 4]);
    p.caixa(5, 17, 28, 2, wood5);
    p.pe = {19, 37};
    p.sombra = {2, 0, 18, 2};
    return p;
}

Quadro fornalha(int quadro) {
    Quadro p(40, 48);
    p.caixa(4, 16, 32, 31, stone2), p.caixa(4, 16, 4, 31, stone4), p.caixa(32, 16, 4, 31, stone1),
        p.caixa(2, 12, 36, 5, stone4), p.caixa(2, 12, 36, 1, stone6), p.caixa(13, 0, 14, 12, stone2),
        p.caixa(13, 0, 4, 12, stone4);
    p.caixa(10, 24, 20, 16, ink0), p.caixa(11, 22, 18, 2, ink0);
    const int w = std::array{12, 15, 10}[quadro % 3];
    p.caixa(12, 34, 16, 6, ember2), p.caixa(20 - w / 2, 35, w, 4, ember4),
        p.caixa(20 - w / 4, 36, w / 2, 2, ember6), p.caixa(8, 44, 24, 3, stone4);
    p.brilhos.push_back({20, 34, 22});
    p.pe = {20, 46};
    return p;
}

Quadro bigorna() {
    Quadro p(24, 22);
    p.caixa(6, 13, 12, 8, wood3), p.caixa(6, 13, 12, 2, wood5), p.caixa(6, 20, 12, 1, wood1);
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
    p.caixa(0, 40, 72, 5, wood4), p.caixa(0, 40, 72, 1, wood6), p.caixa(22, 4, 28, 12, wood4),
        p.caixa(22, 4, 28, 2, wood6);
    for (int x : {10, 52}) p.caixa(x, 24, 11, 13, wood2), p.caixa(x + 1, 25, 9, 11, wood4);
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
    caixa_de_madeira(p, 4, 5, 64, 22, 5);
    p.caixa(0, 23, 72, 4, wood4), p.caixa(0, 23, 72, 1, wood6);
    for (int x : {10, 52}) p.caixa(x, 12, 11, 9, wood2), p.caixa(x + 1, 13, 9, 7, wood4);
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
    for (int x = 2; x < 32; x += 6) p.caixa(x, 0, 2, 39, ink4), p.caixa(x, 0, 1, 39, ink6);
    p.pe = {16, 38};
    return p;
}

}  // namespace

void receitas_dos_moveis(Receitas& r) {
    auto peca = [&](std::string familia, int quantas, int pegada, std::function<Quadro(int)> f) -> Receita& {
        r.push_back({.familia = std::move(familia),
                     .quantos = quantas,
                     .categoria = "vila",
                     .pegada_l = pegada,
                     .desenhar = cada(std::move(f))});
        return r.back();
    };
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
        return piso_laje(CORES[n - 1][0], CORES[n - 1][1], CORES[n - 1][2]);
    });
    peca("PISO_LADRILHO", 3, 0, [](int n) {
        return n == 1   ? piso_ladrilho(SAND, SEA)
               : n == 2 ? piso_ladrilho(SAND, ROSE)
                        : piso_ladrilho(STONE, INK);
    });
    peca("PAREDE", 3, 0, [](int n) { return parede(static_cast<Muro>(n - 1)); });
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
    movel("MOV_CALDEIRAO", 1, 4, 5, 80, caldeirao), movel("MOV_LAREIRA", 3, 4, 8, 120, lareira),
        movel("MOV_FORNALHA", 2, 3, 5, 120, fornalha), movel("MOV_VELA", 1, 4, 6, 90, castical);
}

}  // namespace arte
