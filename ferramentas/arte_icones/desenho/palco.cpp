/*
 * Paints a sunset over the sea in fixed pixel coordinates and colours a lettering mask in gold.
 * `palco` works from back to front: sky, clouds, ridges, sea, ships, the two shores and the near
 * hill. Each layer covers what lies under it, so the order of the calls is part of the picture.
 * Shapes are masks, and a mask minus a shifted copy of itself leaves a thin edge on one side,
 * which serves for rims of light and shade. One random stream runs through sky, clouds, sea and
 * hill, while each rock face seeds its own.
 */
#include <array>

#include "ferramentas/arte_icones/desenho/emblemas.h"
#include "ferramentas/base/sorteio.h"

namespace icones {
namespace {

// The rings of the sky, the lit faces of the ridges, the road of light and the crest of the hill
// are all computed from this point, so moving the sun moves them together. The shores get their
// side of the light as an argument instead.
constexpr double SOL_X = 320, SOL_Y = 208, HORIZONTE = 214;

enum class Telhado { CONE, DOMO, AMEIA, AGUAS };

// `x` is the middle of the tower. The roof is added above `altura`, so a cone on a tower 22 wide
// rises another 37 pixels.
struct Torre {
    double x, y, largura, altura;
    Telhado telhado;
};

// A tower standing on y. `sol` is the side of the light: 1 right, -1 left.
void erguer(Tela& cena, const Torre& a, Tinta parede, Tinta telha, double sol) {
    // The tower gets a canvas of the scene's size, so coordinates stay the same and the outline
    // drawn at the end follows this tower alone.
    Tela t(cena.largura(), cena.altura());
    const double x = a.x, w = a.largura, topo = a.y - a.altura;
    // Keeps the part of a mask lying more than `de` pixels from the tower's axis towards the sun.
    // The calls below nest: at width 30 the lighter tones start 3.6 and 10.8 pixels from the axis,
    // each over the last.
    const auto ao_sol = [&](const Mascara& m, double de) {
        return m & t.onde([=](double px, double) { return (px - x) * sol > de; });
    };
    const Mascara corpo = t.caixa(x - w / 2, topo, x + w / 2, a.y);
    t.pintar(corpo, parede, 2.2);
    t.pintar(ao_sol(corpo, w * 0.12), parede, 3.4);
    t.pintar(ao_sol(corpo, w * 0.36), parede, 4.6);
    // Windows lie 14 apart but are counted by 15, so the last one ends above the foot: height 48
    // gives three, the lowest ending 40 below the top.
    for (int k = 0; k < static_cast<int>(a.altura / 15); ++k)
        t.pintar(t.caixa(x - 1, topo + 8 + k * 14, x + 1, topo + 12 + k * 14), EMBER, 4.4);
    const Mascara teto = [&] {
        switch (a.telhado) {
            case Telhado::CONE:
                return t.poligono({{x - w * 0.72, topo}, {x, topo - w * 1.7}, {x + w * 0.72, topo}});
            case Telhado::DOMO:
                // The half ellipse rises 0.6 of the width and the thin box 0.95, which leaves a
                // spike above the dome.
                return (t.elipse(x, topo, w * 0.62, w * 0.6) & t.acima(topo)) |
                       t.caixa(x - 0.6, topo - w * 0.95, x + 0.8, topo);
            case Telhado::AGUAS:
                return t.poligono({{x - w * 0.66, topo},
                                   {x - w * 0.3, topo - w * 0.6},
                                   {x + w * 0.3, topo - w * 0.6},
                                   {x + w * 0.66, topo}});
            // AMEIA comes here: a parapet with gaps 2 wide in every 5 pixels. Adding 60 keeps the
            // argument of `fmod` positive left of the axis, where a negative remainder would
            // always pass the test and cut everything away.
            default:
                return t.caixa(x - w * 0.62, topo - 4, x + w * 0.62, topo + 2) -
                       t.onde([=](double px, double py) {
                           return py < topo - 1 && std::fmod(px - x + 60, 5) < 2;
                       });
        }
    }();
    t.pintar(teto, telha, 2.2);
    t.pintar(ao_sol(teto, 0), telha, 3.2);
    t.pintar(ao_sol(teto, w * 0.3), telha, 4.2);
    cena.colar(t.contornar(0));
}

// A rock face: upright slabs of unequal width, each with a lit edge towards the sun and a shaded side.
struct Pedra {
    // The callers fill these by position, in this order. `luz` also tints the ledges, and `fundo`
    // the foot of the rock.
    Cor luz, corpo, sombra, fundo;
};
void paredao(Tela& t, const Mascara& m, double x0, double x1, double topo, Pedra c, int sol, int semente) {
    // A generator of its own keeps the shared stream of the scene untouched, so one cliff can
    // change without moving anything else.
    Sorteio sorte(semente);
    t.tingir(m, c.corpo);
    // The last slab may run past `x1`; cutting every shape with `m` keeps it inside the rock.
    for (double x = x0; x < x1;) {
        const double w = sorte.um_de(std::vector{7., 9., 12., 16.}), alto = topo + sorte.entre(8, 20),
                     baixo = sorte.entre(270, 318);
        // `a` starts the shaded strip and `e` the lit edge, on opposite sides. With x 0, w 12 and
        // s 4.8, a sun on the right shades 0 to 4.8 and lights 11; a sun on the left shades 7.2 to
        // 12 and lights 0.
        const double s = w * sorte.entre(0.3, 0.5), a = sol > 0 ? x : x + w - s, e = sol > 0 ? x + w - 1 : x;
        t.tingir(t.poligono({{a, alto + 3}, {a + s, alto}, {a + s - 1, baixo}, {a + 1, baixo + 8}}) & m,
                 c.sombra);
        t.tingir(
            t.poligono(
                {{e, alto - 2}, {e + 1.6, alto - 3}, {e + 1.6, alto + sorte.entre(8, 26)}, {e, alto + 8}}) &
                m,
            c.luz);
        if (sorte.chance(0.5)) {  // a ledge
            const double y = sorte.entre(alto + 14, 300);
            t.tingir(t.caixa(x + 1, y, x + w - 2, y + 1) & m, c.luz);
            t.tingir(t.caixa(x + 1, y + 1, x + w - 2, y + 4) & m, c.sombra);
        }
        x += w;
    }
    // The foot begins on a wave between 301 and 311. The seed shifts its phase, so the two cliffs
    // do not match.
    t.tingir(m & t.onde([=](double x, double y) { return y > 306 + 5 * std::sin(x * 0.07 + semente); }),
             c.fundo);
}

// A chimney's smoke: one body, one shaded side, one rim lit by the sun in the west.
void fumo(Tela& t, double x, double y, double s) {
    // Eight overlapping puffs climb to the right and grow on the way, at scale 1 from 2.6 to 14.5
    // in half width.
    Mascara m(t.largura(), t.altura());
    for (int k = 0; k < 8; ++k)
        m |= t.elipse(x + k * 5.2 * s + 3 * std::sin(k * 1.7), y - k * 6.5 * s, (2.6 + k * 1.7) * s,
                      (2.4 + k * 1.35) * s);
    t.tingir(m, cor(VIOLET, 2));
    // A copy moved up and left uncovers the lower right, the side in shade. The copies moved right
    // uncover the left rim, first two pixels wide and then one brighter pixel.
    t.tingir(m - m.movida(-4, -3), cor(VIOLET, 1));
    t.tingir(m - m.movida(2, 0), cor(ROSE, 2));
    t.tingir(m - m.movida(1, 0), cor(ROSE, 3));
}

void ceu(Tela& t, Sorteio& sorte) {
    const std::array cores = {cor(EMBER, 6), cor(EMBER, 5),  cor(EMBER, 4),  cor(ROSE, 4), cor(ROSE, 3),
                              cor(ROSE, 2),  cor(VIOLET, 2), cor(VIOLET, 1), cor(SEA, 0)};
    const std::array borda = {24., 42., 60., 80., 101., 124., 152., 190., 999.};
    // A distance from the sun stretched sideways, with ripples by angle so that the rings are not
    // plain ellipses. At (530, 208) it is 100 plus 0.5 of ripple, under the border 101, which
    // gives the fifth colour, ROSE 3.
    const auto longe = [](double x, double y) {
        const double d = std::hypot((x - SOL_X) / 2.1, (y - SOL_Y) * 1.18),
                     th = std::atan2(y - SOL_Y, (x - SOL_X) / 2);
        return d + 3.5 * std::sin(th * 9 + 1) + 2.5 * std::sin(th * 17 + d * 0.05);
    };
    // From the widest ring inwards, because each test also covers all smaller rings. The border
    // 999 takes in the rest of the sky.
    for (int k = 8; k >= 0; --k)
        t.tingir(t.onde([&](double x, double y) { return longe(x, y) < borda[k]; }), cores[k]);
    for (int k = 0; k < 46; ++k) {  // stars, only where the sky is dark
        // The margins leave room for the pixels at x + 1 and y - 1. Both numbers are drawn before
        // the colour test, so a rejected star does not shift the stream.
        const int x = sorte.inteiro(4, t.largura() - 5), y = sorte.inteiro(3, 92);
        const Cor c = t.em(x, y);
        if (c != cores[8] && c != cores[7] && c != cores[6]) continue;
        t.em(x, y) = t.em(x + 1, y) = cor(VIOLET, 4);
        t.em(x, y - 1) = cor(VIOLET, 5);
    }
    // The disc reaches down to 231; `mar` later covers it from the horizon at 214, which makes the
    // sun look half set.
    t.tingir(t.elipse(SOL_X, SOL_Y - 4, 27), cor(SNOW, 5));
}

void nuvens(Tela& t, Sorteio& sorte) {  // long banks, flat below and lit from below
    struct Banco {
        double x, y, comprimento;
        Cor corpo, baixo, luz;
    };
    const Cor v2 = cor(VIOLET, 2), v3 = cor(VIOLET, 3), r2 = cor(ROSE, 2), r3 = cor(ROSE, 3),
              r4 = cor(ROSE, 4);
    for (const Banco& b :
         {Banco{120, 78, 120, v2, v3, r3}, Banco{520, 66, 130, v2, v3, r3},
          Banco{210, 132, 92, r2, r3, cor(EMBER, 4)}, Banco{452, 124, 100, r2, r3, cor(EMBER, 4)},
          Banco{60, 150, 90, v2, v3, r4}, Banco{596, 146, 80, v2, v3, r4},
          Banco{250, 176, 56, r3, r4, cor(EMBER, 5)}, Banco{398, 170, 60, r3, r4, cor(EMBER, 5)}}) {
        Mascara m(t.largura(), t.altura());
        for (int k = 0; k < 9; ++k) {
            // `u` runs from -1 to 1 along the bank and the puffs swell in the middle: for length
            // 120 the radius is 12.7 there and 2.5 at the ends.
            const double u = k / 8. * 2 - 1, r = (1 - u * u) * b.comprimento * 0.085 + 2.5;
            // The cut gives the flat underside; `k % 3` moves it by 0, 1 or 2 pixels so that it is
            // not a ruled line.
            m |= t.elipse(b.x + u * b.comprimento * 0.5, b.y - r * 0.35 + sorte.entre(-1, 1), r * 2.1, r) &
                 t.acima(b.y + 1.6 + k % 3);
        }
        t.tingir(m, b.corpo);
        t.tingir(m - m.movida(0, -3), b.baixo);
        t.tingir(m - m.movida(0, -1), b.luz);
    }
}

void serra(Tela& t, const Pontos& p, Cor corpo, Cor luz) {
    // The ridge is closed two pixels under the horizon, so the sea drawn afterwards leaves no gap.
    // `p` must hold at least one point and run from side to side.
    Pontos contorno{{p.front().x, HORIZONTE + 2}};
    contorno.insert(contorno.end(), p.begin(), p.end());
    contorno.push_back({p.back().x, HORIZONTE + 2});
    const Mascara m = t.poligono(contorno);
    t.tingir(m, corpo);
    for (size_t i = 1; i + 1 < p.size(); ++i) {
        // Only points strictly higher than both neighbours get a lit face; the two ends of the
        // ridge never do.
        if (p[i].y >= p[i - 1].y || p[i].y >= p[i + 1].y) continue;
        const auto [x, y] = p[i];  // a peak: the face towards the sun is lit
        const double s = x < SOL_X ? 1 : -1;
        const P2 q = s > 0 ? p[i + 1] : p[i - 1];
        t.tingir(t.poligono({{x, y},
                             q,
                             {x + s * std::abs(q.x - x) * 0.45, q.y + (HORIZONTE - q.y) * 0.3},
                             {x + s * 3, y + (q.y - y) * 0.55},
                             {x - s * 2, y + (q.y - y) * 0.8}}) &
                     m,
                 luz);
    }
}

void mar(Tela& t, Sorteio& sorte) {
    // Clips x to the canvas and leaves out `x1` itself; y is not clipped, so callers must pass a
    // row that exists.
    const auto linha = [&](int y, int x0, int x1, Cor c) {
        for (int x = std::max(0, x0); x < std::min(x1, t.largura()); ++x) t.em(x, y) = c;
    };
    t.tingir(t.onde([](double, double y) { return y >= HORIZONTE; }), cor(SEA, 2));
    t.tingir(t.abaixo(238), cor(SEA, 1));
    t.tingir(t.abaixo(HORIZONTE) & t.acima(219), cor(VIOLET, 3));
    t.tingir(t.abaixo(HORIZONTE) & t.acima(216), cor(ROSE, 3));
    for (int y = static_cast<int>(HORIZONTE); y < 330; ++y) {  // the road of light: even rows of dashes
        // The road widens and fills towards the viewer: at row 264 `k` is 0.5, the half width 38
        // and the row has 7 dashes.
        const double k = (y - HORIZONTE) / 100, meia = 16 + k * 44;
        for (int j = 0; j < static_cast<int>(5 + k * 4); ++j) {
            const double lado = sorte.entre(-1, 1), x = SOL_X + lado * meia * sorte.entre(0.3, 1);
            const double comprimento = sorte.entre(5, 16) * (1.1 - k * 0.4), q = std::abs(x - SOL_X) / meia;
            // Odd rows are skipped only after their numbers are drawn. Moving this test up would
            // change every later dash and the hill as well.
            if (y % 2) continue;
            // Brightest near the axis and close to the horizon; from row 294 on all dashes have
            // the same dull tone.
            const int tom = k >= 0.8 ? 4 : q < 0.35 && k < 0.5 ? 6 : q < 0.6 ? 5 : 4;
            linha(y, static_cast<int>(x - comprimento / 2), static_cast<int>(x + comprimento / 2),
                  cor(EMBER, tom));
        }
        for (int j = 0; j < 5; ++j) {
            const int x = sorte.inteiro(0, t.largura() - 24), comprimento = sorte.inteiro(6, 20);
            if (y % 4 == 0 && std::abs(x - SOL_X) > meia) linha(y, x, x + comprimento, cor(SEA, 3));
        }
    }
}

void nau(Tela& cena, int x, int y, double s) {
    const int lado = static_cast<int>(24 * s);
    Tela t(lado, lado, s);
    t.peca(t.poligono({{1, 14}, {23, 13}, {19, 21}, {5, 21}}), WOOD, 1.6);
    t.peca(t.caixa(7.4, 2, 8.4, 14) | t.caixa(14.6, 1, 15.6, 14), WOOD, 2, CHAPADO);
    for (const auto& [a, b, c, e] : {std::array{3.4, 4., 12., 12.}, {10.6, 2.4, 20.4, 11.6}}) {
        const Mascara m =
            t.poligono({{a, b}, {c, b}, {c + 1.4, (b + e) / 2}, {c, e}, {a, e}, {a + 1, (b + e) / 2}});
        t.peca(m, SNOW, 3, CHAPADO, 1);
        t.pintar(m & t.a_direita(c - 2.2), SNOW, 4.6);
    }
    cena.colar(t.contornar(0), x, y);
    // Each line is 3 pixels shorter at both ends than the one above. At scale 1.4 they are 22, 16
    // and 10 long; at 0.8 the third comes out empty.
    for (int j = 0; j < 3; ++j)  // its reflection
        for (int px = x + 4 + j * 3; px < x + static_cast<int>(19 * s) - j * 3; ++px)
            cena.por(px, y + static_cast<int>(21 * s) + j * 2, cor(SEA, 0));
}

void porto(Tela& t) {  // west: a white harbour town on a cliff
    const Mascara m = t.poligono({{0, 236},
                                  {46, 226},
                                  {110, 230},
                                  {150, 240},
                                  {186, 246},
                                  {196, 254},
                                  {190, 276},
                                  {206, 296},
                                  {212, 330},
                                  {0, 340}});
    paredao(t, m, 0, 214, 240, {cor(INK, 5), cor(INK, 4), cor(INK, 3), cor(INK, 2)}, 1, 3);
    // Grass on the upper edge: three pixels deep, then the topmost one brighter. It follows
    // `paredao`, which tints the whole mask.
    t.tingir(m - m.movida(0, 3), cor(GRASS, 3));
    t.tingir(m - m.movida(0, 1), cor(GRASS, 5));
    t.tingir((m - m.movida(-2, 0)) & t.abaixo(256), cor(ROSE, 4));
    using enum Telhado;
    // Listed from back to front: where towers overlap, the later one hides the earlier.
    for (const Torre& a :
         {Torre{20, 236, 22, 48, CONE}, Torre{48, 232, 30, 40, AGUAS}, Torre{76, 234, 20, 56, CONE},
          Torre{108, 236, 34, 36, DOMO}, Torre{138, 242, 16, 46, CONE}, Torre{160, 246, 20, 22, AGUAS},
          Torre{62, 238, 18, 22, AGUAS}, Torre{6, 240, 16, 30, AGUAS}, Torre{184, 250, 11, 52, DOMO}})
        erguer(t, a, SNOW, SEA, 1);
    // The lamp sits where the last tower, with its top at 198, meets its dome, so it has to be
    // tinted after the towers.
    t.tingir(t.caixa(180, 196, 188, 202), cor(EMBER, 6));  // the lighthouse
}

void forjas(Tela& t) {  // east: terraces of forges
    const Mascara m = t.poligono({{640, 224},
                                  {590, 220},
                                  {540, 228},
                                  {500, 232},
                                  {466, 244},
                                  {450, 252},
                                  {456, 276},
                                  {436, 300},
                                  {430, 330},
                                  {640, 340}});
    paredao(t, m, 430, 640, 240, {cor(SKIN_B, 3), cor(SKIN_B, 2), cor(SKIN_B, 1), cor(WOOD, 1)}, -1, 8);
    t.tingir(m - m.movida(0, 3), cor(SKIN_B, 2));
    t.tingir(m - m.movida(0, 1), cor(EMBER, 4));
    t.tingir((m - m.movida(2, 0)) & t.abaixo(256), cor(EMBER, 3));
    // Smoke comes before the towers, so that its lower end disappears behind the roofs.
    fumo(t, 592, 172, 1);
    fumo(t, 546, 184, 0.8);
    using enum Telhado;
    for (const Torre& a :
         {Torre{624, 228, 26, 50, AMEIA}, Torre{592, 226, 30, 44, AGUAS}, Torre{566, 230, 20, 64, AMEIA},
          Torre{538, 234, 34, 38, AGUAS}, Torre{508, 236, 18, 54, CONE}, Torre{484, 244, 22, 24, AGUAS},
          Torre{612, 234, 14, 60, AMEIA}, Torre{552, 238, 18, 20, AGUAS}, Torre{464, 250, 12, 40, CONE}})
        erguer(t, a, SKIN_B, ROSE, -1);
    // These points repeat the feet of two towers in the list above and must move with them.
    for (const auto [x, y] : {P2{538, 234}, P2{592, 226}}) {  // open forge mouths
        t.tingir(t.elipse(x, y - 4, 6, 7) & t.acima(y), cor(EMBER, 3));
        t.tingir(t.elipse(x, y - 2, 4, 5) & t.acima(y), cor(EMBER, 5));
    }
}

// The near ground: a dark meadow hill with a lit edge, on which two travellers look at the sun.
void colina(Tela& t, Sorteio& sorte) {
    // The crest swells by up to 26 pixels under the sun and rises by 10 towards the sides: about
    // 295 at x 320 and 314 at x 640.
    const auto topo = [](double x) {
        const double u = (x - SOL_X) / 120, v = std::abs(x - SOL_X) / SOL_X;
        return 322 - 26 * std::exp(-(u * u)) + 4 * std::sin(x * 0.05) - 10 * v * v * v;
    };
    // The four tints go from the whole hill to a rim 1.2 pixels deep, each covering the upper part
    // of the one before.
    t.tingir(t.onde([&](double x, double y) { return y > topo(x); }), cor(GRASS, 0));
    t.tingir(
        t.onde([&](double x, double y) { return y > topo(x) && y < topo(x) + 9 + 3 * std::sin(x * 0.3); }),
        cor(GRASS, 1));
    t.tingir(t.onde([&](double x, double y) { return y > topo(x) && y < topo(x) + 3.5; }), cor(GRASS, 2));
    t.tingir(t.onde([&](double x, double y) { return y > topo(x) && y < topo(x) + 1.2; }), cor(MOSS, 4));
    for (int j = 0; j < 150; ++j) {  // blades of grass against the light
        const int x = sorte.inteiro(2, t.largura() - 6), y = static_cast<int>(topo(x + 0.5)),
                  alto = sorte.inteiro(2, 5);
        // Blades lean one pixel to the right from their fourth pixel on; near the sun the tip is
        // lighter.
        for (int k = 0; k < alto; ++k)
            t.por(x + (k > 2), y - k,
                  std::abs(x - SOL_X) < 150 ? cor(MOSS, k < alto - 1 ? 3 : 5) : cor(GRASS, 2));
    }
    for (const bool sabio : {true, false}) {
        const int x = sabio ? 308 : 332, y = static_cast<int>(topo(x + 0.5)) + 3;
        const Tinta manto = sabio ? SEA : ROSE;
        Tela q(18, 26);
        q.peca(q.poligono({{6, 10}, {12, 10}, {15, 22}, {3, 22}}), manto, 1.6);
        q.pintar(q.poligono({{9, 11}, {9, 21}, {11, 21}, {10, 11}}), manto, 1);
        q.peca(q.caixa(5, 21, 8, 25) | q.caixa(10, 21, 13, 25), WOOD, 1, CHAPADO);
        q.peca(q.elipse(9, 6.4, 4.2, 4.6), sabio ? WOOD : EMBER, 1.6, CHAPADO);
        // The rim facing the sun is taken before the outline is added, while the mask holds only
        // the figure, and tinted after it. The sage stands left of the sun, so his right edge is
        // lit.
        const Mascara corpo = q.pintada(), luz = corpo - corpo.movida(sabio ? -1 : 1, 0);
        q.contornar(0);
        q.tingir(luz, cor(EMBER, 5));
        t.colar(q, x - 9, y - 25);
        if (sabio) {  // a staff
            t.tingir(t.caixa(x - 9, y - 32, x - 8, y + 1), cor(WOOD, 2));
            t.tingir(t.elipse(x - 8.5, y - 33, 2.4), cor(SEA, 5));
        } else {  // a hammer over the shoulder
            t.tingir(t.traco({x + 6., y - 21.}, {x + 12., y - 2.}, 0.8), cor(STONE, 1));
            t.tingir(t.caixa(x + 3, y - 24, x + 10, y - 19), cor(STONE, 3));
        }
    }
}

}  // namespace

Tela palco(int largura, int altura) {
    Tela t(largura, altura);
    // Shared by `ceu`, `nuvens`, `mar` and `colina` in that order. One more or one less draw in
    // any of them changes all that follows.
    Sorteio sorte(5);
    ceu(t, sorte);
    nuvens(t, sorte);
    serra(t, {{0, 196}, {34, 176}, {70, 194}, {112, 182}, {150, 200}, {196, 192}, {250, 211}}, cor(VIOLET, 2),
          cor(ROSE, 3));
    serra(t,
          {{384, 212},
           {430, 188},
           {452, 196},
           {500, 150},
           {520, 158},
           {540, 146},
           {585, 190},
           {612, 172},
           {640, 182}},
          cor(VIOLET, 2), cor(ROSE, 3));
    // A nearer and darker range, drawn over the foot of the one before.
    serra(t, {{440, 213}, {476, 196}, {500, 204}, {560, 184}, {600, 204}, {640, 196}}, cor(VIOLET, 1),
          cor(ROSE, 2));
    mar(t, sorte);
    nau(t, 216, 206, 1.4);
    nau(t, 262, 212, 0.8);
    porto(t);
    forjas(t);
    colina(t, sorte);
    return t;
}

Tela letreiro(const Mascara& m) {
    Tela t(m.largura(), m.altura());
    // The letters are taken to lie from row 8 to 14 rows above the bottom. The mask must be taller
    // than 22 rows for the bands to run downwards.
    const double h = t.altura() - 22;
    // From the top: lit bands, the dark horizon at half height, light again below.
    struct Faixa {
        double de;
        int tom;
    };
    // Each band tints everything from its start down and the next covers the rest. At height 72
    // `h` is 50, so the dark band starts at row 33.
    for (const auto [de, tom] :
         {Faixa{-9, 5}, Faixa{0.2, 4}, Faixa{0.42, 3}, Faixa{0.5, 2}, Faixa{0.58, 3}, Faixa{0.8, 4}})
        t.tingir(m & t.onde([=](double, double y) { return (y - 8) / h >= de; }), cor(GOLD, tom));
    t.tingir(m - m.movida(0, 1), cor(EMBER, 6));
    t.tingir((m - m.movida(1, 0)) & t.onde([=](double, double y) { return (y - 8) / h < 0.5; }),
             cor(EMBER, 6));
    // The dark lower and right edges come after the bright ones and win where a stroke is too thin
    // for both.
    t.tingir(m - m.movida(0, -1), cor(GOLD, 1));
    t.tingir(m - m.movida(-1, 0), cor(GOLD, 2));
    // Dark surround first, gold rim over it. The surround is also repeated up to three pixels
    // lower, as a drop shadow, and taking away `m` keeps the letters' own colours.
    const Mascara borda = m.crescida(), larga = borda.crescida().crescida();
    t.tingir((larga | larga.movida(0, 1) | larga.movida(0, 2) | larga.movida(0, 3)) - m, cor(INK, 0));
    t.tingir(borda - m, cor(GOLD, 0));
    return t;
}

}  // namespace icones
