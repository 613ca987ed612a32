/*
 * Paints the landmarks of the east and lists them with their footprint, frame count, rhythm and
 * light. Shapes go onto a blank Quadro from back to front, and some painters first paste a ready
 * tree, rock or boat and build on it. Round or wavy things are worked out pixel by pixel from a
 * normalised distance or a sum of sines; the rest is boxes, lines and ellipses. Where chance is
 * wanted it comes from a Sorteio with a fixed seed, so a picture comes out the same at each call.
 * Animated painters take their motion from the frame number alone.
 */
#include <array>
#include <cmath>
#include <tuple>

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

// A bronze coin of six metres, stuck in the sand a little askew.
Quadro moeda_torta(int) {
    Quadro p(92, 88);
    const double cx = 43, cy = 42, giro = -.22;
    // The coin reaches a little below row 79, where this loop stops; the mound of sand painted at
    // the end begins at row 75 and hides the cut.
    for (int y = 0; y < 80; ++y)
        for (int x = 0; x < 92; ++x) {
            // Turns the point into the coin's tilted axes and gives its distance from the centre,
            // with 1 on the outline of a 36 by 40 ellipse. ox moves that ellipse to the right.
            auto dentro = [&](double ox) {
                const double dx = x - cx - ox, dy = y - cy, u = dx * std::cos(giro) + dy * std::sin(giro),
                             v = -dx * std::sin(giro) + dy * std::cos(giro);
                return std::sqrt(u * u / (36. * 36) + v * v / (40. * 40));
            };
            // The second ellipse, six pixels to the right, gives the coin its thickness: a pixel
            // outside the face but inside the copy is edge. On row 42, x = 81 has r of about 1.05
            // and borda of about .88, so it is edge.
            const double r = dentro(0), borda = dentro(6);
            if (r > 1 && borda <= 1)
                p.ponto(x, y, (x * 3 + y * 5) % 7 < 2 ? skinA0 : skinA1);  // the milled edge
            if (r > 1) continue;
            // Negative towards the upper left, where the light comes from.
            const double luz = (x - cx) + (y - cy);
            // The outer rim is bright on the lit side; the band within it swaps light and dark and
            // so looks sunken. Further in, the face falls into three broad shades.
            int c = r > .93     ? (luz < 0 ? 5 : 3)
                    : r > .86   ? (luz < 0 ? 2 : 4)
                    : luz < -30 ? 4
                    : luz < 22  ? 3
                                : 2;
            // A thin engraved ring, shaded like the sunken band. It has to come after c is chosen
            // because it overrides the shade of the face.
            if (r > .74 && r < .78) c = luz < 0 ? 2 : 4;
            p.ponto(x, y, GOLD[c]);
        }
    // A crown of two wings; somebody tried to scratch the value off.
    Quadro cunho(22, 14);
    cunho.estampar(R"(
......aa......aa......
.....abba....abba.....
....abccba..abccba....
...abcccb.aa.bcccba...
..abccccb.bb.bccccba..
.abcccccbabbabcccccba.
abccccccbbccbbccccccba
.abcccccbccccbcccccba.
..aabbbbbccccbbbbbaa..
....aaaabccccbaaaa....
.......abccccba.......
.......abccccba.......
........abccba........
.........abba.........
)",
                   {{'a', gold1}, {'b', gold4}, {'c', gold5}}, 0, 0);
    // The stamp is drawn at half size and doubled to 44 by 28, so from column 20 it reaches column
    // 63, around the coin's middle.
    p.colar(cunho.ampliado(2), 20, 24);
    for (int k = 0; k < 3; ++k)
        p.linha(33 + k * 7, 57, 41 + k * 6, 65, gold1), p.linha(33 + k * 7, 56, 41 + k * 6, 64, gold5);
    p.elipse(45, 82, 38, 7, sand4), p.elipse(45, 83.5, 36, 5, sand3), p.caixa(20, 78, 20, 1, sand5);
    p.pe = {45, 82};
    p.sombra = {8, 0, 44, 9};
    return p;
}

// Wet salt that holds the sky: one walks on clouds.
Quadro chao_do_ceu(int quadro) {
    Quadro p(176, 96);
    for (int y = 0; y < 96; ++y)
        for (int x = 0; x < 176; ++x) {
            const double u = (x - 87.5) / 86, v = (y - 47.5) / 46, a = std::atan2(v, u);
            const double r =
                std::sqrt(u * u + v * v) * (1 + .06 * std::sin(a * 5) + .04 * std::sin(a * 9 + 1));
            if (r > 1) continue;
            // The three rim bands are tested before the rows, so the crust of salt runs unbroken
            // around the bands of sky.
            p.ponto(x, y,
                    r > .97   ? sand5
                    : r > .93 ? snow5
                    : r > .9  ? snow3
                    : y < 30  ? sea4
                    : y < 66  ? sea5
                              : snow3);
        }
    auto nuvem = [&](int x, int y, int w) {
        // All the shaded puffs are laid before the light ones. In a single loop the shade of a
        // later puff would cut across the light top of an earlier one.
        for (auto [dx, dy, r] : {std::tuple{0., 0., .5}, {-.42, .1, .34}, {.44, .12, .36}, {.16, -.16, .4}}) {
            p.elipse(x + dx * w, y + dy * w + 1, r * w, r * w * .42, snow3);
        }
        for (auto [dx, dy, r] : {std::tuple{0., 0., .46}, {-.42, .1, .3}, {.44, .12, .32}, {.16, -.16, .36}})
            p.elipse(x + dx * w - 1, y + dy * w - 1, r * w, r * w * .4, snow5);
    };
    // The clouds move two pixels a frame, but the small upper one only one, which makes it seem
    // farther away.
    nuvem(54 + quadro * 2, 32, 30), nuvem(118 + quadro * 2, 52, 36), nuvem(62 + quadro * 2, 70, 22),
        nuvem(112 + quadro, 22, 16);
    for (auto [x, y] : {std::pair{30, 52}, {88, 40}, {146, 34}, {92, 78}, {40, 60}})
        p.caixa(x, y, 5, 1, snow5), p.caixa(x + 2, y - 1, 1, 3, snow5);
    for (auto [x, y] : {std::pair{18, 68}, {150, 74}, {86, 90}})
        p.poligono({{x - 6., y + 4.}, {1. * x, y - 4.}, {x + 6., y + 4.}}, snow5),
            p.poligono({{1. * x, y - 4.}, {x + 6., y + 4.}, {x + 1., y + 4.}}, snow3);
    p.pe = {88, 48};
    return p;
}

// A thousand and one steps, from stall to stall.
Quadro escadaria(int) {
    Quadro p(132, 124);
    for (int k = 0; k < 17; ++k) {  // each step a little broader and lower than the one above it
        // The steps are 6 pixels high and follow each other without a gap. The half width grows
        // from 24 to 56 around column 66.
        const int y = 14 + k * 6, meia = 24 + k * 2, x = 66 - meia;
        p.caixa(x, y, meia * 2, 4, k % 4 == 3 ? sand5 : sand4), p.caixa(x, y, meia * 2, 1, sand5),
            p.caixa(x, y + 4, meia * 2, 2, skinA2), p.caixa(x, y + 5, meia * 2, 1, skinA1);
        p.caixa(x, y, 5, 6, skinA3), p.caixa(x, y, 1, 6, skinA4), p.caixa(x + meia * 2 - 5, y, 5, 6, skinA2),
            p.caixa(x + meia * 2 - 1, y, 1, 6, skinA0);
    }
    // y is close to the foot of the stall: the counter ends on y + 1 and the awning starts at y -
    // 18. The awning is drawn last, over the tops of the posts, and juts out two pixels on both
    // sides.
    auto banca = [&](int x, int y, Escala pano, Cor a, Cor b) {
        for (int k : {x, x + 17}) p.caixa(k, y - 14, 2, 16, wood4);
        p.caixa(x, y - 5, 19, 7, wood3), p.caixa(x, y - 5, 19, 1, wood5), p.caixa(x, y + 1, 19, 1, wood1);
        for (int k = 0; k < 4; ++k)
            p.caixa(x + 1 + k * 4, y - 8, 4, 3, k % 2 ? a : b),
                p.ponto(x + 1 + k * 4, y - 8, static_cast<Cor>((k % 2 ? a : b) + 1));
        toldo(p, x - 2, y - 18, 23, 7, pano);
    };
    banca(20, 108, ROSE, gold4, grass4), banca(93, 108, TEAL, rose3, sand5),
        banca(30, 78, VIOLET, sea4, gold4), banca(83, 78, GOLD, ember3, grass4);
    banca(40, 46, SEA, rose4, gold4), banca(73, 46, EMBER, violet4, sand5);
    for (int x : {36, 92})
        p.caixa(x, 0, 4, 18, skinA2), p.caixa(x, 0, 1, 18, skinA3), estandarte(p, x - 2, 2, ROSE, 14, 7);
    p.pe = {66, 116};
    // The same 10 and 112 as the left edge and width of the lowest step: k = 16 gives meia = 56
    // and x = 66 - 56. The foot at 116 is that step's lower edge, 110 + 6, so a change in the
    // number of steps must be carried over to both.
    p.parede = Parede{10, 112};
    return p;
}

// The fig tree that keeps promises: they hang in ribbons and none falls.
Quadro figueira(int quadro) {
    const Quadro copa = carvalho(8, FUNDO, 2);
    Quadro p(104, 112);
    // The roots go in before the tree is pasted, so that the trunk covers where they begin.
    for (int s : {-1, 1})
        for (int k = 0; k < 3; ++k)
            p.linha(50 + s * 3, 78, 50 + s * (14 + k * 8), 100 + k, wood3, 3),
                p.linha(50 + s * 3, 78, 50 + s * (14 + k * 8), 100 + k, wood4);
    p.colar(copa, 8, 2);
    // The seed is fixed and does not depend on quadro; otherwise the ribbons would jump to new
    // places with each frame instead of swaying.
    Sorteio r(9);
    constexpr std::array<Escala, 6> FITAS = {ROSE, GOLD, SEA, SAND, VIOLET, EMBER};
    for (int k = 0; k < 42; ++k) {
        // All the numbers for a ribbon are drawn before the test below can skip it, so a skipped
        // one does not shift those that follow.
        const int x = r.inteiro(14, 86), y = r.inteiro(30, 68), n = r.inteiro(7, 15);
        const Escala t = FITAS[r.inteiro(0, 5)];
        // A ribbon needs something painted to hang from; a negative colour is an empty pixel.
        if (p.em(x, y) < 0) continue;
        for (int q = 0; q < n; ++q)
            p.ponto(x + (q + quadro + k) / 4 % 2, y + q, t[q < n - 2 ? 4 : 3]),
                p.ponto(x + 1 + (q + quadro + k) / 4 % 2, y + q, t[2]);
    }
    p.caixa(36, 98, 28, 6, wood4), p.caixa(36, 98, 28, 1, wood6), p.caixa(36, 103, 28, 1, wood2),
        p.caixa(38, 104, 3, 4, wood3), p.caixa(59, 104, 3, 4, wood3);  // the notary's desk
    p.caixa(42, 95, 9, 3, sand5), p.caixa(44, 96, 5, 1, sand2), p.caixa(55, 94, 3, 4, ink2),
        p.ponto(57, 92, snow5), p.ponto(58, 91, snow5);
    p.pe = {50, 105};
    p.sombra = {5, -4, 40, 14};
    return p;
}

// Ships that were pawned, stuck upright in the sand.
Quadro prego(int) {
    Quadro p(148, 120);
    // Each stands on its bow and shows us its deck.
    auto navio = [&](int cx, int chao, int h, Escala casco, Escala pano) {
        // chao is the row where the ship meets the sand, and its width follows from its height: h
        // = 100 gives a half width of 25.
        const int topo = chao - h, larga = h / 4;
        for (int y = 0; y < h; ++y) {
            const double k = static_cast<double>(y) / h;
            // The hull widens from .82 to its full width over the first fifth, then narrows along
            // a cosine; both formulas give 1 at k = .2, so there is no notch. Dividing by .86 and
            // not .8 keeps the cosine above zero to the end and leaves the bow blunt: 7 pixels to
            // either side in the last row for h = 100.
            const int meia = static_cast<int>(
                larga * (k < .2 ? .82 + k * .9 : std::pow(std::cos(PI / 2 * (k - .2) / .86), .6)));
            for (int x = -meia; x <= meia; ++x) {
                // Counts inwards from the edge: 0 to 2 are the rail and its dark seam, and from 3
                // on there is deck. Every fourth row is a gap between planks, and the joints shift
                // by 5 from one plank to the next.
                const int borda = meia - std::abs(x);
                const Cor conves = y % 4 == 3                       ? casco[3]
                                   : (x + y / 4 * 5 + 90) % 13 == 0 ? casco[3]
                                                                    : casco[4];
                p.ponto(cx + x, topo + y,
                        borda == 0   ? casco[x < 0 ? 5 : 0]
                        : borda == 1 ? casco[x < 0 ? 5 : 2]
                        : borda == 2 ? casco[1]
                                     : conves);
            }
            p.ponto(cx + meia + 1, topo + y, casco[0]),
                p.ponto(cx + meia + 2, topo + y, casco[1]);  // the hull behind
        }
        // The stern castle takes a quarter of the height. Its windows are castelo - 9 high, so a
        // ship shorter than 40 would have none.
        const int castelo = h / 4;
        p.caixa(cx - larga + 4, topo + 3, 2 * larga - 7, castelo, casco[2]),
            p.caixa(cx - larga + 4, topo + 3, 2 * larga - 7, 2, casco[5]),
            p.caixa(cx - larga + 4, topo + 2 + castelo, 2 * larga - 7, 1, casco[0]);
        for (int x = cx - larga + 7; x < cx + larga - 6; x += 6)
            p.caixa(x, topo + 8, 4, castelo - 9, sea1), p.caixa(x, topo + 8, 2, 2, sea4);
        // Multiplied before dividing, since 9 / 20 alone would be 0 in whole numbers. For h = 100
        // the masts stand at rows 45 and 65 of the hull.
        for (int y : {h * 9 / 20, h * 13 / 20}) {  // masts point at us: a ring, a spar, a rag of sail
            const int my = topo + y;
            p.caixa(cx - larga - 5, my, 2 * larga + 11, 2, wood4),
                p.caixa(cx - larga - 5, my, 2 * larga + 11, 1, wood6);
            for (int x = -larga - 2; x < larga + 2; ++x)
                p.caixa(cx + x, my + 2, 1, 5 + (x * x + y) % 5, pano[x < 0 ? 4 : 3]);
            p.elipse(cx, my + 1, 3.4, 3.4, wood1), p.elipse(cx, my + 1, 2.4, 2.4, wood5),
                p.ponto(cx, my + 1, wood3);
        }
        // Sand over the bow, painted last so that the ship looks buried and not merely set down.
        p.elipse(cx, chao - 1, larga * .9, 5, sand4), p.elipse(cx + 1, chao + 1, larga * .9, 3, sand2),
            p.elipse(cx - 1, chao, larga * .8, 3.4, sand4);
    };
    // From back to front by the row they stand on, 92, 96 and 110, so the big one in the middle
    // covers its neighbours.
    navio(122, 92, 70, WOOD, SEA), navio(28, 96, 78, WOOD, ROSE), navio(74, 110, 100, WOOD, SAND);
    for (auto [x, y] : {std::pair{84, 96}, {33, 82}, {124, 78}})  // the pawnbroker's tickets
        p.caixa(x, y, 13, 10, sand5), p.caixa(x + 12, y, 1, 10, sand3), p.caixa(x + 2, y + 2, 8, 1, sand1),
            p.caixa(x + 2, y + 4, 6, 1, sand1), p.caixa(x + 2, y + 7, 5, 1, rose3),
            p.caixa(x + 6, y - 1, 1, 2, ink2);
    p.pe = {74, 110};
    p.sombra = {7, -8, 66, 13};
    return p;
}

// The wind writes, and whoever passes swears it is meant for him.
Quadro duna_escrita(int) {
    Quadro p(170, 74);
    for (auto [x, y, w, s] : {std::array{0, 4, 150, 3}, {20, 40, 150, 5}}) p.colar(duna(s, w), x, y);
    static const Moldes LETRAS = {"..aa\n.a.a\n.aa.\naa..\n.aaa", ".aa.\na.a.\naa..\na..a\n.aa.",
                                  ".aaa.\na..a.\na..a.\n.aaaa",   "a.a.a\na.a.a\na.a.a\n.a.aa",
                                  "..aa\n..a.\n.aa.\n..a.\naaa.", ".aa.\na..a\na..a\n.aa.",
                                  "a...\naaa.\na..a\na..a",       ".a.\n...\n.a.\n.a.\n.aa"};
    // A fixed seed keeps the writing the same. The letters share one sequence of draws with the
    // word lengths, so a change to the loop limits or to LETRAS can rewrite all that follows it.
    Sorteio r(21);
    for (int linha = 0; linha < 4; ++linha)
        for (int x = 16 + linha * 6; x < 140 - linha * 5; x += 7)  // words that one can nearly read
            for (int n = r.inteiro(2, 5); n > 0 && x < 146; --n) {
                const Molde& l = r.um_de(LETRAS);
                // Subtracting the height sets tall and short letters on one baseline, which then
                // rolls with the sine. At x = 16 in the first line a letter of five rows starts at
                // 28 and one of four at 29; both end on row 32.
                const int y = 32 + linha * 9 - l.altura() + static_cast<int>(2 * std::sin(x * .05));
                // The light copy goes first, one pixel down and right, and the dark one over it,
                // so the letters look pressed into the sand.
                p.estampar(l, {{'a', sand5}}, x + 1, y + 1), p.estampar(l, {{'a', sand1}}, x, y);
                x += l.largura();
            }
    p.pe = {85, 36};
    return p;
}

// It answers the next day, and sometimes disagrees.
Quadro eco(int) {
    Quadro p(124, 96);
    const Quadro paredao = mesa(7, 92, 82);
    p.colar(paredao, 26, 8);
    // From the largest ring to the smallest, since each one covers the middle of the one before.
    // In the other order only the largest would be left.
    for (int k = 5; k > 0; --k)
        p.elipse(74, 56, 4 + k * 5, 3 + k * 4.4, k % 2 ? skinA1 : skinA0);  // the hollow from which it speaks
    p.elipse(74, 56, 6, 5, ink0);
    for (int x = 0; x < 30; ++x) {  // the speaking horn on its tripod
        // The horn flares with the square of x, from a half width of 2 to 11 at x = 29, while its
        // axis climbs to row 59. The ellipse that closes the mouth is set to just these values.
        const int meia = 2 + x * x / 90;
        for (int y = -meia; y <= meia; ++y)
            p.ponto(4 + x, 66 - x / 4 + y, GOLD[y < -meia / 2 ? 5 : y < meia / 3 ? 4 : y < meia - 1 ? 3 : 1]);
    }
    p.elipse(34, 59, 3, 11, gold2), p.elipse(34.5, 59, 2, 9, ink1);
    p.linha(16, 66, 8, 88, wood3, 2), p.linha(16, 66, 17, 90, wood4, 2), p.linha(17, 66, 26, 87, wood2, 2);
    p.caixa(100, 74, 15, 11, wood4), p.caixa(100, 74, 15, 1, wood6), p.caixa(106, 85, 3, 6, wood3),
        p.caixa(102, 77, 10, 1, wood1), p.caixa(102, 80, 7, 1, wood1);
    p.pe = {62, 88};
    p.sombra = {8, -4, 52, 12};
    return p;
}

// A whole port, two leagues from the water.
Quadro cais_sem_mar(int) {
    Quadro p(156, 104);
    // One row in five is the dark gap between planks, and the row after it is the lit edge of the
    // next.
    for (int y = 60; y < 82; ++y) p.caixa(2, y, 106, 1, y % 5 == 4 ? wood3 : y % 5 == 0 ? wood6 : wood5);
    p.caixa(2, 82, 106, 3, wood3), p.caixa(2, 84, 106, 1, wood1);
    for (int x = 6; x < 106; x += 16)
        p.caixa(x, 80, 5, 18, wood3), p.caixa(x, 80, 1, 18, wood4), p.caixa(x + 4, 80, 1, 18, wood1),
            p.caixa(x - 1, 97, 7, 2, sand1);
    for (int x : {4, 52, 100})
        p.caixa(x, 52, 5, 12, wood3), p.caixa(x, 52, 5, 2, wood6), p.caixa(x - 1, 57, 7, 2, sand4);
    // The crane still holds a bale.
    p.caixa(26, 12, 5, 50, wood4), p.caixa(26, 12, 1, 50, wood5), p.caixa(30, 12, 1, 50, wood2),
        p.linha(28, 14, 66, 6, wood4, 3), p.linha(28, 14, 66, 6, wood6), p.linha(30, 34, 50, 11, wood3, 2);
    // The rope hangs from the tip of the arm at (66, 6) and ends on row 31, right above the bale.
    p.caixa(66, 8, 1, 24, sand4), p.caixa(60, 32, 14, 11, gold2), p.caixa(60, 32, 14, 2, gold4),
        p.caixa(66, 32, 2, 11, rose2), p.caixa(60, 42, 14, 1, gold1);
    p.colar(barril(), 84, 46), p.colar(caixote(), 36, 46), p.colar(caixote(sand4), 10, 48);
    const Quadro b = barco(sand4).recorte(0, 0, 52, 45);  // without its ripples
    p.colar(b, 100, 52);
    // Painted after the boat, whose lowest rows it covers; in the other order the boat would float
    // above the sand.
    p.caixa(104, 94, 44, 4, sand4), p.caixa(108, 92, 36, 2, sand4),
        p.caixa(104, 97, 44, 1, sand2);  // where it ran aground
    p.pe = {76, 98};
    // The same start and width as the pier's planks; the boat beyond them is left out.
    p.parede = Parede{2, 106};
    return p;
}

// A crater in which people cook and forge over the same fire.
Quadro fogao_do_mundo(int quadro) {
    Quadro p(128, 92);
    p.elipse(63.5, 58, 63, 31, ink1), p.elipse(63.5, 55, 63, 31, stone2), p.elipse(62, 53, 59, 28, stone3),
        p.elipse(63.5, 55, 48, 21, stone1), p.elipse(63.5, 57, 45, 18, ember1);
    for (int y = 38; y < 76; ++y)
        for (int x = 18; x < 110; ++x) {
            // Below 1 inside the pool of embers, an ellipse slightly smaller than the one painted
            // beneath it, which stays visible as a dark border.
            const double u = (x - 63.5) / 43, v = (y - 57.5) / 16.5;
            if (u * u + v * v > 1) continue;
            // Three waves added up, between -3 and 3. A frame advances the first two by about a
            // quarter turn, so after four frames they are back where they began and the loop shows
            // no jump.
            const double onda = std::sin(x * .21 + quadro * 1.57) +
                                std::sin(y * .43 - quadro * 1.57 + x * .06) + std::sin((x + y) * .13);
            p.ponto(x, y, EMBER[onda < -1.1 ? 1 : onda < -.1 ? 2 : onda < .9 ? 3 : onda < 1.7 ? 4 : 5]);
        }
    auto panela = [&](int x, int y, Cor sopa) {
        p.elipse(x, y + 5, 9, 7, ink1), p.elipse(x - 1, y + 4, 7, 5, ink2), p.elipse(x, y, 9, 3.4, ink4),
            p.elipse(x, y, 7, 2.3, sopa), p.caixa(x - 4 + quadro, y - 1, 3, 1, sand5);
        // The steam rises two pixels a frame and wraps at 8, which again closes after four frames:
        // the first wisp goes 0, 2, 4, 6.
        for (int k = 0; k < 3; ++k) p.ponto(x - 3 + k * 3, y - 5 - (k * 5 + quadro * 2) % 8, stone6);
    };
    panela(30, 44, gold3), panela(95, 46, grass4), panela(62, 70, rose3);
    p.caixa(52, 27, 16, 5, ink3), p.caixa(52, 27, 16, 1, ink5), p.caixa(68, 28, 5, 2, ink3),
        p.caixa(56, 32, 8, 4, ink2), p.caixa(53, 36, 14, 3, ink3),
        p.caixa(53, 36, 14, 1, ink5);  // an anvil on the rim
    p.linha(66, 24, 76, 18, wood4, 2), p.caixa(62, 21, 6, 5, ink4);
    for (auto [x, y] : {std::pair{4, 66}, {112, 66}, {20, 78}, {92, 80}})
        p.colar(pedra(x, 14, 10, STONE, 2), x, y);
    p.brilhos.push_back({63, 57, 40});
    p.pe = {64, 86};
    p.sombra = {4, -16, 62, 20};
    return p;
}

// The only living tree far and wide; it gives one mango a year.
Quadro pe_teimoso(int) {
    const Quadro arvore = carvalho(3, FRESCO, .85);
    Quadro p(76, 64);
    p.elipse(37.5, 54, 34, 8, ink3), p.elipse(37.5, 53, 26, 6, moss3), p.elipse(37.5, 53, 20, 4.4, grass4);
    // The tree's own foot is set on row 54, in the patch of grass, however tall carvalho makes it.
    // The column is fixed, so a wider tree would need another x.
    p.colar(arvore, 19, 54 - arvore.pe.y);
    p.caixa(46, 32, 1, 3, grass1), p.elipse(46, 37, 2.6, 3.2, ember4), p.ponto(45, 36, ember6),
        p.ponto(47, 39, ember3);
    for (int x = 4; x < 72; x += 9) {  // a low fence, much too good for such a small tree
        // Leaves out the posts at 31 and 40, which opens the fence in front of the trunk from
        // column 31 to 48.
        if (x > 30 && x < 44) continue;
        p.caixa(x, 49, 3, 10, snow5), p.caixa(x + 2, 49, 1, 10, stone5), p.caixa(x, 52, 9, 1, snow5),
            p.caixa(x, 56, 9, 1, stone6);
    }
    p.pe = {38, 58};
    p.sombra = {4, -3, 30, 6};
    return p;
}

// Two pans of stone that weigh ships against stories.
Quadro balanca(int quadro) {
    Quadro p(150, 118);
    // How far an end of the beam dips: 5 in frame 0 and 3 in the other. Beam and pans both use it
    // and so move together.
    const int cx = 74, tomba = quadro ? 3 : 5;
    p.caixa(cx - 20, 104, 41, 8, stone4), p.caixa(cx - 20, 104, 41, 1, stone6),
        p.caixa(cx - 24, 109, 49, 5, stone3), p.caixa(cx - 24, 113, 49, 1, stone1);
    torre_conica(p, cx, 104, 92, 9, 5, [](double u, int y, int) {
        // The comparison counts as 1, so every fourteenth row is one shade darker and marks a
        // joint between stones.
        return STONE[(u < -.4 ? 5 : u < .3 ? 4 : 2) - (y % 14 == 0)];
    });
    for (int x = -58; x <= 58; ++x) {
        // The beam drops to the left, where the ship is: with tomba = 5 it starts at row 21 and
        // ends at row 11.
        const int y = 16 - x * tomba / 58;
        p.caixa(cx + x, y, 1, 5, gold3), p.ponto(cx + x, y, gold5), p.ponto(cx + x, y + 4, gold1);
    }
    p.elipse(cx, 14, 8, 8, gold2), p.elipse(cx, 14, 6.4, 6.4, gold4), p.elipse(cx - 1, 13, 3, 3, gold5);
    auto prato = [&](int x, int y) {
        for (int s : {-1, 1})
            p.linha(x, y - 44, x + s * 24, y, ink4), p.linha(x + 1, y - 44, x + s * 24 + 1, y, ink3);
        p.elipse(x, y + 3, 27, 6, stone2), p.elipse(x, y + 1, 27, 5, stone5),
            p.elipse(x, y + 1.6, 24, 3.6, stone3);
    };
    // The chains start 44 rows above the pans, at 23 and 13 when tomba is 5. There the beam covers
    // rows 19 to 23 and 13 to 17, so they meet it on both sides; if 62 or 44 changes, check both
    // frames.
    const int ye = 62 + tomba, yd = 62 - tomba;
    prato(cx - 46, ye), prato(cx + 46, yd);
    // Only the top 19 rows of the boat are used, ending on row ye, so that it seems to sit down
    // inside the pan.
    p.colar(barco().recorte(0, 0, 52, 19), cx - 72, ye - 18);
    for (int k = 0; k < 5; ++k) {  // books, one of them open
        const Escala t = std::array<Escala, 5>{ROSE, SEA, GOLD, GRASS, VIOLET}[k];
        // The books are 4 high and stacked 4 apart from the pan upwards, with every other one
        // pushed 3 pixels aside.
        const int x = cx + 34 + (k % 2) * 3, y = yd - 3 - k * 4;
        p.caixa(x, y, 20, 4, t[3]), p.caixa(x, y, 20, 1, t[4]), p.caixa(x + 17, y + 1, 3, 2, sand5),
            p.caixa(x, y + 3, 20, 1, t[1]);
    }
    p.pe = {cx, 110};
    p.sombra = {6, 0, 34, 7};
    return p;
}

}  // namespace

const std::vector<Marco>& marcos_do_leste() {
    // Built once, at the first call, and handed out by reference. A footprint width of 0 marks the
    // two that lie flat, chao_do_ceu and duna_escrita, whose painters set no shadow and no wall.
    // The frame counts belong to the painters' motion: fogao_do_mundo needs its 4 to close the
    // loop, and balanca knows only two positions.
    static const std::vector<Marco> todos = {
        {"KAR_28", 5, 1, moeda_torta},
        {"KAR_29", 8, 6, escadaria},
        {"KAR_30", 0, 1, chao_do_ceu, 3, 1.2},
        {"KAR_31", 2, 1, figueira, 2, 2},
        {"KAR_32", 8, 1, prego},
        {"KAR_33", 0, 1, duna_escrita},
        {"KAR_34", 6, 3, eco},
        {"KAR_35", 9, 2, cais_sem_mar},
        {"KAR_36", 8, 3, fogao_do_mundo, 4, 4, 200},
        {"KAR_37", 4, 1, pe_teimoso},
        {"KAR_38", 3, 1, balanca, 2, .6},
    };
    return todos;
}

}  // namespace arte
