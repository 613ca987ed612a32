// Dungeons take turns, and their doors stand at the same place in every player's game.
#include "comum/regras/masmorras/regras_masmorras.h"

#include <cmath>
#include <filesystem>
#include <utility>

#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/regras/masmorras/regras_esc.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/resumo.h"
#include "testes/comum/tabelas.h"

// A cycle lasts 10 + 60 = 70 minutes, and one dungeon is open in its first 10. Without a list of
// turns they follow the table, so cycle 4 belongs to entry 4 % 3 = 1, which is b. Its next turn is
// cycle 7, and c comes in cycle 5.
TEST(Masmorras, TheyTakeTurns) {
    // Static, so that the clock can read it without a capture and the test can move time by
    // assigning to it.
    static double minutos;
    const auto relogio = std::exchange(JS::relogio, [] { return minutos * 60000; });
    tabela("world", R"({"widthTiles": 36})");
    tabela("masmorras",
           R"({"geral": {"abertaMin": 10, "fechadaMin": 60}, "masmorras": {"a": {}, "b": {}, "c": {}}})");
    using R = RegrasMasmorras;
    minutos = 4 * 70 + 9;
    EXPECT_EQ(R::ciclo(), 4);
    EXPECT_TRUE(R::aberta("b"));
    EXPECT_FALSE(R::aberta("a"));
    EXPECT_EQ(R::proximo("b"), 7);
    EXPECT_EQ(R::proximo("c"), 5);
    minutos += 2;
    EXPECT_FALSE(R::aberta("b"));
    // Minute 11 of the cycle is past the 10 open ones, but a tolerance of two minutes, given in
    // milliseconds, still lets him in.
    EXPECT_TRUE(R::aberta("b", 2 * 60000)) << "clocks differ a little";
    EXPECT_EQ(R::origem("c"), std::pair(100 * 32 + 16000.0, 64 * 32.0));

    // With a list of its own a dungeon may have several turns or none. Cycle 4 falls on entry 1,
    // the second b, and cycle 5 on a. The expected 5 fits the same 70 minutes although fechadaMin
    // is missing here.
    tabela(
        "masmorras",
        R"({"geral": {"abertaMin": 10, "rotacao": ["b", "b", "a"]}, "masmorras": {"a": {}, "b": {}, "c": {}}})");
    minutos = 4 * 70;
    EXPECT_TRUE(R::aberta("b"));
    EXPECT_EQ(R::proximo("a"), 5);
    // The clock is shared by the whole program, so the old one goes back for the tests that
    // follow.
    JS::relogio = relogio;
}

TEST(Masmorras, DrawsComeOutAlikeEverywhere) {
    Sementeira s(1);
    // Compared exactly on purpose: a tolerance would hide two programs drawing different numbers
    // from one seed.
    EXPECT_EQ(s(), 0.6270739405881613);
    EXPECT_EQ(s(), 0.002735721180215478);
    EXPECT_EQ(s(), 0.5274470399599522);
}

// Two chunks: a meadow with a tree in its middle, and the sea.
TEST(Masmorras, DoorsStandOnFreeGroundOrOpenWater) {
    namespace fs = std::filesystem;
    std::string modelo = (fs::temp_directory_path() / "orvanth-portas-XXXXXX").string();
    const std::string pasta = mkdtemp(modelo.data());
    const auto grade = [](char valor) { return em_base64(std::string(32 * 32, valor)); };
    // One flag makes a whole chunk: 1 gives free ground, 0 gives water that blocks walkers. The
    // region's name sits at index 0, to which the zero grid points.
    const auto pedaco = [&](char terra, const char* regiao) {
        return dic({{"COL", grade(!terra)},
                    {"BCOL", grade(terra)},
                    {"sp", dic({{"gl", lista({regiao})}, {"rg", grade(0)}})}});
    };
    const Valor campo = pedaco(1, "CAMPO");
    campo.por("props", lista({dic({{"id", "arvore"}, {"x", 16 * 32 + 16}, {"y", 17 * 32}})}));
    gravar_arquivo(
        pasta + "/mapa/indice.json",
        R"({"CH": 32, "larguraTiles": 64, "alturaTiles": 32, "pedacosX": 2, "pedacosY": 1, "bloco": 2})");
    gravar_arquivo(
        pasta + "/mapa/pedacos/b_0_0.json.gz",
        comprimir_gzip(escrever_json(dic({{"pedacos", dic({{"0,0", campo}, {"1,0", pedaco(0, "MAR")}})}}))));
    pacote().montar_pasta(pasta);
    tabela("world", R"({"regions": {"CAMPO": {"tileX": 0, "tileY": 0, "widthTiles": 32, "heightTiles": 32},
                                    "MAR": {"tileX": 32, "tileY": 0, "widthTiles": 32, "heightTiles": 32}}})");
    // SUMIU is no region of the world: toca has to fall back on its second one, and lar is left
    // without a place. Since umaPorVez is false, they are open at the same time.
    tabela("masmorras", R"({"geral": {"abertaMin": 50, "fechadaMin": 10, "umaPorVez": false}, "masmorras": {
        "toca": {"regioes": ["SUMIU", "CAMPO"]}, "gruta": {"regioes": ["CAMPO"]}, "lar": {"regioes": ["SUMIU"]},
        "onda": {"regioes": ["MAR"], "entrada": {"tipo": "redemoinho_mar"}}}})");
    static double horas;
    const auto relogio = std::exchange(JS::relogio, [] { return horas * 3600e3; });
    using R = RegrasMasmorras;
    Mapa um, outro(Mapa::Uso::REGRAS);
    // A cycle is 50 + 10 minutes, so each full hour starts a new one with open doors. That makes
    // forty cycles to compare.
    for (horas = 1000; horas < 1040; ++horas) {
        const auto toca = R::porta(um, "toca"), onda = R::porta(um, "onda");
        ASSERT_TRUE(toca && onda);
        EXPECT_EQ(toca, R::porta(outro, "toca")) << "the server looks for it at the same place";
        EXPECT_NE(toca, R::porta(um, "gruta"));
        EXPECT_EQ(toca->regiao, "CAMPO");
        // It is enough to be two tiles (64 pixels) away along one axis.
        EXPECT_TRUE(std::abs(toca->x - 16.5 * 32) >= 64 || std::abs(toca->y - 17 * 32) >= 64)
            << "not on the tree";
        EXPECT_TRUE(onda->mar && onda->x > 35 * 32);
    }
    EXPECT_FALSE(R::porta(um, "lar"));
    // Nine tenths of an hour is minute 54, within the ten closed ones.
    horas = 1000.9;
    EXPECT_FALSE(R::porta(um, "toca")) << "it is closed";

    const auto perto = R::porta_perto(um, 16, 16);
    ASSERT_TRUE(perto);
    EXPECT_EQ(std::max(std::abs(perto->x - 16.5 * 32), std::abs(perto->y - 17 * 32)), 64)
        << "beside the tree";
    // Asked from tile 20, on the meadow, for a door at sea. The water begins at tile 32, and the
    // door must lie more than three tiles out.
    EXPECT_GT(R::porta_perto(um, 20, 16, true)->x, 35 * 32) << "out at sea";
    EXPECT_FALSE(R::porta_perto(um, 900, 900));
    JS::relogio = relogio;
    fs::remove_all(pasta);
}

TEST(Escuridao, OnlyWhatStandsInALightCounts) {
    tabela("game", "{}");
    const Valor tocha = j(R"([{"perg": "tocha", "until": 100}])");
    EXPECT_EQ(RegrasEsc::raio_luz({}, 50), 150);
    EXPECT_EQ(RegrasEsc::raio_luz(tocha, 50, 100), 200);
    // The end is exclusive: a torch that lasts until 100 gives nothing more at 100.
    EXPECT_EQ(RegrasEsc::raio_luz(tocha, 100), 150) << "burnt down";
    const std::vector<RegrasEsc::Luz> luzes{{0, 0, 150}, {500, 0, 10}};
    EXPECT_TRUE(RegrasEsc::iluminado(luzes, 149, 0));
    // The edge of a light is already dark, so 149 counts and 150 does not. A boss gets some extra
    // reach.
    EXPECT_FALSE(RegrasEsc::iluminado(luzes, 150, 0));
    EXPECT_TRUE(RegrasEsc::iluminado(luzes, 163, 0, true)) << "the boss is big";
    EXPECT_EQ(RegrasEsc::fome_de_luz(100, 3 * 32, {}), 50);
    EXPECT_EQ(RegrasEsc::fome_de_luz(100, 0, {}), 65);
    // The effect shrinks from 65 to 50 over three tiles. That slope alone would leave 35 at six
    // tiles, so the range has an end.
    EXPECT_EQ(RegrasEsc::fome_de_luz(100, 6 * 32, {}), 0);
}
