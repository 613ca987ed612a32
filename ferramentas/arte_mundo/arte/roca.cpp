/*
 * Paints the farm's pictures pixel by pixel: tilled soil, fences, gates, scarecrows, sheds, crops,
 * fruit trees and building timber. Small painters return one Quadro per state or animation step,
 * and a strip helper sets such steps side by side as frames. Crops and fruit trees are rows in two
 * static tables, so one painter serves a whole table and the phase number decides how the plant
 * looks. Two lists lead out of here: receitas_da_roca adds field rows and scarecrows to the
 * world's recipes, and pecas_da_roca pairs names with functions that paint on demand. Those
 * functions keep references into the tables, which therefore have to stay alive and unchanged.
 */
#include "ferramentas/arte_mundo/arte/roca.h"

#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/chao.h"
#include "ferramentas/arte_mundo/arte/coisas.h"
#include "ferramentas/arte_mundo/arte/moldes.h"
#include "ferramentas/arte_mundo/arte/plantas.h"
#include "ferramentas/arte_mundo/arte/receitas.h"

namespace arte {

namespace {

// Pictures of the same size side by side.
Quadro tira(int quadros, const std::function<Quadro(int)>& f) {
    // The first picture sets the frame size for the whole strip, so f has to return the same size
    // for every k. It is called twice for k = 0, which is harmless as long as f paints the same
    // picture for the same number.
    const Quadro primeiro = f(0);
    Quadro p(primeiro.largura() * quadros, primeiro.altura());
    for (int k = 0; k < quadros; ++k) p.colar(f(k), k * primeiro.largura(), 0);
    return p;
}

// ---------------------------------------------------------------- soil, fences, gates

// Two furrows a tile, in colours that lie close together: from afar a field is brown, not a roof or a floor. The
// first half of them are clods alone; in the others something lies or grows that nobody sowed.
constexpr int TERRAS = 8;
// Wet and dry soil share one drawing and differ by one step in each of their three colours. Frame
// n of the dry strip therefore matches frame n of the wet one, clod for clod.
Quadro terra_arada(bool molhada, int n) {
    const Cor terra = molhada ? skinB1 : skinB2, sulco = molhada ? wood1 : wood2,
              crista = molhada ? wood2 : wood3;
    Quadro p(TILE, TILE, terra);
    for (const int y : {0, 8}) {
        // Shifts the clods sideways so that neither the two furrows nor the variants line up. For
        // n = 2 the lower furrow gets d = 5 + 6 = 11, and with a TILE of 16 the clod at x = 9
        // wraps round to column 4. The modulo keeps the pattern inside the tile.
        const int d = (y ? 5 : 0) + n * 3;
        p.caixa(0, y, TILE, 1, sulco);
        for (const int x : {2, 3, 4, 9, 10, 13}) p.ponto((x + d) % TILE, y + 1, sulco);
        for (const int x : {0, 1, 2, 3, 6, 7, 8, 9, 10, 13, 14}) p.ponto((x + d) % TILE, y + 3, crista);
        for (const int x : {1, 8}) p.ponto((x + d) % TILE, y + 4, crista);
        p.ponto((5 + d) % TILE, y + 5, sulco), p.ponto((11 + d) % TILE, y + 6, crista);
    }
    // Variant 4 has two weeds, at (3, 4) and (10, 11). Variant 5 has a single one at (9, 5), which
    // both rounds of the loop paint on the same spot.
    if (n == 4 || n == 5)  // weeds
        for (const int k : {0, 1}) {
            const int x = n == 4 ? 3 + k * 7 : 9, y = n == 4 ? 4 + k * 7 : 5;
            p.caixa(x, y, 1, 3, grass3), p.ponto(x - 1, y, grass4), p.ponto(x + 1, y + 1, grass4),
                p.ponto(x, y + 3, sulco);
        }
    if (n == 6) p.caixa(9, 4, 3, 2, stone3), p.caixa(9, 4, 2, 1, stone4), p.caixa(9, 6, 3, 1, sulco);
    if (n == 7)
        p.caixa(3, 5, 4, 1, gold2), p.caixa(6, 6, 3, 1, gold2), p.caixa(10, 12, 4, 1, gold2);  // old straw
    return p;
}

// Draws one side of a fence into the tile whose top left corner is (x, y). The sides are 'c' top,
// 'b' bottom and 'e' left; any other letter counts as right. The post stands at the left or upper
// end of the rails, so in a longer run the next tile brings the next post.
void cerca_no_lado(Quadro& p, int x, int y, char lado) {
    auto estaca = [&](int ex, int ey) {
        p.caixa(x + ex, y + ey, 4, 9, wood4), p.caixa(x + ex, y + ey, 1, 9, wood5),
            p.caixa(x + ex + 3, y + ey, 1, 9, wood2), p.caixa(x + ex, y + ey, 3, 1, wood6),
            p.caixa(x + ex, y + ey + 9, 4, 1, wood1);
    };
    if (lado == 'c' || lado == 'b') {
        // The bottom fence is the top one moved down by 6, which puts the foot of its post on row
        // 15.
        const int t = lado == 'c' ? 0 : 6;
        for (int r : {2, 6})
            p.caixa(x, y + t + r, TILE, 2, wood4), p.caixa(x, y + t + r, TILE, 1, wood5),
                p.caixa(x, y + t + r + 2, TILE, 1, wood2);
        // The post comes after the rails because it has to cover their ends.
        estaca(0, t);
    } else {
        const int e = lado == 'e' ? 0 : 12;
        p.caixa(x + e + 1, y, 1, TILE, wood4), p.caixa(x + e + 2, y, 1, TILE, wood2);
        estaca(e, 0);
    }
}

// Which side of the tile the fence runs on: top, bottom, left, right, their four corners, then a post in each
// corner.
Quadro folha_de_cercas() {
    // One string is one frame, and each of its characters adds a piece to it. In the corner frames
    // the upright side comes second, so that its rail and post lie over the level rails. The order
    // of the strings is the order of frames in the sheet.
    constexpr std::array<std::string_view, 12> CELULAS = {"c",  "b",  "e", "d", "ce", "cd",
                                                          "be", "bd", "1", "2", "3",  "4"};
    Quadro p(12 * TILE, TILE);
    for (int k = 0; k < 12; ++k)
        for (const char lado : CELULAS[k]) {
            // Letters follow the digits in the character set, so this test parts the sides from
            // the lone posts '1' to '4'.
            if (lado > '4') {
                cerca_no_lado(p, k * TILE, 0, lado);
                continue;
            }
            // The digits count the corners row by row: 2 and 4 are on the right, 3 and 4 at the
            // bottom. '3', for example, gives x offset 0 and y = 6.
            const int x = k * TILE + (lado == '2' || lado == '4' ? 12 : 0), y = lado > '2' ? 6 : 0;
            p.caixa(x, y, 4, 9, wood4), p.caixa(x, y, 1, 9, wood5), p.caixa(x + 3, y, 1, 9, wood2),
                p.caixa(x, y, 3, 1, wood6), p.caixa(x, y + 9, 4, 1, wood1);
        }
    return p;
}

// Two leaves that swing open in four steps.
Quadro portao_deitado(int passo) {
    Quadro p(2 * TILE, TILE);
    for (int x : {0, 28})
        p.caixa(x, 1, 4, 13, wood4), p.caixa(x, 1, 1, 13, wood6), p.caixa(x + 3, 1, 1, 13, wood2),
            p.caixa(x, 0, 4, 1, wood5), p.caixa(x, 14, 4, 1, wood1);
    // Width of one leaf at each step. `passo` has to be 0 to 3, since it indexes the arrays
    // directly. Closed, the left leaf fills columns 4 to 15 and the right one 16 to 27, so they
    // meet in the middle; at step 1 a gap of 6 columns lies between them.
    const int folha = std::array{12, 9, 5, 2}[passo];
    for (int lado : {0, 1}) {
        // Each leaf hangs on its outer post, so the right one must start further right as it
        // narrows. `desce` lowers the leaves by up to two rows while they swing.
        const int x = lado ? 28 - folha : 4, desce = std::array{0, 1, 2, 2}[passo];
        for (int r : {3, 8})
            p.caixa(x, r + desce, folha, 2, wood5), p.caixa(x, r + desce + 2, folha, 1, wood3);
        // The upright bar sits on the free end of the leaf, the one turned to the middle. The
        // slanting brace follows only when the gate is closed.
        p.caixa(lado ? x : x + folha - 2, 2 + desce, 2, 11, wood4);
        if (passo == 0) p.linha(x, 10, x + folha - 1, 4, wood4);
    }
    return p;
}

// The gate in a fence that runs up and down the picture, with posts at the top and bottom of two
// tiles. A closed leaf is seen edge on as a narrow strip; as it opens, the strip shrinks by
// `folha` while the rails grow sideways by `abre`.
Quadro portao_em_pe(int passo, bool esquerda) {
    Quadro p(TILE, 2 * TILE);
    const int e = esquerda ? 0 : 12;
    for (int y : {0, 22})
        p.caixa(e, y, 4, 9, wood4), p.caixa(e, y, 1, 9, wood6), p.caixa(e + 3, y, 1, 9, wood2),
            p.caixa(e, y + 9, 4, 1, wood1);
    const int folha = std::array{7, 5, 3, 1}[passo], abre = std::array{0, 4, 8, 11}[passo];
    for (int lado : {0, 1}) {
        // The upper leaf starts at row 9 and the lower one ends at row 21. Closed, with 7 rows
        // each, they cover 9 to 15 and 15 to 21 and meet on row 15.
        const int y = lado ? 22 - folha : 9;
        if (passo < 3) p.caixa(e + 1, y, 2, folha, wood5), p.caixa(e + 2, y, 1, folha, wood3);
        // The left gate opens to the right from column 4, the right gate to the left with its
        // rails ending at column 11. At step 1 the latter starts at 12 - 4 = 8.
        const int x = esquerda ? 4 : 12 - abre, hy = lado ? 21 : 8;
        for (int r : {0, 4})
            if (abre) p.caixa(x, hy + r, abre, 2, wood5), p.caixa(x, hy + r + 2, abre, 1, wood3);
    }
    return p;
}

// ---------------------------------------------------------------- people of straw, sheds, water

Quadro espantalho(int tipo, int passo) {
    // `tipo` is 0 to 2 and picks shirt, face and hat; `passo` picks the sway. Pole, crossbeam,
    // sleeves and hands stand still, while trunk, head and hat move by `dx`, one pixel to either
    // side.
    Quadro p(21, 25);
    const int dx = std::array{0, 1, 0, -1}[passo % 4];
    const Escala camisa = std::array<Escala, 3>{ROSE, SEA, VIOLET}[tipo];
    p.caixa(10, 8, 2, 16, wood3), p.caixa(10, 8, 1, 16, wood4), p.caixa(2, 11, 17, 2, wood4);
    p.caixa(6 + dx, 10, 9, 8, camisa[3]), p.caixa(6 + dx, 10, 3, 8, camisa[4]),
        p.caixa(13 + dx, 10, 2, 8, camisa[2]), p.caixa(6 + dx, 17, 9, 1, camisa[1]);
    p.caixa(2, 10, 5, 4, camisa[3]), p.caixa(14, 10, 5, 4, camisa[2]);
    for (int k : {0, 19}) p.caixa(k, 11, 2, 3, gold4), p.ponto(k, 14 + passo % 2, gold3);
    // The straw fringe below the shirt hangs unevenly: k = 6, 8, 10 gives lengths 2, 4, 3.
    for (int k = 6; k < 15; k += 2) p.caixa(k + dx, 18, 1, 2 + k % 3, gold3);
    const Cor cara = tipo == 1 ? ember3 : gold4;
    // Adding 1 to a colour gives the next step of the same scale, because the colours of a scale
    // are numbered in a row. It works here since neither base colour is the last of its scale.
    p.caixa(7 + dx, 3, 7, 7, cara), p.caixa(7 + dx, 3, 2, 6, cara + 1), p.caixa(8 + dx, 5, 1, 2, wood0),
        p.caixa(12 + dx, 5, 1, 2, wood0), p.caixa(9 + dx, 8, 3, 1, wood1);
    const Escala chapeu = tipo == 2 ? INK : WOOD;
    p.caixa(4 + dx, 3, 13, 1, chapeu[2]), p.caixa(7 + dx, 0, 7, 3, chapeu[3]),
        p.caixa(7 + dx, 0, 2, 3, chapeu[4]), p.caixa(7 + dx, 2, 7, 1, tipo ? gold3 : rose3);
    return p;
}

Quadro placa_da_roca() {
    Quadro p(21, 25);
    poste(p, 9, 9, 15);
    p.caixa(1, 2, 19, 10, wood4), p.caixa(1, 2, 19, 1, wood6), p.caixa(1, 11, 19, 1, wood2),
        p.caixa(19, 3, 1, 8, wood3);
    // A green plant beside two short strokes that stand for writing.
    p.caixa(5, 5, 2, 4, grass4), p.caixa(4, 4, 4, 2, grass5), p.caixa(10, 5, 7, 1, wood2),
        p.caixa(10, 8, 5, 1, wood2);
    return p;
}

Quadro galinheiro() {
    Quadro p(44, 42);
    for (int k : {5, 36}) p.caixa(k, 30, 3, 9, wood2);
    p.caixa(4, 16, 36, 16, wood4);
    for (int y = 19; y < 32; y += 4) p.caixa(4, y, 36, 1, wood3);
    p.caixa(4, 16, 2, 16, wood5), p.caixa(37, 16, 3, 16, wood3), p.caixa(4, 31, 36, 2, wood2);
    // The straw is painted through a mask in the shape of the roof, after the walls, so that it
    // overlaps their upper edge. Ridge and eaves go on top of the straw.
    Mascara m = p.mascara_vazia();
    m.poligono({{7, 3}, {36, 3}, {42, 17}, {1, 17}});
    palha(p, m, 0, 3, 1);
    p.caixa(1, 17, 42, 1, gold1), p.caixa(7, 2, 30, 2, gold4);
    p.caixa(9, 21, 8, 11, wood0), p.caixa(8, 20, 10, 1, wood5), p.caixa(25, 22, 9, 6, wood1),
        p.caixa(24, 28, 11, 1, wood5), p.caixa(29, 22, 1, 6, wood4);
    p.caixa(27, 24, 3, 3, sand5), p.ponto(27, 23, rose3), p.ponto(26, 25, gold4);  // somebody sits there
    // Eight rungs slant down to the left, one column for every two rows: the first starts at
    // column 10, the last at 7.
    for (int k = 0; k < 8; ++k) p.caixa(10 - k / 2, 32 + k, 7, 1, k % 2 ? wood5 : wood3);  // the ladder
    // The foot point is the middle of the width and the last row of the stilts. The ladder reaches
    // one row below it.
    p.pe = {22, 38};
    return p;
}

Quadro abrigo() {
    Quadro p(60, 46);
    // Painted from back to front: dark inside, straw and trough, then the posts, then the roof.
    // Moving the posts forward in this order would let the straw cover the middle one.
    p.caixa(5, 18, 50, 25, wood1), p.caixa(8, 37, 44, 5, gold2), p.caixa(10, 35, 18, 4, gold3),
        p.caixa(12, 34, 9, 2, gold4);
    p.caixa(34, 34, 14, 6, wood3), p.caixa(34, 34, 14, 1, wood5),
        p.caixa(36, 34, 10, 2, sea4);  // straw and a trough
    for (int k : {3, 28, 54}) poste(p, k, 17, 27);
    Mascara m = p.mascara_vazia();
    m.poligono({{7, 2}, {52, 2}, {59, 19}, {0, 19}});
    palha(p, m, 0, 2, 3);
    p.caixa(0, 19, 60, 1, gold1), p.caixa(7, 1, 46, 2, gold4);
    p.pe = {30, 43};
    return p;
}

Quadro tanque(int passo) {
    Quadro p(32, 32);
    p.elipse(15.5, 17, 15.5, 12.5, stone2), p.elipse(15.5, 15.5, 15.5, 12.5, stone4),
        p.elipse(15.5, 16.5, 13, 10, sea2), p.elipse(15.5, 17.5, 12.5, 9, sea3);
    // Fourteen stones spread evenly round the rim, 6.2832 being a full turn. The casts cut towards
    // zero and so pull points inwards: k = 1 gives 12.6 and 4.8, hence the point (27, 19).
    for (int k = 0; k < 14; ++k) {
        const double a = k * 6.2832 / 14;
        p.ponto(15 + static_cast<int>(std::cos(a) * 14), 15 + static_cast<int>(std::sin(a) * 11), stone3);
    }
    // Two glints drift a pixel a step in opposite directions while the third bobs up and down, so
    // the water seems to move although the basin stays the same.
    p.caixa(9 + passo, 15, 7, 1, sea5), p.caixa(16 - passo, 20, 6, 1, sea4),
        p.caixa(19, 12 + passo % 2, 4, 1, sea5);
    return p;
}

Quadro gota() {
    Quadro p(8, 10);
    p.estampar(R"(
...ba...
...ba...
..bbca..
..bcca..
.bbccca.
.bdccca.
.bdccca.
..bccca.
...aaa..
)",
               {{'a', sea1}, {'b', sea4}, {'c', sea3}, {'d', sea6}}, 0, 0);
    return p;
}

// Sails of the farm's mill: they turn over the tower that stands there.
Quadro pas(int passo) {
    Quadro p(72, 72);
    // The hub lies in the centre of the square picture, so the sails turn on the spot from frame
    // to frame.
    pas_de_moinho(p, 36, 36, SAND, passo);
    return p;
}

// ---------------------------------------------------------------- crops

struct Cultura {
    // Goes into the recipe family and the file names of the pieces, so changing it renames the
    // pictures.
    std::string_view nome;
    Molde madura;  // the ripe plant, at most 16 x 16; upper-case letters are what is harvested
    Chave cores;
    // A letter set to `nada` here is a part that cannot be seen before harvest. plantado reads
    // this to tell how deep the crop sits.
    Chave verde;  // the same letters while nothing is ripe
    // Colours the two youngest phases, which have shapes common to all crops; the later ones take
    // theirs from the keys above.
    Escala folha;
};

// Built on the first call and then shared. Recipes and pieces hold references to the entries, so
// the vector must not grow, shrink or be copied for them.
const std::vector<Cultura>& culturas() {
    constexpr Cor n = nada;
    static const std::vector<Cultura> todas = {
        {"CENOURA",
         R"(
...b....b..b....
.b.bb.cbb.cb..b.
..bcb.bcb.bb.bb.
...bbcbbbcbbbb..
....bbabbabbb...
.....bbabbab....
......aaaaa.....
.....ZXXXXYY....
......XXXYY.....
.......XYY......
........Y.......
)",
         {{'a', grass3}, {'b', grass4}, {'c', grass6}, {'X', ember3}, {'Y', ember2}, {'Z', ember4}},
         {{'a', grass3}, {'b', grass4}, {'c', grass5}, {'X', n}, {'Y', n}, {'Z', n}},
         GRASS},
        {"MILHO",
         R"(
.......ee.......
......eedd......
...b...db...b...
...bb..db..bb...
....bb.dbXZb....
.....bbdbXXZ....
.XZ...bdbXYX....
.XXZ..cdbXYb....
..XYb.cdbbb.....
..bXYbcdb...bb..
...bbbcdb..bb...
.bb..bcdb.bb....
..bb..cdbbb.....
...bbbcdbb......
......cda.......
.....aadaa......
)",
         {{'a', grass2},
          {'b', grass4},
          {'c', grass5},
          {'d', grass3},
          {'e', gold4},
          {'X', gold4},
          {'Y', gold3},
          {'Z', gold5}},
         {{'a', grass2},
          {'b', grass4},
          {'c', grass5},
          {'d', grass3},
          {'e', grass5},
          {'X', grass4},
          {'Y', grass3},
          {'Z', grass5}},
         GRASS},
        {"MANDIOCA",
         R"(
..b..b....b..b..
.bcb.bcb.bcbbb..
..bbbbb.bbcbb.b.
bbb.bcbbbb.bbbbb
.bcbbabbabbbcb..
..b..da.ad.b....
.....da.ad......
......aaa.......
.....XXZXX......
...XXXZXXXYY....
..XXZX.XXYXXY...
.XXYY..XY..XYY..
.YY....Y....YY..
)",
         {{'a', grass2},
          {'b', grass3},
          {'c', grass5},
          {'d', skinA2},
          {'X', skinB3},
          {'Y', skinB2},
          {'Z', skinB5}},
         {{'a', grass2}, {'b', grass3}, {'c', grass5}, {'d', skinA2}, {'X', n}, {'Y', n}, {'Z', n}},
         GRASS},
        {"ALGODAO",
         R"(
....ZX...ZX.....
...ZXXY.ZXXY....
.ZX.XY.b.XY.ZX..
ZXXYb.bcb.bZXXY.
.XY.bbbbbbb.XY..
..b.bcabbab.b...
..bbbbZXbbbbb...
...baZXXYabZX...
..bbb.XY.bZXXY..
...b.bab.b.XY...
......da........
......da........
.....adaa.......
)",
         {{'a', grass2},
          {'b', grass3},
          {'c', grass5},
          {'d', wood3},
          {'X', snow4},
          {'Y', snow3},
          {'Z', snow5}},
         {{'a', grass2},
          {'b', grass3},
          {'c', grass5},
          {'d', wood3},
          {'X', grass4},
          {'Y', grass3},
          {'Z', grass5}},
         GRASS},
        {"ABOBORA",
         R"(
.bb......bb.....
bcbb.bb.bcbb....
.bbbabbabbb.....
...aab.aa..bb...
.....dd...bcbb..
...ZXXdXYY.bb...
..ZXXYXXXYYa....
.ZXXYXXXYXYY....
.XXXYXXXYXYW....
.XXXYXXXYXYW....
..XXYXXXYYW.....
...WWWWWWW......
)",
         {{'a', grass2},
          {'b', grass3},
          {'c', grass5},
          {'d', grass2},
          {'X', ember3},
          {'Y', ember2},
          {'Z', ember5},
          {'W', ember1}},
         {{'a', grass2}, {'b', grass3}, {'c', grass5}, {'d', n}, {'X', n}, {'Y', n}, {'Z', n}, {'W', n}},
         GRASS},
        {"CAFE",
         R"(
.....bccb.......
...bccbbbb......
..bbbXbbbccb....
.bccbbaXbbbbb...
.bbbXabbbXbbb...
bbXbbbccbbabXb..
bbbacbbbbXbbbb..
.bXbbbabbbbcbb..
..bbbXbabbXbb...
...abbbabbba....
.....aadaa......
......dd........
......dd........
.....addaa......
)",
         {{'a', grass1}, {'b', grass2}, {'c', grass4}, {'d', wood2}, {'X', rose3}},
         {{'a', grass1}, {'b', grass2}, {'c', grass4}, {'d', wood2}, {'X', grass3}},
         GRASS},
        {"REPOLHO",
         R"(
.....ZZXX.......
..ZZXXXXXXY.....
.ZXXZZXXXYXY....
ZXXZXXXYXXXXY...
XXZXXZXXYXXYY...
XXXXZXXXXYXYY...
bXYXXXXYYXYYb...
bbXYYXXYYYYbb...
.bbbXYYYYbbb....
..abbbbbbba.....
....aaaaa.......
)",
         {{'a', teal1}, {'b', teal3}, {'X', snow4}, {'Y', snow3}, {'Z', snow5}},
         {{'a', teal1}, {'b', teal3}, {'X', teal4}, {'Y', teal3}, {'Z', teal5}},
         TEAL},
        {"BETERRABA",
         R"(
..b...b...b.....
.bcb.bcb.bcb....
.bdb.bdb.bdb....
..bdbbdbbdb.....
...bdbdbdb......
....bdddb.......
.....ddd........
...ZXXXXYY......
..ZXXXXXXYY.....
..XXXXXXYYY.....
...XXXYYYY......
.....YYY........
......Y.........
)",
         {{'b', teal2}, {'c', teal4}, {'d', violet3}, {'X', violet2}, {'Y', violet1}, {'Z', violet4}},
         {{'b', teal2}, {'c', teal4}, {'d', violet3}, {'X', n}, {'Y', n}, {'Z', n}},
         TEAL},
        {"PIMENTA",
         R"(
.....bb.........
...bbccbb.......
..bbcbbbbbb.....
.bbbXbbccbXb....
.bXbXZbbbbXZb...
bbXZYXbXbbYXb...
bcYXbYbXZbbYb...
.bbY.bbYXbbb....
..bXbbabYbXb....
...XZbabbbXZ....
...YX.da..YX....
....Y.da...Y....
.....adaa.......
)",
         {{'a', grass1},
          {'b', grass3},
          {'c', grass5},
          {'d', wood2},
          {'X', ember3},
          {'Y', rose2},
          {'Z', ember5}},
         {{'a', grass1},
          {'b', grass3},
          {'c', grass5},
          {'d', wood2},
          {'X', grass4},
          {'Y', grass2},
          {'Z', grass5}},
         GRASS},
        {"GIRASSOL",
         R"(
....Z.Z.Z.......
...ZXXXXXZ......
..ZXXYYYXXZ.....
...XYVYVYX......
..ZXYYVYYXZ.....
...XYVYVYX......
..ZXXYYYXXZ.....
...ZXXXXXZ......
....Z.dZ.Z......
..bb..db........
.bccb.db.bb.....
..bbbbdbbccb....
....b.dbbbb.....
......db........
.....adaa.......
)",
         {{'a', ink2},
          {'b', grass3},
          {'c', grass5},
          {'d', grass2},
          {'V', ember2},
          {'X', gold4},
          {'Y', ember3},
          {'Z', ember6}},
         {{'a', ink2},
          {'b', grass3},
          {'c', grass5},
          {'d', grass2},
          {'V', grass3},
          {'X', grass4},
          {'Y', grass3},
          {'Z', grass5}},
         GRASS},
        {"TRIGO",
         R"(
.Z..Z..Z..Z..Z..
ZXZZXZZXZZXZZXZ.
.XYZXYZXYZXYZXY.
.XY.XY.XY.XY.XY.
.bX.bX.bX.bX.bX.
..b..b..b..b..b.
.cb.cb.cb.cb.cb.
..bc.b..bc.b..b.
..b..bc.b..bc.b.
.cb.cb.cb.cb.cb.
..b..b..b..b..b.
.ab.ab.ab.ab.ab.
.aaaaaaaaaaaaaa.
)",
         {{'a', gold1}, {'b', gold3}, {'c', gold4}, {'X', gold4}, {'Y', gold3}, {'Z', gold5}},
         {{'a', grass2}, {'b', grass4}, {'c', grass5}, {'X', grass5}, {'Y', grass4}, {'Z', grass6}},
         GRASS},
    };
    return todas;
}

// A crop in one of its four phases: sprout, young, grown, ripe.
Quadro plantado(const Cultura& c, int fase) {
    // Every phase uses the same 16 by 20 picture with its earth at row 18, so a plant can change
    // phase without jumping.
    Quadro p(16, 20);
    const int chao = 18;
    if (fase == 1) {
        p.caixa(4, chao - 1, 8, 2, wood2);
        p.estampar(".b..b.\nbcb.cb\n.bbbb.\n..ab..\n..ab..",
                   {{'a', c.folha[2]}, {'b', c.folha[4]}, {'c', c.folha[5]}}, 5, chao - 5);
        return p;
    }
    if (fase == 2) {
        p.caixa(3, chao - 1, 10, 2, wood2);
        p.estampar(
            "..b....b..\n.bcb..bcb.\n..bbbbbb..\nbb.bab.bbb\nbcbbabbbcb\n.bbbabbbb.\n...aba....\n...aba....",
            {{'a', c.folha[2]}, {'b', c.folha[3]}, {'c', c.folha[5]}}, 3, chao - 7);
        return p;
    }
    p.caixa(2, chao - 1, 12, 2, wood2);
    int raiz = 0;  // what hangs below the leaves while it grows is still in the ground
    // Counts the rows from the bottom up in which the green key shows nothing, and stops at the
    // first row with something visible. The carrot has four such rows, so raiz = 4. Ripe plants
    // skip this and keep 0.
    if (fase == 3)
        for (int y = c.madura.altura() - 1; y >= 0; --y, ++raiz) {
            bool algo = false;
            for (const char l : c.madura.linhas()[y]) algo |= l != '.' && c.verde[l] != nada;
            if (algo) break;
        }
    // Without roots the last row of the mould lands on row 18. The carrot has 11 rows: ripe it
    // starts at 19 - 11 = 8 and shows its root, while in phase 3 it starts at 12, so the lowest
    // leaves touch the earth and the root rows fall below.
    p.estampar(c.madura, fase == 3 ? c.verde : c.cores, 0, chao + 1 - c.madura.altura() + raiz);
    return p;
}

// Fifteen cut stalks in three rows of five. Every other stalk stands one pixel lower, which breaks
// the straight lines; the lowest ends on row 15, the last of the picture.
Quadro restolho() {
    Quadro p(16, 16);
    for (int k = 0; k < 5; ++k)
        for (int j = 0; j < 3; ++j) {
            const int x = 1 + k * 3, y = 4 + j * 5 + k % 2;
            p.caixa(x, y - 2, 1, 3, gold3), p.ponto(x + 1, y, gold1), p.ponto(x, y - 3, gold5);
        }
    return p;
}

struct Frutifera {
    std::string_view nome;
    // A reference, not a copy: the foliage has to outlive the table, as a constant at namespace
    // level does.
    const Folhagem& folhas;
    // `nada` means that the tree bears no fruit.
    Cor fruta;
    // Size of the grown tree, with and without fruit. The young tree ignores it and is .6 for
    // every kind.
    double tamanho;
};
constexpr Folhagem JABUTICABA{{grass0, grass1, grass2, grass3, grass4}};
const std::vector<Frutifera>& frutiferas() {
    static const std::vector<Frutifera> todas = {
        {"MANGUEIRA", CAMPO, ember4, .95}, {"LARANJEIRA", CAMPO, ember3, .85},
        {"MACIEIRA", FRESCO, rose3, .85},  {"JABUTICABEIRA", JABUTICABA, violet2, .9},
        {"FIGUEIRA", FUNDO, violet4, 1},   {"PINHO", FUNDO, nada, 1},
    };
    return todas;
}

// Phase 1 a sapling, 2 a young tree, 3 grown, 4 with fruit.
Quadro arvore_da_roca(const Frutifera& f, int fase) {
    // The pine is recognised by its name alone; under another name it would be drawn as a
    // broad-leaved tree. It has no fruit, so phases 3 and 4 give the same picture.
    if (f.nome == "PINHO")
        return fase == 1   ? pinheiro(3, f.folhas, 0, 22, 14, 2)
               : fase == 2 ? pinheiro(3, f.folhas, 0, 32, 20, 3)
                           : pinheiro(3, f.folhas);
    if (fase == 1) {
        Quadro p(18, 22);
        // The lighter pole to the right of the stem is the stake that holds the sapling. The
        // leaves are stamped last and cover the tops of both.
        p.caixa(8, 9, 2, 11, wood3), p.caixa(8, 9, 1, 11, wood4), p.caixa(5, 19, 8, 2, wood2),
            p.caixa(11, 6, 1, 14, wood5);
        p.estampar("..b..b..\n.bcbbcb.\nbbcbbbbb\n.bbbabb.\n..bab...",
                   {{'a', f.folhas.tons[1]}, {'b', f.folhas.tons[3]}, {'c', f.folhas.tons[4]}}, 5, 5);
        return p;
    }
    if (fase == 2) return carvalho(6, f.folhas, .6);
    // Phases 3 and 4 differ in the fruit colour alone, so the crown keeps its size when the fruit
    // appears.
    return carvalho(6, f.folhas, f.tamanho, fase == 4 ? f.fruta : nada);
}

// ---------------------------------------------------------------- building sites

Quadro tabua() {
    Quadro p(15, 4);
    p.caixa(0, 0, 15, 3, wood5), p.caixa(0, 0, 15, 1, wood6), p.caixa(0, 3, 15, 1, wood2),
        p.caixa(3, 1, 4, 1, wood4), p.caixa(9, 2, 4, 1, wood4);
    return p;
}

Quadro poste_de_obra() {
    Quadro p(6, 24);
    poste(p, 1, 1, 22, 4), p.caixa(1, 0, 4, 1, wood6), p.caixa(0, 22, 6, 1, wood1);
    return p;
}

Quadro pilha_de_tabuas() {
    Quadro p(24, 16);
    // Stacked from the bottom up, with every other board two columns to the right. The order
    // matters: the shadow under a board falls on row y + 3, which is the light upper edge of the
    // board below, and has to be painted after it.
    for (int k = 0; k < 4; ++k) {
        const int x = 1 + (k % 2) * 2, y = 11 - k * 3;
        p.caixa(x, y, 20, 3, k % 2 ? wood5 : wood4), p.caixa(x, y, 20, 1, wood6),
            p.caixa(x, y + 3, 20, 1, wood2), p.caixa(x + 19, y + 1, 1, 2, wood3);
    }
    return p;
}

}  // namespace

// Fields that belong to nobody the player knows: a row of four plants each.
void receitas_da_roca(Receitas& r) {
    for (const Cultura& c : culturas())
        r.push_back({.familia = std::string("ROC_").append(c.nome),
                     .quantos = 2,
                     .categoria = "vila",
                     .desenhar = cada([&c](int n) {
                         // `c` refers to an entry of the static table, so it is still valid when
                         // the recipe is painted long after this loop.
                         Quadro p(64, 20);
                         for (int k = 0; k < 4; ++k)
                             p.colar(plantado(c, n == 1 || k == 2 ? 4 : 3), k * 16, k % 2);
                         p.pe = {32, 18};
                         return p;
                     })});
    // Variants count from 1 and scarecrow types from 0, hence n - 1. Step 0 is the upright pose,
    // as these do not sway.
    r.push_back({.familia = "ROC_ESPANTALHO",
                 .quantos = 3,
                 .categoria = "vila",
                 .pegada_l = 1,
                 .desenhar = cada([](int n) { return espantalho(n - 1, 0); })});
}

// Lists names and painters without painting anything; the work happens when `pintar` is called.
// Entries with a folder in their name go to that place instead of the farm's own folder.
std::vector<PecaDaRoca> pecas_da_roca() {
    std::vector<PecaDaRoca> r = {
        {"ARV_TOCO_v01", [] { return toco(2).recorte(0, 0, 16, 13); }},
        {"SOLO_ARADO_v01", [] { return tira(TERRAS, [](int n) { return terra_arada(false, n); }); }},
        {"SOLO_MOLHADO_v01", [] { return tira(TERRAS, [](int n) { return terra_arada(true, n); }); }},
        {"CERCA_v01", folha_de_cercas},
        {"PORTAO_CIMA_v01", [] { return tira(4, portao_deitado); }},
        {"PORTAO_BAIXO_v01", [] { return tira(4, portao_deitado); }},
        {"PORTAO_ESQ_v01", [] { return tira(4, [](int k) { return portao_em_pe(k, true); }); }},
        {"PORTAO_DIR_v01", [] { return tira(4, [](int k) { return portao_em_pe(k, false); }); }},
        {"PLACA_v01", placa_da_roca},
        {"GALINHEIRO_v01", galinheiro},
        {"ABRIGO_v01", abrigo},
        {"GOTA_v01", gota},
        {"PAS_v01", [] { return tira(4, pas); }},
        {"POCO_v01", [] { return poco(Povo::zavivu); }},
        {"TANQUE_v01", [] { return tira(4, tanque); }},
        {"PLA_RESTO_v01", restolho},
        {"assets/obras/poste", poste_de_obra},
        {"assets/obras/tabua", tabua},
        {"assets/obras/pilha_tabuas", pilha_de_tabuas},
    };
    // The order has to follow `tipo` in espantalho: 1 gets the orange face and 2 the dark hat.
    constexpr std::array<std::string_view, 3> ESPANTALHOS = {"PALHA", "ABOBORA", "CARTOLA"};
    for (int t = 0; t < 3; ++t) {
        std::string nome = "ESPANTALHO_";
        nome += ESPANTALHOS[t];
        // `t` is captured by value at both levels, because the loop variable is gone by the time
        // the picture is painted.
        r.push_back({nome + "_v01", [t] { return tira(4, [t](int k) { return espantalho(t, k); }); }});
    }
    // Gives four files for each crop and tree, such as PLA_CENOURA_F1_v01 to PLA_CENOURA_F4_v01.
    // The phase is copied into the painter, while the table entry is held by reference.
    for (int fase = 1; fase <= 4; ++fase) {
        std::string fim = "_F";
        fim += std::to_string(fase) + "_v01";
        for (const Cultura& c : culturas())
            r.push_back({std::string("PLA_").append(c.nome) + fim, [&c, fase] { return plantado(c, fase); }});
        for (const Frutifera& f : frutiferas())
            r.push_back(
                {std::string("PLA_").append(f.nome) + fim, [&f, fase] { return arvore_da_roca(f, fase); }});
    }
    return r;
}

}  // namespace arte
