/*
 * Draws the weapon icons, a shield and a book, one function per kind, from an alloy that supplies
 * the tints and a grade from 0 to 5. Weapons are laid out along the diagonal of the canvas: `a`
 * runs from the grip to the tip and `b` goes across, with 0 on the axis, while the book and the
 * shield use plain x and y. Rising grades change the shapes and add ornaments. Parts are painted
 * so that grips, collars and gems hide the joints beneath them, and the outline closes each icon.
 */
#include <algorithm>

#include "ferramentas/arte_icones/desenho/itens.h"

namespace icones {
namespace {

// A hump: 0 up to `de`, 1 in the middle, and back to 0 at `de + largura` and beyond. With 18 and
// 28 it peaks at 32 and gives 0.71 at 25.
double seno_entre(double de, double largura, double a) {
    return std::sin(std::clamp((a - de) / largura, 0., 1.) * M_PI);
}

}  // namespace

// Values are positional and follow the column line below. The second entry is the fallback of
// liga(), so new alloys should not be put before it.
const std::vector<Liga>& ligas() {
    static const std::vector<Liga> todas = {
        // name, metal, fittings, grip, gem, grade, shaft, bow, cover, field
        {"cobre", SKIN_B, WOOD, WOOD, EMBER, 0, WOOD, WOOD, WOOD, WOOD},
        {"ferro", STONE, SKIN_B, WOOD, SEA, 1, WOOD, MOSS, MOSS, ROSE},
        {"aco", SNOW, GOLD, SEA, SEA, 2, WOOD, SNOW, SEA, SEA},
        {"ouro", GOLD, EMBER, ROSE, ROSE, 3, WOOD, GOLD, ROSE, EMBER},
        {"jade", TEAL, GOLD, WOOD, GRASS, 4, WOOD, TEAL, TEAL, GRASS},
        {"sombra", VIOLET, INK, ROSE, EMBER, 5, INK, VIOLET, VIOLET, INK},
        {"ambar", EMBER, SKIN_B, MOSS, GOLD, 2, WOOD, EMBER, MOSS, GOLD},
        {"rubi", ROSE, SNOW, INK, GOLD, 3, INK, ROSE, EMBER, INK},
        {"safira", SEA, SNOW, VIOLET, EMBER, 4, WOOD, SEA, INK, ROSE},
        {"celeste", SNOW, GOLD, VIOLET, ROSE, 5, INK, GOLD, SNOW, VIOLET},
        // what the smiths of the world work, band by band after copper
        {"estanho", STONE, SKIN_B, WOOD, SEA, 1, WOOD, MOSS, MOSS, ROSE},
        {"ferro_batido", INK, STONE, WOOD, EMBER, 1, WOOD, SKIN_B, SEA, SEA},
        {"prata", SNOW, SEA, WOOD, ROSE, 2, WOOD, WOOD, ROSE, GRASS},
        {"azulita", SEA, SNOW, WOOD, GOLD, 3, WOOD, GOLD, SEA, SNOW},
        {"rubrita", ROSE, SNOW, INK, GOLD, 3, INK, INK, ROSE, INK},
        {"geadita", TEAL, SNOW, SEA, SNOW, 4, SNOW, SNOW, TEAL, SNOW},
        {"brumita", VIOLET, SNOW, INK, TEAL, 4, VIOLET, VIOLET, VIOLET, STONE},
        {"cinzalume", EMBER, INK, INK, GOLD, 5, STONE, STONE, INK, INK},
        {"lumita", GOLD, SNOW, INK, SNOW, 5, GOLD, GOLD, GOLD, SEA},
    };
    return todas;
}

// An unknown name gives `ferro`, the second entry, and raises no error.
const Liga& liga(std::string_view nome) {
    for (const Liga& l : ligas())
        if (l.nome == nome) return l;
    return ligas()[1];
}

// The bright spot is a little over half the radius and sits up and left of the centre, which makes
// the stone look round.
void pedrinha(Tela& t, P2 c, Tinta cor, double raio) {
    t.peca(t.elipse(c.x, c.y, raio), cor, 3, CHAPADO);
    t.pintar(t.elipse(c.x - 0.5, c.y - 0.5, raio * 0.55), cor, 5);
}

// Three strips side by side make a round bar: one level lighter on the negative side, `base` on
// the axis, one darker on the other. The returned mask covers all three, so the caller can add to
// the bar.
Mascara haste(Tela& t, int a0, int a1, Tinta cor, int w, double base) {
    t.pintar(t.faixa(a0, a1, -w, -1), cor, base + 1);
    t.pintar(t.faixa(a0, a1, 0, 0), cor, base);
    t.pintar(t.faixa(a0, a1, 1, w), cor, base - 1);
    return t.faixa(a0, a1, -w, w);
}

// Darkens one step in four along the bar, such as 8 and 12 for a grip from 6 to 14, which reads as
// a wrapped cord.
void punho(Tela& t, int a0, int a1, Tinta cor, int w) {
    const Mascara m = haste(t, a0, a1, cor, w);
    t.pintar(m & t.onde_diagonal([](int a, int) { return a % 4 < 1; }), cor, 1);
}

Tela espada(const Liga& l) {
    Tela t;
    // Half the blade's width. Grades 0 to 2 share 3, grade 3 is broad with 4, grade 4 swells from
    // 2.2 to 4.8 at a = 32, and grade 5 has 3.4.
    const auto meia_largura = [&](int a) {
        if (l.grau == 3) return 4.;
        if (l.grau == 4) {  // leaf blade
            const double s = seno_entre(18, 28, a);
            return 2.2 + 2.6 * s * s;
        }
        return l.grau == 5 ? 3.4 : 3.;
    };
    // Only grade 5 has a wavy blade; its centre line swings 1.5 to each side and repeats every
    // 18.4 steps.
    const auto balanco = [&](int a) { return l.grau == 5 ? 1.5 * std::sin((a - 16) / 9.2 * M_PI) : 0.; };
    const Mascara m = t.onde_diagonal([&](int a, int b) {
        const double c = balanco(a);
        // The first limit is the width around the wavy centre, the second narrows the blade to a
        // point at 45.5. A half width of 3 begins to shrink at a = 42, where the limit is 2.8. The
        // second follows only 30% of the wave, so the tip stays near the axis.
        return a >= 16 && std::abs(b - c) <= meia_largura(a) && std::abs(b - c * 0.3) <= (45.5 - a) * 0.8;
    });
    t.peca(m, l.metal, 3, LAMINA);
    // Odd grades get a dark groove along the middle, even ones a bright ridge. It stops at 35,
    // short of the point.
    t.pintar(m & t.faixa(0, 35, 0, 0), l.metal, l.grau % 2 ? 2 : 5);
    punho(t, 6, 14, l.punho);
    const int g = l.grau > 1 ? 8 : 7;
    Mascara guarda = t.faixa(14, 17, -g, g);
    // The raised ends join the guard before it is painted, so the whole gets its relief as one
    // piece.
    if (l.grau >= 2) guarda |= t.faixa(16, 19, -9, -7) | t.faixa(16, 19, 7, 9);
    t.peca(guarda, l.guarnicao);
    // The pommel is plain metal below grade 3 and a gem from there on.
    pedrinha(t, na_diagonal(5, 0), l.grau < 3 ? l.guarnicao : l.gema, 1.6);
    if (l.grau >= 3) pedrinha(t, na_diagonal(15.5, 0), l.gema, 1.5);
    return t.contornar();
}

Tela adaga(const Liga& l) {
    Tela t;
    const Mascara m = t.onde_diagonal([&](int a, int b) {
        // The power makes the blade fill out sooner near its ends; it needs a base that is not
        // negative, which the clamp in seno_entre ensures.
        const double ventre = 4.4 * std::pow(seno_entre(16, 26, a), 0.6);
        // The two edges differ, so the dagger has a belly and a flatter back. At a = 29, the
        // widest point, it reaches about 4 on one side, or 5 above grade 2, and 3.3 on the other.
        return a >= 18 && a <= 41 && b <= ventre * (l.grau > 2 ? 1.15 : 0.9) && b >= -ventre * 0.75;
    });
    t.peca(m, l.metal, 3, LAMINA);
    t.pintar(m & t.faixa(21, 33, 0, 0), l.metal, 1);
    punho(t, 9, 17, l.punho);
    t.peca(t.faixa(17, 19, -5, 5), l.guarnicao);
    pedrinha(t, na_diagonal(8, 0), l.grau > 2 ? l.gema : l.guarnicao, 1.7);
    return t.contornar();
}

// Thin and wavy, for those who stab.
Tela punhal(const Liga& l) {
    Tela t;
    const Mascara m = t.onde_diagonal([&](int a, int b) {
        // The wave repeats about every 10 steps. The half width holds at 2.4 up to a = 35 and then
        // shrinks to 0.27 at 43, which makes the point.
        const double onda = 1.3 * std::sin((a - 17) * 0.62), largo = 2.4 * std::min(1., (44. - a) / 9);
        return a >= 17 && a <= 43 && std::abs(b - onda) <= largo;
    });
    t.peca(m, l.metal, 3, LAMINA);
    punho(t, 8, 16, l.punho, 1);
    t.peca(t.diagonal({{15, -6}, {18, -5}, {17, 0}, {18, 5}, {15, 6}, {15, 0}}), l.guarnicao);
    pedrinha(t, na_diagonal(7, 0), l.gema, l.grau > 2 ? 2. : 1.5);
    return t.contornar();
}

Tela machado(const Liga& l) {
    Tela t;
    haste(t, 4, 39, l.haste);
    punho(t, 5, 13, l.punho);
    for (const int s : {-1, 1}) {
        // The side of -1 comes first, so leaving here gives low grades a single blade; grade 3 and
        // up get both.
        if (s > 0 && l.grau < 3) break;
        const Mascara m = t.diagonal({{27, s * 1.},
                                      {24, s * 5.},
                                      {18, s * 8.5},
                                      {20, s * 12.},
                                      {27, s * 13.6},
                                      {33, s * 12.},
                                      {37, s * 8.5},
                                      {33, s * 5.},
                                      {32, s * 1.}});
        t.peca(m, l.metal, s < 0 ? 3 : 2, CHAPADO);
        // Selects a curved band along the cutting edge. In the middle it starts at 11 + de from
        // the axis, and nearer the shaft towards the corners. A pixel at a = 27, b = 10 lies in
        // the band of -1.5 but not in that of 0.
        const auto gume = [&](double de) {
            return m & t.onde_diagonal([=](int a, int b) {
                const double u = (a - 27.5) / 6.5;
                return std::abs(b) - 11 + u * u >= de;
            });
        };
        t.pintar(gume(-1.5), l.metal, s < 0 ? 4 : 3);
        // The narrow bright edge must follow the wider band that contains it.
        t.pintar(gume(0), l.metal, 5);
    }
    // A single-bladed axe has a short blunt back on the free side.
    if (l.grau < 3) t.peca(t.diagonal({{27, 1}, {28, 6}, {32, 6}, {33, 1}}), l.metal, 2);
    // Covers the place where blades and shaft meet.
    t.peca(t.faixa(26, 33, -2, 2), l.guarnicao);
    if (l.grau > 1) pedrinha(t, na_diagonal(29.5, 0), l.gema, 1.4);
    return t.contornar();
}

Tela martelo(const Liga& l) {
    Tela t;
    haste(t, 4, 39, l.haste);
    punho(t, 5, 14, l.punho);
    const Mascara m = t.faixa(25, 35, -9, 9);
    t.peca(m, l.metal, 3, CHAPADO);
    // Light along the side nearer the tip and shade along the one nearer the grip give the block
    // its thickness.
    t.pintar(t.faixa(33, 35, -9, 9), l.metal, 5);
    t.pintar(t.faixa(25, 27, -9, 9), l.metal, 2);
    for (const int s : {-1, 1}) {  // the two striking faces
        const Mascara f = s < 0 ? t.faixa(24, 36, -10, -7) : t.faixa(24, 36, 7, 10);
        t.peca(f, l.metal, s < 0 ? 4 : 2, CHAPADO, 1);
        t.pintar(f & t.faixa(34, 36, -10, 10), l.metal, s < 0 ? 5 : 4);
        // Spikes on both faces, for grades 4 and 5 only.
        if (l.grau > 3) t.peca(t.diagonal({{27, s * 10.}, {33, s * 10.}, {30, s * 15.}}), l.guarnicao);
    }
    t.peca(t.faixa(24, 36, -2, 2), l.guarnicao);
    if (l.grau > 1) pedrinha(t, na_diagonal(30, 0), l.gema, 1.9);
    return t.contornar();
}

Tela lanca(const Liga& l) {
    Tela t;
    // The shaft is WOOD for every alloy; `haste` of the alloy is not used here.
    haste(t, 3, 34, WOOD);
    if (l.grau > 2)  // side blades
        for (const int s : {-1, 1})
            t.peca(t.diagonal({{25, s * 1.}, {27, s * 8.}, {36, s * 9.}, {31, s * 5.}, {30, s * 1.}}),
                   l.metal, s < 0 ? 4 : 2, CHAPADO, 1);
    const Mascara folha = t.onde_diagonal([](int a, int b) {
        // The exponent 0.75 moves the widest point towards the shaft, to about a = 34 instead of
        // the middle at 36. The clamp keeps the power's base from going negative.
        const double u = std::pow(std::clamp((a - 26) / 20., 0., 1.), 0.75);
        return a >= 29 && a <= 45 && std::abs(b) <= 4.6 * std::pow(std::sin(u * M_PI), 0.8);
    });
    t.peca(folha, l.metal, 3, LAMINA);
    t.peca(t.faixa(26, 29, -3, 3), l.guarnicao);
    // Grades 1 to 3 have the streamer, so grade 3 shows it together with the side blades.
    if (l.grau > 0 && l.grau < 4)  // a cloth streamer under the head
        t.peca(t.diagonal({{25, 1}, {24, 6}, {18, 9}, {16, 6}, {20, 4}, {22, 1}}), l.gema);
    return t.contornar();
}

Tela arco(const Liga& l) {
    Tela t;
    // Painted first, so the limbs cover the string's ends.
    t.pintar(t.faixa(10, 38, 7, 7), SAND, 4);  // string
    // Gives the distance from the grip, 0 at a = 24 and 1 at the tips, and the height of the
    // limb's centre there. The curve runs from -9 at the grip to 7 at the tips, where it meets the
    // string.
    const auto braco = [](double a) {
        const double u = std::abs(a - 24) / 15.5;
        return std::pair{u, -9 + 16 * u * u};
    };
    const Mascara m = t.onde_diagonal([&](int a, int b) {
        const auto [u, c] = braco(a);
        // From grade 2 a horn stands out on the outer side of each limb, near a = 14 and a = 34.
        const bool chifre = l.grau >= 2 && std::abs(u - 0.62) < 0.1 && b < c && b > c - 5;
        // The limb thins from 2.4 each side at the grip to 1.4 at the tips.
        return (u <= 1 && std::abs(b - c) <= 2.4 - u) || chifre;
    });
    t.peca(m, l.arco, 3, CHAPADO);
    // Light and shade follow the limb's own centre line, so they bend with the bow.
    t.pintar(m & t.onde_diagonal([&](int a, int b) { return b < braco(a).second - 0.4; }), l.arco,
             l.grau < 2 ? 4 : 5);
    t.pintar(m & t.onde_diagonal([&](int a, int b) { return b > braco(a).second + 1; }), l.arco, 2);
    t.peca(t.faixa(21, 27, -11, -6), l.grau > 1 ? l.punho : SKIN_B, 2);
    if (l.grau > 2) pedrinha(t, na_diagonal(24, -9), l.gema, 1.3);
    return t.contornar();
}

Tela besta(const Liga& l) {
    Tela t;
    // The string is drawn back: it lies at a = 24 in the middle and 27.25 at its ends, a shallow
    // V.
    t.pintar(t.onde_diagonal([](int a, int b) {
        return std::abs(b) <= 13 && std::abs(a - (24 + std::abs(b) * 0.25)) < 1;
    }),
             SAND, 4);
    t.peca(t.faixa(5, 38, -2, 2) | t.faixa(8, 16, 0, 5), l.haste);
    // The bow arches from a = 36 on the axis to 27 at its ends, 15 to each side, and gets thinner
    // on the way.
    const Mascara m = t.onde_diagonal([](int a, int b) {
        const double v = std::abs(b) / 15.;
        return v <= 1 && std::abs(a - (36 - 9 * std::pow(v, 1.7))) <= 2.6 - 1.2 * v;
    });
    t.peca(m, l.metal);
    t.peca(t.faixa(20, 41, 0, 0), l.guarnicao, 4, CHAPADO, SEM);  // the bolt
    t.peca(t.diagonal({{38, -3}, {38, 3}, {44.4, 0}}), l.grau < 3 ? SNOW : l.gema, 4, LAMINA);
    return t.contornar();
}

Tela cajado(const Liga& l) {
    Tela t;
    haste(t, 3, 31, l.haste);
    punho(t, 14, 20, l.punho);
    const auto [x, y] = na_diagonal(36, 0);
    // The gap is 7 to each side of the axis in low grades and 4 from grade 3, so better staffs
    // hold the stone more tightly.
    const int abertura = l.grau < 3 ? 7 : 4;  // the claw that holds the stone is open at its tip
    // A disc minus a smaller one set off its centre leaves a ring of uneven thickness; the last
    // part cuts the gap at the tip.
    const Mascara garra = t.elipse(x, y, 5) - t.elipse(x + 0.6, y - 0.6, 3.6) -
                          t.onde_diagonal([=](int a, int b) { return a > 38 && std::abs(b) < abertura; });
    t.peca(garra, l.metal);
    if (l.grau >= 3)
        t.peca(t.diagonal({{28, 3}, {34, 10}, {31, 3}}) | t.diagonal({{28, -3}, {34, -10}, {31, -3}}),
               l.metal);
    // The stone has radius 3.1 in a hole of 3.6, so a sliver of space separates it from the claw.
    t.peca(t.elipse(x + 0.2, y - 0.2, 3.1), l.gema, 3, BOLA);
    t.peca(t.faixa(28, 30, -2, 2), l.guarnicao);
    return t.contornar();
}

// A traveller's staff: crooked at its end, shod with metal, with a charm on a thread.
Tela bordao(const Liga& l) {
    Tela t;
    haste(t, 3, 36, l.haste);
    t.peca(t.faixa(3, 7, -2, 2), l.metal);
    // The crook is a ring centred 3 to one side of the axis. Cutting away the part with b above 0
    // and a below 38 opens it into a hook.
    const auto [x, y] = na_diagonal(38, -3);
    t.peca(t.elipse(x, y, 5) - t.elipse(x, y, 2.4) -
               t.onde_diagonal([](int a, int b) { return b > 0 && a < 38; }),
           l.haste, 3, CHAPADO);
    t.peca(t.faixa(26, 29, -2, 2), l.guarnicao);
    if (l.grau > 1) t.peca(t.faixa(20, 21, -2, 2), l.metal);
    // The charm hangs beside the shaft, a step farther out above grade 2 because its stone is
    // larger there.
    const auto [px, py] = na_diagonal(29, l.grau > 2 ? 8 : 7);
    t.pintar(t.elipse(px - 1, py - 3, 1), SAND, 3);
    pedrinha(t, {px, py}, l.gema, l.grau > 2 ? 2.6 : 2.);
    return t.contornar();
}

// A rod of office: a crown of metal round a ball.
Tela cetro(const Liga& l) {
    Tela t;
    haste(t, 6, 28, l.metal);
    punho(t, 8, 15, l.punho);
    t.peca(t.faixa(16, 18, -3, 3), l.guarnicao), t.peca(t.faixa(26, 28, -3, 3), l.guarnicao);
    const auto [x, y] = na_diagonal(35, 0);
    t.peca(t.elipse(x, y, l.grau > 2 ? 4.6 : 4), l.gema, 3, BOLA);
    // Painted after the ball, so the points of the crown stand in front of it.
    t.peca(t.diagonal({{28, -4}, {33, -8}, {31, -3}, {31, 3}, {33, 8}, {28, 4}}), l.guarnicao, 3, CHAPADO);
    if (l.grau > 2) t.peca(t.diagonal({{38, -2}, {44, 0}, {38, 2}}), l.metal, 4, CHAPADO);
    return t.contornar();
}

Tela varinha(const Liga& l) {
    Tela t;
    haste(t, 8, 30, l.metal);
    punho(t, 9, 15, l.punho);
    t.peca(t.faixa(16, 17, -3, 3), l.guarnicao);
    const Mascara m = t.diagonal({{28, 0}, {33, -5}, {42, 0}, {33, 5}});
    t.peca(m, l.gema, 3, CHAPADO);
    // Facets of the crystal: one half lighter, the other darker, and the axis left at the base
    // level. The brightest facet is part of the lighter half, so it has to be painted last.
    t.pintar(m & t.faixa(0, 48, -24, -1), l.gema, 4);
    t.pintar(m & t.faixa(0, 48, 1, 24), l.gema, 2);
    t.pintar(m & t.faixa(34, 48, -24, -1), l.gema, 5);
    if (l.grau > 1)
        for (const int s : {-1, 1})
            t.peca(t.diagonal({{25, s * 1.}, {30, s * 8.}, {35, s * 8.}, {29, s * 2.}}), l.guarnicao);
    pedrinha(t, na_diagonal(7.5, 0), l.guarnicao, 1.4);
    return t.contornar();
}

Tela grimorio(const Liga& l) {
    Tela t;
    const Tinta enfeite = l.grau ? l.guarnicao : SKIN_B;
    // Back cover, pages and front cover are stacked, each covering the last. The front ends at x
    // 17 and y 19 while the pages reach 20 and 21, and the lines drawn on the pages fall in the
    // strips that stay visible.
    t.peca(t.caixa(5, 4, 21, 22), l.capa, 1, CHAPADO);     // back cover
    t.peca(t.caixa(5, 4, 20, 21), SAND, 4, CHAPADO, SEM);  // pages
    t.pintar(t.caixa(5, 19, 20, 20), SAND, 2);
    t.pintar(t.caixa(18, 4, 19, 21), SAND, 2);
    t.peca(t.caixa(3, 2, 17, 19), l.capa);
    // The spine is a darker strip of the cover, and the two metal bands cross it.
    t.peca(t.caixa(3, 2, 6, 19), l.capa, 2, BISEL, SEM);
    t.pintar(t.caixa(6, 3, 7, 18), l.capa, 1);
    for (const double y : {4., 15.}) {
        t.pintar(t.caixa(3, y, 6, y + 2), enfeite, 3);
        t.pintar(t.caixa(3, y, 5, y + 1), enfeite, 5);
    }
    t.peca(t.poligono({{17, 2}, {17, 6}, {13, 2}}), enfeite, 4, CHAPADO, 1);
    t.peca(t.poligono({{17, 19}, {17, 15}, {13, 19}}), enfeite, 4, CHAPADO, 1);
    if (l.grau > 1) t.peca(t.elipse(11.5, 10.5, 3.6), enfeite, 4, BISEL, 1);
    t.peca(t.elipse(11.5, 10.5, 2.2), l.gema, 3, BOLA, 1);
    return t.contornar();
}

Tela escudo(const Liga& l) {
    Tela t;
    // Picks the outline and a smaller copy for the painted field together, so the metal rim fits:
    // round for grade 0, pointed for 1 and 2, with a shaped top from 3 on.
    const auto [corpo, campo] = [&]() -> std::pair<Mascara, Mascara> {
        if (l.grau == 0) return {t.elipse(12, 12, 9.6), t.elipse(12, 12, 7)};
        if (l.grau < 3)
            return {t.simetrico({{12, 2}, {3, 4}, {3, 12}, {6, 18}, {12, 22}}),
                    t.simetrico({{12, 5}, {6, 6}, {6, 12}, {8, 16}, {12, 19}})};
        return {t.simetrico({{12, 3.5}, {8, 2}, {2, 5}, {4, 9}, {3, 14}, {7, 19}, {12, 23}}),
                t.simetrico({{12, 6}, {8, 5}, {5.5, 7}, {6.5, 10}, {6, 14}, {8.5, 17}, {12, 19.5}})};
    }();
    t.peca(corpo, l.metal);
    t.peca(campo, l.campo, 2, CHAPADO, 1);
    t.pintar(campo & t.a_esquerda(12), l.campo, 3);
    // A metal cross for grades 1 and 2, a little over 2 pixels wide, centred at (12, 10.5) and
    // clipped to the field.
    if (l.grau == 1 || l.grau == 2)
        t.pintar(campo & t.onde([](double x, double y) {
            return std::abs(x - 12) < 1.1 || std::abs(y - 10.5) < 1.1;
        }),
                 l.metal, 4);
    // The boss sits at the centre of the round shield and one pixel higher on the others. It is
    // plain metal for grades 0 and 1.
    pedrinha(t, {12, l.grau ? 11. : 12.}, l.grau > 1 ? l.gema : l.metal, 2.5);
    return t.contornar();
}

}  // namespace icones
