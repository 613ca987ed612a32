/*
 * Draws the ore, the tree and the herb of each of the ten bands, for a form counted from 1. Ores
 * and herbs look their band up in a table, while the trees choose it in a switch, taking a common
 * tree and then hanging things in it or recolouring its trunk. The band is used as an index
 * without a check, so it must lie between 0 and 9. The highest bands also get a glow in brilhos.
 */
#include "ferramentas/arte_mundo/arte/recursos.h"

#include <array>
#include <vector>

#include "ferramentas/arte_mundo/arte/pedras.h"
#include "ferramentas/arte_mundo/arte/plantas.h"

namespace arte {

// Cobre Estanho Ferro Prata Azulita Rubrita Geadita Brumita Cinzalume Lumita
Quadro veio(int faixa, int forma) {
    // The rows follow the order of the bands, so moving one changes which level shows which ore.
    static constexpr std::array<Minerio, 10> VEIOS = {{{skinA3, skinA2, skinA1},
                                                       {sand5, stone5, stone3},
                                                       {stone6, ember2, ember1},
                                                       {snow5, ink6, ink4},
                                                       {sea6, sea4, sea2, true},
                                                       {rose5, rose3, rose1, true},
                                                       {snow5, snow3, snow1, true},
                                                       {violet5, violet4, violet2, true},
                                                       {ember5, ember3, ink2, true},
                                                       {gold5, gold4, gold2, true}}};
    // Forms of one ore lie 5 apart: band 3 gives 10, 15 and 20 for forms 1 to 3.
    Quadro p = minerio(VEIOS[faixa], 2 + faixa + forma * 5);
    if (faixa >= 8) p.brilhos.push_back({p.pe.x, p.pe.y - 10, 10});
    return p;
}

namespace {

// Hangs small things in a crown: pods, drops, lights.
void pendurar(Quadro& p, const std::vector<Lugar>& onde, Cor claro, Cor escuro, int alto = 2) {
    for (auto [x, y] : onde) {
        // Both ends must fall on painted pixels, the upper left corner and the lower right one, so
        // that nothing hangs in the air. With alto 2 at {12, 14} the light part fills rows 14 and
        // 15, the dark edge row 16, and the test reads (12, 14) and (13, 16).
        if (p.em(x, y) < 0 || p.em(x + 1, y + alto) < 0) continue;
        p.caixa(x, y, 2, alto, claro), p.caixa(x, y + alto, 2, 1, escuro);
    }
}

// Ten fixed spots for all trees; as crowns differ by form, pendurar skips those that miss the
// leaves.
const std::vector<Lugar> COPA = {{12, 14}, {20, 9},  {29, 12}, {9, 22},  {17, 19},
                                 {25, 21}, {33, 20}, {14, 28}, {22, 29}, {30, 28}};

// The trunk of another wood, drawn over the usual one.
void casca(Quadro& p, Escala tons, int base) {
    // Starting at row 30 leaves the wood tones higher up in the crown as they are.
    for (int y = 30; y < p.altura(); ++y)
        for (int x = 0; x < p.largura(); ++x) {
            const Cor c = p.em(x, y);
            // The shading is kept by shifting the tones together: wood3 becomes tons[base] and the
            // others keep their distance from it. With base 2, wood2 becomes tons[1] and wood5
            // becomes tons[4].
            if (c >= wood1 && c <= wood6) p.ponto(x, y, tons[base + c - wood3]);
        }
}

}  // namespace

// Pinho Ipê Carvalho Jatobá Pau-Mel Braúna Cedro-Branco Tinteiro Pau-Cinza Pau-Vela
Quadro madeira_de_lei(int faixa, int forma) {
    constexpr Folhagem IPE{{gold1, gold2, gold3, gold4, gold5}},
        JATOBA{{moss0, moss1, grass3, grass4, grass5}};
    constexpr Folhagem BRAUNA{{teal0, teal1, grass2, grass3, teal3}},
        CEDRO{{snow0, snow1, snow2, snow3, snow4}};
    constexpr Folhagem TINTEIRO{{ink0, sea0, sea1, sea2, sea3}, true},
        LUME{{ember1, ember3, ember4, ember5, ember6}, true};
    // With forms 1 to 3 no two bands share a number: band 0 has 1 to 3, band 1 has 8 to 10.
    const int s = faixa * 7 + forma;
    switch (faixa) {
        case 0:
            return pinheiro(s, CAMPO, 0, 48, 28);
        case 1:
            return carvalho(s, IPE, .95);
        case 2: {
            Quadro p = carvalho(s, CAMPO);
            pendurar(p, COPA, wood5, wood2);
            return p;
        }
        case 3: {
            Quadro p = carvalho(s, JATOBA);
            pendurar(p, COPA, ember2, ember0, 3);
            casca(p, SKIN_A, 2);
            return p;
        }
        case 4: {
            Quadro p = carvalho(s, OUTONO);
            // Each run is six light rows and one dark: the first covers rows 30 to 36, the second,
            // three pixels to the right, rows 33 to 39.
            pendurar(p, {{20, 30}, {23, 33}}, gold4, gold3, 6);  // honey runs down the trunk
            return p;
        }
        case 5: {
            Quadro p = carvalho(s, BRAUNA);
            casca(p, WOOD, 1);
            return p;
        }
        case 6: {
            Quadro p = pinheiro(s, CEDRO, 2);
            casca(p, STONE, 5);
            return p;
        }
        case 7: {
            Quadro p = carvalho(s, TINTEIRO);
            pendurar(p, COPA, sea5, sea0, 1);  // drops of ink that catch the light
            return p;
        }
        case 8: {
            Quadro p = carvalho(s, CINZA);
            pendurar(p, COPA, ember4, ember2, 1);
            return p;
        }
        // Band 9 lands here, the only tree with a glow, which goes with the light its recipe sets.
        default: {
            Quadro p = carvalho(s, LUME);
            p.brilhos.push_back({p.pe.x, 20, 24});
            return p;
        }
    }
}

namespace {

// A drawing in letters and the colour each letter stands for; the dot has no entry in the keys.
struct Erva {
    Molde molde;
    Chave chave;
};

// Capim-Doce Hortelã-Brava Flor-de-Brejo Arruda-Azul Boca-de-Sol Língua-de-Fogo Musgo-de-Neve Erva-Tinta
// Dama-da-Noite Flor-do-Pavio
const std::vector<Erva>& ervas() {
    // Built on the first call and kept for the whole run, so references into it stay good. The
    // position in the list is the band.
    static const std::vector<Erva> todas = {
        {R"(
.e....e...e.
.d..e.d..ed.
.bc.d.bc.d..
..b.bc.bbc..
..bcab.bc...
c..baabb..c.
bc.baabb.cb.
.bbaaaabbb..
..aaaaaaa...
)",
         {{'a', grass3}, {'b', grass5}, {'c', grass6}, {'d', gold4}, {'e', gold5}}},
        {R"(
....cc......
.cc.bbc.cc..
.bbcabcbbc..
..abcabcb...
cc..bab..cc.
bbcc.b.ccbb.
.abbcabcba..
..aabbbaa...
....aaa.....
)",
         {{'a', teal1}, {'b', teal3}, {'c', teal4}}},
        {R"(
.....f......
...f.e.f....
...efgfe....
..f.egge.f..
..eee.eee...
.....b......
.cc..b..cc..
..bcab.cb...
..abbabba...
)",
         {{'a', moss1}, {'b', moss3}, {'c', moss4}, {'e', rose4}, {'f', rose5}, {'g', gold4}}},
        {R"(
...fe...fe..
..feef.feef.
...ef.f.ef..
..f.bfef.b..
.feeb.ebb...
..f.abbb.cc.
.cc.abb.cb..
..bcabbcb...
...aaaaa....
)",
         {{'a', grass2}, {'b', grass4}, {'c', grass5}, {'e', sea5}, {'f', sea4}}},
        {R"(
....e.e.e...
..e.fffff.e.
...ffgggff..
..effgggffe.
...ffgggff..
..e.fffff.e.
....ebe.e...
..cc.b.cc...
...bcabcb...
...aaaaa....
)",
         {{'a', grass2}, {'b', grass4}, {'c', grass5}, {'e', gold4}, {'f', gold5}, {'g', ember2}}},
        {R"(
.....g......
..g..f..g...
..f.gfe.f...
..fegfe.fe..
.gfeffeffe..
.fe.feefe.g.
.feeffeee.fe
..eedeedeee.
...dddddd...
)",
         {{'d', ember1}, {'e', ember2}, {'f', ember4}, {'g', ember5}}},
        {R"(
....eee.....
..eefffee...
.efffgffbe..
.ffgffffbbe.
ebfffbffffbe
bbbffbbbffbb
.aabbaabbba.
..aaaaaaaa..
)",
         {{'a', teal2}, {'b', teal4}, {'e', snow4}, {'f', snow5}, {'g', snow3}}},
        {R"(
...cc..cc...
.ccbb..bbcc.
..abbccbba..
.ef.abba.ef.
.ee..ab..ee.
..ef.ab.ef..
..ee.abee...
..cc.ab.cc..
...bbabbb...
....aaaa....
)",
         {{'a', ink2}, {'b', sea2}, {'c', sea3}, {'e', violet2}, {'f', violet4}}},
        {R"(
.....f......
...f.ef.f...
...efgfe....
.f..egge..f.
..ef.ee.fe..
.fggf.bfggf.
..ee..b.ee..
.cc.b.b.b...
..bbabbab.c.
...aaaaaab..
)",
         {{'a', ink1}, {'b', teal2}, {'c', teal3}, {'e', violet4}, {'f', violet5}, {'g', snow5}}},
        {R"(
.....g......
.g...h...g..
.h..ghg..h..
ghg.ffe.ghg.
ffe..e..ffe.
.e...b...e..
.b.c.b.c.b..
..b.bab.b...
..cbaaabc...
...aaaaa....
)",
         {{'a', ink2}, {'b', gold2}, {'c', gold3}, {'e', rose3}, {'f', ember5}, {'g', ember6}, {'h', snow5}}},
    };
    return todas;
}

}  // namespace

// One plant, with a young one beside it on this side or that.
Quadro erva_de_lei(int faixa, int forma) {
    const auto& [molde, chave] = ervas()[faixa];
    Quadro p(20, 15);
    const bool espelhada = forma % 2 == 0;
    // The lowest row of the plant always lands on row 12, where pe stands: a drawing 9 rows high
    // starts at row 4, one of 10 rows at row 3.
    const int base = 13 - molde.altura();
    Quadro broto(12, 6);
    // The young plant is the foot of the same drawing: stamped at a negative height, -3 for 9
    // rows, only its last six rows fall on the small canvas.
    broto.estampar(molde, chave, 0, 6 - molde.altura());
    // Form 1 has the young one on the right, form 2 on the left, form 3 on both sides. They are
    // pasted first so that the grown plant, stamped afterwards, covers them where they meet.
    if (forma != 2) p.colar(broto.recorte(2, 0, 7, 6), 12, 6);
    if (forma != 1) p.colar(broto.recorte(3, 0, 7, 6), 0, 6);
    p.estampar(molde, chave, 4, base, espelhada);
    p.pe = {10, 12};
    p.sombra = {1, 0, 8, 2};
    if (faixa == 9) p.brilhos.push_back({10, 5, 8});
    return p;
}

}  // namespace arte
