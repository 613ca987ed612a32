/*
 * Draws trees, bushes, grasses, stumps and herbs pixel by pixel, each as a finished Quadro. Where
 * a plant varies at random, its draws come from one Sorteio seeded with semente, so their number
 * and order are part of the picture: one more draw changes whatever is drawn after it. Paint order
 * stands for depth, so trunks mostly go first and the crown hides their upper end, while folhagem
 * lays its clumps from back to front. Before returning, each plant sets pe, the point it stands
 * on, and all but capim and junco set sombra as well.
 */
#include "ferramentas/arte_mundo/arte/plantas.h"

#include <cmath>

#include "ferramentas/arte_mundo/arte/lugar.h"
#include "ferramentas/arte_mundo/arte/moldes.h"
#include "ferramentas/base/sorteio.h"

namespace arte {

namespace {

// Rounds to the nearest pixel, and halves to the even one in the default rounding mode (2.5 gives
// 2, 3.5 gives 4). A plain cast would cut towards zero and push slanted shapes to one side.
int arredondado(double v) { return static_cast<int>(std::nearbyint(v)); }

// Stamps a few leaves, only where the clump is; tells whether any fell inside.
bool ramo(Quadro& p, const Mascara& tufo, const Molde& molde, int x, int y, Cor c) {
    // Stays false when the leaves miss the clump altogether; folhagem then skips the brighter
    // second coat and also the draw that decides on it.
    bool algum = false;
    for (int j = 0; j < molde.altura(); ++j)
        for (int i = 0; i < static_cast<int>(molde.linhas()[j].size()); ++i)
            if (molde.linhas()[j][i] != '.' && tufo(x + i, y + j)) p.ponto(x + i, y + j, c), algum = true;
    return algum;
}

}  // namespace

// Builds the outline of a clump: an ellipse drawn in by 0.6 of bico, with a ring of small circles
// over its rim that stand out as bumps of leaves. The bumps end between 0.1 and 0.4 of bico
// outside the given radii, so a crown needs a little room beyond them.
Mascara recorte_de_folhas(const Quadro& p, double cx, double cy, double rx, double ry, Sorteio& r,
                          double bico) {
    Mascara m = p.mascara_vazia();
    // The floor of .5 keeps a radius from becoming zero or negative when the clump is small
    // compared with bico.
    m.elipse(cx, cy, std::max(.5, rx - bico * .6), std::max(.5, ry - bico * .6));
    // About as many bumps as fit side by side: the rough perimeter divided by the width of one
    // bump, but at least five. With radii 9 and 7 and bico 2.2 that is 50.3 / 4.4, so 11.
    const int n = std::max(5, static_cast<int>(3.141592653589793 * (rx + ry) / (bico * 2.0)));
    // A random start angle turns the ring, so that clumps of the same size do not show their bumps
    // in the same places.
    const double a0 = r.real() * 6.28;
    for (int k = 0; k < n; ++k) {
        const double a = a0 + 6.2832 * k / n, b = bico * (.85 + .3 * r.real());
        m.elipse(cx + std::cos(a) * (rx - bico * .75), cy + std::sin(a) * (ry - bico * .75), b, b);
    }
    return m;
}

// Paints the clumps in the order given, later ones over earlier ones, so the list has to run from
// back to front. Each clump goes from dark to light in layers that are cut to its own mask. With
// luz 0 the three layers take the tones 1, 2 and 3; with luz -1 they take 0, 1 and 2, which is how
// the side away from the light gets darker.
void folhagem(Quadro& p, const std::vector<Tufo>& tufos, const Folhagem& folhas, Sorteio& r, double bico) {
    // The clamp lets luz shift a tone past either end of the five without reading outside the
    // array.
    auto tom = [&](int i) { return folhas.tons[std::clamp(i, 0, 4)]; };
    Mascara copa = p.mascara_vazia();
    for (const auto& [cx, cy, rx, ry, luz] : tufos) {
        const Mascara m = recorte_de_folhas(p, cx, cy, rx, ry, r, bico);
        copa |= m;
        p.pintar(m, tom(1 + std::min(0, luz)));
        // A line of deep shade under the clump parts it from the one behind.
        m.cada([&](int x, int y) {
            if (!m(x, y + 1)) p.ponto(x, y, tom(0));
        });
        // Each lighter layer is smaller and lies further up and to the left, so the darker ones
        // stay visible at the lower right. The cut with m is needed because the outline is drawn
        // anew at random and its bumps may stick out of the clump.
        p.pintar(recorte_de_folhas(p, cx - .8, cy - 1.2, rx - 1.2, ry - 1.6, r, bico) & m, tom(2 + luz));
        p.pintar(recorte_de_folhas(p, cx - rx * .2, cy - ry * .3, rx * .66, ry * .58, r, bico * .85) & m,
                 tom(3 + luz));
        // The light breaks up into leaves: notches of shade eat into its lower right rim …
        for (double a : {0., .7, 1.4, 2.1}) {
            // y grows downwards, so the angles from 0 to 2.1 run from the right side through the
            // bottom to the lower left.
            a += r.entre(-.25, .25);
            const Molde& folha = r.um_de(RAMINHO);
            ramo(p, m, folha, static_cast<int>(cx - rx * .2 + std::cos(a) * rx * .56),
                 static_cast<int>(cy - ry * .3 + std::sin(a) * ry * .48), tom(2 + luz));
        }
        // … the brightest tone is a handful of leaves, not a spot …
        if (luz >= 0 && rx > 4)
            for (int k = std::max(3, static_cast<int>(rx * ry / 12)); k > 0; --k) {
                // The square root spreads the leaves evenly over the area; a plain random distance
                // would crowd them at the centre.
                const double a = r.entre(0, 6.28), d = std::sqrt(r.real());
                const Molde& folha = r.um_de(RAMINHO);
                ramo(p, m, folha, static_cast<int>(cx - rx * .38 + std::cos(a) * d * rx * .32),
                     static_cast<int>(cy - ry * .55 + std::sin(a) * d * ry * .2), tom(4 + luz));
            }
        // … and some leaves catch light in the shade.
        for (int k = static_cast<int>(rx * ry / 14); k > 0; --k) {
            // This range covers the right side and the bottom of the clump, where the two lighter
            // layers leave shade.
            const double a = r.entre(-.6, 2.6);
            const int x = static_cast<int>(cx + std::cos(a) * rx * .62),
                      y = static_cast<int>(cy + std::sin(a) * ry * .62);
            const Molde& folha = r.um_de(RAMINHO);
            // The second coat repeats the same leaves in the same place one tone lighter, so some
            // sprigs stand out more than others.
            if (ramo(p, m, folha, x, y, tom(2 + luz)) && r.chance(.6)) ramo(p, m, folha, x, y, tom(3 + luz));
        }
    }
    // Works on the union of all clumps and comes last, so it follows the outside of the crown. The
    // seams between clumps already have their dark line from the loop.
    copa.cada([&](int x, int y) {
        if (copa.borda_escura(x, y)) p.ponto(x, y, tom(0));
    });
}

// Fills the rows from topo to chao, both included, with a shaded trunk that spreads at the foot. A
// trunk 4 wide gets k = 0, .33, .67 and 1 above the roots, hence the tones 4, 3, 2 and 1 from left
// to right.
void tronco(Quadro& p, int cx, int topo, int chao, int largura, Escala tons, int raizes) {
    for (int y = topo; y <= chao; ++y) {
        // The last row is wider by raizes on both sides and the row above it by one less; higher
        // up nothing is added. With 3 roots and a width of 7 the rows measure 7, then 11, then 13.
        const int d = chao - y, e = d == 0 ? raizes : d < 2 ? raizes - 1 : 0;
        const int x0 = cx - largura / 2 - e, x1 = cx - largura / 2 + largura - 1 + e;
        for (int x = x0; x <= x1; ++x) {
            const double k = static_cast<double>(x - x0) / std::max(1, x1 - x0);
            p.ponto(x, y, tons[k < .25 && d > 1 ? 4 : k < .55 ? 3 : k < .85 ? 2 : 1]);
        }
    }
    for (int y = topo + 1; y < chao - 2; y += 4) p.caixa(cx, y, 1, 2, tons[2]);  // bark
    // The root tips get darker tones. For an odd width the right tip falls on the last pixel of
    // the row, for an even width one pixel beyond it.
    p.ponto(cx - largura / 2 - raizes, chao, tons[2]);
    p.ponto(cx + largura / 2 + raizes, chao, tons[1]);
}

// All measures follow tamanho, and the clumps are placed in parts of R around the centre, so the
// crown keeps its shape at any size. The trunk starts at 0.62 of the height, behind the lowest
// clumps, which hide its upper end.
Quadro carvalho(int semente, const Folhagem& folhas, double tamanho, Cor fruta) {
    Sorteio r(semente);
    const int w = static_cast<int>(44 * tamanho), h = static_cast<int>(50 * tamanho);
    Quadro p(w, h);
    const double cx = w / 2.0, cy = h * .4, R = 18.5 * tamanho;
    tronco(p, static_cast<int>(cx), static_cast<int>(h * .62), h - 3,
           std::max(4, static_cast<int>(7 * tamanho)), folhas.tronco_escuro ? INK : WOOD, 3);
    auto j = [&](double a) { return r.entre(-a, a); };
    // A braced list is evaluated from left to right, so the offsets are drawn in a fixed order.
    // Moving these calls into plain function arguments would leave the order to the compiler and
    // could change the tree for the same seed.
    const std::vector<Tufo> tufos = {
        {cx + R * .1 + j(1), cy - R * .42, R * .62, R * .5, 0},
        {cx + R * .52 + j(1), cy - R * .1 + j(1), R * .48, R * .44, -1},
        {cx - R * .55 + j(1), cy - R * .12 + j(1), R * .48, R * .46, 0},
        {cx + R * .48 + j(1), cy + R * .34 + j(1), R * .5, R * .4, -1},
        {cx - R * .45 + j(1), cy + R * .36 + j(1), R * .52, R * .4, 0},
        {cx + j(1.5), cy + R * .12 + j(1), R * .56, R * .5, 0},
        {cx + R * .06 + j(1), cy + R * .55, R * .46, R * .34, -1},
    };
    // Leaves grow with the square root of the size: a tree four times as large has leaves only
    // twice as large, and more of them.
    folhagem(p, tufos, folhas, r, 2.5 * std::sqrt(tamanho));
    if (fruta != nada)
        for (int k = 0; k < 7; ++k) {
            const int x = static_cast<int>(cx + j(R * .8)), y = static_cast<int>(cy + j(R * .6));
            p.caixa(x, y, 2, 2, fruta);
            p.ponto(x + 1, y + 1, fruta - 1);
        }
    p.pe = {static_cast<int>(cx), h - 4};
    p.sombra = {3, 0, R * .85, R * .34};
    return p;
}

// Roots that hold the ground, a hole where somebody lives, and a crown broader than it is high.
Quadro arvore_velha(int semente, const Folhagem& folhas) {
    Sorteio r(semente);
    constexpr int W = 104, CX = 50, TOPO = 50, CHAO = 92;
    Quadro p(W, CHAO + 6);
    const Escala casca = folhas.tronco_escuro ? INK : WOOD;
    // Each root is four lines that start in four rows and end in two, so it tapers. The first one
    // goes from rows 85 to 88 at the trunk to rows 90 and 91 at its tip, light on top and dark
    // below.
    for (auto [x0, x1, y] : {std::array{-7, -25, 1}, {7, 24, 2}, {-5, -15, 4}, {4, 14, 4}})
        for (int g = 0; g < 4; ++g)
            p.linha(CX + x0, CHAO - 7 + g, CX + x1, CHAO + y - 3 + g / 2, casca[g == 0 ? 4 : g == 3 ? 1 : 3]);
    for (int y = TOPO; y <= CHAO; ++y) {
        const double t = static_cast<double>(y - TOPO) / (CHAO - TOPO);
        // Half the width of the trunk: 11.5 at the top, about 8.7 half way and 13.5 at the ground.
        // The high power keeps the lower flare close to the soil.
        const double meia = 7.5 + 4 * std::pow(1 - t, 2) + 6 * std::pow(t, 5);
        const int x0 = arredondado(CX - meia), x1 = arredondado(CX + meia);
        for (int x = x0; x <= x1; ++x) {
            const double k = (x - x0) / (x1 - x0 + .01);
            // Grooves in the bark are one tone darker. The sine makes them waver, and the second
            // test breaks them up, with six rows of nine open to a groove in each column. The
            // darkest column has tone 1, so taking one off still gives a valid index.
            const bool sulco =
                (x * 5 + arredondado(std::sin(y * .35 + x) * 1.4)) % 4 == 0 && (y + x * 3) % 9 < 6;
            p.ponto(x, y, casca[(k < .2 ? 4 : k < .5 ? 3 : k < .8 ? 2 : 1) - sulco]);
        }
    }
    // The smaller dark ellipse leaves a rim of bark around the hole. Its top is at row 67, just
    // under the lowest point the clumps can reach, so lowering the crown would cover it.
    p.elipse(CX + 2, CHAO - 20, 3.4, 5, casca[1]), p.elipse(CX + 2.4, CHAO - 19.6, 2.4, 4, ink0);
    auto j = [&](double a) { return r.entre(-a, a); };
    std::vector<Tufo> tufos;
    for (auto [x, y, rx, ry, luz] : {std::array{50, 15, 23, 13, 0},
                                     {78, 28, 18, 13, -1},
                                     {22, 27, 19, 13, 0},
                                     {87, 45, 13, 10, -1},
                                     {14, 44, 13, 10, 0},
                                     {48, 31, 24, 15, 0},
                                     {69, 48, 19, 12, -1},
                                     {31, 48, 20, 12, 0},
                                     {51, 53, 17, 10, -1}})
        tufos.push_back({x + j(2), y + j(1.5), rx + j(1), ry + j(1), luz});
    folhagem(p, tufos, folhas, r, 3);
    p.pe = {CX, CHAO - 1};
    p.sombra = {5, -3, 42, 15};
    return p;
}

// The clumps stand at fixed places, so the seed changes only the outline and the leaves. They go
// from the lowest to the highest, and the lower ones cover the top of the trunk.
Quadro arvore_alta(int semente, const Folhagem& folhas) {
    Sorteio r(semente);
    Quadro p(28, 50);
    tronco(p, 14, 30, 47, 4);
    folhagem(p, {{16, 28, 9, 7, -1}, {11, 25, 9, 7, 0}, {15, 17, 9.5, 8, 0}, {12, 10, 7.5, 7.5, 0}}, folhas,
             r, 2.2);
    p.pe = {14, 46};
    p.sombra = {3, 0, 11, 5};
    return p;
}

// The white trunk has its shade in the third column. The lowest clump ends near row 28, so the
// dark marks from row 29 down stay in view.
Quadro betula(int semente, const Folhagem& folhas) {
    Sorteio r(semente);
    Quadro p(32, 48);
    p.caixa(15, 22, 2, 24, stone6);
    p.caixa(17, 22, 1, 24, stone4);
    for (auto [y, x] : {std::pair{29, 15}, {34, 16}, {39, 15}, {43, 16}}) p.caixa(x, y, 2, 1, stone2);
    p.ponto(14, 45, stone5);
    p.ponto(18, 45, stone3);
    folhagem(p, {{22, 18, 8, 7, -1}, {9, 18, 8, 6.5, 0}, {16, 10, 9, 8, 0}, {15, 22, 9, 6, 0}}, folhas, r,
             2.0);
    p.pe = {16, 45};
    p.sombra = {3, 0, 12, 5};
    return p;
}

// Skirts of needles, the upper over the lower, each ending in points.
Quadro pinheiro(int semente, const Folhagem& folhas, int neve, int altura, int largura, int saias) {
    Quadro p(largura + 2, altura);
    const int cx = largura / 2 + 1, corpo = altura - 7;
    tronco(p, cx, altura - 9, altura - 3, 4, WOOD, 1);
    for (int k = 0; k < saias; ++k) {
        // f falls from 1 for the lowest and widest skirt towards 0 for the top one. With four
        // skirts and a corpo of 40 the hems lie at rows 40, 33, 26 and 19. The upper edge works
        // out at .54 * corpo * f, so it stays inside the frame.
        const double f = static_cast<double>(saias - k) / saias;
        const double meia = 3 + (largura / 2.0 - 3) * f;
        const double baixo = corpo * (.30 + .70 * f), alto = baixo - corpo * (.30 + .16 * f);
        for (int x = static_cast<int>(cx - meia); x <= static_cast<int>(cx + meia); ++x) {
            const double d = std::abs(x - cx) / (meia + .01), lado = (x - cx) / meia;
            constexpr std::array PONTAS = {0, 1, 2, 1};
            // The square lifts the hem by up to three rows at its ends and PONTAS cuts it into
            // points four pixels apart. Each skirt shifts them by two, so its points fall between
            // those of the next. The sum must not be negative, as it becomes an index.
            const int fim = static_cast<int>(baixo - d * d * 3 + PONTAS[(x + k * 2 + semente) % 4] - 1);
            const int topo = static_cast<int>(alto + d * (baixo - alto) * .86);
            for (int y = topo; y <= fim; ++y) {
                const int v = fim - y;
                // Tones are chosen by height above the hem first: two rows of 0, two of 1. Above
                // that the left is light and the right dark, and every fifth diagonal moves the
                // limit of the light to the left so that it does not end in a straight line.
                int c = 2;
                if (v <= 1)
                    c = 0;
                else if (v <= 3)
                    c = 1;
                else if (lado < -.05 - .35 * ((y + x) % 5 == 0))
                    c = y - topo < 2 ? 4 : 3;
                else if (lado > .45)
                    c = 1;
                p.ponto(x, y, folhas.tons[c]);
            }
            if (!neve) continue;
            // neve is an index here, from 1 to 3 for ever thicker snow; 0 has already left the
            // loop above.
            constexpr std::array CAMADA = {0, 2, 3, 5}, ONDA = {0, 1, 1, 0};
            const int grossa = CAMADA[neve] + ONDA[(x + semente) % 4] - static_cast<int>(d * 1.5);
            // The limit leaves the two darkest rows of the hem free of snow, so the skirts stay
            // apart even under the thickest layer.
            const int e = std::min(fim - 1, topo + grossa);
            for (int y = topo; y < e; ++y)
                p.ponto(x, y, x > cx + meia * .6 ? snow2 : y == e - 1 || x > cx + meia * .25 ? snow3 : snow5);
        }
    }
    p.pe = {cx, altura - 4};
    p.sombra = {3, 0, largura * .42, largura * .17};
    return p;
}

// A bare trunk that forks below a broad, flat crown.
Quadro pinheiro_manso(int semente, const Folhagem& folhas) {
    Sorteio r(semente);
    constexpr int TOPO = 20, CHAO = 52;
    Quadro p(58, CHAO + 4);
    // The foot stands 1 to 5 pixels to one side of tx, where the trunk ends and the crown is
    // centred, so pe has to use fx.
    const int lado = r.abaixo_de(2) ? 1 : -1, tx = 29, fx = tx - lado * r.inteiro(1, 5);
    for (const int para : {-1, 1})
        for (int g = 0; g < 3; ++g)
            p.linha(tx + g - 1, TOPO + 9, tx + para * 11 + g - 1, TOPO - 3, WOOD[3 - g]);
    for (int y = CHAO; y > TOPO; --y) {
        const double k = static_cast<double>(CHAO - y) / (CHAO - TOPO);
        // The trunk moves in a straight line from fx to tx. It is two pixels thicker on each side
        // in the lowest two rows and one pixel thicker in the next three.
        const int x = arredondado(fx + (tx - fx) * k), grossa = k < .06 ? 2 : k < .14 ? 1 : 0;
        p.caixa(x - 2 - grossa, y, 5 + 2 * grossa, 1, WOOD[3]);
        p.ponto(x - 2 - grossa, y, WOOD[4]), p.ponto(x + 1, y, WOOD[2]), p.ponto(x + 2 + grossa, y, WOOD[1]);
        if (y % 5 == 0) p.caixa(x - 1, y, 2, 1, WOOD[2]);
    }
    auto j = [&](double a) { return r.entre(-a, a); };
    folhagem(p,
             {{tx + 15 + j(1.5), 17 + j(1), 11, 6, -1},
              {tx - 15 + j(1.5), 17 + j(1), 11, 6, 0},
              {tx + 1 + j(2), 18.5, 13, 5.5, -1},
              {tx + 9 + j(1.5), 11 + j(1), 12, 6.5, 0},
              {tx - 7 + j(1.5), 10.5 + j(1), 14, 7, 0}},
             folhas, r, 2.2);
    p.pe = {fx, CHAO};
    p.sombra = {4, 0, 21, 7};
    return p;
}

namespace {

// A frond rises from the crown and bends under its own weight; leaflets hang from both sides of its rib.
void palma(Quadro& p, double x0, double y0, double angulo, double comprimento, double queda,
           const std::array<Cor, 3>& tons) {
    const int passos = static_cast<int>(comprimento);
    const double cx = std::cos(angulo), cy = std::sin(angulo) * .82;
    // The point at part t of the rib. The square term bends it down: a frond 30 long at -30
    // degrees with queda 16 ends about 23 pixels to the right and 4 below its root, although it
    // starts upwards.
    auto eixo = [&](double t) {
        return Ponto{x0 + cx * comprimento * t * (1 - .12 * t), y0 + cy * comprimento * t + queda * t * t};
    };
    for (int s = 1; s <= passos; ++s) {
        const double t = static_cast<double>(s) / passos;
        const Ponto a = eixo(t), b = eixo(t - 1. / passos);
        const double dx = a.x - b.x, dy = a.y - b.y;
        // Leaflets are about 4 pixels long at the root, 8.5 a little before the middle and 1 at
        // the tip. The sine runs from .12 to .98 of a half turn, so it stays positive, as a power
        // with a fraction needs.
        const double folha = 8.5 * std::pow(std::sin(3.1416 * std::min(1., .12 + t * .86)), .7);
        for (int lado : {-1, 1}) {
            if ((s + lado) % 3 == 0) continue;  // gaps between leaflets
            // Sideways, onwards and down.
            double lx = -dy * lado * .8 + dx * .55, ly = dx * lado * .8 + dy * .55 + .75;
            const double n = std::sqrt(lx * lx + ly * ly);
            // With length 1 the loop below counts in pixels. Leaflets that point upwards get less
            // than half the length.
            lx /= n, ly /= n;
            for (int k = 0; k < static_cast<int>(folha * (ly < 0 ? .45 : 1)); ++k)
                p.ponto(arredondado(a.x + lx * k), arredondado(a.y + ly * k),
                        tons[k < folha * .35   ? 2
                             : k < folha * .75 ? 1
                                               : 0]);
        }
    }
    // The rib comes last, as the leaflets of both sides start on it and would cover it.
    for (int s = 0; s <= passos; ++s) {
        const Ponto a = eixo(static_cast<double>(s) / passos);
        p.ponto(arredondado(a.x), arredondado(a.y), tons[2]);
    }
}

}  // namespace

// A bent trunk with rings; the back fronds are darker, the front ones fall over the trunk.
Quadro palmeira(int semente, const Folhagem& folhas) {
    Sorteio r(semente);
    Quadro p(64, 66);
    const int lado = r.abaixo_de(2) ? 1 : -1, inclina = lado * r.inteiro(3, 8);
    const int fx = 32 - inclina, tx = 32 + inclina / 2, ty = 20 + r.inteiro(0, 3), chao = 61;
    for (int y = chao; y > ty; --y) {
        const double k = static_cast<double>(chao - y) / (chao - ty);
        // The lean happens mostly near the ground: half way up the trunk has made about 71 percent
        // of it and then rises almost straight.
        const int x = arredondado(fx + (tx - fx) * (1 - std::pow(1 - k, 1.8))), grossa = k < .08 ? 1 : 0;
        const bool anel = y % 4 == 0;
        p.caixa(x - 2 - grossa, y, 5 + 2 * grossa, 1, anel ? wood2 : wood4);
        p.ponto(x - 2 - grossa, y, anel ? wood3 : wood6), p.ponto(x - 1 - grossa, y, anel ? wood3 : wood5);
        p.ponto(x + 2 + grossa, y, anel ? wood1 : wood2);
    }
    const auto& t = folhas.tons;
    // y grows downwards, so -90 degrees points straight up, 0 to the right and -180 to the left.
    auto g = [](double graus) { return graus * 3.14159265 / 180; };
    const std::array<Cor, 3> fundo = {t[0], t[0], t[1]}, meio = {t[0], t[1], t[3]},
                             frente = {t[1], t[2], t[4]};
    for (double a : {-100., -62., -128.}) palma(p, tx, ty, g(a + r.entre(-8, 8)), 19, 9, fundo);
    for (double a : {-30., -150.}) palma(p, tx, ty, g(a + r.entre(-6, 6)), 30, 16, meio);
    palma(p, tx, ty, g(-84 + r.entre(-10, 10)), 14, 7, meio);
    for (double a : {4., -184.}) palma(p, tx, ty, g(a + r.entre(-6, 6)), 28, 15, meio);
    for (double a : {-48., -136.}) palma(p, tx, ty, g(a + r.entre(-6, 6)), 22, 19, frente);
    for (auto [dx, dy] : {std::pair{-4, 1}, {2, 2}, {-1, 4}})
        p.caixa(tx + dx, ty + dy, 4, 4, wood1), p.caixa(tx + dx, ty + dy, 3, 3, wood3),
            p.ponto(tx + dx, ty + dy, wood5);
    p.pe = {fx, chao};
    p.sombra = {5, 0, 17, 6};
    return p;
}

// The crown has to be painted before the strands, because they look for its lower edge in the
// picture itself.
Quadro salgueiro(int semente, const Folhagem& folhas) {
    Sorteio r(semente);
    Quadro p(44, 48);
    const auto& t = folhas.tons;
    tronco(p, 22, 24, 45, 7, WOOD, 4);
    folhagem(p, {{31, 16, 10, 8, -1}, {13, 16, 10, 8, 0}, {22, 11, 12, 9, 0}, {22, 19, 11, 7, 0}}, folhas, r,
             2.4);
    for (int x = 4; x < 41; x += 2) {  // strands hang from the lower edge of the crown
        int y0 = 29;
        while (y0 >= 0 && p.em(x, y0) < 0) --y0;
        if (y0 < 0) continue;
        // Starting two rows inside the crown leaves no gap between leaves and strand. Columns
        // where nothing was painted have been skipped.
        y0 -= 2;
        // Strands in the middle are five shorter, so that they do not hide the trunk; the loop
        // still draws at least two pixels where n falls to 2 or below.
        const int n = r.inteiro(5, 12) - (x > 16 && x < 28 ? 5 : 0);
        for (int k = 0; k < std::max(2, n); ++k) {
            p.ponto(x, y0 + k, k < n - 2 ? t[x < 18 ? 3 : 2] : t[x < 18 ? 2 : 1]);
            if (k < n * .6) p.ponto(x + 1, y0 + k, t[1]);
        }
    }
    p.pe = {22, 45};
    p.sombra = {3, 0, 16, 6};
    return p;
}

namespace {

// Branches halve their width at each fork.
struct Galhos {
    Quadro& p;
    Escala tons;
    Pendente pendente;
    Sorteio& r;

    // Walks one pixel per step and turns a little each time, painting a flat strip of width w,
    // then calls itself for the branches from the point it reached. Each branch is finished before
    // the next one starts, and all share r.
    void crescer(double x, double y, double a, double comprimento, double w) {
        for (int s = 0; s < static_cast<int>(comprimento); ++s) {
            x += std::cos(a), y += std::sin(a);
            a += r.entre(-.12, .12);
            for (int i = 0; i < std::max(1, arredondado(w)); ++i) {
                const double k = w > 1 ? i / std::max(1., w - 1) : .3;
                p.ponto(arredondado(x - w / 2 + i), arredondado(y),
                        tons[k < .3 && w > 2 ? 4
                             : k < .6        ? 3
                             : k < .9        ? 2
                                             : 1]);
            }
        }
        // This limit ends the recursion. The thickest line goes 5.5, 3.3, 1.98, 1.19 and stops
        // there; a factor of 1 or more would never end. Only ends this thin carry hanging threads,
        // which drop straight down with two pixels of ponta at the tip.
        if (w > 1.2) {
            crescer(x, y, a - r.entre(.45, .8), comprimento * .72, w * .6);
            crescer(x, y, a + r.entre(.4, .8), comprimento * .7, w * .55);
            if (w > 2.5) crescer(x, y, a + r.entre(-.2, .2), comprimento * .6, w * .5);
        } else if (pendente.fio != nada && r.chance(.8)) {
            const int n = r.inteiro(3, 7);
            for (int k = 0; k < n; ++k)
                p.ponto(arredondado(x), arredondado(y) + k, k < n - 2 ? pendente.fio : pendente.ponta);
        }
    }
};

}  // namespace

Quadro arvore_seca(int semente, Escala tons, Pendente pendente, Cor olhos) {
    Sorteio r(semente);
    Quadro p(40, 48);
    Galhos{p, tons, pendente, r}.crescer(20, 44, -1.57 + r.entre(-.12, .12), 14, 5.5);
    // Three rows of 4, 6 and 8 pixels widen the foot, which crescer leaves as narrow as the trunk.
    for (int d = 0; d < 3; ++d) {
        const int w = 4 + 2 * d;
        for (int i = 0; i < w; ++i)
            p.ponto(20 - w / 2 + i, 43 + d, tons[i < w * .25 ? 4 : i < w * .5 ? 3 : i < w * .8 ? 2 : 1]);
    }
    if (olhos != nada) {
        p.caixa(18, 34, 3, 3, ink0);
        p.ponto(18, 35, olhos), p.ponto(20, 35, olhos);
        p.brilhos.push_back({19, 35, 5});
    }
    p.pe = {20, 44};
    p.sombra = {3, 0, 11, 4};
    return p;
}

// Canes of different height, each leaning a little, with leaves at the joints.
Quadro bambu(int semente) {
    Sorteio r(semente);
    Quadro p(32, 54);
    for (int k = 0; k < 7; ++k) {
        // The seven canes stand three pixels apart, and those further from the middle tend to be
        // shorter, by two rows for each place.
        const int x0 = 7 + k * 3, topo = r.inteiro(4, 18) + std::abs(k - 3) * 2;
        const double torto = r.entre(-4, 4) + (k - 3) * .8;
        const bool frente = k % 2;
        for (int y = 49 - k % 2; y >= topo; --y) {
            const double t = static_cast<double>(49 - y) / 45;
            // The square keeps the foot upright and puts most of the lean near the top.
            const int x = arredondado(x0 + torto * t * t);
            // Joints come every seven rows, shifted by three from cane to cane so that they do not
            // line up.
            const bool no = (y + k * 3) % 7 == 0;
            p.ponto(x, y,
                    no       ? moss2
                    : frente ? grass5
                             : grass4),
                p.ponto(x + 1, y,
                        no       ? moss1
                        : frente ? grass4
                                 : grass3);
            if (!no || y > 36 || r.chance(.35)) continue;
            const int lado = r.abaixo_de(2) ? 1 : -1, n = r.inteiro(4, 7);
            for (int s = 1; s <= n; ++s) {
                // The leaf droops faster towards its tip: it is 1 row down at s = 3, 2 at s = 5
                // and 5 at s = 7. To the right it starts one pixel further out, since the cane is
                // two pixels wide.
                const int fx = x + lado * s + (lado > 0), fy = y - 1 + s * s / 9;
                p.ponto(fx, fy, lado < 0 ? grass5 : grass4);
                if (s > 1 && s < n) p.ponto(fx, fy + 1, lado < 0 ? grass3 : grass2);
            }
        }
        for (int s : {-2, -1, 0, 1, 2})
            p.ponto(arredondado(x0 + torto) + s, topo - 2 + std::abs(s), grass6),
                p.ponto(arredondado(x0 + torto) + s, topo - 1 + std::abs(s), grass4);
    }
    p.pe = {16, 48};
    p.sombra = {3, 0, 13, 4};
    return p;
}

Quadro cacto(int semente) {
    Sorteio r(semente);
    Quadro p(22, 32);
    // The top row is one pixel narrower on both sides, which rounds the column. w has to be at
    // least 2, because the shade divides by w - 1.
    auto coluna = [&](int x, int y0, int y1, int w) {
        for (int y = y0; y <= y1; ++y)
            for (int e = y == y0, i = e; i < w - e; ++i) {
                const double k = static_cast<double>(i) / (w - 1);
                p.ponto(x + i, y, k < .3 ? grass4 : k < .7 ? grass3 : grass2);
            }
        for (int y = y0 + 2; y < y1; y += 3) p.ponto(x + w / 2, y, grass5);
    };
    coluna(8, 3, 29, 6);
    const int esq = r.inteiro(11, 14), dir = r.inteiro(8, 11);
    // The bar to the arm goes first, so the upright part covers its outer end and the elbow looks
    // whole.
    p.caixa(3, esq + 6, 6, 4, grass3), p.caixa(3, esq + 9, 6, 1, grass2), coluna(2, esq, esq + 8, 4);
    p.caixa(13, dir + 6, 5, 4, grass2), p.caixa(13, dir + 6, 4, 1, grass3), coluna(16, dir, dir + 8, 4);
    if (semente % 2) p.caixa(9, 1, 3, 2, rose4), p.ponto(10, 1, rose5), p.ponto(17, dir - 1, rose4);
    p.pe = {11, 29};
    p.sombra = {3, 0, 8, 3};
    return p;
}

// Only the width can change; clumps and berries sit at parts of w, in a frame of fixed height. The
// berries keep the same places for every seed.
Quadro arbusto(int semente, const Folhagem& folhas, int w, Cor bagas) {
    Sorteio r(semente);
    Quadro p(w, 16);
    folhagem(p, {{w * .68, 9, w * .28, 5, -1}, {w * .3, 9.5, w * .28, 4.6, 0}, {w * .48, 7.5, w * .34, 6, 0}},
             folhas, r, 1.9);
    if (bagas != nada)
        for (auto [x, y] : {std::pair{.3, 7}, {.5, 4}, {.62, 9}, {.42, 11}, {.75, 6}}) {
            p.caixa(static_cast<int>(w * x), y, 2, 2, bagas);
            p.ponto(static_cast<int>(w * x) + 1, y + 1, bagas - 1);
        }
    p.pe = {w / 2, 13};
    p.sombra = {2, 0, w * .46, 3};
    return p;
}

Quadro capim(int semente, Escala tons, int topo) {
    Sorteio r(semente);
    Quadro p(14, 11);
    for (int x = 1; x < 13; ++x) {
        // Blades get shorter towards the edges, by two at most, so even the last column keeps one
        // pixel.
        const int h = r.inteiro(3, 7) - std::abs(x - 6) / 3;
        // A blade of 5 has one pixel of topo, two of topo - 1 and two of topo - 2. So topo must be
        // at least 2 and a valid index of tons.
        for (int y = 0; y < h; ++y)
            p.ponto(x, 9 - y, tons[y >= h - 1 ? topo : y >= h - 3 ? topo - 1 : topo - 2]);
    }
    p.pe = {7, 9};
    return p;
}

Quadro junco(int semente) {
    Sorteio r(semente);
    Quadro p(14, 22);
    for (int i = 0; i < 6; ++i) {
        const int x = 2 + 2 * i, h = r.inteiro(9, 17);
        p.caixa(x, 20 - h, 1, h, i % 2 ? grass5 : grass3);
        // The heads are two pixels wide and begin one row above the tip of their stalk, with the
        // light on the left.
        if (i == 1 || i == 3 || i == 4)
            p.caixa(x - 1, 19 - h, 2, 5, wood2), p.caixa(x - 1, 19 - h, 1, 4, wood4);
    }
    p.pe = {7, 20};
    return p;
}

// No random draws here: an odd seed adds the tuft of grass and nothing else changes. The snow goes
// over the rings and leaves a little of the cut wood around it.
Quadro toco(int semente, bool neve) {
    Quadro p(16, 14);
    tronco(p, 8, 4, 12, 10);
    p.elipse(7.5, 4, 5, 2.6, wood5), p.elipse(7.5, 4, 3, 1.3, wood4), p.elipse(7.5, 4, 1, .5, wood5);
    if (neve) p.elipse(7, 3.4, 4.6, 1.8, snow5);
    if (semente % 2) p.estampar(TUFO[3], {{'a', grass4}, {'b', grass5}}, 12, 10);
    p.pe = {8, 12};
    p.sombra = {2, 0, 8, 3};
    return p;
}

// Somebody's seat and table in the woods.
Quadro toco_com_caneca(int semente, bool usada) {
    static const Molde CANECA = R"(
aaaaa..
aiiiadd
bcccc.d
bccccdd
bcccc..
.cccd..)";
    Quadro p(16, 18);
    const Quadro t = toco(semente);
    // The stump is pasted four rows lower to make room for the mug above its cut top, so pe has to
    // move down by the same four.
    p.colar(t, 0, 4);
    p.estampar(CANECA, {{'a', snow5}, {'b', sea4}, {'c', sea3}, {'d', sea2}, {'i', usada ? wood0 : snow3}}, 5,
               3);
    p.pe = {t.pe.x, t.pe.y + 4};
    p.sombra = t.sombra;
    return p;
}

Quadro tronco_caido() {
    Quadro p(26, 12);
    p.caixa(3, 3, 20, 7, wood3), p.caixa(3, 3, 20, 2, wood4), p.caixa(3, 8, 20, 2, wood2);
    for (int x : {8, 14, 19}) p.caixa(x, 5, 3, 1, wood2);
    p.elipse(22, 6, 2.4, 3.6, wood5), p.elipse(22, 6, 1.2, 2, wood4);
    p.caixa(6, 2, 6, 2, grass4), p.caixa(7, 2, 3, 1, grass5);
    p.pe = {13, 9};
    p.sombra = {1, 1, 13, 3};
    return p;
}

Quadro tronco_de_raio(int quadro) {
    Quadro p(26, 38);
    tronco(p, 12, 14, 34, 11, INK, 3);
    p.poligono({{7, 14}, {8, 6}, {11, 10}, {12, 15}}, ink3),
        p.poligono({{13, 15}, {15, 3}, {18, 9}, {18, 15}}, ink2);
    p.linha(7, 14, 8, 6, ink5), p.linha(13, 14, 15, 3, ink4), p.linha(12, 11, 13, 26, ink0, 2);
    constexpr std::array<std::array<Lugar, 5>, 3> FAISCAS = {
        {{{{13, 9}, {10, 14}, {14, 19}, {11, 25}, {13, 31}}},
         {{{14, 7}, {15, 14}, {11, 18}, {14, 24}, {10, 31}}},
         {{{10, 9}, {13, 15}, {10, 20}, {15, 25}, {14, 32}}}}};
    // Three courses of the spark repeat through the remainder. The small embers below use quadro
    // itself and keep moving with it, so the frames are meant to be 0, 1 and 2.
    const auto& f = FAISCAS[quadro % 3];
    // Four pieces join the five points; the thin light line goes over the wide one and leaves a
    // glow around it.
    for (int k = 0; k < 4; ++k)
        p.linha(f[k].x, f[k].y, f[k + 1].x, f[k + 1].y, sea5, 2),
            p.linha(f[k].x, f[k].y, f[k + 1].x, f[k + 1].y, sea6);
    for (auto [x, y] :
         {std::pair{4 + quadro * 2, 20}, {21 - quadro, 26}, {3, 30 - quadro * 3}, {20, 12 + quadro * 4}})
        p.caixa(x, y, 2, 1, gold5), p.ponto(x + quadro % 2, y - 1, sea6);
    p.brilhos.push_back({12, 20, 20});
    p.pe = {12, 35};
    p.sombra = {2, 0, 11, 4};
    return p;
}

// Looks the drawing up by name. An unknown name gives an empty frame that still has its foot and
// shadow.
Quadro erva(std::string_view nome) {
    struct Desenho {
        std::string_view nome;
        Molde molde;
        Chave chave;
    };
    static const std::vector<Desenho> ervas = {
        {"erva",
         R"(
..a...a..
.aba.aba.
..ba.ab..
c..bab..c
cc.bbb.cc
.ccbbbcc.
..ddddd..
)",
         {{'a', grass6}, {'b', grass5}, {'c', grass4}, {'d', grass2}}},
        {"flor",
         R"(
..aa.....
.abba.aa.
.abba.aba
..aa..aa.
...d..d..
.ccd.dcc.
..ccddc..
...edd...
)",
         {{'a', violet4}, {'b', gold5}, {'c', grass4}, {'d', grass3}, {'e', grass2}}},
        {"cogumelo",
         R"(
..aaa....
.abaaa...
aaaaba.aa
cccccc.ab
..ee..ccc
..ee...e.
..ed...e.
.dddd.dd.
)",
         {{'a', rose3}, {'b', rose5}, {'c', rose1}, {'e', sand5}, {'d', grass2}}},
        {"lotus",
         R"(
...a.....
.a.b.a...
.abbba...
.bbcbb...
eebbbeeee
.eeeeeeef
..ffffff.
)",
         {{'a', rose5}, {'b', rose4}, {'c', gold4}, {'e', teal3}, {'f', teal1}}},
        {"gelo",
         R"(
...a.....
..aba.a..
..aba.ab.
.cabacab.
.cabacab.
..dbbdb..
...ddd...
)",
         {{'a', sea6}, {'b', sea5}, {'c', sea4}, {'d', snow1}}},
        {"raiz",
         R"(
a...a..a.
.a.ab.ab.
.abab.b..
..bbabb.a
.cbbbbbab
cc.bcb.cc
...ccc...
)",
         {{'a', rose3}, {'b', rose2}, {'c', rose0}}},
    };
    // Drawings are 9 wide and at most 8 high, so the frame keeps a margin of one pixel around
    // them.
    Quadro p(11, 10);
    for (const Desenho& d : ervas)
        if (d.nome == nome) p.estampar(d.molde, d.chave, 1, 1);
    p.pe = {5, 8};
    p.sombra = {1, 0, 5, 1.5};
    return p;
}

}  // namespace arte
