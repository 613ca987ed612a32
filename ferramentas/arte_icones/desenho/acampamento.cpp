/*
 * Paints a night camp by a lake, from back to front on one canvas: sky, clouds, mountains, far
 * pines, water, town, clearing, near pines, tent, travellers, fire and sparks. Each layer covers
 * what lies behind it, so the order of calls is the depth of the scene. A single random source
 * passes through the layers, and one more or one fewer draw changes everything scattered after it.
 * Some steps also read colours back from the canvas to decide where they may paint.
 */
#include <array>

#include "ferramentas/arte_icones/desenho/efeitos.h"
#include "ferramentas/arte_icones/desenho/emblemas.h"
#include "ferramentas/base/sorteio.h"

namespace icones {
namespace {

// Both the glow of the sky and the moonlight on the lake are placed from this point.
constexpr P2 LUA{452, 84};
// The rings of light, the grass, the tint of the near pines and the sparks are measured from here,
// but the tent and the travellers have positions of their own.
constexpr P2 FOGO{318, 268};
// LAGO is the waterline, where mountains, far pines and houses stand. MARGEM is the height from
// which the near bank is shaped. Both are y values, which grow downwards.
constexpr double LAGO = 206, MARGEM = 236;

void noite(Tela& t, Sorteio& sorte) {
    const std::array cores = {cor(SEA, 4), cor(SEA, 3), cor(SEA, 2), cor(SEA, 1), cor(SEA, 0), cor(INK, 0)};
    const std::array borda = {40., 62., 104., 176., 292., 999.};
    // Distance from the moon, with x squeezed by 1.25 so the glow is wider than tall, and two
    // sines that make the edges of the bands ragged.
    const auto longe = [](double x, double y) {
        const double th = std::atan2(y - LUA.y, x - LUA.x), d = std::hypot((x - LUA.x) / 1.25, y - LUA.y);
        return d + 3 * std::sin(th * 7 + 1) + 2 * std::sin(th * 13 + d * 0.06);
    };
    // Goes from the widest band to the narrowest, since each paints over the one before. At
    // distance 90 the bands 999, 292, 176 and 104 are painted and 62 is not, which leaves
    // cores[2]. The other way round, the darkest would cover everything.
    for (int k = 5; k >= 0; --k)
        t.tingir(t.onde([&](double x, double y) { return longe(x, y) < borda[k]; }), cores[k]);
    for (int k = 0; k < 150; ++k) {
        const int x = sorte.inteiro(2, t.largura() - 3), y = sorte.inteiro(2, 170);
        // Stars appear only on the two darkest tones, away from the glow. This reads the sky back,
        // so it has to run before anything else is painted there.
        if (t.em(x, y) != cores[4] && t.em(x, y) != cores[5]) continue;
        const bool viva = sorte.chance(0.16);
        // About 16% of the stars are bright and get a small cross; of the others 40% turn SEA, a
        // third of the total, and the remaining half VIOLET.
        t.em(x, y) = viva ? cor(SNOW, 5) : sorte.chance(0.4) ? cor(SEA, 4) : cor(VIOLET, 3);
        if (viva)
            for (const auto [dx, dy] : {P2{1, 0}, P2{-1, 0}, P2{0, 1}, P2{0, -1}})
                t.por(x + static_cast<int>(dx), y + static_cast<int>(dy), cor(SEA, 3));
    }
    t.tingir(t.elipse(LUA.x, LUA.y, 27), cor(SNOW, 5));
    // The disc minus a smaller one moved up and left leaves a crescent of shade, about 5 pixels
    // wide at the right edge and none at the left.
    t.tingir(t.elipse(LUA.x, LUA.y, 27) - t.elipse(LUA.x - 4, LUA.y - 3, 26), cor(SNOW, 4));
    // Each crater is a disc with a smaller, darker one set slightly down and right. The radius
    // must stay well above 1.2, which is taken from it: the smallest, 2.4, leaves 1.2.
    for (const auto& [x, y, r] :
         {std::array{-9., -6., 6.}, {8., 7., 5.}, {-3., 12., 3.4}, {10., -12., 2.6}, {-15., 7., 2.4}}) {
        t.tingir(t.elipse(LUA.x + x, LUA.y + y, r, r * 0.9), cor(SNOW, 4));
        t.tingir(t.elipse(LUA.x + x + 0.8, LUA.y + y + 0.8, r - 1.2, r * 0.9 - 1.2), cor(SNOW, 3));
    }
}

// Nine overlapping ellipses in a row, thick in the middle and thin at the ends: a width of 120
// gives radii from 1.6 to 7.6. Their tops are cut 3 or 4 pixels above the centre line, which keeps
// the cloud flat.
void nuvem_fina(Tela& t, double x, double y, double largura, Cor corpo, Cor luz) {
    Mascara m(t.largura(), t.altura());
    for (int k = 0; k < 9; ++k) {
        const double u = k / 4. - 1, r = (1 - u * u) * largura * 0.05 + 1.6;
        m |= t.elipse(x + u * largura * 0.5, y + 2 * std::sin(k * 2.1), r * 3, r) & t.abaixo(y - 3 - k % 2);
    }
    t.tingir(m, corpo);
    // Taking away the mask moved one pixel down leaves only its upper edge, which catches the
    // light.
    t.tingir(m - m.movida(0, 1), luz);
}

// Mountains, moonlit on their right side, snow on top.
void montanhas(Tela& t, const Pontos& picos, double base, Cor sombra, Cor corpo, Cor neve, Cor neve_sombra) {
    for (const P2 p : picos) {
        // The foot spreads with the height: a peak at 116 over a base at 206 is 90 high and
        // reaches 112.5 to each side.
        const double meia = (base - p.y) * 1.25;
        // Jagged offset of the ridge. The rock and the snow both use it, so their lit sides meet
        // along the same line.
        const auto dente = [=](double y) { return 2.2 * std::sin(y * 0.9 + p.x) + 1.4 * std::sin(y * 0.37); };
        const Mascara m = t.poligono({{p.x - meia, base}, {p.x, p.y}, {p.x + meia, base}});
        t.tingir(m, sombra);
        t.tingir(m & t.onde([=](double x, double y) { return x > p.x + (y - p.y) * 0.16 + dente(y); }),
                 corpo);
        // Snow covers the upper 30%, so a peak at 116 over 206 has its snow line near 143. The
        // waves in that line shrink on small mountains: with a half width of 55 they swing about 4
        // pixels instead of 7.
        const double linha = p.y + (base - p.y) * 0.3;
        const Mascara topo = m & t.onde([=](double x, double y) {
            return y <
                   linha + (4 * std::sin(x * 0.55 + p.x) + 3 * std::sin(x * 0.23)) * std::min(1., meia / 90);
        });
        t.tingir(topo, neve_sombra);
        t.tingir(topo & t.onde([=](double x, double y) { return x > p.x + (y - p.y) * 0.16 + dente(y); }),
                 neve);
    }
}

// Tiers are taller than the gap between them, so they overlap into one crown. A tree of 60 has 6
// tiers, 8 apart and 15 tall, and the lowest ends 5 above the foot, where the trunk shows.
void pinheiro(Tela& t, double x, double pe, double altura, Cor escura, Cor clara) {
    Mascara m(t.largura(), t.altura());
    const int andares = 3 + static_cast<int>(altura / 20);
    for (int k = 0; k < andares; ++k) {
        const double alto = pe - altura + k * altura * 0.8 / andares,
                     w = altura * 0.1 + k * altura * 0.2 / andares;
        m |= t.poligono({{x, alto},
                         {x + w, alto + altura * 1.5 / andares},
                         {x, alto + altura * 1.3 / andares},
                         {x - w, alto + altura * 1.5 / andares}});
    }
    m |= t.caixa(x - 1, pe - altura * 0.2, x + 1, pe);
    t.tingir(m, escura);
    t.tingir((m - m.movida(-1, 1)) & t.a_direita(x), clara);  // the moon stands on the right
}

void lago(Tela& t, Sorteio& sorte) {
    t.tingir(t.abaixo(LAGO), cor(SEA, 1));
    t.tingir(t.abaixo(LAGO) & t.acima(LAGO + 4), cor(SEA, 2));
    // Every second row holds glints under the moon, in a column that widens towards the viewer
    // from about 15 pixels each side to 43. The inner half of the column is the brightest.
    for (int y = static_cast<int>(LAGO) + 1; y < 250; y += 2) {
        const double k = (y - LAGO) / 44, meia = 14 + k * 30;
        for (int j = 0; j < 6; ++j) {
            const double x = LUA.x + sorte.entre(-1, 1) * meia, L = sorte.entre(4, 16);
            const int tom = std::abs(x - LUA.x) < meia * 0.5 ? 5 : 4;
            for (int px = static_cast<int>(x - L / 2); px < x + L / 2; ++px)
                t.por(px, y, tom == 5 ? cor(SNOW, 4) : cor(SEA, 4));
        }
        const int x = sorte.inteiro(0, t.largura() - 30), L = sorte.inteiro(8, 26);
        // Ripples go only on plain water, so they never cut through the moonlight or the pale
        // strip by the far shore.
        for (int px = x; px < x + L; ++px)
            if (t.em(px, y) == cor(SEA, 1)) t.em(px, y) = cor(SEA, 2);
    }
}

// A far town on the other shore, its windows lit and mirrored.
void vila(Tela& t, double x0) {
    struct Casa {
        double x, w, h;
    };
    for (const auto& [dx, w, h] : {Casa{0, 9, 8}, Casa{10, 7, 16}, Casa{18, 11, 9}, Casa{30, 8, 12},
                                   Casa{39, 6, 22}, Casa{46, 12, 9}, Casa{59, 8, 7}}) {
        const double x = x0 + dx;
        t.tingir(t.caixa(x, LAGO - h, x + w, LAGO), cor(INK, 1));
        t.tingir(t.poligono({{x - 1, LAGO - h}, {x + w / 2, LAGO - h - w * 0.7}, {x + w + 1, LAGO - h}}),
                 cor(INK, 2));
        // One window every 5 pixels: a tower of 22 gets four, the house of 7 just one.
        for (double y = LAGO - h + 3; y < LAGO - 2; y += 5) {
            t.tingir(t.caixa(x + w / 2 - 1, y, x + w / 2 + 1, y + 2), cor(EMBER, 5));
            // Mirrored about the waterline, one row high and dimmer. The water must already be
            // there, or it would cover these.
            t.tingir(t.caixa(x + w / 2 - 1, 2 * LAGO - y + 1, x + w / 2 + 2, 2 * LAGO - y + 2),
                     cor(EMBER, 3));
        }
    }
}

// Top edge of the near ground, shared by the soil, the grass and the near pines so that all stand
// on the same line. The last term lowers it away from the fire, by 16 pixels at a distance of 320.
double topo_do_chao(double x) {
    return MARGEM + 7 * std::sin(x * 0.013 + 0.6) + 3 * std::sin(x * 0.045) +
           16 * std::pow(std::abs(x - FOGO.x) / 320, 2);
}

void clareira(Tela& t, Sorteio& sorte) {
    // Ground that starts `mais` pixels below the edge. Painting 0 and then 1.5 leaves a thin TEAL
    // rim along the top.
    const auto chao = [&](double mais) {
        return t.onde([=](double x, double y) { return y > topo_do_chao(x) + mais; });
    };
    t.tingir(chao(0), cor(TEAL, 0));
    t.tingir(chao(1.5), cor(GRASS, 0));
    // The light of the fire lies in flat rings, ragged at the edge.
    struct Anel {
        double r;
        Cor c;
    };
    // Largest ring first, because the smaller ones are painted over it.
    for (const Anel anel : {Anel{150, cor(MOSS, 0)}, Anel{118, cor(MOSS, 1)}, Anel{84, cor(MOSS, 2)},
                            Anel{52, cor(WOOD, 3)}, Anel{28, cor(WOOD, 4)}})
        t.tingir(chao(1.5) & t.onde([r = anel.r](double x, double y) {
            // Scaling y by 2.3 lays the circle flat on the ground, so radius 150 reaches only 65
            // pixels up and down. The radius also shifts the wave, so neighbouring rings have
            // different edges.
            const double th = std::atan2((y - FOGO.y) * 2.3, x - FOGO.x),
                         d = std::hypot(x - FOGO.x, (y - FOGO.y) * 2.3);
            return d + 4 * std::sin(th * 9 + r) + 3 * std::sin(th * 23) < r;
        }),
                 anel.c);
    for (int j = 0; j < 420; ++j) {  // grass, lit where the fire reaches
        const int x = sorte.inteiro(3, t.largura() - 5);
        const int y = sorte.inteiro(static_cast<int>(topo_do_chao(x)) + 1, t.altura() - 2);
        const double d = std::hypot(x - FOGO.x, (y - FOGO.y) * 2.3);
        // No grass close to the fire. The steps at 84 and 118 are the radii of two rings above, so
        // the blades brighten together with the ground.
        if (d < 40) continue;
        const Cor c = d < 84 ? cor(MOSS, 4) : d < 118 ? cor(MOSS, 3) : d < 160 ? cor(MOSS, 1) : cor(GRASS, 1);
        const int alto = sorte.inteiro(2, 4);
        // Only pixels from the third upwards lean, one pixel towards the fire, so short blades
        // stay straight.
        for (int k = 0; k < alto; ++k) t.por(x + (k > 1 ? (x < FOGO.x ? 1 : -1) : 0), y - k, c);
        t.por(x + 2, y, c);
        t.por(x + 2, y - 1, c);
    }
}

// Somebody who sits and looks at the fire; `lado` is where the fire is.
void viajante(Tela& cena, double x, double y, Tinta manto, Tinta cabelo, int lado, bool capuz) {
    // Drawn on a small sheet of its own, so that the outline and the edge light see only this
    // figure and not the scene behind it.
    Tela t(30, 34);
    const auto m = [&](Pontos p) {
        // Shapes are drawn facing right and mirrored across the sheet's width of 30. The head does
        // not pass through here, so its two centres, 15.4 and 14.6, are written by hand.
        for (P2& q : p)
            if (lado < 0) q.x = 30 - q.x;
        return t.poligono(p);
    };
    t.peca(m({{7, 30}, {8, 18}, {12, 13}, {18, 13}, {21, 19}, {25, 25}, {26, 30}}), manto, 1.6);
    t.pintar(m({{13, 16}, {16, 16}, {17, 28}, {12, 29}}), manto, 0.8);
    t.peca(m({{18, 24}, {27, 26}, {28, 30}, {18, 30}}), WOOD, 2);
    t.peca(t.elipse(lado > 0 ? 15.4 : 14.6, 8.6, 5), SKIN_A, 3, CHAPADO);
    if (capuz)
        t.peca(m({{9, 14}, {8.6, 6}, {13, 1.6}, {17, 3}, {17, 8}, {14.6, 13.6}}), manto, 2, BISEL, SEM);
    else
        t.peca(m({{9.6, 12}, {9.4, 5}, {13, 2.4}, {19, 4}, {19.4, 6.6}, {15, 6.6}, {14, 12}}), cabelo, 2,
               BISEL, SEM);
    // Taken before the outline is added, so the light falls on the body itself. Moving the body
    // away from the fire and subtracting leaves the column of pixels that faces it; a second,
    // dimmer column follows inside.
    const Mascara corpo = t.pintada(), luz = corpo - corpo.movida(-lado, 0);
    t.contornar(0);
    t.tingir(luz, cor(EMBER, 5));
    t.tingir((luz.movida(-lado, 0) & corpo) - luz, cor(EMBER, 3));
    // (x, y) is where the figure sits: the middle of the sheet, at row 31.
    cena.colar(t, static_cast<int>(x) - 15, static_cast<int>(y) - 31);
}

void barraca(Tela& t, double x, double y) {
    t.peca(t.poligono({{x - 46, y}, {x - 22, y - 38}, {x + 18, y - 34}, {x + 44, y}}), SAND, 1, CHAPADO);
    t.tingir(t.poligono({{x - 10, y}, {x + 18, y - 34}, {x + 44, y}}), cor(SAND, 3));
    t.tingir(t.poligono({{x + 10, y}, {x + 18, y - 30}, {x + 27, y}}), cor(INK, 0));
    // The flap beside the dark opening is the brightest part, as it faces the fire.
    t.tingir(t.poligono({{x + 27, y}, {x + 18, y - 30}, {x + 32, y - 12}, {x + 34, y}}), cor(EMBER, 5));
    for (int k = 0; k < 4; ++k)
        t.tingir(t.traco({x - 40 + k * 11, y - 2}, {x - 20 + k * 9., y - 36 + k * 0.6}, 0.5), cor(SAND, 0));
    t.tingir(t.traco({x - 22, y - 41}, {x - 22, y - 36}, 1) | t.traco({x + 18, y - 38}, {x + 18, y - 32}, 1),
             cor(WOOD, 3));
}

void fogueira(Tela& t) {
    for (int k = 0; k < 11; ++k) {
        const double a = k * TAU / 11;
        // A ring of 17 by 6 looks like a circle seen from a low angle. Stones with a positive sine
        // are nearer the viewer and show their dark side.
        t.peca(t.elipse(FOGO.x + std::cos(a) * 17, FOGO.y + 3 + std::sin(a) * 6, 3.6, 2.6), STONE,
               std::sin(a) > 0 ? 1.4 : 3.4);
    }
    t.peca(t.traco({FOGO.x - 12, FOGO.y + 4}, {FOGO.x + 9, FOGO.y - 3}, 2.2), WOOD, 2);
    t.peca(t.traco({FOGO.x + 12, FOGO.y + 4}, {FOGO.x - 9, FOGO.y - 3}, 2.2), WOOD, 2.6);
    const Sequencia f = efeito("chamas fogo 8 13 altura=30 semente=1");
    // Uses one still frame of the flames, placed by its own anchor point, two pixels below the
    // centre of the fire.
    t.colar(f[3], arredondar(FOGO.x - f[3].ponto().x), arredondar(FOGO.y + 2 - f[3].ponto().y));
}

}  // namespace

// Most things have fixed pixel positions, up to x 632; the size given here mainly sets the canvas
// and the range of the random draws.
Tela acampamento(int largura, int altura) {
    Tela t(largura, altura);
    Sorteio sorte(21);
    noite(t, sorte);
    nuvem_fina(t, 396, 104, 120, cor(SEA, 2), cor(SEA, 5));
    nuvem_fina(t, 512, 66, 92, cor(SEA, 2), cor(SEA, 5));
    nuvem_fina(t, 178, 76, 150, cor(SEA, 1), cor(SEA, 2));
    // The pale far range goes first, so the darker near one can cover its feet.
    montanhas(t, {{250, 116}, {330, 132}, {560, 128}, {632, 112}}, LAGO, cor(SEA, 1), cor(SEA, 2),
              cor(SEA, 4), cor(SEA, 3));
    montanhas(t, {{90, 74}, {176, 118}, {10, 108}, {400, 158}, {500, 162}}, LAGO, cor(INK, 1), cor(SEA, 1),
              cor(SNOW, 4), cor(SNOW, 1));
    for (int k = 0; k < 90; ++k) {
        const double x = sorte.entre(0, largura);
        // Leaves room for the town, which starts at 220 and ends at 287.
        if (x > 214 && x < 292) continue;
        pinheiro(t, x, LAGO, sorte.entre(9, 20), cor(GRASS, 0), cor(TEAL, 1));
    }
    lago(t, sorte);
    vila(t, 220);
    clareira(t, sorte);
    // Each pair is x and height. The foot sinks below the ground's edge, deeper for taller trees:
    // 19 pixels for 150. These count as nearer.
    for (const auto& [x, h] : {P2{12, 150}, P2{44, 118}, P2{78, 92}, P2{108, 64}, P2{628, 158}, P2{596, 124},
                               P2{566, 90}, P2{540, 66}})
        pinheiro(t, x, topo_do_chao(x) + 10 + h * 0.06, h, cor(INK, 0),
                 x < FOGO.x ? cor(TEAL, 1) : cor(TEAL, 0));
    barraca(t, 196, 268);
    viajante(t, 270, 276, SEA, WOOD, 1, true);
    viajante(t, 368, 274, ROSE, EMBER, -1, false);
    viajante(t, 400, 284, MOSS, GOLD, -1, false);
    fogueira(t);
    for (int k = 0; k < 26; ++k) {  // sparks rise, fireflies drift
        // One draw sets height, spread and colour together: at 0 a spark is at y 234, close to the
        // axis and bright; near 1 it is at 138, swings up to 26 pixels and is dimmer.
        const double u = sorte.real();
        t.por(static_cast<int>(FOGO.x + std::sin(u * 9 + k) * (6 + u * 20)),
              static_cast<int>(FOGO.y - 34 - u * 96), cor(EMBER, u < 0.5 ? 5 : 3));
    }
    for (int k = 0; k < 22; ++k) {
        const int x = sorte.inteiro(20, largura - 20), y = sorte.inteiro(214, 300);
        // Fireflies would be lost in the firelight, so none is placed within 110 pixels to either
        // side.
        if (std::abs(x - FOGO.x) < 110) continue;
        t.por(x, y, cor(GRASS, 6));
        for (const auto [dx, dy] : {P2{1, 0}, P2{-1, 0}, P2{0, 1}, P2{0, -1}})
            t.por(x + static_cast<int>(dx), y + static_cast<int>(dy), cor(GRASS, 2));
    }
    return t;
}

}  // namespace icones
