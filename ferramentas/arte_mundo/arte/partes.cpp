/*
 * Paints the parts of buildings onto a Quadro: walls, roofs, domes, windows, doors, chimneys and
 * trimmings. The Povo chooses material and shape, and a style number held for each thread chooses
 * the roof's colours. corpo and ala put a wall and its roof together in that order, since roofs
 * cast their shadow on the wall already painted. Besides colour, some parts leave points on the
 * picture (lights, doors, chimney mouths) for later steps to read. Irregularities come from seeds,
 * so equal arguments under the same style give the same picture.
 */
#include "ferramentas/arte_mundo/arte/partes.h"

#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/lugar.h"
#include "ferramentas/arte_mundo/arte/moldes.h"
#include "ferramentas/base/sorteio.h"

namespace arte {

namespace {

// Tones are indices into `telhado`, and the painters step up and down from `base` for light and
// shade. Only telhado reads `subida`, `recuo` and `beiral`; gables and cones take their measures
// from their arguments.
struct Estilo {
    Escala telhado;
    int base, subida, recuo,
        beiral;  // roof: tone, rise, how much narrower the ridge is, how far it hangs over
    bool neve;
};

// One for each thread, because houses are painted in parallel and each may have another style. It
// is set through EstiloDaCasa, which must therefore be created on the thread that paints.
thread_local int estilo_da_casa = 0;

const Estilo& estilo(Povo povo) {
    // The outer order must follow the numbering of Povo, the inner one the style number. Neither
    // index is checked. The second people has four equal rows, so a style changes nothing in its
    // roof entry but still finds one.
    static const std::array<std::array<Estilo, ESTILOS_DE_CASA>, 3> todos = {{{{{SEA, 3, 27, 5, 3, false},
                                                                                {SKIN_A, 2, 27, 5, 3, false},
                                                                                {MOSS, 3, 27, 5, 3, false},
                                                                                {GOLD, 2, 27, 5, 3, false}}},
                                                                              {{{SAND, 3, 15, 0, 0, false},
                                                                                {SAND, 3, 15, 0, 0, false},
                                                                                {SAND, 3, 15, 0, 0, false},
                                                                                {SAND, 3, 15, 0, 0, false}}},
                                                                              {{{INK, 3, 36, 4, 3, true},
                                                                                {SEA, 1, 36, 4, 3, true},
                                                                                {VIOLET, 1, 36, 4, 3, true},
                                                                                {ROSE, 1, 36, 4, 3, true}}}}};
    return todos[static_cast<size_t>(povo)][static_cast<size_t>(estilo_da_casa)];
}

// Stays within 0 to b - 1 for negative a as well, as long as divisao_baixa rounds down: resto(-1,
// 5) is 4, where % would give -1. The patterns need this left of or above their starting point.
int resto(int a, int b) { return a - divisao_baixa(a, b) * b; }

void reboco(Quadro& p, int x, int y, int w, int h, Sorteio& r, bool vigas) {
    p.caixa(x, y, w, h, sand5);
    p.caixa(x + w - 3, y, 3, h, sand4);
    // One patch for every 260 pixels: a wall of 60 by 26 gets six.
    for (int n = w * h / 260; n > 0; --n) {  // worn patches: calm, one step
        // The margins keep a patch, 5 wide and 3 high, off the shaded right edge and the plinth.
        // They suppose a wall at least 14 wide and 13 high.
        const int a = r.inteiro(x + 4, x + w - 10), b = r.inteiro(y + 5, y + h - 8);
        p.caixa(a, b, 4, 2, sand4), p.caixa(a + 1, b + 2, 4, 1, sand4);
    }
    // The plinth comes after the patches and before the posts, which run over it down to the
    // ground.
    p.caixa(x, y + h - 5, w, 5, stone4), p.caixa(x, y + h - 5, w, 1, stone5),
        p.caixa(x, y + h - 1, w, 1, stone2);
    for (int k = x + 5; k < x + w; k += 7) p.caixa(k, y + h - 4, 1, 3, stone3);
    // empena asks for no beams, as it cuts a triangle out of this wall.
    if (!vigas) return;
    poste(p, x, y, h), poste(p, x + w - 3, y, h);
    p.caixa(x, y + 3, w, 2, wood3), p.caixa(x, y + 4, w, 1, wood2);
}

// One step lighter than the desert it stands on.
void arenito(Quadro& p, int x, int y, int w, int h, Sorteio& r) {
    p.caixa(x, y, w, h, sand4);
    p.caixa(x, y, 2, h, sand5), p.caixa(x + w - 3, y, 3, h, sand3);
    // Courses are 6 high, and every other one starts 6 further right, so the joints do not line
    // up.
    for (int j = 0, fiada = y + 5; fiada < y + h - 4; ++j, fiada += 6)
        for (int k = x + 3 + (j % 2) * 6; k < x + w - 6;) {
            // `a` is the part that still fits before the right edge, while the step below uses the
            // full n. Each draw from r moves the later ones, so an added or dropped call changes
            // the rest of the wall.
            const int n = r.inteiro(5, 10), a = std::min(n, x + w - 4 - k);
            if (r.chance(.5)) {
                p.caixa(k, fiada, a, 1, sand3);
                if (r.chance(.5)) p.caixa(k + a - 1, fiada - 4, 1, 4, sand3);
            }
            k += n + 3;
        }
    p.caixa(x, y + h - 5, w, 5, skinA2), p.caixa(x, y + h - 5, w, 1, skinA3),
        p.caixa(x, y + h - 1, w, 1, skinA0);
    p.caixa(x + w - 3, y + h - 4, 3, 3, skinA1);
}

// Hewn stone in rows; every fifth block is lighter.
void blocos(Quadro& p, int x, int y, int w, int h, Sorteio& r, int tom) {
    // `tom` is the middle tone; joints lie one below it, lit edges up to two above. The dark wall
    // with 2 thus uses tones 1 to 4.
    p.caixa(x, y, w, h, STONE[tom]);
    for (int fiada = y; fiada < y + h; fiada += 5)
        for (int k = x - r.inteiro(0, 5); k < x + w;) {
            const int n = r.inteiro(6, 11), a = std::max(x, k), b = std::min(x + w, k + n);
            if (b > a) {
                const bool clara = r.chance(.22);
                // The last course may be lower: a height of 12 gives courses of 5, 5 and 2.
                const int alto = std::min(5, y + h - fiada);
                p.caixa(a, fiada, b - a, alto, clara ? STONE[tom + 1] : STONE[tom]);
                // The joint is the fifth row of a course, so a cut course gets height 0 here and
                // no joint.
                p.caixa(a, fiada + 4, b - a, std::min(1, std::max(0, alto - 4)), STONE[tom - 1]);
                p.caixa(b - 1, fiada, 1, alto, STONE[tom - 1]);
                if (clara) p.caixa(a, fiada, b - a - 1, 1, STONE[tom + 2]);
            }
            k += n;
        }
    p.caixa(x + w - 2, y, 2, h, STONE[tom - 1]), p.caixa(x, y, 1, h, STONE[tom + 1]);
    p.caixa(x, y + h - 1, w, 1, stone0);
}

// Slates 9 wide in rows of 5, each row shifted 4 against the one above, with the shift wrapping at
// 9: 0, 4, 8, 3.
void ardosias(Quadro& p, const Mascara& m, Escala tons, int base, int x0, int y0, int semente) {
    m.cada([&](int x, int y) {
        // `fiada` and `k` are the row and the line within it, `t` and `u` the slate and the column
        // within it. Row 1, shifted by 4, has its first gap at x0 + 5.
        const int fiada = divisao_baixa(y - y0, 5), k = resto(y - y0, 5);
        const int i = x - x0 + resto(fiada * 4, 9), t = divisao_baixa(i, 9), u = resto(i, 9);
        int c = base;
        // Gaps are decided before highlights, so a lit slate keeps its dark border. lugar depends
        // on slate and row, not on the pixel, so the whole upper edge of a slate is lit or none of
        // it.
        if (k == 4 || u == 0)
            c = base - 1;
        else if (k == 0 && lugar(t, fiada, semente) % 100 < 26)
            c = base + 1;
        p.ponto(x, y, tons[c]);
    });
}

struct Coluna {
    // quantos 0 marks an empty column; topo and fundo then stay -1 and must not be used.
    int topo = -1, fundo = -1, quantos = 0;
};
// Upper and lower end of each column of a mask.
std::vector<Coluna> colunas(const Mascara& m) {
    std::vector<Coluna> r(m.largura());
    // Relies on `cada` going down the picture: the first pixel met in a column is its top, the
    // latest its bottom.
    m.cada([&](int x, int y) {
        if (r[x].quantos++ == 0) r[x].topo = y;
        r[x].fundo = y;
    });
    return r;
}

// Snow lies from the ridge down with a round lower edge, and in a thin roll along the eave. A blue line on
// top parts it from white ground.
void neve_no_telhado(Quadro& p, const Mascara& m, int semente, int y0) {
    const std::vector<Coluna> cols = colunas(m);
    for (int x = 0; x < m.largura(); ++x) {
        const Coluna& col = cols[x];
        if (!col.quantos) continue;
        // Two waves of absolute sines give round lobes. Together they lie between 0 and 8.5, so
        // the snow is 6 to 14 pixels thick, starting 2 above the ridge.
        const double onda =
            std::abs(std::sin(x * .105 + semente * 1.7)) * 6 + std::abs(std::sin(x * .26 + semente)) * 2.5;
        int n = static_cast<int>(8 + onda - 2), t = y0 - 2;
        // Columns at the slanted sides begin below the ridge; there the snow starts at the roof's
        // own edge and is only 5 thick.
        if (col.topo > y0 + 2) t = col.topo, n = 5;
        // The order of the choices matters: the blue top line first, then the two shaded lower
        // rows, then the white body. Nothing is painted beyond the roof's lower end.
        for (int k = 0; k < n; ++k)
            if (t + k <= col.fundo)
                p.ponto(x, t + k,
                        k == 0       ? snow1
                        : k == n - 1 ? snow2
                        : k == n - 2 ? snow3
                        : k < 5      ? snow5
                                     : snow4);
        // Leaves the roll out on one in four stretches of 9 columns, so that it looks broken.
        // Every sixth column hangs one pixel lower.
        if ((x / 9 + semente) % 4) {
            p.ponto(x, col.fundo - 1, snow5), p.ponto(x, col.fundo, snow4), p.ponto(x, col.fundo + 1, snow2);
            if (x % 6 == 0) p.ponto(x, col.fundo + 1, snow4), p.ponto(x, col.fundo + 2, snow3);
        }
    }
}

}  // namespace

std::string_view nome_do_povo(Povo povo) { return de<std::string_view>(povo, "zavivu", "rerez", "vyrthen"); }
Muro muro_do_povo(Povo povo) { return de(povo, Muro::reboco, Muro::arenito, Muro::pedra_escura); }
// Meant to live for the length of one drawing: the style holds until the object ends. The number
// must lie below ESTILOS_DE_CASA, since it is used as an index unchecked.
EstiloDaCasa::EstiloDaCasa(int estilo) { estilo_da_casa = estilo; }
// Goes back to style 0 and not to the one before, so nested objects would lose the outer style.
EstiloDaCasa::~EstiloDaCasa() { estilo_da_casa = 0; }

// Dome and awning colours depend on the style number alone, not on the people.
Escala cor_da_cupula() { return std::array{EMBER, TEAL, SEA, VIOLET}[static_cast<size_t>(estilo_da_casa)]; }
Escala cor_do_toldo() { return std::array{ROSE, GOLD, SEA, VIOLET}[static_cast<size_t>(estilo_da_casa)]; }

Escala pano_do_povo(Povo povo) { return de(povo, SEA, ROSE, VIOLET); }

void muro(Quadro& p, int x, int y, int w, int h, Muro tipo, int semente, bool vigas) {
    // Seeded from size and `semente` but not from the place, so a wall keeps its pattern when the
    // house is moved within the picture. `vigas` matters only to plaster.
    Sorteio r(lugar(semente, w, h));
    switch (tipo) {
        case Muro::reboco:
            reboco(p, x, y, w, h, r, vigas);
            break;
        case Muro::arenito:
            arenito(p, x, y, w, h, r);
            break;
        case Muro::pedra_escura:
            blocos(p, x, y, w, h, r, 2);
            break;
        case Muro::pedra_clara:
            blocos(p, x, y, w, h, r, 4);
            break;
    }
}

// The dark edge is painted last, so a post one pixel wide is dark throughout.
void poste(Quadro& p, int x, int y, int h, int w, Escala tons) {
    p.caixa(x, y, w, h, tons[3]), p.caixa(x, y, 1, h, tons[4]), p.caixa(x + w - 1, y, 1, h, tons[2]);
}

// Scales 6 wide in rows of 4, every other row shifted by 3.
void escamas(Quadro& p, const Mascara& m, Escala tons, int base, int x0, int y0, int semente) {
    m.cada([&](int x, int y) {
        const int fiada = divisao_baixa(y - y0, 4), k = resto(y - y0, 4);
        const int i = x - x0 + resto(fiada, 2) * 3, t = divisao_baixa(i, 6), u = resto(i, 6);
        int c = base;
        // The gap between two scales leaves out the top line (k 0), which makes them look joined
        // above and rounded below. About twelve scales in a hundred are a tone lighter.
        if (k == 3 || (u == 0 && k >= 1))
            c = base - 1;
        else if (lugar(t, fiada, semente) % 100 < 12 && u < 5)
            c = base + 1;
        p.ponto(x, y, tons[c]);
    });
}

// Straw in three layers; each ends in uneven tips with a shadow under them.
void palha(Quadro& p, const Mascara& m, int x0, int y0, int semente) {
    (void)x0;
    m.cada([&](int x, int y) {
        constexpr std::array PONTAS = {0, 1, 2, 1, 0, 1, 1, 2};
        // The tip offset is added before dividing by 9, so the border between layers moves up by 0
        // to 2 pixels from column to column. x + semente must not be negative, as it serves as an
        // index.
        const int i = y - y0 + PONTAS[(x + semente) % 8], camada = divisao_baixa(i, 9), k = resto(i, 9);
        const uint32_t v = lugar(x, camada, semente) % 12;
        Cor c = v < 8 ? gold3 : v < 10 && k < 6 ? gold4 : gold2;
        // The shadow belongs to the layer above, so the top layer (camada 0) has none at its upper
        // edge.
        if (k == 0 && camada)
            c = gold1;
        else if (k == 1 && camada)
            c = gold2;
        else if (k > 6)
            c = v < 6 ? gold4 : gold3;
        p.ponto(x, y, c);
    });
}

// Draws a roof whose ridge runs along the front and returns the ridge's y. `beiral` is the upper
// edge of the wall, which must already be painted for the shadow under the eave to fall on it.
int telhado(Quadro& p, int x, int w, int beiral, Povo povo, int semente, Cobertura cobertura) {
    const Estilo& s = estilo(povo);
    const int o = s.beiral, y0 = beiral - s.subida, y1 = beiral + 3;
    // With x 10, w 60, beiral 3 and recuo 5 the ridge starts at 12 and is 56 wide, while the eave
    // runs from 7 to 72.
    const int esq = x - o + s.recuo, larga = w + 2 * o - 2 * s.recuo;
    Mascara m = p.mascara_vazia();
    m.poligono({{1. * esq, 1. * y0},
                {x + w - 1. + o - s.recuo, 1. * y0},
                {x + w - 1. + o, 1. * y1},
                {1. * x - o, 1. * y1}});
    Escala tons = s.telhado;
    int b = s.base;
    // Straw brings its own tones and base, so that verges, eave and ridge below match the covering
    // instead of the people's tiles.
    if (cobertura == Cobertura::palha)
        palha(p, m, x, y0, semente), tons = GOLD, b = 3;
    else if (povo == Povo::vyrthen)
        ardosias(p, m, tons, b, x, y0, semente);
    else
        escamas(p, m, tons, b, x, y0, semente);
    // Lit verge on the left, dark verge on the right, thick eave, thicker ridge.
    m.cada([&](int i, int j) {
        if (!m(i - 1, j) || !m(i - 2, j)) p.ponto(i, j, tons[b + 1]);
    });
    m.cada([&](int i, int j) {
        if (!m(i + 1, j) || !m(i + 2, j)) p.ponto(i, j, tons[b - 2]);
    });
    p.caixa(x - o, y1 - 1, w + 2 * o, 2, tons[b - 2]);
    p.caixa(x - o + 1, y1 - 2, w + 2 * o - 3, 1, tons[b + 1]);
    p.caixa(esq, y0 - 1, larga, 3, tons[b + 1]), p.caixa(esq, y0 - 1, larga, 1, tons[b + 2]);
    p.caixa(esq, y0 + 2, larga, 1, tons[b - 1]);
    p.escurecer(x, y1 + 1, w, 3);
    // Last, so that the snow covers ridge, verges and eave.
    if (s.neve) neve_no_telhado(p, m, semente, y0);
    return y0;
}

// Draws a roof with its gable to the front. `meia` is half the width without the middle column and
// must not be 0, since the slope is divided by it.
void empena(Quadro& p, int cx, int meia, int beiral, Povo povo, int semente, const Empena& e) {
    const Estilo& s = estilo(povo);
    constexpr int o = 4;
    // 0 asks for a rise fitted to the width: with meia 30 it is 45 for vyrthen and 28 for the
    // others.
    const int subida = e.subida ? e.subida : static_cast<int>(meia * (povo == Povo::vyrthen ? 1.5 : .95));
    // A negative `volta` takes over `fundo`, which makes the slopes true parallelograms; a smaller
    // one shortens their outer edge.
    const int volta = e.volta < 0 ? e.fundo : e.volta;
    const double sl = static_cast<double>(subida) / meia;
    // The roof hangs 4 pixels past the wall and goes on falling there. With meia 30, rise 28 and
    // beiral 80 the peak is at 52 and the outer tip at 84.
    const int ya = beiral - subida, ye = beiral + static_cast<int>(std::nearbyint(o * sl));
    Escala tons = s.telhado;
    int b = s.base;
    if (e.cobertura == Cobertura::palha) tons = GOLD, b = 3;

    // Both slopes run away from the player: parallelograms, the right one a step darker, rows parallel to the
    // ridge.
    Mascara aguas[2] = {p.mascara_vazia(), p.mascara_vazia()};
    for (int lado : {0, 1}) {
        const double fora = lado ? cx + meia + o : cx - meia - o, c = cx;
        aguas[lado].poligono(
            {{fora, 1. * ye}, {c, ya - 2.}, {c, ya - 2. - e.fundo}, {fora, 1. * ye - volta}});
        aguas[lado].cada([&](int x, int y) {
            const int k = std::abs(x - cx), fila = k / 4, u = k % 4;
            // Taking away k * sl flattens the slope, so the rows of tiles run along the roof's
            // edge; every other strip is shifted by 3.
            const int v = static_cast<int>(y - k * sl) + (fila % 2) * 3;
            int t = b - lado;
            if (u == 3 || (v % 6 == 0 && u > 0))
                --t;
            else if (!lado && lugar(fila, divisao_baixa(v, 12), semente) % 9 == 0)
                ++t;
            p.ponto(x, y, tons[t]);
        });
    }
    // The wall in the triangle, in the roof's shadow at the top.
    Mascara tri = p.mascara_vazia();
    tri.poligono({{1. * cx - meia, 1. * beiral}, {1. * cx, 1. * ya}, {1. * cx + meia, 1. * beiral}});
    // muro fills rectangles only, so the wall is painted on a picture of its own and copied
    // through the triangle.
    Quadro parede(p.largura(), p.altura());
    muro(parede, cx - meia, ya, meia * 2 + 1, subida + 12, muro_do_povo(povo), semente, false);
    tri.cada([&](int x, int y) {
        const Cor c = parede.em(x, y);
        // A pixel is in shadow when the one 4 above it is already outside the triangle, which
        // gives a dark band along both slopes.
        p.ponto(x, y, tri(x, y - 4) ? c : mais_escura(c));
    });
    // Boards along the front edge, light on the left slope.
    const Escala tabua = povo == Povo::rerez ? SAND : WOOD;
    for (int k = 0; k <= meia + o; ++k) {
        // On a steep roof the board drops more than one pixel for each column. `alto` fills that
        // step: a slope of 1.5 needs 2 pixels, otherwise the board would show holes.
        const int y = ya - 2 + static_cast<int>(k * sl), alto = std::max(1, static_cast<int>(std::ceil(sl)));
        for (int lado : {-1, 1}) {
            const std::array<int, 3> t = lado < 0 ? std::array{5, 4, 2} : std::array{4, 3, 1};
            const int x = cx + lado * k;
            for (int i = 0; i < alto; ++i) p.ponto(x, y + i, tabua[t[0]]), p.ponto(x, y + i + 1, tabua[t[1]]);
            p.ponto(x, y + alto + 1, tabua[t[1]]), p.ponto(x, y + alto + 2, tabua[t[2]]);
        }
    }
    p.caixa(cx, ya - 2 - e.fundo, 1, e.fundo, tons[b + 2]),
        p.caixa(cx - 1, ya - 2 - e.fundo, 1, e.fundo, tons[b + 1]);
    // The snow and the crossed beam heads after it are only for styles with `neve`.
    if (!s.neve) return;
    for (int lado : {0, 1}) {
        const std::vector<Coluna> cols = colunas(aguas[lado]);
        for (int x = 0; x < p.largura(); ++x) {
            if (!cols[x].quantos) continue;
            // Two fifths of the slope's height in that column plus a wave of up to 2, but never
            // under 2 pixels.
            const int n = static_cast<int>(cols[x].quantos * .4 + 2 * std::abs(std::sin(x * .35 + semente)));
            for (int k = 0; k < std::max(2, n); ++k)
                p.ponto(x, cols[x].topo + k, k < n - 2 ? (lado ? snow4 : snow5) : lado ? snow2 : snow3);
            p.ponto(x, cols[x].topo, snow2);
        }
    }
    for (int lado : {-1, 1})  // crossed beam heads
        p.linha(cx - lado, ya, cx + lado * 6, ya - 9, wood3, 2),
            p.linha(cx - lado, ya, cx + lado * 6, ya - 9, wood4);
}

// A ribbed dome on a low drum; the ribs follow the curve.
void cupula(Quadro& p, int cx, int base, int rx, int h, Escala tons, int b) {
    for (int y = 0; y <= h; ++y) {
        const double k = static_cast<double>(y) / h;
        // Half the width at this height: 0 at the top, rx at the base, with the sides nearly
        // upright below. h must not be 0.
        const double meia = rx * std::sqrt(std::max(0., 1 - std::pow(1 - k, 2.3)));
        for (int x = static_cast<int>(-meia); x <= static_cast<int>(meia); ++x) {
            const double u = x / std::max(1., meia);
            // u runs from about -1 on the left to 1 on the right, and light falls from the left.
            // The brightest band is left out of the top fifth, where it would be too narrow.
            const int c = b + (-.62 < u && u < -.28 && k > .2 ? 2 : u < .1 ? 1 : u < .62 ? 0 : -1);
            bool costela = false;
            // The distance is measured in pixels, not in u, so a rib stays about one pixel wide
            // while the dome widens. A rib is one tone darker than its ground.
            for (double q : {-.75, -.3, .2, .65}) costela |= std::abs(u - q) * meia < .5;
            p.ponto(cx + x, base - h + y, tons[c - costela]);
        }
    }
    p.caixa(cx - rx - 1, base, 2 * rx + 3, 2, gold4), p.caixa(cx - rx - 1, base + 2, 2 * rx + 3, 1, gold2);
    p.caixa(cx, base - h - 7, 1, 7, gold3), p.caixa(cx - 1, base - h - 4, 3, 3, gold4),
        p.ponto(cx - 1, base - h - 4, gold5);
}

// A flat roof seen from above: clay floor, a light parapet all round, broad teeth on the front edge.
void terraco(Quadro& p, int x, int w, int topo, int fundo, bool dentes) {
    // `topo` is the upper edge of the wall and `fundo` how far the roof reaches up behind it. It
    // must exceed 5 for any floor to be left between the parapets.
    const int y = topo - fundo;
    p.caixa(x - 1, y, w + 2, fundo + 1, sand4);
    p.caixa(x + 2, y + 3, w - 4, fundo - 5, skinA2);
    p.caixa(x + 2, y + 3, w - 4, 2, skinA1), p.caixa(x + 2, y + 3, 2, fundo - 5, skinA1);
    p.caixa(x - 1, y, w + 2, 1, sand5), p.caixa(x - 1, y, 1, fundo, sand5);
    p.caixa(x + w - 2, y + 2, 1, fundo - 3, sand5), p.caixa(x + w, y + 1, 1, fundo, sand2);
    p.caixa(x - 1, topo - 3, w + 2, 4, sand5), p.caixa(x - 1, topo - 1, w + 2, 2, sand4);
    p.caixa(x - 1, topo + 1, w + 2, 1, sand1);
    if (dentes) {
        // The teeth are spread so that the last one ends flush with the roof: w 60 gives n 4, thus
        // five teeth 14 apart, the first at x - 1 and the last ending at x + 60.
        const int n = std::max(2, static_cast<int>(std::nearbyint((w - 6) / 14.)));
        for (int i = 0; i <= n; ++i) {
            const int k = x - 1 + static_cast<int>(std::nearbyint(i * (w + 2. - 6) / n));
            p.caixa(k, topo - 6, 6, 5, sand5), p.caixa(k + 4, topo - 5, 2, 5, sand3),
                p.caixa(k + 1, topo - 4, 3, 3, sand4);
        }
    }
    // Darkens the wall below the parapet, so the wall has to be there first.
    p.escurecer(x, topo + 2, w, 3);
}

void cone(Quadro& p, int cx, int base, int rx, int h, Povo povo, int semente) {
    const Estilo& s = estilo(povo);
    const Escala tons = s.telhado;
    const int b = s.base;
    // Above 1 the sides curve inward and flare at the eave, below 1 they bulge.
    const double bojo = povo == Povo::vyrthen ? 1.12 : .92;
    for (int y = 0; y <= h; ++y) {
        const double meia = rx * std::pow(static_cast<double>(y) / h, bojo);
        for (int x = static_cast<int>(-meia); x <= static_cast<int>(meia); ++x) {
            const double u = x / std::max(1., meia);
            // The sag grows from 0 at the tip to 3 pixels in the middle of the base, and is 0 at
            // both sides. The joints, one in five lines, are bent by it and make the roof look
            // round.
            const int curva = static_cast<int>((1 - u * u) * 3 * y / h);  // rows sag round the cone
            const int c = b + (u < -.35 ? 1 : u < .35 ? 0 : -1) - (resto(y - curva, 5) == 4);
            p.ponto(cx + x, base - h + y + (y == h ? curva : 0), tons[c]);
        }
        // Only the last line gets the eave: a dark rim that follows the same sag and covers what
        // was just painted there.
        if (y < h) continue;
        for (int x = static_cast<int>(-meia); x <= static_cast<int>(meia); ++x) {
            const int curva = static_cast<int>((1 - (x / meia) * (x / meia)) * 3);
            p.caixa(cx + x, base, 1, curva + 1, tons[x < 0 ? b - 1 : b - 2]);
            p.ponto(cx + x, base + curva + 1, tons[b - 2]);
        }
    }
    if (s.neve)
        for (int y = 0; y < static_cast<int>(h * .5); ++y) {
            // 1.12 repeats the vyrthen bulge so that the snow ends at the cone's outline; the two
            // numbers have to change together.
            const double meia = rx * std::pow(static_cast<double>(y) / h, 1.12);
            for (int x = static_cast<int>(-meia); x <= static_cast<int>(meia); ++x)
                if (y < h * .34 + 4 * std::sin(x * .8 + semente))
                    p.ponto(cx + x, base - h + y, x < meia * .1 ? snow5 : snow3);
        }
    p.caixa(cx, base - h - 6, 1, 7, gold3), p.caixa(cx - 1, base - h - 4, 3, 2, gold4);
}

namespace {

void janela_zavivu(Quadro& p, int x, int y, Cor fundo, Cor luz, const Janela& j) {
    const int w = j.w, h = j.h;
    // Shutters stand outside the window's own width and take 4 more pixels on each side.
    if (j.venezianas)
        for (auto [k, c] : {std::pair{x - 4, 3}, {x + w, 2}}) {
            p.caixa(k, y, 4, h, TEAL[c]), p.caixa(k, y, 4, 1, TEAL[c + 1]);
            for (int q = y + 3; q < y + h - 1; q += 3) p.caixa(k + 1, q, 2, 1, TEAL[c - 1]);
        }
    p.caixa(x, y, w, h, wood2), p.caixa(x, y, w, 1, wood3);
    p.caixa(x + 1, y + 1, w - 2, h - 2, fundo);
    p.caixa(x + 1, y + 1, 3, 3, luz), p.caixa(x + 1, y + 4, 1, 1, luz);
    p.caixa(x + w / 2, y + 1, 1, h - 2, wood3), p.caixa(x + 1, y + h / 2, w - 2, 1, wood3);
    p.caixa(x - 1, y + h, w + 2, 1, wood5), p.caixa(x - 1, y + h + 1, w + 2, 1, wood2);
    // The flower box covers the sill just painted, so it has to come after it.
    if (!j.flores) return;
    p.caixa(x - 1, y + h, w + 2, 3, wood3), p.caixa(x - 1, y + h + 2, w + 2, 1, wood2);
    for (int k = x - 1; k < x + w + 1; k += 2) {
        p.ponto(k, y + h - 1, grass4), p.ponto(k + 1, y + h - 1, grass3);
        // Height and colour follow the column in the picture, not in the window. Gold appears
        // where k divides by 4: from an even start it alternates with rose, from an odd one the
        // flowers are all rose.
        p.ponto(k + (k / 2) % 2, y + h - 2, k % 4 ? rose4 : gold4);
    }
}

void janela_rerez(Quadro& p, int x, int y, Cor fundo, Cor baixo, bool acesa, const Janela& j) {
    // Two narrower than the width asked for; janela takes off the same 2 when it centres the glow.
    const int w = j.w - 2, h = j.h;
    p.caixa(x, y, w, h, fundo), p.caixa(x + 1, y - 1, w - 2, 1, fundo);
    p.ponto(x, y, sand4), p.ponto(x + w - 1, y, sand2);
    p.caixa(x - 1, y + 1, 1, h, sand2), p.caixa(x + w, y, 1, h + 1, sand4);
    p.caixa(x + 1, y - 2, w - 2, 1, sand5);
    if (acesa)
        p.caixa(x + 1, y + 1, w - 3, h - 4, ember5);
    else
        p.caixa(x, y + h - 3, w, 3, baixo);
    // The bars go over the lit or dark filling, so they must follow it.
    for (int k = x + 1; k < x + w - 1; k += 2) p.caixa(k, y + 1, 1, h - 1, wood2);
    p.caixa(x - 1, y + h, w + 2, 1, sand5), p.caixa(x - 1, y + h + 1, w + 2, 1, sand2);
}

void janela_vyrthen(Quadro& p, int x, int y, Cor fundo, Cor luz, const Janela& j) {
    const int w = j.w - 2, h = j.h;
    // The stone surround is laid as a larger block first and the opening painted into it; the sill
    // then gets a white line of snow.
    p.caixa(x - 1, y, w + 2, h + 1, stone4), p.caixa(x, y - 1, w, 1, stone4),
        p.caixa(x + w, y, 1, h + 1, stone3);
    p.caixa(x, y, w, h, fundo), p.ponto(x, y, stone4), p.ponto(x + w - 1, y, stone3);
    p.caixa(x + 1, y + 1, 2, 4, luz);
    p.caixa(x + w / 2, y, 1, h, ink1), p.caixa(x, y + h / 2, w, 1, ink1);
    p.caixa(x - 1, y + h, w + 2, 1, snow5), p.caixa(x - 1, y + h + 1, w + 2, 1, stone1);
}

}  // namespace

// Chooses the glass colours for lit or dark and leaves the shape to the people's own painter.
void janela(Quadro& p, int x, int y, Povo povo, bool acesa, const Janela& j) {
    switch (povo) {
        case Povo::zavivu:
            janela_zavivu(p, x, y, acesa ? gold4 : sea1, acesa ? gold5 : sea4, j);
            break;
        case Povo::rerez:
            janela_rerez(p, x, y, acesa ? ember4 : wood0, wood1, acesa, j);
            break;
        case Povo::vyrthen:
            janela_vyrthen(p, x, y, acesa ? gold4 : ink1, acesa ? gold5 : snow1, j);
            break;
    }
    const int w = povo == Povo::zavivu ? j.w : j.w - 2;
    // Only lit windows leave a light. Radius 9 is under the limit for fires in pacote.cpp, so it
    // marks a lamp.
    if (acesa) p.brilhos.push_back({x + w / 2, y + j.h / 2, 9});
}

// `chao` is the first row below the door leaf. The leaf is 12 wide, with the frame standing 2
// further out on each side.
void porta(Quadro& p, int x, int chao, Povo povo, int h) {
    constexpr int w = 12;
    struct Madeira {
        Cor escura, media, clara, batente, sombra;
    };
    const auto [d, m, l, b0, b1] =
        de(povo, Madeira{wood2, wood3, wood4, wood3, wood1}, Madeira{ember0, ember1, ember2, sand5, sand1},
           Madeira{wood1, wood2, wood3, stone4, stone0});
    const int y = chao - h;
    // Three boxes, each narrower and one row higher, form the rounded head of the frame; the leaf
    // below repeats this on a smaller scale.
    p.caixa(x - 2, y, w + 4, h, b0), p.caixa(x - 1, y - 1, w + 2, 1, b0), p.caixa(x, y - 2, w, 1, b0);
    p.caixa(x + w + 1, y + 1, 1, h - 1, b1);
    p.caixa(x, y + 2, w, h - 2, m), p.caixa(x + 2, y, w - 4, 1, m), p.caixa(x + 1, y + 1, w - 2, 1, m);
    p.caixa(x, y + 3, 1, h - 3, l), p.caixa(x + w - 1, y + 3, 1, h - 3, d);
    for (int k : {x + 4, x + 8}) p.caixa(k, y + 1, 1, h - 1, d);
    p.caixa(x + 2, y, w - 4, 1, d);
    if (povo == Povo::rerez) {
        p.caixa(x, y + 8, w, 1, gold3), p.caixa(x, y + 14, w, 1, gold3);
    } else if (povo == Povo::vyrthen) {
        p.caixa(x, y + 5, w - 2, 2, ink3), p.caixa(x, y + 14, w - 2, 2, ink3),
            p.caixa(x, y + 5, w - 2, 1, ink4);
    } else {
        p.caixa(x + 3, y + 3, 6, 4, sea1), p.caixa(x + 3, y + 3, 2, 2, sea4), p.caixa(x + 6, y + 3, 1, 4, m);
    }
    p.caixa(x + w - 3, y + 11, 1, 2, gold4);
    // The threshold takes the three rows from `chao` to chao + 2, so the recorded door point at
    // chao + 3 lies just in front of it.
    p.caixa(x - 2, chao, w + 4, 2, povo == Povo::rerez ? sand4 : stone5);
    p.caixa(x - 2, chao + 2, w + 4, 1, povo == Povo::rerez ? sand1 : stone2);
    p.portas.push_back({x + w / 2, chao + 3});
}

void chamine(Quadro& p, int x, int y, Povo povo, int h, int w) {
    const Escala t = de(povo, SKIN_A, SAND, STONE);
    p.caixa(x, y, w, h, t[2]), p.caixa(x, y, 2, h, t[3]), p.caixa(x + w - 2, y, 2, h, t[1]);
    // Joints sit 3 pixels further right in every other course; which one depends on the height in
    // the picture.
    for (int k = y + 4; k < y + h; k += 4) p.caixa(x + 1 + (k / 4) % 2 * 3, k, 3, 1, t[1]);
    p.caixa(x - 1, y - 1, w + 2, 3, t[3]), p.caixa(x - 1, y - 1, w + 2, 1, t[4]),
        p.caixa(x + 1, y - 1, w - 2, 1, wood0);
    p.caixa(x - 1, y + 1, w + 2, 1, t[1]);
    if (povo == Povo::vyrthen) p.caixa(x - 1, y - 2, 3, 2, snow5), p.caixa(x + w - 2, y - 2, 3, 2, snow4);
    // The mouth is recorded for the smoke: tabela_de_coisas turns it into an offset from the
    // house's foot.
    p.chamines.push_back({x + w / 2, y - 1});
}

void toldo(Quadro& p, int x, int y, int w, int h, Escala tons) {
    for (int k = 0; k < w; ++k) {
        const bool branco = (k / 5) % 2;
        // Stripes are 5 wide, coloured first and then white. The outer columns of each are one
        // pixel shorter, which rounds its lower end.
        for (int q = 0; q < h - (k % 5 == 0 || k % 5 == 4); ++q) {
            Cor c = branco ? sand5 : tons[q == 0 ? 4 : 3];
            // The last three rows are darker, as the cloth bends down there; the top row keeps its
            // light.
            if (q >= h - (k % 5 == 0 || k % 5 == 4) - 3 && q > 0) c = branco ? sand3 : tons[2];
            p.ponto(x + k, y + q, c);
        }
    }
    p.escurecer(x + 1, y + h, w - 1, 2);
}

void estandarte(Quadro& p, int x, int y, Escala tons, int h, int w) {
    p.caixa(x - 1, y - 1, w + 2, 1, gold3);
    for (int q = 0; q < h; ++q)
        for (int k = 0; k < w; ++k) {
            // Cuts a notch that widens downwards: with h 20 it is 1 pixel wide in row 17, 3 in row
            // 18 and 5 in row 19.
            if (q > h - 5 && std::abs(k - w / 2) < std::max(0, q - (h - 4))) continue;
            p.ponto(x + k, y + q, tons[k < 2 ? 3 : k < w - 2 ? 2 : 1]);
        }
    const double cx = x + w / 2, cy = y + 4;
    p.poligono({{cx, cy}, {cx + 2, cy + 3}, {cx, cy + 6}, {cx - 2, cy + 3}}, gold4);
}

void lanterna(Quadro& p, int x, int y, bool acesa) {
    p.caixa(x + 1, y, 3, 1, ink2), p.caixa(x, y + 1, 5, 1, ink2);
    p.caixa(x, y + 2, 5, 4, ink2), p.caixa(x + 1, y + 2, 3, 4, acesa ? gold5 : snow2);
    p.ponto(x + 3, y + 5, acesa ? ember4 : snow1);
    p.caixa(x, y + 6, 5, 1, ink1);
    // A little smaller than a window's glow, and recorded only when lit.
    if (acesa) p.brilhos.push_back({x + 2, y + 4, 8});
}

void pas_de_moinho(Quadro& p, int cx, int cy, Escala pano, int passo) {
    for (int k = 0; k < 4; ++k) {
        // The four arms are a quarter turn apart, and `passo` adds a quarter of that, 22.5
        // degrees. Step 4 looks like step 0, so four pictures close the circle.
        const double a = (k + passo / 4.) * 1.5707963, ca = std::cos(a), sa = std::sin(a);
        for (int y = -35; y <= 35; ++y)
            for (int x = -35; x <= 35; ++x) {
                // Each pixel is turned back into the arm's own axes instead of turning the arm's
                // pixels forward, which would leave holes between them.
                const double s = x * ca + y * sa, q = y * ca - x * sa;  // along the arm, across the sail
                if (s < 0 || s > 34 || q < -1 || q > 9) continue;
                if (q < 1)
                    p.ponto(cx + x, cy + y, q < 0 ? wood3 : wood2);
                else if (s > 8)
                    p.ponto(cx + x, cy + y, q > 8 || std::fmod(s, 6) < 1 ? wood4 : pano[q < 5 ? 4 : 3]);
            }
    }
    // The hub comes last to cover the place where the arms meet.
    p.elipse(cx, cy, 3.4, 3.4, wood1), p.elipse(cx, cy, 2.2, 2.2, wood4);
}

// Builds a house body standing on `chao` and returns a height on its roof. For telhado that is the
// ridge; for the flat roof it is 15 above the wall, and for the gable half the width, whatever
// rise empena worked out.
int corpo(Quadro& p, int x, int w, int chao, int h, Povo povo, Telhado t, int semente, Cobertura c) {
    const int beiral = chao - h;
    muro(p, x, beiral, w, h, muro_do_povo(povo), semente);
    if (povo == Povo::rerez) {
        // With a dome the terrace is shallower and has no teeth. The dome is painted after it and
        // stands 7 above the wall's edge, on the roof.
        terraco(p, x, w, beiral, t == Telhado::frente ? 12 : 15, t != Telhado::frente);
        if (t == Telhado::frente) cupula(p, x + w / 2, beiral - 7, w / 2 - 5, static_cast<int>(w * .42));
        return beiral - 15;
    }
    if (t == Telhado::lado) return telhado(p, x, w, beiral, povo, semente, c);
    empena(p, x + w / 2, w / 2, beiral, povo, semente, {0, 16, -1, c});
    return beiral - w / 2;
}

// A side wing: the same wall, but a flatter terrace or a shorter gable roof whose outer edges
// reach back only 5, so that it sits in front of the main body.
void ala(Quadro& p, int x, int w, int chao, int h, Povo povo, int semente, Cobertura c) {
    muro(p, x, chao - h, w, h, muro_do_povo(povo), semente);
    if (povo == Povo::rerez)
        terraco(p, x, w, chao - h, 9);
    else
        empena(p, x + w / 2, w / 2, chao - h, povo, semente, {0, 10, 5, c});
}

}  // namespace arte
