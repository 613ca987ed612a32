/*
 * Builds the recipes for what stands in towns and camps and for the houses. Things common to all
 * peoples are listed once; lamps, wells, walls and the like are repeated for each people in POVOS,
 * with its name in the family and in cultura. Houses multiply further, by people, by style and by
 * the table CASAS. Drawings that depend on night or on a moving picture take the Momento
 * themselves, the others go through cada.
 */
#include <array>

#include "ferramentas/arte_mundo/arte/casas.h"
#include "ferramentas/arte_mundo/arte/coisas.h"
#include "ferramentas/arte_mundo/arte/plantas.h"
#include "ferramentas/arte_mundo/arte/receitas.h"

namespace arte {

namespace {

// Only the plain letters a to z are changed; digits, underscores and accented bytes pass through
// as they are.
std::string maiusculas(std::string_view s) {
    std::string r(s);
    for (char& c : r)
        if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
    return r;
}

// Joins family and people with an underscore, the name in capitals, so that each people has its
// own family.
std::string do_povo(std::string familia, Povo povo) {
    familia += '_';
    familia += maiusculas(nome_do_povo(povo));
    return familia;
}

// The helper sets the category to vila and the depth stays at one tile; the exceptions are patched
// through r.back() right after their call.
void de_todos(Receitas& r) {
    auto coisa = [&](std::string familia, int quantas, int pegada, std::function<Quadro(int)> f) {
        r.push_back({.familia = std::move(familia),
                     .quantos = quantas,
                     .categoria = "vila",
                     .pegada_l = pegada,
                     .desenhar = cada(std::move(f))});
    };
    coisa("VIL_PLACA", 2, 1, [](int n) { return placa_de_caminho(3 - n); });
    // Numbers start at 1 and the array at 0, hence n - 1. The count passed to coisa must not
    // exceed the length of the array, here 3, or the index runs past its end; the same holds for
    // the other lists below.
    coisa("VIL_BARRIL", 3, 1, [](int n) { return barril(std::array<Cor, 3>{nada, sea3, gold3}[n - 1]); });
    coisa("VIL_CAIXOTE", 5, 1, [](int n) {
        return caixote(std::array<Cor, 5>{nada, ember3, grass4, gold4, rose3}[n - 1]);
    });
    // Cloth and goods are two parallel lists: stall 2 takes SEA and the second row of goods. A
    // seventh stall needs a new entry in both.
    coisa("VIL_BARRACA", 6, 3, [](int n) {
        static constexpr std::array<Escala, 6> PANOS = {ROSE, SEA, TEAL, VIOLET, GOLD, EMBER};
        static constexpr std::array<std::array<Cor, 3>, 6> BENS = {{{ember3, grass4, gold4},
                                                                    {gold4, rose3, grass4},
                                                                    {sea4, stone5, sea3},
                                                                    {violet4, rose4, sea4},
                                                                    {rose3, wood4, grass4},
                                                                    {gold3, sand4, ember3}}};
        return barraca(PANOS[n - 1], BENS[n - 1]);
    });
    coisa("VIL_ASSENTO", 2, 1, [](int) { return banco(); });
    coisa("VIL_FENO", 2, 1, [](int n) { return n == 1 ? feno() : feno().espelhado(); });
    coisa("VIL_CARROCA", 2, 2, [](int n) { return n == 1 ? carroca() : carroca().espelhado(); });
    // It is static because the lambdas below read it without capturing it, long after this
    // function has returned. Both sizes of flower bed share its three rows.
    static constexpr std::array<std::array<Cor, 4>, 3> FLORES = {
        {{rose4, gold4, sand5, violet4}, {gold4, gold5, sand5, ember4}, {violet4, sea5, sand5, rose4}}};
    coisa("VIL_CANTEIRO_2", 3, 0, [](int n) { return canteiro(32, FLORES[n - 1]); });
    coisa("VIL_CANTEIRO_3", 3, 0, [](int n) { return canteiro(46, FLORES[n - 1]); });
    coisa("VIL_VARAL", 3, 2, varal), coisa("VIL_REDE", 3, 2, rede), coisa("VIL_LENHA", 2, 1, lenha),
        coisa("VIL_VASO", 4, 1, vaso);
    // Boats afloat and boats on land are separate families with the same numbers, so VIL_BOTE 2
    // and VIL_BOTE_EM_TERRA 2 are both the mirrored boat.
    for (const bool em_terra : {false, true}) {
        const std::string fim = em_terra ? "_EM_TERRA" : "";
        coisa("VIL_BOTE" + fim, 2, 3,
              [=](int n) { return n == 1 ? barco(nada, em_terra) : barco(nada, em_terra).espelhado(); });
        coisa("VIL_VELEIRO" + fim, 3, 3, [=](int n) {
            return barco(std::array<Cor, 3>{rose3, sea3, gold3}[n - 1], em_terra);
        });
    }
    for (int n : {3, 5, 7})
        coisa("VIL_PIER_" + std::to_string(n), 1, 0, [=](int) { return pier(n); }), r.back().deitado = true;
    struct Tipo {
        const char* nome;
        Cerca cerca;
    };
    for (const auto& [nome, tipo] : {Tipo{"MADEIRA", Cerca::madeira},
                                     {"BRANCA", Cerca::branca},
                                     {"PEDRA", Cerca::pedra},
                                     {"OSSO", Cerca::osso}}) {
        const std::string f = std::string("VIL_CERCA_") + nome;
        // The length in tiles is also the blocked width. A piece of 2 asks for cerca(3) and puts
        // pe.x at 16, a piece of 4 asks for cerca(5) and puts it at 32, which lets neighbours
        // share a post.
        for (int n : {2, 4})
            coisa(f + "_" + std::to_string(n), 1, n, [=](int) {
                Quadro q = cerca(n + 1, tipo);
                q.pe.x = n * 8;  // its last post is the first one of the next piece
                return q;
            });
        // The upright piece is one tile wide and two deep, and the helper only knows widths, so
        // the depth is set afterwards.
        coisa(f + "_V2", 1, 1, [=](int) { return cerca_em_pe(2, tipo); }), r.back().pegada_a = 2;
    }
    // The numbers 1 to 14 each get a family of their own; 0 and 15 get none.
    for (int cantos = 1; cantos < 15; ++cantos)
        coisa("VIL_BEIRA_DE_PONTE_" + std::to_string(cantos), 1, 0, [=](int) { return beira_de_ponte(cantos); });
    // Camps, and the way down into the sewer.
    coisa("OBJ_OSSADA", 3, 0, [](int n) { return ossada(n - 1); }), r.back().categoria.clear();
    // Camp things aren't town things, so the category the helper filled in is emptied again.
    coisa("OBJ_TENDA", 3, 2, [](int n) { return tenda(n - 1); }), r.back().categoria.clear();
    r.push_back({.familia = "OBJ_FOGUEIRA",
                 .pegada_l = 1,
                 .desenhar = [](int, Momento m) { return fogueira(m.quadro); },
                 .quadros = 4,
                 .ritmo = 8,
                 .luz = 130});
    coisa("OBJ_ESG_ESGOTO", 1, 1, [](int) { return bueiro(); }), r.back().categoria.clear(),
        r.back().sem_numero = true;
}

// Adds one set of town pieces and walls for a single people. The helper returns a reference into
// the vector, which the next push_back may move, so a returned Receita& must be finished with
// before coisa is called again.
void de_cada_povo(Receitas& r, Povo povo) {
    auto coisa = [&](const char* familia, const char* categoria, int pegada_l, int pegada_a,
                     std::function<Quadro(int)> f) -> Receita& {
        r.push_back({.familia = do_povo(familia, povo),
                     .categoria = categoria,
                     .cultura = std::string(nome_do_povo(povo)),
                     .pegada_l = pegada_l,
                     .pegada_a = pegada_a,
                     .desenhar = cada(std::move(f))});
        return r.back();
    };
    // The empty function is only a placeholder: cada wraps it into something that throws when
    // called, so the real drawing has to be set before anyone uses the recipe.
    Receita& lampada = coisa("VIL_LAMPIAO", "vila", 1, 1, {});
    lampada.desenhar = [povo](int, Momento m) { return lampiao(povo, m.noite, m.quadro); };
    lampada.noite = true, lampada.luz = 120;
    // Only rerez lamps move, four pictures at 8 a second; the others keep the single picture but
    // still change at night.
    if (povo == Povo::rerez) lampada.quadros = 4, lampada.ritmo = 8;  // an open flame
    coisa("VIL_POCO", "vila", 2, 1, [=](int) { return poco(povo); });
    // The fountain moves for every people, three pictures at the default 7 a second; only the
    // stone differs, SAND for rerez and STONE for the rest.
    Receita& agua = coisa("VIL_FONTE", "vila", 4, 2, {});
    agua.desenhar = [povo](int, Momento m) {
        return povo == Povo::rerez ? fonte(SAND, 3, m.quadro) : fonte(STONE, 4, m.quadro);
    };
    agua.quadros = 3;
    coisa("VIL_ESTANDARTE", "vila", 1, 1, [=](int) { return mastro(povo); });
    coisa("VIL_ESTATUA", "vila", 2, 1, [=](int) { return estatua(povo); });
    coisa("MUR_RETO", "construcao", 2, 1, [=](int) { return muralha(povo); });
    coisa("MUR_LADO", "construcao", 2, 2, [=](int) { return muralha_de_lado(povo); });
    coisa("MUR_TORRE", "construcao", 2, 2, [=](int) { return torre_da_muralha(povo); });
    coisa("MUR_PORTAO", "construcao", 6, 2, [=](int) { return portao(povo); }).vao = 2;
}

// Dwellings come in four shapes, so that no street repeats itself.
constexpr std::array<std::string_view, 4> MORADAS = {"casa", "casa_canhota", "sobrado", "casa"};

struct Casa {
    const char* tipo;
    int frente, fundo;  // in tiles
    int luz;
};
// One row per building: tipo is both the key given to construir and, in capitals, part of the
// family name; frente and fundo become the blocked tiles. A new row adds a family for every people
// and style.
constexpr Casa CASAS[] = {
    {"casa", 5, 3, 70},      {"fazenda", 6, 3, 70},  {"ferraria", 6, 3, 100},   {"taverna", 7, 4, 110},
    {"guilda", 8, 4, 110},   {"templo", 7, 4, 90},   {"torre", 2, 2, 60},       {"loja", 5, 3, 80},
    {"banco", 6, 4, 80},     {"correio", 5, 3, 70},  {"cura", 5, 3, 80},        {"estabulo", 7, 3, 80},
    {"oficina", 6, 3, 80},   {"armazem", 6, 4, 70},  {"forum", 8, 4, 100},      {"leilao", 7, 4, 90},
    {"joalheria", 5, 3, 80}, {"alquimia", 5, 3, 80}, {"carpintaria", 6, 3, 80}, {"tecelagem", 6, 3, 80},
    {"moinho", 3, 3, 50},    {"farol", 3, 2, 200},
};

}  // namespace

void receitas_da_vila(Receitas& r) {
    de_todos(r);
    for (const Povo povo : POVOS) de_cada_povo(r, povo);
}

void receitas_das_casas(Receitas& r) {
    // On farms the sails are laid over the tower by the game.
    r.push_back(
        {.familia = "CAS_MOINHO_SEM_PAS",
         .categoria = "construcao",
         .cultura = "zavivu",
         .pegada_l = 3,
         .pegada_a = 3,
         .desenhar = [](int, Momento m) { return construir("moinho_sem_pas", Povo::zavivu, m.noite); },
         .noite = true,
         .luz = 50});
    for (const Povo povo : POVOS)
        for (int estilo = 0; estilo < ESTILOS_DE_CASA; ++estilo)
            for (const Casa& c : CASAS) {
                // The mill is the only house that moves and the dwelling the only one with four
                // pictures; the others have two.
                const bool gira = std::string_view(c.tipo) == "moinho",
                           morada = std::string_view(c.tipo) == "casa";
                r.push_back({.familia = do_povo("CAS_" + maiusculas(c.tipo), povo) + fim_do_estilo(estilo),
                             .quantos = morada ? 4 : 2,
                             .categoria = "construcao",
                             .cultura = std::string(nome_do_povo(povo)),
                             .pegada_l = c.frente,
                             .pegada_a = c.fundo,
                             .desenhar =
                                 [povo, estilo, tipo = std::string_view(c.tipo)](int n, Momento m) {
                                     // construir isn't given the style, so it can only learn it
                                     // from this object, which must live until the picture is
                                     // built. Without a name it would be destroyed before
                                     // construir runs.
                                     const EstiloDaCasa assim(estilo);
                                     // MORADAS has four entries, matching the four dwellings.
                                     // Numbers 1 and 4 both build casa but pass different last
                                     // arguments. For the mill the picture is added to n, so
                                     // number 1 runs through 1 to 4 and number 2 through 2 to 5.
                                     return construir(tipo == "casa" ? MORADAS[n - 1] : tipo, povo, m.noite,
                                                      n + m.quadro);
                                 },
                             .noite = true,
                             .quadros = gira ? 4 : 1,
                             .ritmo = 5,
                             .luz = c.luz});
            }
}

}  // namespace arte
