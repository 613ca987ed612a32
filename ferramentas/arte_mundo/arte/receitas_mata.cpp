/*
 * Fills the recipe list with trees, low plants, rocks, finds and ground drifts, and separately
 * with the three kinds of resource for ten bands. Each group has a small local helper that fills
 * in the fields its families share, so that a line holds little more than a name, a count and a
 * drawing. Nothing is painted here: the lambdas are stored in the recipes and run after these
 * functions have returned, so they keep copies of what they need. Where a family differs from its
 * group, the entry just pushed is changed through r.back().
 */
#include <array>

#include "ferramentas/arte_mundo/arte/catalogo.h"
#include "ferramentas/arte_mundo/arte/chao.h"
#include "ferramentas/arte_mundo/arte/pedras.h"
#include "ferramentas/arte_mundo/arte/plantas.h"
#include "ferramentas/arte_mundo/arte/receitas.h"
#include "ferramentas/arte_mundo/arte/recursos.h"

namespace arte {

namespace {

// Trees block a single tile whatever the size of their crown. The drawings go through cada, which
// drops the Momento, so none of them can move or change at night.
void arvores(Receitas& r) {
    auto arvore = [&](std::string familia, int quantas, std::function<Quadro(int)> f) {
        r.push_back({.familia = std::move(familia),
                     .quantos = quantas,
                     .categoria = "arvore",
                     .pegada_l = 1,
                     .desenhar = cada(std::move(f))});
    };
    // The ternaries vary a family by its number: here n 4 and 8 are drawn at .9 and the others at
    // 1. Families of one kind often shift n, as ARV_CARVALHO_PEQUENO does with 11 to 15, so that
    // they don't repeat the same numbers.
    arvore("ARV_CARVALHO_CAMPO", 8, [](int n) { return carvalho(n, CAMPO, n % 4 ? 1 : .9); });
    arvore("ARV_CARVALHO_PEQUENO", 5, [](int n) { return carvalho(n + 10, CAMPO, n % 2 ? .8 : .75); });
    arvore("ARV_CARVALHO_FRESCO", 5, [](int n) { return carvalho(n + 20, FRESCO, n % 2 ? .8 : .9); });
    arvore("ARV_CARVALHO_FUNDO", 8, [](int n) { return carvalho(n, FUNDO); });
    arvore("ARV_CARVALHO_OUTONO", 3, [](int n) { return carvalho(n + 2, OUTONO, n == 2 ? .85 : 1); });
    arvore("ARV_CARVALHO_ROSA", 3, [](int n) { return carvalho(n + 4, ROSA, n == 2 ? .8 : 1); });
    arvore("ARV_CARVALHO_SANGUE", 6, [](int n) { return carvalho(n + 2, SANGUE, n % 2 ? 1 : .9); });
    arvore("ARV_CARVALHO_VIOLETA", 3, [](int n) { return carvalho(n + 4, VIOLETA, .9); });
    arvore("ARV_CARVALHO_CINZA", 4, [](int n) { return carvalho(n + 8, CINZA, n % 2 ? .9 : 1); });
    arvore("ARV_FRUTA_CINZA", 5,
           [](int n) { return carvalho(n + 8, BORRALHO, n % 2 ? .8 : .9, n % 3 ? ember4 : nada); });
    // The two choices cross, so the four trees all differ: 1 is CAMPO with rose3, 2 FRESCO with
    // rose3, 3 CAMPO with ember4, 4 FRESCO with ember4.
    arvore("ARV_FRUTA", 4,
           [](int n) { return carvalho(n + 5, n % 2 ? CAMPO : FRESCO, .9, n < 3 ? rose3 : ember4); });
    arvore("ARV_ALTA_CAMPO", 5, [](int n) { return arvore_alta(n); });
    arvore("ARV_ALTA_FRESCO", 3, [](int n) { return arvore_alta(n + 5, FRESCO); });
    arvore("ARV_ALTA_FUNDO", 4, [](int n) { return arvore_alta(n + 8, FUNDO); });
    arvore("ARV_BETULA", 5, [](int n) { return betula(n); });
    arvore("ARV_BETULA_OURO", 3, [](int n) { return betula(n + 2, OURO); });
    // Number 4 is the odd one out, with 40 and 26 where the others have 48 and 30; 3 and 6 take
    // CAMPO.
    arvore("ARV_PINHEIRO", 6,
           [](int n) { return pinheiro(n, n % 3 ? FUNDO : CAMPO, 0, n == 4 ? 40 : 48, n == 4 ? 26 : 30); });
    arvore("ARV_PINHEIRO_NEVE", 8, [](int n) {
        // The array is indexed by the remainder, not by n - 1: n 4 and 8 take 1, n 3 and 7 take 3,
        // and the rest take 2.
        return pinheiro(n + 3, n % 3 ? FUNDO : MAR, std::array{1, 2, 2, 3}[n % 4]);
    });
    arvore("ARV_PINHEIRO_MAR", 4, [](int n) { return pinheiro(n, MAR); });
    arvore("ARV_PINHEIRO_JOVEM", 4, [](int n) { return pinheiro(n + 6, n % 2 ? MAR : FUNDO, 2, 32, 20, 3); });
    arvore("ARV_PINHEIRO_MANSO", 6, [](int n) { return pinheiro_manso(n, n % 3 ? FUNDO : CAMPO); });
    arvore("ARV_PALMEIRA", 8, [](int n) { return palmeira(n, n % 3 ? CAMPO : FRESCO); });
    arvore("ARV_SALGUEIRO", 5, [](int n) { return salgueiro(n); });
    arvore("ARV_SALGUEIRO_FUNDO", 3, [](int n) { return salgueiro(n + 4, n == 2 ? MAR : FUNDO); });
    arvore("ARV_SECA", 5, [](int n) { return arvore_seca(n + 3); });
    arvore("ARV_SECA_MUSGO", 4, [](int n) {
        return arvore_seca(n * 2, n % 2 ? MOSS : WOOD, {moss3, moss4});
    });
    arvore("ARV_SECA_CINZA", 6, [](int n) { return arvore_seca(n + 4, n % 3 ? INK : STONE); });
    arvore("ARV_SECA_NEVE", 3, [](int n) { return arvore_seca(n + 2, STONE); });
    arvore("ARV_SECA_SANGUE", 5, [](int n) { return arvore_seca(n + 5, INK, {rose2, rose3}); });
    arvore("ARV_SECA_OLHOS", 4, [](int n) { return arvore_seca(n + 6, INK, {}, n % 2 ? ember4 : teal5); });
    arvore("ARV_BAMBU", 4, bambu);
}

// The footprint is left at its default width of 0, so one walks through these plants. The category
// is a parameter here because bushes, grass, reeds, flowers and mushrooms share the helper.
void plantas(Receitas& r) {
    auto planta = [&](std::string familia, int quantas, std::string categoria, std::function<Quadro(int)> f) {
        r.push_back({.familia = std::move(familia),
                     .quantos = quantas,
                     .categoria = std::move(categoria),
                     .desenhar = cada(std::move(f))});
    };
    // The cactus is the only plant of this group that blocks a tile. The change has to follow its
    // own planta call at once, as r.back() is whatever was pushed last.
    planta("ARB_CACTO", 6, "arbusto", cacto), r.back().pegada_l = 1;
    planta("ARB_CAMPO", 4, "arbusto", [](int n) { return arbusto(n, CAMPO, n % 2 ? 20 : 22); });
    planta("ARB_FRESCO", 4, "arbusto", [](int n) { return arbusto(n + 4, FRESCO, n % 2 ? 18 : 22); });
    planta("ARB_BAGAS", 3, "arbusto",
           [](int n) { return arbusto(n + 1, n % 2 ? FRESCO : CAMPO, 22, n == 3 ? violet4 : rose3); });
    planta("ARB_FUNDO", 3, "arbusto", [](int n) { return arbusto(n + 2, FUNDO); });
    planta("ARB_MUSGO", 3, "arbusto", [](int n) { return arbusto(n + 3, MUSGO, 18); });
    planta("ARB_SANGUE", 3, "arbusto", [](int n) { return arbusto(n + 2, SANGUE); });
    planta("ARB_NEVE", 3, "arbusto", [](int n) {
        return arbusto(n + 6, {{teal1, teal2, snow2, snow4, snow5}}, 20, n == 2 ? rose3 : nada);
    });
    planta("GRA_ALTA", 6, "grama", [](int n) { return capim(n); });
    planta("GRA_MUSGO", 4, "grama", [](int n) { return capim(n + 2, MOSS, 5); });
    planta("GRA_SECA", 4, "grama", [](int n) { return capim(n + 4, SAND, 4); });
    planta("JUN_JUNCO", 6, "junco", junco);
    // These families have one picture each, so the lambda ignores n and asks for the herb by its
    // key.
    planta("FLO_ERVA", 1, "flor", [](int) { return erva("erva"); });
    planta("FLO_VIOLETA", 1, "flor", [](int) { return erva("flor"); });
    planta("FLO_LOTUS", 1, "flor", [](int) { return erva("lotus"); });
    planta("FLO_GELO", 1, "flor", [](int) { return erva("gelo"); });
    planta("FLO_RAIZ", 1, "flor", [](int) { return erva("raiz"); });
    planta("COG_VERMELHO", 1, "cogumelo", [](int) { return erva("cogumelo"); });
}

// Rocks of one family differ by small steps round a nominal size, and that nominal size alone
// decides whether they block the way.
void pedras(Receitas& r) {
    const ModoPedra com_neve{.musgo = {}, .neve = Capa{snow3, snow5}},
        com_musgo{.musgo = Capa{grass3, grass5}, .neve = {}};
    auto rocha = [&](std::string familia, int quantas, int w, int h, Escala tons, int base,
                     const ModoPedra& modo = {}) {
        // The comparison becomes the footprint: a nominal width of 20 or more blocks one tile,
        // less blocks none. PED_CINZA_M at 23 stops a walker, PED_CINZA_P at 15 doesn't.
        r.push_back({.familia = std::move(familia),
                     .quantos = quantas,
                     .categoria = "pedra",
                     .pegada_l = w >= 20,
                     .desenhar = cada([=](int n) {
                         // The width moves by -2, 0 or 2 and the height by -1 or 1. For
                         // PED_CINZA_G, n 1 gives pedra(35, 32, 25) and n 2 gives pedra(38, 34,
                         // 23). The capture by value also copies modo, which matters because
                         // com_neve and com_musgo are gone once pedras returns.
                         return pedra(n * 3 + w, w + (n % 3) * 2 - 2, h + n % 2 * 2 - 1, tons, base, modo);
                     })});
    };
    rocha("PED_CINZA_G", 5, 32, 24, STONE, 3), rocha("PED_CINZA_M", 5, 23, 17, STONE, 3),
        rocha("PED_CINZA_P", 5, 15, 11, STONE, 3);
    rocha("PED_MUSGO", 4, 23, 17, STONE, 3, com_musgo);
    rocha("PED_AREIA_M", 4, 22, 16, SAND, 2), rocha("PED_AREIA_P", 4, 15, 11, SAND, 2);
    rocha("PED_VERMELHA_G", 5, 29, 21, SKIN_A, 2), rocha("PED_VERMELHA_P", 5, 16, 12, SKIN_A, 2);
    rocha("PED_NEVE_G", 5, 26, 19, STONE, 3, com_neve), rocha("PED_NEVE_P", 4, 16, 12, STONE, 3, com_neve);
    rocha("PED_SAL_G", 4, 28, 19, SNOW, 4), rocha("PED_SAL_P", 4, 15, 11, SNOW, 4);
    rocha("PED_BREU_G", 4, 26, 19, INK, 3), rocha("PED_BREU_P", 4, 16, 12, INK, 3);
    rocha("PED_PANTANO", 4, 21, 15, MOSS, 2);
    // These are pushed directly because they need a footprint of 4 by 2 tiles and have no
    // category. The sizes grow with n, from 70 and 57 at n 1 to 82 and 66 at n 4.
    r.push_back({.familia = "MESA_VERMELHA_G",
                 .quantos = 4,
                 .pegada_l = 4,
                 .pegada_a = 2,
                 .desenhar = cada([](int n) { return mesa(n, 66 + n * 4, 54 + n * 3); })});
    r.push_back({.familia = "MESA_VERMELHA_P", .quantos = 3, .pegada_l = 2, .desenhar = cada([](int n) {
                                                                                return mesa(n + 4, 36 + n * 2,
                                                                                            30 + n * 2);
                                                                            })});
}

// Flat stones to cross a brook on, with the water's light round them.
Quadro passadeira(int n) {
    Quadro p(44, 40);
    constexpr std::array<std::array<int, 4>, 7> LUGARES = {{{8, 9, 5, 3},
                                                            {20, 6, 4, 3},
                                                            {33, 11, 5, 3},
                                                            {14, 19, 5, 4},
                                                            {27, 21, 6, 4},
                                                            {9, 31, 4, 3},
                                                            {34, 32, 5, 3}}};
    for (const auto& [x, y, rx, ry] : LUGARES) {
        // The second picture is the first turned left to right: on a canvas 44 wide, column x goes
        // to 43 - x, so 8 becomes 35. Only the centres are turned, so the highlight stays at the
        // upper left in both.
        const int cx = n == 1 ? x : 43 - x;
        // The order makes the stone: a rim of water one pixel wider and lower, the dark side, the
        // top one pixel higher, and last the small highlight. Each covers part of the one before.
        p.elipse(cx, y + 1, rx + 1, ry + 1, sea5), p.elipse(cx, y + 1, rx, ry, stone2);
        p.elipse(cx, y, rx, ry, stone4), p.elipse(cx - 1, y - 1, rx - 2, ry - 2, stone5);
    }
    p.pe = {22, 24};
    return p;
}

// Things found in the open get no category. The helper takes the blocked width, and 0 leaves the
// thing open to walk over.
void achados(Receitas& r) {
    auto coisa = [&](std::string familia, int quantas, int pegada, std::function<Quadro(int)> f) {
        r.push_back({.familia = std::move(familia),
                     .quantos = quantas,
                     .pegada_l = pegada,
                     .desenhar = cada(std::move(f))});
    };
    coisa("OBJ_TOCO", 3, 1, [](int n) { return toco(n); });
    coisa("OBJ_TOCO_NEVE", 2, 1, [](int n) { return toco(n, true); });
    coisa("OBJ_TOCO_CANECA", 2, 1, [](int n) { return toco_com_caneca(n, false); });
    coisa("OBJ_TOCO_CANECA_USADA", 1, 1, [](int n) { return toco_com_caneca(n, true); });
    coisa("OBJ_TRONCO", 2, 1, [](int n) { return n == 1 ? tronco_caido() : tronco_caido().espelhado(); });
    // This one moves, so it takes the Momento itself instead of going through cada, which would
    // freeze it on one picture. Three pictures at 9 a second make a loop of a third of a second.
    r.push_back({.familia = "OBJ_TRONCO_RAIO",
                 .pegada_l = 1,
                 .desenhar = [](int, Momento m) { return tronco_de_raio(m.quadro); },
                 .quadros = 3,
                 .ritmo = 9,
                 .luz = 110});
    struct Ruina {
        const char* nome;
        Escala tons;
        int base;
    };
    // Each of the three stones gives a column, an arch and a stair, named by the suffix, as in
    // OBJ_ARCO_BREU. The lambdas copy tons and base, since the table lives only as long as the
    // loop.
    for (const auto& [nome, tons, base] :
         {Ruina{"CINZA", STONE, 3}, {"AREIA", SKIN_A, 2}, {"BREU", INK, 3}}) {
        const std::string fim = std::string("_") + nome;
        coisa("OBJ_COLUNA" + fim, 2, 1, [=](int n) {
            return n == 1 ? coluna_quebrada(tons, base) : coluna_quebrada(tons, base).espelhado();
        });
        coisa("OBJ_ARCO" + fim, 1, 4, [=](int) { return arco_quebrado(tons, base); });
        coisa("OBJ_ESCADA" + fim, 1, 0, [=](int) { return escada(32, 30, tons, base); }),
            r.back().deitado = true;
    }
    // One in a whole landscape: by it people know where they are.
    for (const auto& [nome, folhas] : {std::pair{"CAMPO", &CAMPO},
                                       {"FUNDO", &FUNDO},
                                       {"OUTONO", &OUTONO},
                                       {"ROSA", &ROSA},
                                       {"CINZA", &CINZA},
                                       {"SANGUE", &SANGUE},
                                       {"MUSGO", &MUSGO}})
        coisa(std::string("OBJ_ARVORE_VELHA_") + nome, 2, 2,
              [folhas = folhas](int n) { return arvore_velha(n, *folhas); });
    coisa("OBJ_PASSADEIRA", 2, 0, passadeira), r.back().deitado = true;
    coisa("OBJ_TUMULO", 3, 1, [](int n) { return tumulo(n - 1); });
    // The second argument grows by 9 with each number, from 93 at n 1 to 138 at n 6.
    coisa("OBJ_DUNA", 6, 0, [](int n) { return duna(n, 84 + n * 9); }), r.back().deitado = true;
}

// Each ground gives three sizes for each of its drift types, with four pictures apiece, so two
// types would make 6 families and 24 pictures. A ground with no types adds nothing. The loop
// variables are captured by value because they change before the drawing runs.
void derivas(Receitas& r) {
    for (const Chao& c : chaos())
        for (int tipo = 0; tipo < tipos_de_deriva(c.nome); ++tipo)
            for (int tamanho = 0; tamanho < 3; ++tamanho)
                r.push_back(
                    {.familia = familia_da_deriva(c.nome, tipo, tamanho),
                     .quantos = 4,
                     .desenhar = cada([=, nome = c.nome](int n) { return deriva(nome, tipo, tamanho, n); }),
                     .deitado = true});
}

}  // namespace

// The commas run the groups from left to right, and that order is the order of the recipes in the
// list.
void receitas_da_mata(Receitas& r) { arvores(r), plantas(r), pedras(r), achados(r), derivas(r); }

// Every band gets one ore, one tree and one herb, in that order. The name carries the level from
// NIVEIS, while the drawing function receives the band's index, 0 to 9.
void receitas_dos_recursos(Receitas& r) {
    for (int faixa = 0; faixa < 10; ++faixa) {
        const int nivel = NIVEIS[faixa];
        std::string fim = "_N";
        // Levels below 10 are padded to two digits: 5 would give _N05 and 12 gives _N12.
        fim += nivel < 10 ? "0" : "";
        fim += std::to_string(nivel);
        // The inner lambda copies faixa and f, though the helper itself sees faixa by reference; a
        // reference kept in the recipe would dangle after the loop.
        auto tres = [&](const char* tipo, const char* categoria, int pegada, int luz, Quadro (*f)(int, int)) {
            r.push_back({.familia = tipo + fim,
                         .quantos = 3,
                         .categoria = categoria,
                         .pegada_l = pegada,
                         .desenhar = cada([=](int n) { return f(faixa, n); }),
                         .luz = luz});
        };
        // The light conditions match the glows painted by the drawing functions: veio adds one
        // from band 8 on, madeira_de_lei and erva_de_lei only at band 9. Change one side and the
        // other has to follow.
        tres("MIN", "pedra", 1, faixa >= 8 ? 46 : 0, veio);
        tres("MAD", "arvore", 1, faixa == 9 ? 80 : 0, madeira_de_lei);
        tres("ERV", "flor", 0, faixa == 9 ? 34 : 0, erva_de_lei);
    }
}

}  // namespace arte
