/*
 * Draws the tiles of the world from tables of palette colours: plain ground, borders, shores,
 * roads, water and cliffs. A name leads to its row of colours, and the four corners of a tile lead
 * to a mask, which is painted on a sheet larger than the tile, given its edges and then cut to
 * size. Variants and seeds are plain numbers, so a tile is the same each time it is asked for. The
 * tables are built at first use and not changed afterwards, which lets the rest hold references
 * and pointers into them.
 */
#include "ferramentas/arte_mundo/arte/chao.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <map>

#include "ferramentas/arte_mundo/arte/catalogo.h"
#include "ferramentas/arte_mundo/arte/lugar.h"
#include "ferramentas/arte_mundo/arte/moldes.h"
#include "ferramentas/base/sorteio.h"

namespace arte {

namespace {

constexpr int ALEM =
    6;  // borders are drawn so far beyond the tile, then cut, so that edges know their neighbours
// Side of the working sheet: pixel 0 of the tile is pixel ALEM here. An effect may look or grow at
// most ALEM pixels outwards; the longest bank with its wet line and foam takes 3 + 1 + 1 = 5.
constexpr int LADO = TILE + 2 * ALEM;

// A family of shapes and the colours for the letters in them. The shapes are held by address, and
// em_massa tells the families apart by that address, so a copied family would not be recognised.
struct Marca {
    const Moldes* moldes;
    Chave chave;
};

// The tables fill this by position, so a new field belongs at the end, or every entry shifts.
// marcas may be empty only for grounds that are never asked for variants 1 to 15, because
// tile_chao takes a remainder by its size.
struct Terreno {
    Cor base;
    std::vector<Marca> marcas, raras;
    Cor aro, escuro, franja;    // lit rim, dark rim, what hangs over the lower ground
    std::vector<Cor> barranco;  // the bank above water, from the top down
    bool laminas = false;       // grass meets other ground in blades
};

using Terrenos = std::map<std::string_view, Terreno>;

// Most grounds are one step of a ramp, marked in the steps beside it.
Terreno da_rampa(Escala tons, int passo, bool verde, std::vector<Marca> raras) {
    const Cor claro = tons[passo + 1], escuro = tons[passo - 1];
    // Green ground gets tufts for both of its marks. Other ground gets two kinds, and as tile_chao
    // counts variants modulo 2, even ones show ripples and odd ones cracks. For capim, step 4 of
    // MOSS, the rim is step 5, the dark rim and fringe step 3, and the bank steps 3, 2 and 1.
    const Moldes* risco = verde ? &TUFO : &ONDULA;
    return {tons[passo],
            {{risco, {{'a', escuro}, {'b', claro}}}, {verde ? risco : &FENDA, {{'a', escuro}, {'b', claro}}}},
            std::move(raras),
            claro,
            escuro,
            escuro,
            {escuro, tons[passo - 2], tons[passo - 3]},
            verde};
}

// What one region has and its neighbours have not, and the shade under its trees.
const Terrenos& terrenos_das_regioes() {
    // A ground with the ending _sombra lies one step lower on the ramp of its sunny twin, as capim
    // 4 and capim_sombra 3. Only geleira_sombra changes the ramp, from SEA to SNOW. The keys are
    // views of literals, so they stay valid.
    static const Terrenos todos = {
        {"capim", da_rampa(MOSS, 4, true,
                           {{&FLOR, {{'f', sand5}, {'c', ember3}, {'s', moss3}}},
                            {&FLOR, {{'f', ember4}, {'c', ember2}, {'s', moss3}}}})},
        {"capim_sombra", da_rampa(MOSS, 3, true, {})},
        {"restinga", da_rampa(MOSS, 5, true,
                              {{&FLOR, {{'f', snow5}, {'c', sea4}, {'s', moss3}}},
                               {&CONCHA, {{'a', rose5}, {'b', sand5}, {'c', moss4}}}})},
        {"restinga_sombra", da_rampa(MOSS, 4, true, {})},
        {"colmeal", da_rampa(GRASS, 4, true,
                             {{&FLOR, {{'f', gold4}, {'c', ember3}, {'s', grass3}}},
                              {&FLOR, {{'f', gold5}, {'c', gold3}, {'s', grass3}}}})},
        {"colmeal_sombra", da_rampa(GRASS, 3, true, {})},
        {"mata", da_rampa(GRASS, 3, true,
                          {{&FLOR, {{'f', rose4}, {'c', rose5}, {'s', grass2}}},
                           {&FOLHA, {{'a', ember3}, {'b', ember4}}},
                           {&RAIZ, {{'a', wood3}, {'b', grass2}}}})},
        {"mata_sombra", da_rampa(GRASS, 2, true, {})},
        {"vaza", da_rampa(SAND, 2, false,
                          {{&CONCHA, {{'a', sand5}, {'b', sand4}, {'c', sand1}}},
                           {&SEIXO, {{'l', ember3}, {'m', ember2}, {'d', sand1}}},
                           {&TUFO, {{'a', moss2}, {'b', moss3}}}})},
        {"leito", da_rampa(SKIN_A, 4, false,
                           {{&FENDA, {{'a', skinA3}}},
                            {&OSSO, {{'a', snow5}, {'b', sand5}, {'c', skinA3}, {'d', skinA2}}},
                            {&CONCHA, {{'a', snow5}, {'b', sand5}, {'c', skinA3}}}})},
        {"garganta", da_rampa(SKIN_A, 1, false,
                              {{&SEIXO, {{'l', skinA3}, {'m', skinA2}, {'d', skinA0}}},
                               {&FENDA, {{'a', skinA0}}},
                               {&TUFO, {{'a', violet3}, {'b', violet4}}}})},
        {"basalto", da_rampa(STONE, 2, false,
                             {{&FENDA, {{'a', ember3}}},
                              {&SEIXO, {{'l', stone4}, {'m', stone3}, {'d', stone1}}},
                              {&FENDA, {{'a', ember2}}}})},
        {"ocre", da_rampa(SKIN_B, 4, false,
                          {{&SEIXO, {{'l', sand5}, {'m', sand4}, {'d', skinB3}}},
                           {&TUFO, {{'a', teal2}, {'b', teal3}}},
                           {&FENDA, {{'a', skinB3}}}})},
        {"borralho", da_rampa(STONE, 5, false,
                              {{&OSSO, {{'a', snow5}, {'b', stone6}, {'c', stone4}, {'d', stone3}}},
                               {&SEIXO, {{'l', ink5}, {'m', ink4}, {'d', stone4}}},
                               {&FENDA, {{'a', ink4}}}})},
        {"borralho_sombra", da_rampa(STONE, 4, false, {})},
        {"tinteiro", da_rampa(SNOW, 2, false,
                              {{&SEIXO, {{'l', ink4}, {'m', ink2}, {'d', ink1}}},
                               {&FOLHA, {{'a', ink2}, {'b', ink3}}},
                               {&FLOR, {{'f', violet4}, {'c', snow5}, {'s', snow1}}}})},
        {"tinteiro_sombra", da_rampa(SNOW, 1, false, {})},
        {"geada", da_rampa(SNOW, 3, false,
                           {{&FLOR, {{'f', snow5}, {'c', sea5}, {'s', snow2}}}, {&FENDA, {{'a', snow5}}}})},
        {"geada_sombra", da_rampa(SNOW, 2, false, {})},
        {"geleira", da_rampa(SEA, 5, false,
                             {{&FENDA, {{'a', snow5}}}, {&SEIXO, {{'l', snow5}, {'m', sea6}, {'d', sea4}}}})},
        {"geleira_sombra", da_rampa(SNOW, 2, false, {})},
        {"espelho", da_rampa(SEA, 6, false, {{&FENDA, {{'a', snow5}}}})},
        {"salmoura", da_rampa(ROSE, 5, false, {})},
        {"cume",
         da_rampa(STONE, 3, false,
                  {{&SEIXO, {{'l', snow5}, {'m', stone5}, {'d', stone2}}}, {&FENDA, {{'a', stone2}}}})},
        {"breu", da_rampa(INK, 2, false,
                          {{&FENDA, {{'a', ember3}}},
                           {&OSSO, {{'a', ink6}, {'b', ink5}, {'c', ink1}, {'d', ink0}}},
                           {&FENDA, {{'a', ember2}}}})},
        {"breu_sombra", da_rampa(INK, 1, false, {{&FENDA, {{'a', ember2}}}})},
    };
    return todos;
}

const Terrenos& terrenos_dos_biomas() {
    // Written out in full: base, common marks, rare marks, lit rim, dark rim, fringe, bank,
    // blades. An entry that stops at the bank has no blades, and one with an empty bank goes
    // straight from its edge to the wet line when it meets water.
    static const Terrenos todos = {
        {"campo",
         {grass4,
          {{&TUFO, {{'a', grass3}, {'b', grass5}}}},
          {{&FLOR, {{'f', sand5}, {'c', gold4}, {'s', grass3}}},
           {&FLOR, {{'f', rose4}, {'c', gold5}, {'s', grass3}}},
           {&FLOR, {{'f', gold4}, {'c', ember3}, {'s', grass3}}},
           {&SEIXO, {{'l', stone5}, {'m', stone4}, {'d', grass3}}}},
          grass5,
          grass3,
          grass3,
          {wood4, wood3, wood2},
          true}},
        {"floresta",
         {grass3,
          {{&TUFO, {{'a', grass2}, {'b', grass4}}}, {&FOLHA, {{'a', moss3}, {'b', moss3}}}},
          {{&FOLHA, {{'a', gold2}, {'b', moss4}}},
           {&FLOR, {{'f', violet4}, {'c', sand5}, {'s', grass2}}},
           {&RAIZ, {{'a', wood3}, {'b', grass2}}},
           {&SEIXO, {{'l', moss4}, {'m', stone3}, {'d', grass2}}}},
          grass4,
          grass2,
          grass2,
          {wood3, wood2, wood1},
          true}},
        {"praia",
         {sand4,
          {{&ONDULA, {{'a', sand3}}}},
          {{&CONCHA, {{'a', rose5}, {'b', sand5}, {'c', sand2}}},
           {&SEIXO, {{'l', sand5}, {'m', stone5}, {'d', sand2}}},
           {&CONCHA, {{'a', sand5}, {'b', skinA3}, {'c', sand2}}}},
          sand5,
          sand3,
          sand3,
          {sand3, sand2}}},
        {"deserto",
         {sand3,
          {{&ONDULA, {{'a', sand2}}}, {&ONDULA, {{'a', sand4}}}},
          {{&SEIXO, {{'l', skinA3}, {'m', skinA2}, {'d', sand1}}},
           {&OSSO, {{'a', sand5}, {'b', sand4}, {'c', sand2}, {'d', sand0}}},
           {&FENDA, {{'a', sand2}}},
           {&TUFO, {{'a', moss3}, {'b', moss4}}}},
          sand4,
          sand2,
          sand2,
          {skinA2, skinA1, skinA0}}},
        {"canion",
         {skinA2,
          {{&ONDULA, {{'a', skinA1}}}, {&ONDULA, {{'a', skinA3}}}},
          {{&SEIXO, {{'l', skinA4}, {'m', skinA3}, {'d', skinA1}}},
           {&FENDA, {{'a', skinA1}}},
           {&TUFO, {{'a', moss3}, {'b', moss4}}}},
          skinA3,
          skinA1,
          skinA1,
          {skinA1, skinA0}}},
        {"sal",
         {stone6,
          {{&ONDULA, {{'a', stone5}}}, {&FENDA, {{'a', snow3}}}},
          {{&SEIXO, {{'l', snow5}, {'m', snow4}, {'d', stone5}}}, {&FENDA, {{'a', snow3}}}},
          snow5,
          stone5,
          stone5,
          {snow3, snow2}}},
        {"neve",
         {snow4,
          {{&ONDULA, {{'a', snow3}}}, {&ONDULA, {{'a', snow5}}}},
          {{&TUFO, {{'a', teal3}, {'b', snow5}}},
           {&SEIXO, {{'l', snow5}, {'m', stone4}, {'d', snow2}}},
           {&FOLHA, {{'a', snow2}, {'b', snow3}}}},
          snow5,
          snow3,
          snow3,
          {snow3, snow2, snow1}}},
        {"pantano",
         {moss3,
          {{&TUFO, {{'a', moss2}, {'b', moss4}}}},
          {{&RAIZ, {{'a', wood2}, {'b', moss2}}},
           {&FOLHA, {{'a', teal3}, {'b', teal3}}},
           {&FLOR, {{'f', violet4}, {'c', gold4}, {'s', moss2}}}},
          moss4,
          moss2,
          moss2,
          {moss2, moss1, moss0},
          true}},
        {"mortos",
         {ink4,
          {{&FENDA, {{'a', ink3}}}, {&TUFO, {{'a', ink3}, {'b', ink5}}}},
          {{&OSSO, {{'a', stone6}, {'b', stone5}, {'c', ink3}, {'d', ink2}}},
           {&SEIXO, {{'l', ink6}, {'m', ink5}, {'d', ink3}}},
           {&TUFO, {{'a', teal2}, {'b', teal4}}}},
          ink5,
          ink3,
          ink3,
          {ink3, ink2, ink1}}},
        {"rochoso",
         {stone4,
          {{&FENDA, {{'a', stone3}}}, {&ONDULA, {{'a', stone5}}}},
          {{&SEIXO, {{'l', stone6}, {'m', stone5}, {'d', stone2}}},
           {&TUFO, {{'a', moss3}, {'b', moss4}}},
           {&SEIXO, {{'l', sand4}, {'m', sand2}, {'d', stone2}}}},
          stone5,
          stone3,
          stone3,
          {stone3, stone2, stone1}}},
        {"amaldicoada",
         {violet1,
          {{&FENDA, {{'a', violet0}}}, {&TUFO, {{'a', violet0}, {'b', violet2}}}},
          {{&FENDA, {{'a', rose3}}},
           {&RAIZ, {{'a', violet0}, {'b', rose1}}},
           {&OSSO, {{'a', violet5}, {'b', violet4}, {'c', violet0}, {'d', violet0}}},
           {&FENDA, {{'a', ember3}}}},
          violet2,
          violet0,
          violet0,
          {violet0, rose0, ink0}}},
        {"relva",
         {grass3,
          {{&TUFO, {{'a', grass2}, {'b', grass4}}}},
          {},
          grass5,
          grass3,
          grass3,
          {wood4, wood3, wood2},
          true}},
        {"neveazul", {snow3, {{&ONDULA, {{'a', snow4}}}}, {}, snow4, snow3, snow3, {snow2}}},
        {"ossario", {ink3, {{&FENDA, {{'a', ink2}}}}, {}, ink4, ink2, ink2, {ink2, ink1, ink0}}},
        {"treva",
         {violet0,
          {{&FENDA, {{'a', rose1}}}, {&TUFO, {{'a', violet1}, {'b', violet2}}}},
          {{&FENDA, {{'a', ember3}}}},
          violet0,
          violet0,
          violet0,
          {ink0},
          true}},
        // Under the earth: the floor of each dungeon, and the top of its walls.
        {"moinho",
         {wood3,
          {{&ONDULA, {{'a', wood2}}}, {&FENDA, {{'a', wood2}}}},
          {{&SEIXO, {{'l', stone5}, {'m', stone3}, {'d', wood1}}}},
          wood4,
          wood2,
          wood2,
          {}}},
        {"moinho_alto", {wood0, {{&ONDULA, {{'a', wood1}}}}, {}, wood3, wood1, wood1, {}}},
        {"salina",
         {sand5,
          {{&ONDULA, {{'a', sand4}}}, {&FENDA, {{'a', sand4}}}},
          {{&SEIXO, {{'l', snow5}, {'m', snow4}, {'d', sand3}}}},
          snow5,
          sand3,
          sand3,
          {}}},
        {"salina_alto", {sand2, {{&ONDULA, {{'a', sand3}}}}, {}, sand5, sand1, sand1, {}}},
        {"colmeia",
         {gold3,
          {{&FENDA, {{'a', gold2}}}, {&ONDULA, {{'a', gold4}}}},
          {{&SEIXO, {{'l', gold5}, {'m', gold4}, {'d', gold2}}}},
          gold4,
          gold2,
          gold2,
          {}}},
        {"colmeia_alto", {gold0, {{&FENDA, {{'a', gold1}}}}, {}, gold3, gold1, gold1, {}}},
        {"fole",
         {stone2,
          {{&FENDA, {{'a', stone1}}}, {&ONDULA, {{'a', stone3}}}},
          {{&FENDA, {{'a', ember3}}}},
          stone3,
          stone1,
          stone1,
          {}}},
        {"fole_alto", {ink0, {{&FENDA, {{'a', ember1}}}}, {}, stone3, ink1, ink1, {}}},
        {"naufragio",
         {teal2,
          {{&ONDULA, {{'a', teal1}}}, {&ONDULA, {{'a', teal3}}}},
          {{&CONCHA, {{'a', rose5}, {'b', sand5}, {'c', teal1}}}},
          teal3,
          teal1,
          teal1,
          {}}},
        {"naufragio_alto", {sea0, {{&ONDULA, {{'a', sea1}}}}, {}, teal3, teal0, teal0, {}}},
        {"vendaval",
         {snow3,
          {{&ONDULA, {{'a', snow2}}}, {&ONDULA, {{'a', snow4}}}},
          {{&SEIXO, {{'l', sand5}, {'m', sand5}, {'d', snow2}}}},
          snow4,
          snow2,
          snow2,
          {}}},
        {"vendaval_alto", {sea0, {{&ONDULA, {{'a', sea1}}}}, {}, snow4, snow1, snow1, {}}},
        {"cartorio",
         {sea5,
          {{&ONDULA, {{'a', sea4}}}, {&ONDULA, {{'a', sea6}}}},
          {{&FENDA, {{'a', snow5}}}},
          sea6,
          sea4,
          sea4,
          {}}},
        {"cartorio_alto", {snow0, {{&ONDULA, {{'a', snow1}}}}, {}, snow5, snow1, snow1, {}}},
        {"baile",
         {rose1,
          {{&ONDULA, {{'a', rose0}}}, {&FOLHA, {{'a', rose2}, {'b', rose2}}}},
          {{&FLOR, {{'f', rose3}, {'c', gold4}, {'s', rose0}}}},
          rose2,
          rose0,
          rose0,
          {}}},
        {"baile_alto", {ink0, {{&FENDA, {{'a', ink1}}}}, {}, gold3, rose0, rose0, {}}},
        {"escuridao",
         {ink2,
          {{&FENDA, {{'a', ink1}}}, {&TUFO, {{'a', ink1}, {'b', ink3}}}},
          {{&OSSO, {{'a', ink5}, {'b', ink4}, {'c', ink1}, {'d', ink0}}}},
          ink3,
          ink1,
          ink1,
          {}}},
        {"escuridao_alto", {ink0, {{&FENDA, {{'a', ink1}}}}, {}, ink3, ink1, ink1, {}}},
        {"prova",
         {stone4,
          {{&FENDA, {{'a', stone3}}}, {&ONDULA, {{'a', stone5}}}},
          {{&SEIXO, {{'l', gold5}, {'m', gold3}, {'d', stone2}}}},
          stone5,
          stone3,
          stone3,
          {}}},
        {"prova_alto", {stone0, {{&FENDA, {{'a', stone1}}}}, {}, stone5, stone1, stone1, {}}},
        {"moinho_nobre", {wood5, {}, {}, wood6, wood4, wood4, {}}},
        {"salina_nobre", {sea5, {}, {}, sea6, sea4, sea4, {}}},
        {"colmeia_nobre", {gold4, {}, {}, gold5, gold3, gold3, {}}},
        {"fole_nobre", {ember1, {}, {}, ember2, ember0, ember0, {}}},
        {"naufragio_nobre", {wood3, {}, {}, wood4, wood2, wood2, {}}},
        {"vendaval_nobre", {sand4, {}, {}, sand5, sand3, sand3, {}}},
        {"cartorio_nobre", {snow4, {}, {}, snow5, snow3, snow3, {}}},
        {"baile_nobre", {rose2, {}, {}, rose3, rose1, rose1, {}}},
        {"escuridao_nobre", {violet1, {}, {}, violet2, violet0, violet0, {}}},
        {"prova_nobre", {sand3, {}, {}, sand4, sand2, sand2, {}}},
    };
    return todos;
}

const Terrenos& terrenos() {
    // insert leaves a name alone that is there already, so a region would win over a biome of the
    // same name. Both iterators have to come from the same map, which holds because the function
    // returns a reference to its one static table.
    static const Terrenos todos = [] {
        Terrenos t = terrenos_das_regioes();
        t.insert(terrenos_dos_biomas().begin(), terrenos_dos_biomas().end());
        return t;
    }();
    return todos;
}

struct Agua {
    Cor base, clara, escura, espuma;
};

// An unknown name gets the water of campo instead of an error. Cena relies on this: it passes the
// name of its ground as the name of the water, and most grounds have no row here.
const Agua& agua_de(std::string_view nome) {
    static const std::map<std::string_view, Agua> todas = {
        {"campo", {sea3, sea4, sea2, sea5}},      {"pantano", {teal2, teal3, teal1, teal4}},
        {"mortos", {teal1, teal2, teal0, teal3}}, {"amaldicoada", {rose1, rose2, rose0, rose3}},
        {"neve", {sea3, sea4, sea2, snow5}},      {"raso", {sea4, sea5, sea3, sea6}},
        {"fundo", {sea2, sea3, sea1, sea4}},
    };
    const auto i = todas.find(nome);
    return i == todas.end() ? todas.at("campo") : i->second;
}

// junta decides how tile_estrada fills the road: with a colour it is paved with stones and joints,
// with nada it is bare and gets only a few loose stones.
struct Estrada {
    std::string_view nome;
    Cor base, clara, escura, junta = nada;
};
constexpr std::array ESTRADAS = {
    Estrada{"terra", sand2, sand3, sand1},
    Estrada{"pedra", sand3, sand4, sand1, sand2},
    Estrada{"barro", skinA3, skinA4, skinA1, skinA2},
    Estrada{"laje", stone3, stone4, stone1, stone2},
    Estrada{"areia", sand4, sand5, sand2},
    Estrada{"gelo", snow3, snow4, snow2},
    Estrada{"nevada", snow4, snow5, snow1},
    Estrada{"cinza", ink3, ink4, ink2},
};

// Where the upper ground lies, LADO x LADO, continued straight beyond the tile. The line wavers by `tremor`,
// less and less towards the tile's border, so that all variants fit each other.
Mascara mascara_cantos(int caso, int variante, double tremor) {
    // The bits are those that caso in cena.cpp builds: north-west 1, north-east 2, south-west 4,
    // south-east 8.
    const bool no = caso & 1, ne = caso & 2, so = caso & 4, se = caso & 8;
    Mascara m(LADO, LADO);
    // Two separate noises, one for each direction, or the line would only be pushed along one
    // diagonal. Case and variant go into the seeds, so that each picture wavers in its own way.
    const Ruido rx(LADO, LADO, 5, 11 + variante * 7 + caso), ry(LADO, LADO, 5, 91 + variante * 5 + caso);
    constexpr double H = TILE / 2.0, E = 1.3;  // exponent 1 would be a straight cut, 2 a circle
    // The power of half a tile: measured along a border from its corner, the rounded corner
    // reaches exactly half way. The straight halves below are cut at H as well, so any two tiles
    // that share the corners of a border meet there.
    const double limite = std::pow(H, E);
    for (int j = 0; j < LADO; ++j)
        for (int i = 0; i < LADO; ++i) {
            // Pixels outside the tile take the position of the nearest one inside. This is what
            // carries the shape straight on into the margin.
            const double px = std::clamp(i - ALEM, 0, TILE - 1) + .5,
                         py = std::clamp(j - ALEM, 0, TILE - 1) + .5;
            const double beira = std::min({px, py, TILE - px, TILE - py});
            // How freely a pixel may waver. At the border beira is .5 and the result is 0, one
            // pixel further in it is about .18, and from 4.4 pixels on it is 1. Without the dead
            // zone the noise would move the line at the seam, where the neighbour has other noise.
            const double solta = std::clamp(beira / 3.5 - .25, 0.0, 1.0);
            const double x = px + (rx(i, j) - .5) * 2 * tremor * 1.6 * solta;
            const double y = py + (ry(i, j) - .5) * 2 * tremor * 1.6 * solta;
            auto perto = [&](double cx, double cy) {
                return std::pow(std::abs(x - cx), E) + std::pow(std::abs(y - cy), E) < limite;
            };
            // Bit 0 of k means east and bit 1 south, so 1 is the corner at (TILE, 0) and 2 the one
            // at (0, TILE).
            auto canto = [&](int k) { return perto(k & 1 ? TILE : 0, k & 2 ? TILE : 0); };
            bool v = false;
            switch (no + ne + so + se) {
                case 1:
                    v = canto(no ? 0 : ne ? 1 : so ? 2 : 3);
                    break;
                case 3:
                    // Three corners are drawn as everything but the missing fourth, so a bay has
                    // the same round shape as a headland.
                    v = !canto(!no ? 0 : !ne ? 1 : !so ? 2 : 3);
                    break;
                case 4:
                    v = true;
                    break;
                // Neighbouring corners make a straight half. Opposite ones stay two separate
                // rounds that do not join across the middle, and this has to be the last case,
                // after all neighbouring pairs.
                case 2:
                    if (no && ne)
                        v = y < H;
                    else if (so && se)
                        v = y >= H;
                    else if (no && so)
                        v = x < H;
                    else if (ne && se)
                        v = x >= H;
                    else
                        v = no ? canto(0) || canto(3) : canto(1) || canto(2);
                    break;
                default:
                    break;
            }
            if (v) m.por(i, j);
        }
    return m;
}

// True for pixels that still have neighbours on the sheet. Without it the end of the sheet would
// be taken for an edge of the ground.
bool miolo(int x, int y, int margem = 1) {
    return x >= margem && y >= margem && x < LADO - margem && y < LADO - margem;
}

// Lit rim to the north and west, dark rim to the south and east.
void aros(Quadro& p, const Mascara& m, const Terreno& t) {
    m.cada([&](int x, int y) {
        if (!miolo(x, y)) return;
        // The dark side is asked first, so a pixel with open ground both to the south and to the
        // north is dark.
        if (!m(x, y + 1) || !m(x + 1, y))
            p.ponto(x, y, t.escuro);
        else if (!m(x, y - 1) || !m(x - 1, y))
            p.ponto(x, y, t.aro);
    });
}

// Blades two pixels wide and one or two high on every side, dark where they hang over.
void laminas(Quadro& p, const Mascara& m, const Terreno& t, int variante) {
    for (int y = 0; y < LADO; ++y)
        for (int x = 0; x < LADO; ++x) {
            if (m(x, y)) continue;
            // Blades repeat every four pixels and the variant shifts them. Upwards they are two
            // wide with a tip of one, sideways two high, and downwards three wide with a tip of
            // one under the middle. The last test wins, so where two apply the hanging fringe
            // covers the lighter blade.
            const int u = (x + variante) % 4, v = (y + variante) % 4;
            if ((m(x, y + 1) && u < 2) || (m(x, y + 2) && u < 1)) p.ponto(x, y, t.base);
            if ((m(x - 1, y) || m(x + 1, y)) && v < 2) p.ponto(x, y, t.base);
            if ((m(x, y - 1) && u < 3) || (m(x, y - 2) && u == 1)) p.ponto(x, y, t.franja);
        }
}

Quadro miolo_do_tile(const Quadro& p) { return p.recorte(ALEM, ALEM, TILE, TILE); }

// The bank falls straight down, then a wet line, then foam with gaps; gaps never lie at the tile's border.
void barranco(Quadro& p, const Mascara& m, const std::vector<Cor>& cores, const Agua& agua, int caso,
              int variante) {
    // Each colour moves the land down by one pixel and paints only what was added, so three
    // colours make a bank three pixels high. Only southern edges gain by this; to the north the
    // water touches the land directly.
    Mascara terra = m;
    for (const Cor c : cores) {
        const Mascara seguinte = terra | terra.movida(0, 1);
        seguinte.cada([&](int x, int y) {
            if (!terra(x, y)) p.ponto(x, y, c);
        });
        terra = seguinte;
    }
    // Both rings grow from land and bank together, so that the wet line runs round the foot of the
    // bank and not behind it.
    const Mascara molhada = terra.crescida(), espuma = molhada.crescida();
    const Ruido falha(LADO, LADO, 4, 300 + caso * 3 + variante);
    espuma.cada([&](int x, int y) {
        if (terra(x, y)) return;
        if (molhada(x, y)) return p.ponto(x, y, agua.clara);
        // Distance to the tile's border, negative in the margin. Within two pixels of it the foam
        // stays whole, because the next tile breaks its foam by other noise and a gap would end
        // abruptly at the seam.
        const int beira = std::min({x - ALEM, y - ALEM, TILE - 1 - x + ALEM, TILE - 1 - y + ALEM});
        if (beira < 2 || falha(x, y) <= .62) p.ponto(x, y, agua.espuma);
    });
}

}  // namespace

// Throws std::out_of_range for a ground that is in no table, unlike the water below, which falls
// back to campo.
Cor cor_do_chao(std::string_view chao) { return terrenos().at(chao).base; }
Cor cor_da_espuma(std::string_view agua) { return agua_de(agua).espuma; }

// Variant 0 is bare ground, 1 to 11 carry one common mark, 12 to 15 two, and from 16 on a rare
// one. Cena::variante hands out numbers by this scheme, so both have to change together. The
// letters of the name are summed for the seed, so the mirroring differs between grounds but not
// between calls.
Quadro tile_chao(std::string_view chao, int variante) {
    const Terreno& t = terrenos().at(chao);
    int soma = 0;
    for (const char c : chao) soma += c;
    Sorteio r(lugar(soma, variante));
    Quadro p(TILE, TILE, t.base);
    if (variante == 0 || (variante >= 16 && t.raras.empty())) return p;

    // Rare marks take three numbers each: 23 gives (23 - 16) / 3 = 2, the third kind, and starts
    // again from the first if the ground has fewer. Common marks simply take turns.
    const Marca& marca =
        variante < 16 ? t.marcas[variante % t.marcas.size()] : t.raras[(variante - 16) / 3 % t.raras.size()];
    const Moldes& moldes = *marca.moldes;
    const Molde& molde = moldes[(variante * 7 + variante / 3) % moldes.size()];
    // The place walks through a raster of 4 x 3, so that rows of tiles never line up.
    const int q = variante * 5 % 12;
    // Column 0 begins at 1 and column 3 ends one pixel before the border, whatever the width of
    // the shape. No mark is cut by the tile or touches one on the next.
    const int x = 1 + (q % 4) * (TILE - 2 - molde.largura()) / 3;
    const int y = 1 + (q / 4) * (TILE - 2 - molde.altura()) / 2;
    p.estampar(molde, marca.chave, x, y, r.chance(.5));
    // A second shape of the same family, a little aside. It is pushed back inside the tile, so
    // near a border the two may overlap. Cena asks for these only where its noise is high, which
    // makes such spots look denser.
    if (variante >= 12 && variante < 16) {
        const Molde& par = moldes[variante % moldes.size()];
        const int dx = r.abaixo_de(2) ? 5 : -5, dy = r.abaixo_de(2) ? 4 : -4;
        p.estampar(par, marca.chave, std::min(TILE - 1 - par.largura(), std::max(1, x + dx)),
                   std::min(TILE - 1 - par.altura(), std::max(1, y + dy)));
    }
    return p;
}

namespace {

// What grows or washes up in masses; bones, cracks and roots stay rare.
std::vector<const Marca*> em_massa(const Terreno& t) {
    // Pointers into the tables, in the order of raras. They stay valid because the grounds live in
    // static maps; a Terreno made on the spot could not be used here.
    std::vector<const Marca*> r;
    for (const Marca& m : t.raras)
        if (m.moldes == &FLOR || m.moldes == &TUFO || m.moldes == &CONCHA || m.moldes == &FOLHA)
            r.push_back(&m);
    return r;
}

}  // namespace

// The number of kinds that deriva accepts: tipo runs from 0 to one less. It is 0 for a ground
// without such marks, and then deriva must not be called at all.
int tipos_de_deriva(std::string_view chao) { return static_cast<int>(em_massa(terrenos().at(chao)).size()); }

Quadro deriva(std::string_view chao, int tipo, int tamanho, int n) {
    const Terreno& t = terrenos().at(chao);
    const Marca& massa = *em_massa(t)[static_cast<size_t>(tipo)];
    // Size 0 is 34 x 22 pixels and size 1 is 62 x 37, flat as things seen lying on the ground.
    const int w = 34 + tamanho * 28, h = 22 + tamanho * 15;
    // Only the length of the name enters the seed, so two grounds with names of equal length get
    // the same layout in other shapes and colours.
    Sorteio r(lugar(static_cast<int>(chao.size()), tipo, tamanho, n, 73));
    Quadro p(w, h);
    // Seeds fall near their mother: a few clumps, thick in the middle, and strays between them.
    std::vector<Ponto> maes;
    for (int k = 0; k < 2 + tamanho * 2; ++k) {
        // The root spreads the clumps evenly over the disc; without it they would crowd in the
        // middle. The factor .66 keeps them off the rim, so that the seeds round them still find
        // room.
        const double a = r.entre(0, 6.28), d = std::sqrt(r.real()) * 0.66;
        maes.push_back({w / 2.0 + std::cos(a) * d * w / 2, h / 2.0 + std::sin(a) * d * h / 2});
    }
    struct Pe {
        int x, y;
    };
    std::vector<Pe> pes;
    for (int vez = 0; vez < 26 + tamanho * 44; ++vez) {
        const Ponto& m = r.um_de(maes);
        // Two draws multiplied are mostly small, which makes a clump dense at its centre and thin
        // outside. At size 0 a seed falls at most 11 pixels away in depth and 16.5 sideways.
        const double a = r.entre(0, 6.28), d = r.real() * r.real() * (11 + 3 * tamanho);
        const int x = static_cast<int>(m.x + std::cos(a) * d * 1.5),
                  y = static_cast<int>(m.y + std::sin(a) * d);
        // Shapes are stamped from their upper left corner, hence the wider margin to the right and
        // below. Seeds that fall outside or on another are dropped and not drawn again, so the
        // number of plants varies.
        if (x < 2 || y < 2 || x > w - 7 || y > h - 6) continue;
        if (std::none_of(pes.begin(), pes.end(),
                         [&](const Pe& o) { return std::abs(o.x - x) < 4 && std::abs(o.y - y) < 4; }))
            pes.push_back({x, y});
    }
    // From back to front, so that the lower plant covers the foot of the one behind it.
    std::sort(pes.begin(), pes.end(), [](const Pe& a, const Pe& b) { return a.y < b.y; });
    for (const Pe& k : pes) {
        // One plant in six is the common mark of the ground, which ties the drift to the tiles
        // round it.
        const Marca& m = r.abaixo_de(6) ? massa : t.marcas.front();
        p.estampar(r.um_de(*m.moldes), m.chave, k.x, k.y, r.chance(.5));
    }
    p.pe = {w / 2, h / 2};
    return p;
}

Quadro tile_borda(std::string_view chao, int caso, int variante) {
    const Terreno& t = terrenos().at(chao);
    // The full waver of 2.4 suits two grounds that meet on the flat; shores, roads and cliffs use
    // about half of it or less.
    const Mascara m = mascara_cantos(caso, variante, 2.4);
    Quadro p(LADO, LADO);
    p.pintar(m, t.base);
    if (t.laminas) {
        laminas(p, m, t, variante);
    } else {
        aros(p, m, t);
        // One row below the southern edges, three pixels on and two off, so that the fringe looks
        // torn.
        m.movida(0, 1).cada([&](int x, int y) {
            if (!m(x, y) && (x + variante * 2) % 5 < 3) p.ponto(x, y, t.franja);
        });
        // Snow and sand do not end in a line: some of it lies about.
        const Mascara perto = m.crescida().crescida().crescida().crescida();
        perto.cada([&](int x, int y) {
            // One pixel in thirteen within four pixels of the edge gets a crumb, two wide with a
            // dark pixel under it. The row right below the ground is left out, as the fringe lies
            // there.
            if (m(x, y) || m(x, y - 1) || lugar(x, y, 90 + variante) % 13) return;
            p.ponto(x, y, t.base), p.ponto(x + 1, y, t.base), p.ponto(x, y + 1, t.franja);
        });
    }
    return miolo_do_tile(p);
}

Quadro tile_margem(std::string_view chao, int caso, int variante, std::string_view agua) {
    const Terreno& t = terrenos().at(chao);
    const Mascara m = mascara_cantos(caso, variante, 1.2);
    Quadro p(LADO, LADO);
    p.pintar(m, t.base);
    if (chao == "praia") {  // a beach has no bank: it sinks into the water
        // A darker line along every edge, two pixels deep, in place of the lit and dark rims that
        // would make the sand look raised.
        m.cada([&](int x, int y) {
            if (miolo(x, y) && !(m(x - 2, y) && m(x + 2, y) && m(x, y - 2) && m(x, y + 2)))
                p.ponto(x, y, sand3);
        });
    } else {
        aros(p, m, t);
    }
    barranco(p, m, t.barranco, agua_de(agua), caso, variante);
    return miolo_do_tile(p);
}

// Names in the order of ESTRADAS, which is thus also the order any caller sees. They are views of
// literals and outlast the vector.
const std::vector<std::string_view>& tipos_de_estrada() {
    static const std::vector<std::string_view> nomes = [] {
        std::vector<std::string_view> r;
        for (const Estrada& e : ESTRADAS) r.push_back(e.nome);
        return r;
    }();
    return nomes;
}

namespace {

// Side of the whole paving in pixels. Beyond it the stones repeat, and each road tile is a cutting
// from this one picture.
constexpr int VOLTA = CALCADA_TILES * TILE;

// `resta`: what is left of the joints of a stone that begins at x and is so broad: 0 nothing, 1 few, 2 most.
Quadro pedras_da_calcada(Cor base, Cor clara, Cor junta,
                         const std::function<int(int x, int largura)>& resta) {
    // The three heights add up to 16, so the paving closes from bottom to top only while VOLTA is
    // a multiple of 16.
    constexpr std::array FILEIRAS = {5, 6, 5};
    // Chances for each value of resta. As one draw is held against all three, the joints of worn
    // paving are a part of those in good paving: a draw of .2 for the lower joint shows at 1 and
    // 2, .5 only at 2, and .9 never.
    constexpr std::array BAIXO = {0., .28, .86}, LADO_DELA = {0., .22, .82}, LUZ = {0., .08, .2};
    Quadro p(VOLTA, VOLTA, base);
    // The seed is fixed, because tiles are cut from separate calls and fit each other only if
    // every call lays the same stones.
    Sorteio r(17);
    auto traco = [&](int x, int y, int w, int h, Cor c) {
        // Wraps round sideways, so a stone that leaves on the right goes on at the left. Downwards
        // nothing wraps.
        for (int i = 0; i < w; ++i)
            for (int j = 0; j < h; ++j) p.ponto((x + i) % VOLTA, y + j, c);
    };
    for (int fila = 0, y = 0, h = 0; y < VOLTA; y += h, ++fila) {
        h = FILEIRAS[static_cast<size_t>(fila) % FILEIRAS.size()];
        const int x0 = r.inteiro(0, VOLTA - 1);
        for (int x = 0, w = 0; x < VOLTA; x += w) {
            w = r.inteiro(8, 13);
            // A rest of less than 8 pixels goes to this stone, so none is narrower than 8 and the
            // last of a row may be up to 20 wide. It also stops the row exactly at VOLTA.
            if (VOLTA - x - w < 8) w = VOLTA - x;
            // All three are drawn before resta is asked, and whatever it answers. Were a draw
            // skipped for a worn stone, all later stones would shift and the tiles no longer
            // match.
            const double baixo = r.real(), lado = r.real(), luz = r.real();
            const auto n = static_cast<size_t>(resta((x0 + x) % VOLTA, w));
            if (baixo < BAIXO[n]) traco(x0 + x, y + h - 1, w, 1, junta);
            if (lado < LADO_DELA[n]) traco(x0 + x, y, 1, h, junta);
            if (luz < LUZ[n]) traco(x0 + x + 1, y, 4, 1, clara), traco(x0 + x + 1, y, 1, 2, clara);
        }
    }
    return p;
}

// One tile of it, from column x0 on.
Quadro tile_da_calcada(const Estrada& e, const Emenda& emenda, int x0, int y0) {
    return pedras_da_calcada(e.base, e.clara, e.junta,
                             [&](int x, int largura) {
                                 // How far to the right of the tile's first column the stone
                                 // begins, going round. If it then runs past VOLTA, it began on
                                 // the tile to the left and reaches into this one: with VOLTA 64,
                                 // x0 16 and a stone of 9 at 10, that is 58 + 9 = 67, three pixels
                                 // inside. Such shared stones follow the state of the seam, so
                                 // that both tiles can draw the same joints.
                                 const int desde = (x - x0 + VOLTA) % VOLTA;
                                 if (desde + largura > VOLTA) return emenda.esquerda;
                                 return desde < TILE && desde + largura > TILE ? emenda.direita : emenda.aqui;
                             })
        .recorte(x0, y0, TILE, TILE);
}

}  // namespace

// A road in the very colour of its ground would vanish: areia on praia is sand4 on sand4 and gives
// false. A road that is not in the table counts as visible, and then the ground is not looked up.
bool se_ve(std::string_view estrada, std::string_view chao) {
    const auto e = std::ranges::find(ESTRADAS, estrada, &Estrada::nome);
    return e == ESTRADAS.end() || e->base != cor_do_chao(chao);
}

Quadro calcada(Cor base, Cor clara, Cor junta, bool gasta) {
    return pedras_da_calcada(base, clara, junta, [gasta](int, int) { return gasta ? 1 : 2; });
}

// A road lies lower than the ground: its north and west inner edge is in shadow, south and east are lit.
Quadro tile_estrada(std::string_view tipo, int caso, int variante) {
    // The result of the search is used at once, so tipo has to be one of tipos_de_estrada.
    const Estrada& e =
        *std::find_if(ESTRADAS.begin(), ESTRADAS.end(), [&](const Estrada& k) { return k.nome == tipo; });
    const Mascara m = mascara_cantos(caso, variante, 1.3);
    Quadro p(LADO, LADO);
    p.pintar(m, e.base);
    // For a full tile, variants 0 to 2 give a negative number and stay without stones, and the
    // places count from variant 3. Edge tiles take some place from case and variant: case 6,
    // variant 1 gives 19.
    const int cheia = caso == 15 ? variante - 3 : caso * 3 + variante;  // its place in the wall of stones
    if (e.junta != nada && cheia >= 0) {
        constexpr int PARTES = CALCADA_TILES * CALCADA_TILES;
        // The number holds column, row and state of wear in one. Were CALCADA_TILES 4, then 21
        // would be state 21 / 16 = 1, column 21 % 4 = 1 and row 5 / 4 = 1. Edge tiles do not know
        // their neighbours and have one fixed state.
        const Quadro lajes =
            tile_da_calcada(e, caso == 15 ? Emenda::de(cheia / PARTES) : Emenda{1, 0, 0},
                            cheia % CALCADA_TILES * TILE, cheia % PARTES / CALCADA_TILES * TILE);
        for (int y = 0; y < TILE; ++y)
            for (int x = 0; x < TILE; ++x)
                if (m(x + ALEM, y + ALEM)) p.ponto(x + ALEM, y + ALEM, lajes.em(x, y));
    } else if (e.junta == nada && caso == 15 && variante % 4 == 3) {  // worn stones
        // Seeded by the length of the name as well, so two kinds of road do not all show the same
        // stones.
        Sorteio r(lugar(caso, variante, static_cast<int>(tipo.size())));
        for (int n = 0; n < 1 + variante % 2; ++n) {
            const int x = ALEM + r.inteiro(1, 10), y = ALEM + r.inteiro(2, 13), w = r.inteiro(2, 4);
            // A dark line with a shorter bright one on top reads as a small stone lit from above.
            p.caixa(x, y, w, 1, e.escura);
            p.caixa(x + 1, y - 1, std::max(1, w - 2), 1, e.clara);
        }
    }
    // Laid after the stones, so the edge runs unbroken over them. The bright side is asked first
    // here, so it wins where both apply.
    m.cada([&](int x, int y) {
        if (!miolo(x, y, 2)) return;
        if (!m(x, y + 1) || !m(x + 1, y))
            p.ponto(x, y, e.clara);
        else if (!m(x, y - 1) || !m(x - 1, y))
            p.ponto(x, y, e.escura);
    });
    return miolo_do_tile(p);
}

Quadro tile_agua(std::string_view agua, int variante) {
    const Agua& a = agua_de(agua);
    Quadro p(TILE, TILE, a.base);
    Sorteio r(lugar(variante, 77));
    // Of every four variants one is still, one has a bright wave, one a dark wave and one both.
    // Cena takes the place modulo 8, so a quarter of its water is plain.
    if (variante % 4 == 1 || variante % 4 == 2) {
        const Molde& molde = ONDULA[r.inteiro(0, 2)];
        const int x = r.inteiro(1, 5), y = r.inteiro(2, 12);
        p.estampar(molde, {{'a', variante % 4 == 1 ? a.clara : a.escura}}, x, y);
    } else if (variante % 4 == 3) {
        const int y = r.inteiro(2, 9);
        p.estampar(ONDULA[0], {{'a', a.clara}}, r.inteiro(1, 5), y);
        // Four rows below the bright wave, so the two do not cross.
        p.estampar(ONDULA[1], {{'a', a.escura}}, r.inteiro(1, 5), y + 4);
    }
    return p;
}

namespace {

constexpr int LADO_AGUA = 128, FASES_DA_AGUA = 6;

// Over all four corners, so that the picture joins itself.
void repetido(Quadro& p, const Quadro& q, int x, int y) {
    // Copies go only to the left and upwards, since x and y are never negative and things can
    // stick out only to the right or below. A wave at 125 is drawn again at -3, where its end
    // comes in on the other side.
    for (int dx : {0, -LADO_AGUA})
        for (int dy : {0, -LADO_AGUA}) p.colar(q, x + dx, y + dy);
}

// A glint comes, is whole for a moment, and goes.
Quadro reflexo(const Molde& onda, Cor cor, int fase) {
    Quadro q(onda.largura(), onda.altura());
    if (fase == 0) return q;
    q.estampar(onda, {{'a', cor}}, 0, 0);
    // Phase 0 is empty, phases 1 and 5 show the middle half, 2 to 4 the whole wave. After 5
    // follows 0 again, so the round closes without a jump.
    const int resta = fase == 1 || fase == FASES_DA_AGUA - 1 ? q.largura() / 2 : q.largura();
    return q.recorte((q.largura() - resta) / 2, 0, resta, q.altura());
}

// Something small came up for air.
Quadro circulo_na_agua(const Agua& a, int fase) {
    constexpr int W = 17, H = 9;
    Quadro q(W, H);
    if (fase >= 4) return q;
    // The ring widens with each phase up to 7.9 by 4.1, just what the 17 x 9 picture holds. In
    // phases 4 and 5 the water is still.
    const double rx = 1 + 2.3 * fase, ry = 0.8 + 1.1 * fase;
    q.elipse(W / 2, H / 2, rx, ry, fase < 2 ? a.espuma : a.clara);
    if (fase == 0) return q;
    // The inside is emptied again to leave a ring one pixel thick. In phase 0 the spot is too
    // small for that and stays full.
    Mascara dentro = q.mascara_vazia();
    dentro.elipse(W / 2, H / 2, rx - 1, ry - 1);
    q.pintar(dentro, nada);
    // Before it goes, the ring breaks: two of every four columns are taken out.
    if (fase == 3)
        for (int x = 1; x < W; x += 4) q.caixa(x, 0, 2, H, nada);
    return q;
}

}  // namespace

// The dark waves only drift; the bright layer lies in phases side by side.
Quadro agua_em_movimento(std::string_view agua, bool brilho) {
    constexpr int CELULAS = 8, PASSO = LADO_AGUA / CELULAS;
    const Agua& a = agua_de(agua);
    const int fases = brilho ? FASES_DA_AGUA : 1;
    Quadro tira(LADO_AGUA * fases, LADO_AGUA);
    for (int fase = 0; fase < fases; ++fase) {
        Quadro p(LADO_AGUA, LADO_AGUA);
        Sorteio r(brilho ? 71 : 17);  // the same waves in every phase
        for (int j = 0; j < CELULAS; ++j)
            for (int i = 0; i < CELULAS; ++i) {
                // About half of the cells stay empty, or the raster of 8 x 8 would show.
                if (!r.chance(.5)) continue;
                const Molde& onda = r.um_de(ONDULA);
                const int x = i * PASSO + r.inteiro(0, 6), y = j * PASSO + r.inteiro(0, 13);
                // Each wave has its own start in the round, so they do not all blink together:
                // start 4 in phase 3 shows step 7 % 6 = 1.
                const int agora = (fase + r.inteiro(0, FASES_DA_AGUA - 1)) % FASES_DA_AGUA;
                // Drawn for every wave, also where the dark layer does not need it. The draws must
                // be the same number in each phase, or the waves would jump from one picture of
                // the strip to the next.
                const int sorte = r.inteiro(0, 31);
                // The dark layer is a single picture with whole waves, which is phase 2 of
                // reflexo. Of 32 bright ones, one is a ring, five are foam and the rest light.
                if (!brilho)
                    repetido(p, reflexo(onda, a.escura, 2), x, y);
                else if (sorte == 0)
                    repetido(p, circulo_na_agua(a, agora), x, y);
                else
                    repetido(p, reflexo(onda, sorte < 6 ? a.espuma : a.clara, agora), x, y);
            }
        tira.colar(p, fase * LADO_AGUA, 0);
    }
    return tira;
}

Quadro tile_agua_borda(std::string_view agua, int caso, int variante) {
    const Agua& a = agua_de(agua);
    const Mascara m = mascara_cantos(caso, variante, 2.4);
    Quadro p(LADO, LADO);
    constexpr std::array RISCO = {0, 3, -1, 5, 1, -3, 2, -2};  // the waters mix in streaks
    for (int y = 0; y < LADO; ++y)
        for (int x = 0; x < LADO; ++x) {
            // Two rows share one shift, and after 16 rows the pattern starts again. TILE is added
            // before the cast because y - ALEM is negative in the upper margin and would become a
            // huge number.
            const int d = RISCO[static_cast<size_t>(y - ALEM + TILE) / 2 % RISCO.size()];
            // The pixel half way is asked too, so a streak does not pick up water from beyond a
            // narrow gap.
            if (m(x + d, y) && m(x + d / 2, y)) p.ponto(x, y, a.base);
        }
    return miolo_do_tile(p);
}

// The face of a cliff is its south edge drawn straight down, in columns of rock that repeat every 16 pixels.
Falesia tile_falesia(std::string_view chao, int caso, int variante) {
    // The sheet is 26 pixels taller than usual: 22 for the face, the rest for the shadow and the
    // neighbours at its foot.
    constexpr int QUEDA = 22, ALTURA = LADO + 26;
    struct Rocha {
        Escala tons;
        int base;
    };
    // Only grounds with a row here can stand high; at throws for the others, praia for one. A new
    // kind of high ground needs its row here besides the one in the table of grounds.
    static const std::map<std::string_view, Rocha> rochas = {
        {"rochoso", {STONE, 3}},      {"deserto", {SKIN_A, 2}},
        {"canion", {SKIN_A, 1}},      {"neve", {STONE, 3}},
        {"campo", {STONE, 3}},        {"amaldicoada", {INK, 2}},
        {"mortos", {INK, 3}},         {"sal", {SAND, 3}},
        {"vaza", {WOOD, 3}},          {"leito", {SKIN_A, 2}},
        {"garganta", {SKIN_A, 1}},    {"basalto", {STONE, 1}},
        {"ocre", {SKIN_B, 3}},        {"restinga", {STONE, 3}},
        {"capim", {STONE, 3}},        {"borralho", {STONE, 3}},
        {"breu", {INK, 2}},           {"colmeal", {GOLD, 2}},
        {"mata", {STONE, 2}},         {"tinteiro", {INK, 3}},
        {"geleira", {SEA, 3}},        {"moinho_alto", {WOOD, 3}},
        {"salina_alto", {SAND, 3}},   {"colmeia_alto", {GOLD, 2}},
        {"fole_alto", {STONE, 2}},    {"naufragio_alto", {TEAL, 2}},
        {"vendaval_alto", {SNOW, 2}}, {"cartorio_alto", {SNOW, 3}},
        {"baile_alto", {ROSE, 2}},    {"escuridao_alto", {INK, 2}},
        {"prova_alto", {STONE, 3}},
    };
    const Rocha& rocha = rochas.at(chao);
    const Terreno& t = terrenos().at(chao);
    const Mascara cantos = mascara_cantos(caso, variante, 1.0);
    Mascara m(LADO, ALTURA);
    // Below the sheet the last row is repeated. High ground that leaves the tile to the south thus
    // goes on and gets no face, while a southern edge inside the tile has open room beneath it.
    for (int y = 0; y < ALTURA; ++y)
        for (int x = 0; x < LADO; ++x) m.por(x, y, cantos(x, std::min(y, LADO - 1)));

    Quadro p(LADO, ALTURA);
    p.pintar(m, t.base);
    // The sides are narrow bands of rock, or a ridge that runs north would be a line that nobody believes.
    constexpr int OESTE = 3, LESTE = 5;
    // High ground and side bands together, the solid part from which the face falls. The loop asks
    // m and not corpo, or each pixel added would widen the band further.
    Mascara corpo = m;
    for (int y = 0; y < ALTURA; ++y)
        for (int x = 0; x < LADO; ++x) {
            if (m(x, y)) continue;
            auto longe = [&](int passo, int ate) {  // how far the high ground is, that way
                for (int d = 1; d <= ate; ++d)
                    if (m(x + d * passo, y)) return d;
                return 0;
            };
            // o is set west of the high ground and l east of it, each as the distance in pixels, 0
            // if there is none near enough.
            const int o = longe(1, OESTE), l = longe(-1, LESTE);
            if (!o && !l) continue;
            // A crack every eight rows, four rows lower for pixels three to five away from the
            // edge, so that it does not run through the band as a straight line.
            const int junta = (y + (o + l) / 3 * 4 + variante * 3) % 8;
            // Light from the west: that side is brighter than the rock, most of all at its outer
            // pixel. The east side has one bright pixel at the edge, then darkens to two steps
            // below. If both sides are near, the east one counts.
            int c = rocha.base + (l ? (l == 1 ? 1 : l < LESTE ? -1 : -2) : o == OESTE ? 2 : 1);
            if (junta == 0) --c;
            corpo.por(x, y);
            p.ponto(x, y, rocha.tons[c]);
        }
    Mascara face(LADO, ALTURA);
    for (int x = 0; x < LADO; ++x)
        for (int y = 0, k = 0; y < ALTURA; ++y) {  // k: how far below the edge
            // Each solid pixel starts the count again, so the face hangs from the lowest one in
            // the column and is at most QUEDA pixels high. Above the rock k is still 0 and nothing
            // is drawn.
            if (corpo(x, y)) {
                k = 1;
                continue;
            }
            if (k == 0 || k > QUEDA) continue;
            // Counted within the tile, so the columns of rock go on across the seam. TILE is added
            // because x - ALEM is negative in the left margin.
            const int u = (x - ALEM + TILE) % TILE,
                      passo = (k / 7 + variante) % 2;  // cracks step aside every 7 pixels
            const int coluna = u < 5 + passo ? 0 : u < 11 - passo ? 1 : 2;
            // One column of three is a step brighter: the first down to 13 pixels below the edge,
            // the third from there on. This breaks the face into blocks.
            int c = rocha.base + ((coluna + (k > 13)) % 3 == 0);
            // The cracks do not run the full height: the first ends after 14 pixels, the second
            // begins at 9, and the one at the seam is broken every nine pixels.
            if ((u == 5 + passo && k < 15) || (u == 11 - passo && k > 8) || (u == 0 && k % 9 > 1))
                c = rocha.base - 1;
            else if (u == 1 && k < 9)
                c = rocha.base + 2;
            // These two come after the cracks on purpose: the top two rows are bright all along,
            // and the last four are never brighter than one step below the rock, so the face sinks
            // into shade.
            if (k <= 2) c = rocha.base + 2;
            if (k > QUEDA - 4) c = std::min(c, rocha.base - 1);
            face.por(x, y);
            p.ponto(x, y, rocha.tons[c]);
            ++k;
        }
    auto livre = [&](int x, int y) { return !face(x, y) && !corpo(x, y); };
    Mascara rente(LADO, ALTURA);
    // The row right under the face. Where high ground or another face follows there is no floor
    // for a shadow to fall on, hence the test with livre.
    face.movida(0, 1).cada([&](int x, int y) { rente.por(x, y, livre(x, y)); });
    Mascara sombra = rente;
    // A second row below the first. Pixels of the first row are kept, as por would otherwise clear
    // them where the two overlap.
    rente.movida(0, 1).cada([&](int x, int y) { sombra.por(x, y, livre(x, y) || rente(x, y)); });
    p.pintar(sombra, mais_escura(t.base));

    for (int y = 0; y < ALTURA; ++y)
        for (int x = 0; x < LADO; ++x) {
            const bool dentro = x >= 1 && y >= 1 && x < LADO - 1 && y < ALTURA - 1;
            if (m(x, y) && dentro) {
                // Unlike in aros the southern edge is lit, as it is the brink over the face; only
                // the east is dark, and it is asked first.
                if (!m(x + 1, y))
                    p.ponto(x, y, t.escuro);
                else if (!m(x, y - 1) || !m(x - 1, y) || !m(x, y + 1))
                    p.ponto(x, y, t.aro);
            }
            // To the north one sees only the lip of the rock.
            if (livre(x, y) && corpo(x, y + 1))
                p.ponto(x, y, rocha.tons[rocha.base + 1]);
            else if (livre(x, y) && corpo(x, y + 2))
                p.ponto(x, y, rocha.tons[rocha.base - 1]);
        }

    // The part that falls on the tile below, without the high ground and its side bands, since
    // that tile draws those itself. Cena lays it over the finished ground, so it holds only face
    // and shadow and is empty elsewhere.
    Quadro pe(TILE, TILE);
    const Mascara abaixo = rente.movida(0, 1);
    for (int y = 0; y < TILE; ++y)
        for (int x = 0; x < TILE; ++x) {
            const int u = x + ALEM, v = y + ALEM + TILE;
            if (!corpo(u, v) && (face(u, v) || rente(u, v) || abaixo(u, v))) pe.ponto(x, y, p.em(u, v));
        }
    return {miolo_do_tile(p), pe};
}

}  // namespace arte
