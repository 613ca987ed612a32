/*
 * Paints the eleven western landmarks and lists them in one table. A painter fills a Quadro of its
 * own, partly with direct pixels and partly by pasting ready pictures such as rocks, bamboo or
 * trees, then sets the foot point pe and returns it by value. Order matters throughout, since what
 * is painted later covers what was there. Where things move, the frame number goes into a
 * remainder or an angle, so no state is kept between frames.
 */
#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/coisas.h"
#include "ferramentas/arte_mundo/arte/marcos.h"
#include "ferramentas/arte_mundo/arte/moldes.h"
#include "ferramentas/arte_mundo/arte/partes.h"
#include "ferramentas/arte_mundo/arte/pedras.h"
#include "ferramentas/arte_mundo/arte/plantas.h"
#include "ferramentas/base/sorteio.h"

namespace arte {

namespace {

constexpr double PI = 3.141592653589793;

// A hammock the size of a ship, slung between two rocks.
Quadro rede_grande(int) {
    Quadro p(150, 88);
    const Quadro esq = pedra(5, 36, 60, SAND, 3), dir = pedra(11, 34, 54, SAND, 3);
    p.colar(esq, 0, 24), p.colar(dir, 113, 30);
    for (int x = 20; x < 130; ++x) {
        const double t = (x - 20) / 110.;
        const int y = 32 + static_cast<int>(34 * std::sin(PI * t));
        // The outer 14 percent on both sides is rope, not cloth. The offset is cut to whole
        // pixels, so the three ropes run as one up to x = 27 and lie one pixel apart from x = 28,
        // where 14 * 8 / 110 first passes 1.
        if (t < .14 || t > .86) {  // the ropes fan out into the cloth
            for (int k = -1; k < 2; ++k)
                p.ponto(x, y + static_cast<int>(k * 14 * std::min(t, 1 - t)), k ? sand4 : sand5);
            continue;
        }
        // The cloth part of t is stretched to 0 to 1, so the depth swells from 3 at the ropes to
        // 16 in the middle. At x = 75 the column is painted from 8 above y to 15 below it, light
        // to dark, then closed by a dark hem.
        const int fundo = 3 + static_cast<int>(13 * std::sin(PI * (t - .14) / .72));
        const Escala t1 = std::array<Escala, 4>{ROSE, SAND, SEA, SAND}[x / 7 % 4];
        for (int k = -fundo / 2; k < fundo; ++k)
            p.ponto(x, y + k, t1[k < -fundo / 2 + 2 ? 5 : k < fundo / 3 ? 4 : k < fundo - 2 ? 3 : 2]);
        p.ponto(x, y + fundo, t1[1]);
        if (x % 3 == 0) p.caixa(x, y + fundo + 1, 1, 3 + x % 2, sand5);
    }
    p.caixa(58, 52, 20, 6, sand5), p.caixa(58, 57, 20, 2, sand3),
        p.caixa(60, 50, 10, 2, sand5);  // a pillow as large as a bed
    p.pe = {75, 82};
    p.parede = Parede{4, 138};
    return p;
}

// Bamboo with chimes: every clump gives a note when the wind blows.
Quadro bambuzal(int quadro) {
    Quadro p(96, 74);
    // The triples are seed, x and y. The two clumps at y = 18 come last and so stand in front of
    // the others.
    for (auto [s, x, y] : {std::array{1, 2, 8}, {2, 58, 6}, {3, 30, 0}, {4, 14, 18}, {1, 46, 18}})
        p.colar(bambu(s), x, y);
    p.caixa(14, 26, 68, 2, wood5), p.caixa(14, 28, 68, 1, wood3), p.caixa(14, 24, 3, 45, wood4),
        p.caixa(79, 24, 3, 45, wood3);
    for (int k = 0; k < 9; ++k) {
        // dx runs through 1, 0, -1, 0 in four frames. Neighbouring chimes are one phase apart, so
        // the sway travels along the row. The cord above does not move with them. Lengths go from
        // 8 to 20, and no two of the nine are equal.
        const int x = 19 + k * 7, alto = 8 + (k * 5) % 13,
                  dx = (k + quadro) % 4 == 0   ? 1
                       : (k + quadro) % 4 == 2 ? -1
                                               : 0;
        p.caixa(x + 1, 28, 1, 4, sand5);
        p.caixa(x + dx, 32, 4, alto, gold4), p.caixa(x + dx, 32, 1, alto, gold5),
            p.caixa(x + dx + 3, 32, 1, alto, gold2), p.caixa(x + dx, 32 + alto, 4, 1, gold1);
    }
    p.pe = {48, 68};
    p.sombra = {4, 0, 42, 7};
    return p;
}

// The water wheel of four storeys that moves a whole city.
Quadro roda_mae(int quadro) {
    Quadro p(140, 140);
    const int cx = 62, cy = 66, f = 133;
    muro(p, 92, f - 66, 40, 66, Muro::reboco, 3);
    telhado(p, 92, 40, f - 66, Povo::zavivu, 3);
    for (int y : {50, 30})
        janela(p, 100, f - y, Povo::zavivu), janela(p, 116, f - y, Povo::zavivu, false, {.flores = true});
    porta(p, 106, f, Povo::zavivu);
    for (int x : {18, 100})
        p.poligono({{x + 0., 1. * f}, {cx + 0., cy + 0.}, {x + 7., 1. * f}}, x < cx ? wood3 : wood2);
    for (int y = 0; y < p.altura(); ++y)
        for (int x = 0; x < 124; ++x) {  // two rims, with the buckets between them
            const double dx = x - cx, dy = y - cy, r = std::sqrt(dx * dx + dy * dy);
            if (r > 58) continue;
            // There are 24 buckets of PI / 12, and a frame turns them by PI / 48, a quarter of a
            // bucket, so their pattern repeats after four frames. Adding to the angle shifts the
            // pattern towards smaller angles. With rows growing downwards this is anticlockwise,
            // and the left side, below the inflow, sinks.
            const double a = std::atan2(dy, dx) + quadro * PI / 48;
            // atan2 can be negative and fmod keeps the sign, so 4 * PI is added first. gomo is
            // then the position inside a bucket from 0 to 1: a light board, its shadow, and beyond
            // .6 water, but just on the sinking left half.
            const double gomo = std::fmod(a + 4 * PI, PI / 12) / (PI / 12);
            if (r > 55 || (r > 43 && r < 46))
                p.ponto(x, y, dx + dy < -20 ? wood5 : dx + dy < 30 ? wood4 : wood2);
            else if (r >= 46)
                p.ponto(x, y, gomo < .16 ? wood5 : gomo < .32 ? wood2 : dx < 0 && gomo > .6 ? sea4 : wood1);
            else if (r > 8) {
                // The angle to the nearest of eight spokes times r is an arc length in pixels,
                // which keeps the spokes equally wide from hub to rim: .1 at r = 20 and .05 at r =
                // 40 both give 2, just inside the limit of 2.2.
                const double raio = std::fmod(a + 4 * PI, PI / 4), longe = std::min(raio, PI / 4 - raio) * r;
                if (longe < 2.2) p.ponto(x, y, longe < 1 ? wood4 : wood3);
            } else
                p.ponto(x, y, r > 6 ? ink2 : r > 3 ? ink4 : gold4);
        }
    p.caixa(0, 4, 50, 5, wood4), p.caixa(0, 4, 50, 1, wood6), p.caixa(0, 5, 46, 2, sea4),
        p.caixa(0, 9, 50, 1, wood1);  // the water comes in above
    for (int k = 0; k < 60; ++k) p.caixa(1 + k / 16, 12 + k, 3, 1, (k + quadro * 3) % 7 < 4 ? sea5 : sea4);
    p.caixa(14, f - 8, 92, 8, stone3), p.caixa(14, f - 8, 92, 2, stone5), p.caixa(18, f - 6, 74, 4, sea3);
    for (int k = 0; k < 6; ++k) p.caixa(22 + k * 12 + quadro * 2, f - 5 + k % 2, 5, 1, sea5);
    p.caixa(14, f - 1, 92, 1, stone1);
    p.pe = {70, f};
    p.parede = Parede{14, 118};
    return p;
}

// A toad of stone: one tells it what one tells nobody.
Quadro ouvidor(int) {
    Quadro p(66, 54);
    // Four ellipses, each smaller, lighter and further to the upper left than the one before, make
    // a ball. They read MOSS from b - 2 to b + 1, so b must be at least 2. The eyes are mirrored
    // by position, but their light still comes from the left.
    auto bola = [&](double cx, double cy, double rx, double ry, int b) {
        p.elipse(cx, cy, rx, ry, MOSS[b - 2]),
            p.elipse(cx - rx * .08, cy - ry * .08, rx * .9, ry * .9, MOSS[b - 1]);
        p.elipse(cx - rx * .2, cy - ry * .22, rx * .7, ry * .66, MOSS[b]),
            p.elipse(cx - rx * .34, cy - ry * .46, rx * .34, ry * .24, MOSS[b + 1]);
    };
    bola(32, 34, 27, 17, 3), bola(10, 43, 9, 7, 3), bola(55, 43, 9, 7, 2), bola(32, 22, 22, 14, 3);
    for (int s : {-1, 1}) {
        const int x = 32 + s * 13;
        bola(x, 10, 7, 7, 3);
        p.elipse(x, 10, 4.4, 4, gold3), p.elipse(x - 1, 9, 3, 2.6, gold4), p.caixa(x - 3, 10, 7, 2, ink0);
    }
    for (int x = 14; x < 51; ++x) {  // its mouth stands a little open
        // The mouth sags from row 26 at the corners to row 29 in the middle; the cast drops the
        // fraction, so the full 4 is not reached.
        const int y = 26 + static_cast<int>(4 * std::sin(PI * (x - 14) / 37.));
        p.caixa(x, y, 1, 3, ink0), p.ponto(x, y - 1, moss1), p.ponto(x, y + 3, moss4);
    }
    for (int x : {18, 26, 37, 46}) p.elipse(x, 38 + x % 3, 2, 1.6, moss2), p.ponto(x - 1, 37 + x % 3, moss4);
    for (int x : {4, 8, 12, 51, 55, 59}) p.caixa(x, 48, 2, 3, moss2);
    const Quadro vela = erva("flor");
    p.colar(vela, 0, 40), p.colar(vela, 56, 41);
    for (int x : {20, 27, 41})
        p.caixa(x, 47, 3, 4, sand5), p.caixa(x + 1, 45, 1, 2, ember5), p.ponto(x + 1, 44, ember6);
    p.brilhos.push_back({30, 45, 16});
    p.pe = {33, 50};
    p.sombra = {3, -1, 31, 8};
    return p;
}

// A golden cliff with two hundred hives.
Quadro paredao_do_mel(int quadro) {
    Quadro p(128, 104);
    p.colar(mesa(4, 54, 84, GOLD), 0, 12), p.colar(mesa(9, 56, 80, GOLD), 68, 16);
    p.colar(mesa(7, 66, 94, GOLD), 29, 5);
    for (auto [x, y, n] : {std::array{15, 24, 24}, {84, 27, 26}, {38, 19, 46}})  // grass hangs over the edge
        for (int k = 0; k < n; ++k)
            p.caixa(x + k, y + (k * 5) % 3, 1, 2 + (k * 7) % 4, (k * 3) % 5 ? grass3 : grass4);
    Sorteio r(5);
    for (int fila = 0; fila < 5; ++fila)
        for (int k = 0; k < 9; ++k) {
            // An empty place uses up one random draw and a hive three, so a change to the chance
            // or to the order of the draws rearranges all hives that follow.
            if (r.chance(.2)) continue;
            // Odd rows are moved by 6, about half the spacing of 13. Their last place starts from
            // 10 + 104 + 6 = 120 and falls to the limit of 116 below, while in even rows it starts
            // from 114 and stays. That test comes after both draws, so it does not disturb the
            // sequence.
            const int x = 10 + k * 13 + (fila % 2) * 6 + r.inteiro(-1, 1),
                      y = 38 + fila * 12 + r.inteiro(-2, 2);
            if (x > 116) continue;
            p.elipse(x, y + 1, 4.8, 5.2, gold0), p.elipse(x, y, 4.4, 4.6, sand4),
                p.elipse(x - 1, y - 1, 3, 3, sand5);
            for (int q : {-2, 1}) p.caixa(x - 4, y + q, 8, 1, sand2);
            p.caixa(x - 1, y + 2, 2, 2, wood0);
        }
    for (auto [x, y, n] : {std::array{22, 52, 30}, {56, 44, 40}, {76, 58, 24}, {104, 56, 26}}) {  // honey
        p.caixa(x, y, 3, n, ember4), p.caixa(x, y, 1, n, ember5);
        p.elipse(x + 1, y + n, 2.4, 2.6, ember4), p.ponto(x, y + n - 1, ember6);
    }
    for (int k = 0; k < 9; ++k) {  // bees
        // A bee flies three columns to the right per frame, and k % 3 decides whether it also
        // climbs two rows, keeps its height or sinks two. Bee 0 has a negative remainder while it
        // climbs: in frame 3 it is at row 22 - 6 = 16.
        const int x = (17 + k * 29 + quadro * 3) % 118 + 4, y = 22 + (k * 23 + quadro * (k % 3 - 1) * 2) % 64;
        p.ponto(x, y, ink0), p.ponto(x + 1, y, gold5), p.ponto(x, y - 1, snow5);
    }
    p.pe = {64, 97};
    p.parede = Parede{2, 124};
    return p;
}

// Two caves side by side: the mountain snores through them once an hour.
Quadro nariz(int) {
    Quadro p(104, 92);
    const Quadro monte = pedra(14, 100, 86, STONE, 3);
    p.colar(monte, 1, 2);
    p.poligono({{50, 16}, {42, 40}, {30, 62}, {34, 72}, {50, 76}, {68, 72}, {73, 62}, {60, 40}}, stone4);
    // The light and the dark facet are laid over a nose already filled in the middle tone, so what
    // they leave free remains as its ridge.
    p.poligono({{50, 16}, {42, 40}, {30, 62}, {36, 64}, {48, 44}}, stone5),
        p.poligono({{52, 20}, {60, 40}, {73, 62}, {68, 72}, {60, 60}}, stone3);
    for (int x : {40, 61})
        p.elipse(x, 68, 8, 7, ink1), p.elipse(x, 69.5, 6.4, 5, ink0), p.caixa(x - 5, 62, 8, 1, stone6);
    p.elipse(50, 76, 20, 3, stone2);
    for (int s : {0, 1}) {  // eyes shut, heavy brows
        const int x = s ? 66 : 20;
        p.caixa(x, 36, 18, 3, stone1), p.caixa(x + 2, 39, 14, 1, stone1), p.caixa(x - 2, 29, 22, 4, moss3),
            p.caixa(x - 2, 29, 22, 1, moss4), p.caixa(x, 33, 18, 1, moss1);
    }
    for (auto [x, y, w] : {std::array{12, 82, 12}, {80, 84, 14}, {30, 85, 8}})
        p.colar(pedra(x, w, w - 3), x, y - w + 4);
    p.pe = {52, 86};
    p.sombra = {5, -6, 52, 13};
    return p;
}

// One half blossoms, the other sheds its leaves, all year round.
Quadro arvore_dividida(int) {
    // Both trees use the same seed and size and differ in their colours, so trunk and crown should
    // meet at the cut.
    const Quadro flores = carvalho(5, ROSA, 1.7), folhas = carvalho(5, OUTONO, 1.7);
    Quadro p(96, 96);
    // The right half takes the full width minus meio, so an odd width loses no column. The leaves
    // on the ground change colour at the same seam, 8 + meio.
    const int meio = flores.largura() / 2;
    p.colar(flores.recorte(0, 0, meio, flores.altura()), 8, 6);
    p.colar(folhas.recorte(meio, 0, flores.largura() - meio, flores.altura()), 8 + meio, 6);
    Sorteio r(3);
    for (int k = 0; k < 26; ++k) {
        const int x = r.inteiro(4, 90), y = r.inteiro(76, 92);
        const Escala t = x < 8 + meio ? ROSE : EMBER;
        p.caixa(x, y, 2, 1, t[4]), p.ponto(x + 1, y + 1, t[3]);
    }
    // The foot comes from the tree and has to be moved by the same 8 and 6 at which the halves
    // were pasted.
    p.pe = {8 + flores.pe.x, 6 + flores.pe.y};
    p.sombra = {5, 0, 30, 11};
    return p;
}

// Veranda chairs in rows, all turned to the sea.
Quadro cadeiras(int) {
    Quadro p(112, 74);
    auto cadeira = [&](int x, int y, Escala t) {
        p.caixa(x, y, 11, 9, t[3]), p.caixa(x, y, 11, 1, t[5]), p.caixa(x, y, 1, 9, t[4]),
            p.caixa(x + 10, y, 1, 9, t[1]);
        for (int k = 2; k < 10; k += 3) p.caixa(x + k, y + 2, 1, 7, t[2]);
        p.caixa(x - 1, y + 9, 13, 3, t[4]), p.caixa(x - 1, y + 11, 13, 1, t[2]),
            p.caixa(x, y + 12, 2, 4, t[2]), p.caixa(x + 9, y + 12, 2, 4, t[1]);
    };
    constexpr std::array<Escala, 5> CORES = {WOOD, SEA, WOOD, ROSE, GOLD};
    for (int fila = 0; fila < 4; ++fila)
        for (int k = 0; k < 7; ++k) {
            // Two of the 28 places stay empty: the last in row 0, since 6 % 11 = 6, and the fourth
            // in row 2, since 17 % 11 = 6.
            if ((fila * 7 + k) % 11 == 6) continue;  // somebody took his away
            cadeira(3 + k * 15 + (fila % 2) * 3, 2 + fila * 17, CORES[(fila * 3 + k * 2) % 5]);
        }
    p.caixa(50, 26, 8, 5, sand5), p.caixa(50, 26, 8, 1, rose3);  // a blanket was left behind
    p.pe = {56, 70};
    return p;
}

// A party that set out a hundred years ago and has not reached the other bank.
Quadro balsa(int quadro) {
    Quadro p(116, 78);
    p.poligono({{4, 46}, {14, 68}, {102, 68}, {112, 46}}, wood2);
    // The deck loses one column on each side every three rows. Row 61 starts at 11 and is 94 wide,
    // which is just where the beam under it begins.
    for (int y = 40; y < 62; ++y)
        p.caixa(4 + (y - 40) / 3, y, 108 - 2 * ((y - 40) / 3), 1,
                y % 5 == 4   ? wood3
                : y % 5 == 0 ? wood6
                             : wood5);
    p.caixa(11, 62, 94, 2, wood4), p.caixa(13, 66, 90, 2, wood1), p.caixa(8, 69, 100, 1, sea5),
        p.caixa(16, 71, 84, 1, sea4);
    for (int x : {8, 56, 104}) poste(p, x, 10, 40, 3);
    for (int x = 9; x < 106; ++x) {  // paper lanterns on a rope
        // k starts again at each post, so the rope hangs in two spans and sags from row 12 to row
        // 20. Lanterns sit at k = 6, 18, 30 and 42. These columns are all odd, so the lanterns bob
        // together, one row lower in even frames, while their glow stays in place.
        const int k = (x - 9) % 48, y = 12 + static_cast<int>(8 * std::sin(PI * k / 48.));
        p.ponto(x, y, sand4);
        if (k % 12 == 6) {
            const Escala t = std::array<Escala, 4>{ROSE, GOLD, TEAL, VIOLET}[(x / 12) % 4];
            p.caixa(x - 2, y + 1 + (x + quadro) % 2, 5, 6, t[4]),
                p.caixa(x - 1, y + 2 + (x + quadro) % 2, 2, 3, t[5]),
                p.caixa(x - 2, y + 7 + (x + quadro) % 2, 5, 1, t[2]);
            p.brilhos.push_back({x, y + 4, 8});
        }
    }
    p.caixa(30, 40, 44, 3, snow5), p.caixa(30, 43, 44, 7, snow4), p.caixa(30, 49, 44, 1, snow2),
        p.caixa(34, 50, 3, 5, wood3), p.caixa(67, 50, 3, 5, wood3);
    for (auto [x, c] : {std::pair{34, rose3}, {43, gold4}, {52, grass4}, {61, ember3}})
        p.caixa(x, 36, 6, 4, c), p.caixa(x + 1, 35, 4, 1, static_cast<Cor>(c + 1)),
            p.caixa(x - 1, 40, 8, 1, stone5);
    p.colar(barril(), 84, 38), p.colar(caixote(gold4), 14, 36);
    p.pe = {58, 68};
    return p;
}

// The yard where the list of those who did not return is called out.
Quadro chamada(int) {
    Quadro p(118, 74);
    p.elipse(58.5, 56, 58, 16, ink2), p.elipse(58.5, 54, 58, 16, stone4),
        p.elipse(58, 53.5, 55, 14.4, stone3), p.elipse(58, 54, 40, 10, stone4),
        p.elipse(58, 54, 37, 9, stone3);
    for (int k = 0; k < 7; ++k) {  // stones full of names
        // Angles from PI to 2 * PI have a negative sine, which places the seven stones along the
        // far edge of the yard. The half step keeps both sides alike: stone 3 stands in the
        // middle, at x = 58 and y = 38.
        const double a = PI + (k + .5) * PI / 7;
        const int x = 58 + static_cast<int>(std::cos(a) * 49), y = 50 + static_cast<int>(std::sin(a) * 12),
                  h = 22 + (k * 5) % 9;
        p.caixa(x - 5, y - h, 11, h + 3, stone4), p.caixa(x - 5, y - h, 2, h + 3, stone6),
            p.caixa(x + 4, y - h, 2, h + 3, stone2), p.caixa(x - 4, y - h - 1, 9, 1, stone5);
        for (int l = y - h + 3; l < y - 2; l += 3) p.caixa(x - 2, l, 3 + (l * 3) % 4, 1, stone2);
        p.caixa(x - 6, y + 2, 13, 2, stone2);
    }
    p.caixa(51, 46, 15, 14, stone4), p.caixa(51, 46, 3, 14, stone5), p.caixa(63, 46, 3, 14, stone2),
        p.caixa(48, 42, 21, 4, stone5), p.caixa(48, 45, 21, 1, stone2);
    p.caixa(51, 39, 15, 3, sand5), p.caixa(58, 39, 1, 3, sand2), p.caixa(50, 59, 17, 2, stone1);
    p.caixa(57, 30, 2, 9, gold3), p.caixa(54, 28, 8, 4, gold4),
        p.caixa(52, 26, 3, 8, gold5);  // a speaking horn
    p.pe = {59, 64};
    p.sombra = {3, -6, 58, 15};
    return p;
}

// A tug-of-war cable of iron, stretched from sea to sea; nobody may let go.
Quadro corda_de_ferro(int) {
    Quadro p(160, 58);
    for (int x = 0; x < 160; ++x) {
        const int u = (x * 2) % 16;
        for (int k = 0; k < 13; ++k) {
            // Dark grooves two pixels wide run diagonally because x and k are added. Elsewhere the
            // row alone sets the shade, which makes the cable look round: at x = 10, k = 2 falls
            // into a groove and k = 5 gives INK[4].
            const int trama = (x + k) % 12;
            const int c = trama < 2 ? 1 : k < 3 ? 5 : k < 7 ? 4 : k < 10 ? 3 : 2;
            p.ponto(x, 22 + k, INK[c]);
        }
        p.ponto(x, 21, ink1), p.ponto(x, 35, ink1);
        if (u == 0 && x % 24 == 0) p.caixa(x, 28, 2, 2, ember2);
    }
    p.caixa(74, 16, 12, 24, rose3), p.caixa(74, 16, 3, 24, rose4), p.caixa(83, 16, 3, 24, rose2),
        p.caixa(74, 40, 4, 8, rose3), p.caixa(80, 40, 5, 11, rose2);  // the mark of the middle
    for (int x : {14, 128}) {
        p.caixa(x, 10, 18, 42, stone4), p.caixa(x, 10, 4, 42, stone6), p.caixa(x + 14, 10, 4, 42, stone2),
            p.caixa(x - 2, 7, 22, 4, stone5), p.caixa(x - 2, 10, 22, 1, stone2),
            p.caixa(x - 2, 49, 22, 4, stone3);
        // The post has just covered the cable, so it is painted again in the same rows, without
        // grooves. These limits have to match the shading above.
        for (int k = 0; k < 13; ++k) p.caixa(x, 22 + k, 18, 1, INK[k < 3 ? 5 : k < 7 ? 4 : k < 10 ? 3 : 2]);
        p.caixa(x + 5, 20, 3, 17, ink2), p.caixa(x + 11, 20, 3, 17, ink2);
    }
    p.pe = {80, 52};
    p.sombra = {3, -2, 78, 4};
    return p;
}

}  // namespace

// The table is made once, on the first call, and the reference stays valid afterwards. The codes
// are not in numerical order, so a position cannot be worked out from a code.
const std::vector<Marco>& marcos_do_oeste() {
    static const std::vector<Marco> todos = {
        {"AER_10", 8, 2, rede_grande},          {"AER_12", 5, 2, bambuzal, 4},
        {"AER_11", 7, 3, roda_mae, 4, 6},       {"AER_13", 4, 2, ouvidor, 1, 5, 60},
        {"AER_14", 8, 2, paredao_do_mel, 4, 6}, {"AER_15", 6, 3, nariz},
        {"AER_16", 1, 1, arvore_dividida},      {"AER_17", 7, 4, cadeiras},
        {"AER_18", 7, 2, balsa, 2, 2, 150},     {"AER_19", 7, 2, chamada},
        {"AER_20", 10, 2, corda_de_ferro},
    };
    return todos;
}

}  // namespace arte
