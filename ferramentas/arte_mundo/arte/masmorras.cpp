/*
 * Paints, for a dungeon id, one sheet of floor, wall, gate and liquid tiles, and, for a kind of
 * entrance, one frame of a 64 x 60 moving door. folha_da_masmorra asks the small painters for
 * single pictures and pastes them at fixed cells, so a tile moved there also moves for whoever
 * reads the sheet by row and column. The id steers the look by lookup: bare for the floor, with
 * _alto for the wall, with _nobre for the lord's floor, and through liquido for what flows. The
 * doors share nothing with the sheet; their motion comes from the frame number alone.
 */
#include "ferramentas/arte_mundo/arte/masmorras.h"

#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/catalogo.h"
#include "ferramentas/arte_mundo/arte/chao.h"
#include "ferramentas/arte_mundo/arte/folhas.h"
#include "ferramentas/arte_mundo/arte/moldes.h"
#include "ferramentas/arte_mundo/arte/pedras.h"

namespace arte {

namespace {

constexpr double PI = 3.141592653589793;

// Ids not named fall through to SEA, so a new dungeon gets water until it is listed. Row 5 and row
// 8 of the sheet both ask here, which keeps the current and the banks in one colour.
Escala liquido(std::string_view id) {
    if (id == "fole" || id == "colmeia") return EMBER;  // iron, and old honey
    if (id == "baile" || id == "escuridao") return VIOLET;
    return id == "naufragio" ? TEAL : SEA;
}

// Three strokes, at y 2, 7 and 12, run 4 points to the right with each frame. Both strokes wrap on
// TILE, so what leaves at the right edge comes in at the left and tiles laid side by side join.
// The two ends of a light stroke sit one point lower, which bends it into a flat arch.
Quadro correnteza(Escala t, int quadro) {
    Quadro p(TILE, TILE, t[3]);
    for (int k = 0; k < 3; ++k) {
        const int x = (k * 6 + quadro * 4) % TILE, y = 2 + k * 5;
        for (int q = 0; q < 5; ++q)
            p.ponto((x + q) % TILE, y + (q == 0 || q == 4), t[4]), p.ponto((x + q + 7) % TILE, y + 2, t[2]);
    }
    return p;
}

// The floor on which a dungeon's lord receives: carpet, planks, honeycomb, slabs.
Quadro piso_nobre(std::string_view id, int n) {
    // The suffix gives the lord's floor a base colour of its own; the light and the joint are then
    // derived from that base and not from the plain floor.
    const std::string nome = std::string(id) + "_nobre";
    const Cor base = cor_do_chao(nome), luz = base + 1, junta = mais_escura(base);
    Quadro p(TILE, TILE, base);
    if (id == "baile") {
        // The second, smaller diamond in the base colour hollows out the first, so only a lit ring
        // is left round the gold stud.
        p.poligono({{8, 2}, {14, 8}, {8, 14}, {2, 8}}, luz),
            p.poligono({{8, 5}, {11, 8}, {8, 11}, {5, 8}}, base);
        p.caixa(7, 7, 2, 2, gold4);
    } else if (id == "colmeia") {
        // The two lower cells start at 8 and -8, so each is cut by a side of the tile and goes on
        // in the neighbour. Just one of the three is lit: the upper when n % 3 is 0, the right one
        // at 1, the left one at 2. For x = -8 the remainder may be negative, which does no harm
        // because only zero is tested.
        for (auto [x, y] : {std::pair{0, 0}, {8, 8}, {-8, 8}})
            p.poligono({{x + 4., y + 0.},
                        {x + 12., y + 0.},
                        {x + 15., y + 4.},
                        {x + 12., y + 8.},
                        {x + 4., y + 8.},
                        {x + 1., y + 4.}},
                       (n + x) % 3 ? base : luz),
                p.linha(x + 4, y, x + 12, y, junta), p.linha(x + 12, y, x + 15, y + 4, junta),
                p.linha(x + 15, y + 4, x + 12, y + 8, junta), p.linha(x + 4, y, x + 1, y + 4, junta),
                p.linha(x + 1, y + 4, x + 4, y + 8, junta);
    } else if (id == "moinho" || id == "naufragio") {
        // Four planks, each 4 high, with a light top and a dark bottom line. The butt joint shifts
        // by 7 from plank to plank and by 5 from tile to tile: for n = 1 the joints stand at x 5,
        // 12, 3 and 10.
        for (int k = 0; k < 4; ++k)
            p.caixa(0, k * 4, TILE, 1, luz), p.caixa(0, k * 4 + 3, TILE, 1, junta),
                p.caixa((k * 7 + n * 5) % 16, k * 4, 1, 4, junta);
    } else {
        // Cuts cell n out of one large pavement, row by row, so that neighbouring numbers fit
        // together. The second remainder brings n back to the first row once the pavement is used
        // up.
        const int x = n % CALCADA_TILES * TILE, y = n / CALCADA_TILES % CALCADA_TILES * TILE;
        return calcada(base, luz, junta, false).recorte(x, y, TILE, TILE);
    }
    return p;
}

// Plain floor that ends at what flows, with a lit lip and a dark foot.
Quadro margem(std::string_view id, int caso, int variante) {
    // Works on the finished border tile: points that are still nada there are what the liquid will
    // show through, and the foot is painted into them.
    Quadro p = tile_borda(id, caso, variante);
    const Cor pe = mais_escura(mais_escura(cor_do_chao(id)));
    // Each column is searched from the bottom up for the first floor point with nada below it. If
    // the floor ends at y 9, the foot takes y 10, 11 and 12; a column without such an edge stays
    // as it is.
    for (int x = 0; x < TILE; ++x)
        for (int y = TILE - 1; y > 0; --y)
            if (p.em(x, y) == nada && p.em(x, y - 1) != nada) {
                for (int k = 0; k < 3; ++k)
                    if (p.em(x, y + k) == nada) p.ponto(x, y + k, pe);
                // Only the lowest edge of a column gets a foot; without the break, edges higher up
                // would get one too.
                break;
            }
    return p;
}

// Two tiles: bars between the pillars of the wall; open, only their stumps are left.
Quadro portao(Quadro chao, bool aberto) {
    Quadro p(2 * TILE, TILE);
    p.colar(chao, 0, 0), p.colar(chao, TILE, 0);
    p.caixa(0, 0, 2 * TILE, 2, ink3), p.caixa(0, 0, 2 * TILE, 1, ink5);
    // Bars stand every 5 points from x = 2. Open and closed differ only in length: a stump of 5
    // points or the whole height, with the dark end moved to match.
    for (int x = 2; x < 2 * TILE; x += 5)
        p.caixa(x, 0, 2, aberto ? 5 : TILE, ink4), p.caixa(x, 0, 1, aberto ? 4 : TILE, ink6),
            p.caixa(x, aberto ? 4 : TILE - 1, 2, 1, ink1);
    // The crossbar and the lock come after the bars so that they lie over them.
    if (!aberto)
        p.caixa(0, 8, 2 * TILE, 2, ink3), p.caixa(0, 8, 2 * TILE, 1, ink5), p.caixa(13, 6, 6, 6, gold3),
            p.caixa(13, 6, 6, 1, gold5), p.caixa(15, 8, 2, 3, ink0);
    return p;
}

// The light is painted first, then the pillars and the arch over its edges. A frame shifts the
// rings by PI / 3, so six frames make one full turn and the loop closes; another number of frames
// needs another step.
Quadro portal_de_luz(int quadro) {
    Quadro p(64, 60);
    p.elipse(31.5, 55, 28, 4, stone1), p.elipse(31.5, 53.5, 28, 4, stone4);
    for (int y = 8; y < 54; ++y) {
        // Above y 24 the opening narrows as an arch: at y 8 the root is about .34 and the half
        // width 5. The 290 must stay above the square of the largest 24 - y, now 256, or the root
        // gets a negative argument.
        const int meia = y < 24 ? static_cast<int>(15 * std::sqrt(1 - (24. - y) * (24. - y) / 290)) : 15;
        for (int x = -meia; x <= meia; ++x) {
            // Rings of light that run inwards, brightest in the middle.
            const double r = std::hypot(x * 1.25, (y - 32) * .72), anel = std::sin(r * .62 + quadro * PI / 3);
            // The first test that holds wins: gold rim, white core, gold crests, then the two
            // embers. Within radius 11 the crest starts at -.1 instead of .45, so the gold bands
            // are broader near the core.
            p.ponto(32 + x, y,
                    std::abs(x) > meia - 2        ? gold5
                    : r < 4.5 + anel              ? snow5
                    : anel > (r < 11 ? -.1 : .45) ? gold5
                    : anel > -.6                  ? ember5
                                                  : ember4);
        }
    }
    for (int s : {0, 1}) {
        const int x = s ? 48 : 8;
        p.caixa(x, 22, 9, 33, stone4), p.caixa(x, 22, 2, 33, stone6), p.caixa(x + 7, 22, 2, 33, stone2),
            p.caixa(x - 1, 20, 11, 3, stone5), p.caixa(x - 1, 52, 11, 3, stone5),
            p.caixa(x - 1, 54, 11, 1, stone1);
        // Halving the frame holds each rune for two frames, and s puts the right pillar one rune
        // ahead: in frame 2 the left shows RUNA[1] and the right RUNA[2].
        p.estampar(RUNA[(quadro / 2 + s) % 4], {{'a', gold4}}, x + 3, 30);
    }
    // The angle runs from PI to 2 * PI, from the left foot over the top, which is at (32, 6) for k
    // = 20, to the right foot. Steps below 18 are lighter, and each seventh is dark like a joint.
    for (int k = 0; k <= 40; ++k) {  // the arch
        const double a = PI + PI * k / 40;
        const int x = 32 + static_cast<int>(std::cos(a) * 19), y = 24 + static_cast<int>(std::sin(a) * 18);
        p.caixa(x - 2, y - 2, 5, 5,
                k % 7 == 0 ? stone2
                : k < 18   ? stone5
                           : stone4),
            p.ponto(x - 2, y - 2, stone6);
    }
    // Sparks climb 7 and drift 2 points a frame, and the remainders bring them back into the
    // opening: spark 1 goes from (33, 33) to (35, 26).
    for (int k = 0; k < 5; ++k)
        p.caixa(20 + (k * 13 + quadro * 2) % 26, 50 - (k * 17 + quadro * 7) % 44, 1, 2, snow5);
    p.brilhos.push_back({32, 32, 26});
    return p;
}

// Built row by row from the foot up: k grows from 0 to almost 1, the half width from 3 to about
// 27, and the middle sways by up to 3 points, which still fits into the 64 columns.
Quadro rodamoinho(int quadro) {
    Quadro p(64, 60);
    p.elipse(31.5, 55, 12, 3, snow1);
    for (int y = 54; y > 2; --y) {
        const double k = (54. - y) / 52, meia = 3 + 25 * std::pow(k, 1.2),
                     cx = 32 + std::sin(k * 5 + quadro * PI / 3) * 3;
        for (int x = static_cast<int>(-meia); x <= static_cast<int>(meia); ++x) {
            // A frame moves the bands by 4 / 3, so six frames move them by 8, two whole periods,
            // and the loop closes. The 40 keeps the argument above zero, since fmod would
            // otherwise give negative bands.
            const double u = x / meia, faixa = std::fmod(y * .5 + u * 2.4 + quadro * 4. / 6 * 2 + 40, 4);
            if (faixa > 2.6) continue;
            // The middle of a row is set 2 points lower than its ends, so that the bands bulge
            // towards the viewer.
            p.ponto(static_cast<int>(cx) + x, y + static_cast<int>(2.5 * (1 - u * u)),
                    faixa < .6    ? snow5
                    : faixa < 1.6 ? snow4
                    : u > .3      ? snow2
                                  : snow3);
        }
    }
    // Sheets with a higher k fly higher and further out: the first circles 8 points from the axis
    // near y 48, the last about 25 points near y 12.
    for (int k = 0; k < 7; ++k) {  // sheets of paper
        const double a = k * 2 * PI / 7 + quadro * PI / 9, h = k / 7.;
        const int x = 32 + static_cast<int>(std::cos(a) * (8 + 20 * h)),
                  y = 48 - static_cast<int>(42 * h) + static_cast<int>(std::sin(a) * 3);
        p.caixa(x, y, 5, 4, sand5), p.caixa(x + 1, y + 1, 3, 1, sand2), p.caixa(x, y + 3, 5, 1, sand3);
    }
    return p;
}

Quadro sorvedouro(int quadro) {
    Quadro p(64, 60);
    for (int y = 14; y < 60; ++y)
        for (int x = 0; x < 64; ++x) {
            const double u = (x - 31.5) / 31, v = (y - 37) / 22., r = std::sqrt(u * u + v * v);
            if (r > 1) continue;
            // The whole number 3 makes three arms and lets them meet where atan2 jumps from PI to
            // -PI. The logarithm winds them, .08 keeps it finite towards the middle, and 12 keeps
            // the argument of fmod positive. Six frames advance the arms by one whole period.
            const double braco =
                std::fmod(std::atan2(v, u) / (2 * PI) * 3 + std::log(r + .08) * 1.5 + quadro / 6. + 12, 1);
            // The water is darker towards the middle. The highest step is 3 because the arms also
            // read SEA[fundo + 1].
            const int fundo = r < .16 ? 0 : r < .34 ? 1 : r < .62 ? 2 : 3;
            p.ponto(x, y,
                    r > .93       ? (braco < .5 ? sea5 : sea4)
                    : braco < .14 ? sea6
                    : braco < .34 ? SEA[fundo + 1]
                                  : SEA[fundo]);
        }
    return p;
}

}  // namespace

// The views point at string literals and the list is built once, so callers may keep both the
// reference and the ids.
const std::vector<std::string_view>& masmorras() {
    static const std::vector<std::string_view> ids = {"moinho",    "salina",   "colmeia",  "fole",
                                                      "naufragio", "vendaval", "cartorio", "baile",
                                                      "escuridao", "prova"};
    return ids;
}

Quadro folha_da_masmorra(std::string_view id) {
    constexpr int LAJEADO = 9, CELULAS = CALCADA_TILES * CALCADA_TILES;  // first row of its old flagstones
    // Three rows hold the flagstones, whole ones first and worn ones after them: with 14 cells a
    // row, 2 * CELULAS may not exceed 42.
    Quadro p(COLUNAS * TILE, (LAJEADO + 3) * TILE);
    const std::string alto = std::string(id) + "_alto";
    auto por = [&](const Quadro& q, int coluna, int linha) { p.colar(q, coluna * TILE, linha * TILE); };
    // Bare three times out of five, so that a floor laid by chance is calm.
    constexpr std::array<int, COLUNAS> MARCAS = {0, 0, 0, 0, 1, 2, 3, 4, 5, 6, 12, 16, 17, 18};
    for (int n = 0; n < COLUNAS; ++n) por(tile_chao(id, MARCAS[n]), n, 0);
    for (int v = 0; v < 2; ++v)
        for (int i = 0; i < COLUNAS; ++i) {
            const Falesia f = tile_falesia(alto, CASOS[i], v);
            por(f.alto, i, 1 + v * 2), por(f.pe, i, 2 + v * 2);
        }
    for (int n = 0; n < 3; ++n) por(tile_chao(alto, n * 3), n, 5);
    for (int n = 0; n < 4; ++n) por(correnteza(liquido(id), n), 3 + n, 5);
    const Quadro chao = tile_chao(id, 0);
    por(portao(chao, false), 7, 5), por(portao(chao, true), 9, 5);
    por(chao, 11, 5), por(pedra(4, 12, 9).recorte(0, 0, 14, 11), 11, 5);
    por(escada(TILE, TILE), 12, 5);
    // The bars go over the dark ground first and the two crosspieces last, so that they run
    // unbroken across the bars.
    Quadro grelha(TILE, TILE, ink0);
    for (int k = 1; k < TILE; k += 4) grelha.caixa(k, 0, 2, TILE, ink4), grelha.caixa(k, 0, 1, TILE, ink5);
    grelha.caixa(0, 0, TILE, 1, ink3), grelha.caixa(0, TILE - 2, TILE, 2, ink3);
    por(grelha, 13, 5);
    const Cor cor = cor_do_chao(id);
    for (const bool gasto : {false, true}) {
        const Quadro lajes = calcada(cor, mais_clara(cor), mais_escura(cor), gasto);
        for (int n = 0; n < CELULAS; ++n) {
            // The worn set follows the whole one without starting a new row: cell 17 lands in
            // column 3 of row 10.
            const int onde = n + gasto * CELULAS;
            por(lajes.recorte(n % CALCADA_TILES * TILE, n / CALCADA_TILES * TILE, TILE, TILE), onde % COLUNAS,
                LAJEADO + onde / COLUNAS);
        }
    }
    const std::string nobre = std::string(id) + "_nobre";
    for (int i = 0; i < COLUNAS; ++i) {
        por(tile_borda(nobre, CASOS[i], i % 3), i, 6);
        por(piso_nobre(id, i), i, 7);
        Quadro beira(TILE, TILE, liquido(id)[3]);
        // Strokes are scattered by the column alone: cell 1 has them at x 5, 0 and 7. The bank is
        // pasted after them, as the floor has to cover the liquid.
        for (int k = 0; k < 3; ++k) beira.caixa((i * 5 + k * 7) % 12, 3 + k * 5, 4, 1, liquido(id)[4]);
        beira.colar(margem(id, CASOS[i], i % 3), 0, 0);
        por(beira, i, 8);
    }
    return p;
}

// The default also serves Entrada::luz. Frames are meant to run from 0 to QUADROS_DA_ENTRADA - 1,
// the span over which the painters' main movement closes.
Quadro entrada_da_masmorra(Entrada tipo, int quadro) {
    switch (tipo) {
        case Entrada::vento:
            return rodamoinho(quadro);
        case Entrada::mar:
            return sorvedouro(quadro);
        default:
            return portal_de_luz(quadro);
    }
}

}  // namespace arte
