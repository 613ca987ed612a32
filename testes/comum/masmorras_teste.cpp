// Dungeons take turns, and their doors stand at the same place in every player's game.
#include "comum/regras/masmorras/regras_masmorras.h"

#include <utility>

#include "comum/js.h"
#include "testes/comum/tabelas.h"

TEST(Masmorras, TheyTakeTurns) {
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
    EXPECT_TRUE(R::aberta("b", 2 * 60000)) << "clocks differ a little";
    EXPECT_EQ(R::origem("c"), std::pair(100 * 32 + 16000.0, 64 * 32.0));

    tabela(
        "masmorras",
        R"({"geral": {"abertaMin": 10, "rotacao": ["b", "b", "a"]}, "masmorras": {"a": {}, "b": {}, "c": {}}})");
    minutos = 4 * 70;
    EXPECT_TRUE(R::aberta("b"));
    EXPECT_EQ(R::proximo("a"), 5);
    JS::relogio = relogio;
}

TEST(Masmorras, DrawsComeOutAlikeEverywhere) {
    Sementeira s(1);
    EXPECT_EQ(s(), 0.6270739405881613);
    EXPECT_EQ(s(), 0.002735721180215478);
    EXPECT_EQ(s(), 0.5274470399599522);
}
