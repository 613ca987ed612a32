/*
 * Draws the stony pieces of the world, from boulders, ore and table mountains to dunes, stairs,
 * ruins and tombs. A drawing function fills a Quadro from back to front, so that later strokes
 * cover earlier ones, and returns it with its foot point pe set. Shapes that vary seed a local
 * Sorteio with semente, which makes the order of the draws part of the look: a draw added or moved
 * changes what comes after it. Ore is built on top of pedra, with colours looked up by name.
 */
#include "ferramentas/arte_mundo/arte/pedras.h"

#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/lugar.h"
#include "ferramentas/arte_mundo/arte/moldes.h"
#include "ferramentas/arte_mundo/arte/plantas.h"
#include "ferramentas/base/sorteio.h"

namespace arte {

// Paints facets first, then rims, snow and moss. Tones run from base - 2 in the outline to base +
// 3 on the lit rim, so tons needs two steps below base and three above: base 3 uses 1 to 6.
Quadro pedra(int semente, int w, int h, Escala tons, int base, const ModoPedra& modo) {
    Sorteio r(semente);
    Quadro p(w + 2, h + 2);
    // The centre lies below the middle: v is -1 at y = 0 but only about .72 at y = h, where the
    // loop cuts the oval off and leaves a broad, flat foot.
    const double cx = w / 2.0 + .5, cy = h * .58;
    const int torto = r.abaixo_de(2) ? 1 : -1;
    auto j = [&](double a) { return r.entre(-a, a); };
    // The silhouette is cut into the cells of points with fixed roles: top, left, front, right, two chips at
    // the foot. Points thrown at random look like a beach ball.
    struct Plano {
        double u, v;
        int tom;
    };
    // Braced lists are evaluated left to right, so the draws keep a fixed order. The top plane
    // must stay at index 0, because topo is filled from it.
    std::vector<Plano> planos = {
        {-.12 + j(.12), -.72 + j(.06), 2}, {-.86, .12 + j(.1), 1}, {-.12 + j(.14), .34 + j(.1), 0},
        {.8, -.02 + j(.12), -1},           {.5 + j(.1), .95, -1},  {-.62, .95, 0}};
    if (w > 24) {
        const std::vector<Plano> mais = {
            {.42 + j(.08), -.5 + j(.08), 1}, {.3 + j(.08), .3, 0}, {-.5, .55 + j(.1), 1}};
        // Appended, not put in front, so that index 0 remains the top plane.
        planos.insert(planos.end(), mais.begin(), mais.end());
    }
    Mascara m = p.mascara_vazia(), topo = m;
    for (int y = 0; y <= h; ++y)
        for (int x = 0; x < p.largura(); ++x) {
            const double u = (x - cx) / (w / 2.0), v = (y - cy) / (h * .58);
            const double torta = u + v * .12 * torto;
            if (std::pow(std::abs(torta), 2.5) + std::pow(std::abs(v < 0 ? v : v * .9), 2.3) > 1) continue;
            size_t perto = 0;
            double menor = 1e9;
            for (size_t i = 0; i < planos.size(); ++i) {
                const double du = u - planos[i].u, dv = v - planos[i].v, d = du * du + dv * dv * 1.1;
                if (d < menor) menor = d, perto = i;
            }
            m.por(x, y);
            topo.por(x, y, perto == 0);
            p.ponto(x, y, tons[base + planos[perto].tom]);
        }
    // Order matters: the edge under the top facet is lightened, then the top's upper and left rim,
    // and the dark outline comes last and wins where they meet.
    m.cada([&](int x, int y) {
        if (!topo(x, y) && topo(x, y - 1)) p.ponto(x, y, tons[w < 16 ? base + 2 : base + 1]);
        if (topo(x, y) && (!m(x, y - 1) || !m(x - 1, y))) p.ponto(x, y, tons[base + 3]);
        if (m.borda_escura(x, y)) p.ponto(x, y, tons[base - 2]);
    });
    if (modo.neve) {
        const int n = 3 + (h > 16);
        m.cada([&](int x, int y) {
            // Ends as the distance to the first point above that is outside the stone, 1 on the
            // edge itself. With n = 3, depths 1 and 2 get luz, 3 gets corpo, and deeper points
            // stay bare.
            int fundo = 1;  // how deep below the upper edge
            while (fundo <= n && m(x, y - fundo)) ++fundo;
            if (fundo <= n && y < h * .5) p.ponto(x, y, fundo < n ? modo.neve->luz : modo.neve->corpo);
        });
    }
    if (modo.musgo) {
        // The patch is cut to the stone's mask so that no moss hangs in the air. It draws from r
        // after the shape is settled, so moss leaves the stone of a given semente unchanged.
        const Mascara q = recorte_de_folhas(p, w * .36, h * .2, w * .3, h * .2, r, 1.4) & m;
        q.cada([&](int x, int y) { p.ponto(x, y, q(x, y - 1) ? modo.musgo->corpo : modo.musgo->luz); });
    }
    p.pe = {w / 2 + 1, h - 1};
    p.sombra = {2, 0, w * .54, std::max(2., h * .24)};
    return p;
}

Quadro minerio(const Minerio& m, int semente) {
    const Quadro rocha = pedra(semente, 22, 17);
    const Chave chave{{'a', m.clara}, {'b', m.media}, {'c', m.escura}, {'d', m.escura}};
    if (!m.cristal) {
        Quadro p = rocha;
        for (auto [x, y] : {std::pair{5, 4}, {12, 3}, {9, 9}, {15, 8}, {3, 10}})
            p.estampar(PEPITA, chave, x, y);
        return p;
    }
    // Crystals stick out above the rock, so the canvas grows by 2 columns and 6 rows. The rock is
    // pasted at (1, 6) and its foot must move by the same offset, from (12, 16) to (13, 22).
    Quadro p(rocha.largura() + 2, rocha.altura() + 6);
    p.colar(rocha, 1, 6);
    p.estampar(PONTA, chave, 8, 2), p.estampar(PONTA, chave, 3, 7), p.estampar(PONTA, chave, 14, 6);
    p.pe = {rocha.pe.x + 1, rocha.pe.y + 6};
    p.sombra = rocha.sombra;
    return p;
}

// The reference points into a static table and stays valid after the call. An unknown name raises
// no error and yields the first entry, cobre.
const Minerio& minerio_por_nome(std::string_view nome) {
    static const std::vector<std::pair<std::string_view, Minerio>> todos = {
        {"cobre", {skinA3, skinA2, skinA1}},     {"ferro", {stone6, stone5, ink4}},
        {"ouro", {gold5, gold4, gold2}},         {"prata", {ink7, ink6, ink5}},
        {"mitril", {teal5, teal4, teal2, true}}, {"rubi", {rose5, rose3, rose1, true}},
        {"safira", {sea6, sea4, sea2, true}},
    };
    for (const auto& [n, m] : todos)
        if (n == nome) return m;
    return todos.front().second;
}

Quadro mesa(int semente, int w, int h, Escala tons) {
    Sorteio r(semente);
    Quadro p(w + 4, h + 3);
    const double cx = w / 2.0 + 1;
    const int topo = static_cast<int>(w * .17);
    for (int y0 = topo; y0 < h;) {
        const int n = r.inteiro(6, 11), y1 = std::min(h, y0 + n);
        const double salto = r.entre(-2.2, 1.2);
        // Drawn only to move the sequence on; without it the later layers of the same semente
        // would change.
        r.inteiro(0, 1);
        for (int y = y0; y < y1; ++y) {
            const double k = static_cast<double>(y - topo) / (h - topo);
            // The half breadth grows from .37 w at the top to .49 w at the foot, shifted per layer
            // by salto; arco then draws the lowest rows in by a tenth. For w = 100 that is 37 to
            // 49.
            const double meia = w * (.37 + .12 * std::pow(k, 1.6)) + salto, arco = 1 - .1 * (k > .93);
            for (int x = static_cast<int>(cx - meia * arco); x <= static_cast<int>(cx + meia * arco); ++x) {
                const double u = (x - cx) / meia;
                // Base tones 3, 2, 1 from left to right, one lighter on a layer's first row and
                // one darker on its last, so the index stays within 0 to 4.
                p.ponto(x, y, tons[(u < -.62 ? 3 : u < .3 ? 2 : 1) + (y == y0) - (y == y1 - 1)]);
            }
        }
        y0 += n;
    }
    struct Fenda {
        double u, de, n;
    };
    for (const auto& [u, de, n] :
         {Fenda{-.34, .3, .3}, {.1, .45, .4}, {.46, .25, .35}}) {  // none from top to foot
        const int x = static_cast<int>(cx + u * w * .42);
        // Each crack covers a share of the cliff's height, the first from .3 to .6 of it, and
        // steps sideways by one point every 7 rows.
        for (int y = static_cast<int>(topo + (h - topo) * de);
             y < static_cast<int>(topo + (h - topo) * (de + n)); ++y)
            p.ponto(x + (y / 7) % 2, y, tons[u < .3 ? 1 : 0]);
    }
    Mascara m = p.mascara_vazia();
    for (int y = 0; y < p.altura(); ++y)
        for (int x = 0; x < p.largura(); ++x) {
            // Stretching dy by 2.4 flattens the circle into a plateau about .16 w high on each
            // side of topo, close to the .17 w left free above it.
            const double dy = (y - topo) * 2.4, a = std::atan2(dy, x - cx);
            const double raio =
                w * .385 * (1 + .05 * std::sin(a * 3 + semente) + .035 * std::sin(a * 7 + semente * 2));
            if ((x - cx) * (x - cx) + dy * dy < raio * raio) m.por(x, y);
        }
    const int recuo = divisao_baixa(-w, 5);
    m.cada([&](int x, int y) {
        const bool luz = !m(x, y - 1) || !m(x - 1, y) || (m(x, y + 3) && m(x - 4, y - 1) && m(x - recuo, y));
        p.ponto(x, y, tons[luz ? 4 : 3]);
        // The row just under the plateau is darkened as its shadow on the cliff.
        if (!m(x, y + 1)) p.ponto(x, y + 1, tons[1]);
    });
    // Taken once cliff and plateau are both painted, so the outline goes round the whole shape.
    const Mascara s = p.solido();
    s.cada([&](int x, int y) {
        if (s.borda_escura(x, y)) p.ponto(x, y, tons[0]);
    });
    p.pe = {static_cast<int>(cx), h - 2};
    p.sombra = {5, -2, w * .53, w * .17};
    return p;
}

// A dune lies flat: light on the wind's side above its crest, shade below it, both thinning out to the ends.
Quadro duna(int semente, int w) {
    Sorteio r(semente);
    Quadro p(w, 26);
    const double arco = r.entre(5, 9), fase = r.entre(.35, .6);
    for (int x = 0; x < w; ++x) {
        // w must be at least 2, or this divides by zero.
        const double t = static_cast<double>(x) / (w - 1);
        const double e = std::pow(std::sin(3.141592653589793 * t), .7);
        // fase only picks the side of the crest: the power 1.4 puts it near t = .61, .8 near t =
        // .42.
        const double y = 17 - arco * std::sin(3.141592653589793 * std::pow(t, fase > .45 ? 1.4 : .8)) +
                         1.5 * std::sin(t * 9);
        for (int k = 0; k < static_cast<int>(7 * e); ++k) p.ponto(x, static_cast<int>(y - k), sand4);
        for (int k = 1; k < 1 + static_cast<int>(3.4 * e); ++k) p.ponto(x, static_cast<int>(y + k), sand2);
        if (e > .25) p.ponto(x, static_cast<int>(y), sand5);
    }
    p.pe = {w / 2, 20};
    return p;
}

// Tones from b - 2 to b + 2 are used. The treads are painted over the full width first, and the
// cheeks then cover their ends.
Quadro escada(int w, int h, Escala tons, int b) {
    constexpr int DEGRAU = 6;
    Quadro p(w, h);
    for (int y = 0; y < h; ++y) {
        const int d = y % DEGRAU,
                  fila = y / DEGRAU;  // trodden light in the middle, then the drop to the next
        p.caixa(0, y, w, 1, tons[d == 0 ? b + 2 : d < 4 ? b + 1 : d == 4 ? b - 1 : b - 2]);
        if (d > 0 && d < 4)
            for (int x : {7 + fila * 11 % 9, 19 + fila * 7 % 8}) p.ponto(x, y, tons[b]);
        if (d == 2) p.caixa(w / 2 - 5 + fila % 3, y, 7, 1, tons[b + 2]);
    }
    for (int x : {0, w - 4}) {  // the cheeks throw their shadow on the steps
        p.caixa(x, 0, 4, h, tons[b]), p.caixa(x, 0, 1, h, tons[b + 2]), p.caixa(x + 3, 0, 1, h, tons[b - 2]);
        for (int y = 7; y < h; y += 8) p.caixa(x + 1, y, 2, 1, tons[b - 1]);
    }
    p.caixa(4, 0, 1, h, tons[b - 1]);
    p.pe = {w / 2, h - 1};
    return p;
}

// Needs two tones on either side of base. The shaft darkens in strips from left to right; the
// jagged top and the foot slab are laid over its ends.
Quadro coluna_quebrada(Escala tons, int base) {
    auto t = [&](int i) { return tons[base + i]; };
    Quadro p(18, 36);
    p.caixa(4, 6, 10, 26, t(0)), p.caixa(4, 6, 3, 26, t(2)), p.caixa(7, 6, 3, 26, t(1)),
        p.caixa(12, 6, 2, 26, t(-1));
    p.poligono({{4, 9}, {4, 3}, {8, 5}, {11, 2}, {13, 7}, {13, 9}}, t(1));
    p.caixa(2, 30, 14, 4, t(1)), p.caixa(2, 30, 14, 1, t(2)), p.caixa(2, 33, 14, 1, t(-2));
    p.caixa(8, 14, 1, 6, t(-1)), p.caixa(10, 20, 1, 7, t(-1));
    p.pe = {9, 32};
    p.sombra = {3, 0, 9, 3};
    return p;
}

Quadro arco_quebrado(Escala tons, int base) {
    auto t = [&](int i) { return tons[base + i]; };
    Quadro p(56, 54);
    // Both piers end at row 51 whatever their top, since the height is 52 - h0. Joints count from
    // h0, so those of the two piers do not line up.
    for (auto [x, h0] : {std::pair{3, 10}, {41, 14}}) {
        p.caixa(x, h0, 11, 52 - h0, t(0)), p.caixa(x, h0, 3, 52 - h0, t(1)),
            p.caixa(x + 9, h0, 2, 52 - h0, t(-1));
        for (int y = h0 + 6; y < 50; y += 8) p.caixa(x, y, 11, 1, t(-1)), p.caixa(x, y + 1, 8, 1, t(2));
        p.caixa(x - 1, 48, 13, 4, t(1)), p.caixa(x - 1, 51, 13, 1, t(-2));
    }
    // The arch starts on the left pier and stops at x = 35, short of the right one at 41, which
    // leaves the gap.
    p.poligono({{1, 10}, {4, 4}, {16, 1}, {31, 2}, {35, 7}, {29, 11}, {16, 9}, {14, 12}, {2, 12}}, t(1));
    p.linha(4, 4, 16, 1, t(3)), p.linha(16, 1, 31, 2, t(3));
    p.linha(2, 12, 14, 12, t(-2)), p.linha(16, 9, 29, 11, t(-2));
    p.pe = {28, 51};
    p.sombra = {3, 0, 27, 4};
    return p;
}

// 0 is a rounded slab with a cross cut in, 1 a standing cross; any other value gives the cracked,
// leaning stone.
Quadro tumulo(int forma) {
    Quadro p(16, 20);
    if (forma == 0) {
        p.caixa(3, 5, 10, 12, stone4), p.caixa(4, 3, 8, 2, stone4), p.caixa(5, 2, 6, 1, stone5);
        p.caixa(3, 5, 1, 12, stone5), p.caixa(11, 4, 2, 13, stone2);
        p.caixa(6, 7, 4, 1, stone2), p.caixa(7, 6, 2, 6, stone2);
    } else if (forma == 1) {
        p.caixa(6, 1, 4, 16, stone4), p.caixa(2, 5, 12, 4, stone4), p.caixa(6, 1, 1, 16, stone5);
        p.caixa(2, 5, 12, 1, stone5), p.caixa(9, 1, 1, 16, stone2), p.caixa(2, 8, 12, 1, stone2);
    } else {
        p.poligono({{3, 16}, {4, 6}, {9, 4}, {12, 8}, {13, 16}}, stone3);
        p.linha(4, 6, 9, 4, stone5), p.linha(3, 15, 4, 6, stone5);
        p.linha(9, 5, 7, 11, stone1), p.linha(7, 11, 10, 16, stone1);
    }
    // Painted last, over row 16 where the stones end, so they seem sunk in the ground.
    p.caixa(1, 16, 14, 2, ink3), p.caixa(2, 16, 8, 1, ink5);
    p.pe = {8, 16};
    p.sombra = {2, 0, 8, 2};
    return p;
}

}  // namespace arte
