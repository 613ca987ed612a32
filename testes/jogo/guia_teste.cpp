// The way that the guide shows: along roads where they help, over land that hangs together.
#include <gmock/gmock.h>

#include "cliente/jogo/missoes/estradas.h"
#include "cliente/jogo/missoes/terras.h"
#include "motor/arquivos/resumo.h"
#include "motor/valores/json.h"

using testing::ElementsAre;

TEST(Estradas, OneWalksAlongRoadsWhereTheyHelp) {
    // Two roads whose ends lie three tiles apart, one that ends four tiles short of them, and one beyond a
    // gap that a town closes.
    const Estradas e(*ler_json(R"([{"pts": [[0, 0], [50, 0]]}, {"pts": [[50, 3], [100, 3]], "b": "vila"},
                                   {"pts": [[50, -4], [50, -90]]}, {"pts": [[120, 3], [190, 3]], "a": "vila"},
                                   {"pts": []}])"),
                     4);
    EXPECT_THAT(e.rota({5, -1}, {44, 2}), ElementsAre(Vec2(5, -1), Vec2(44, 2)));  // near enough
    // Neither back to where the road begins nor on to where it ends.
    EXPECT_THAT(e.rota({5, -1}, {97, 5}), ElementsAre(Vec2(5, -1), Vec2(50, 0), Vec2(50, 3), Vec2(97, 5)));
    EXPECT_THAT(e.rota({5, -1}, {190, 4}), ElementsAre(Vec2(5, -1), Vec2(50, 0), Vec2(50, 3), Vec2(100, 3),
                                                       Vec2(120, 3), Vec2(190, 3), Vec2(190, 4)));
    EXPECT_THAT(e.rota({20, 200}, {90, 200}), ElementsAre(Vec2(20, 200), Vec2(90, 200)));  // a detour
    // No road leads there: as near as they go.
    EXPECT_THAT(e.rota({0, -1}, {50, -85}), ElementsAre(Vec2(0, -1), Vec2(0, 0), Vec2(50, 0), Vec2(50, -85)));
    // Both ends lie on a road, which goes all round the lake.
    const Estradas lago(*ler_json(R"([{"pts": [[0, 0], [0, -300], [60, -300], [60, 0]]}])"), 4);
    EXPECT_EQ(lago.rota({0, 1}, {60, 1}).size(), 2U);
    EXPECT_EQ(Estradas(lista(), 4).rota({0, 0}, {90, 0}).size(), 2U);
}

TEST(Terras, WhatHangsTogetherCanBeWalkedTo) {
    const auto celulas = [](std::initializer_list<char> bytes) {
        return em_base64(std::string_view(std::data(bytes), bytes.size()));
    };
    const Terras t(dic({{"CELL", 4},
                        {"tw", 2},
                        {"th", 2},
                        {"comp16", true},
                        {"comp", celulas({1, 0, 2, 0, 0, 0, 2, 1})},
                        {"terra", dic({{"R1", celulas({1, 0, 1, 0, 1, 0, 0, 0, 1, 0, 0, 0, 9})}})}}));
    EXPECT_EQ(t.em({3, 3}), 1U);
    EXPECT_EQ(t.em({4, -90}), 2U);  // beyond the edge: what lies at it
    EXPECT_EQ(t.em({99, 99}), 258U);
    EXPECT_FALSE(Terras::ligadas(t.em({0, 0}), t.em({5, 0})));
    EXPECT_TRUE(Terras::ligadas(t.em({0, 0}), t.em({0, 5})));  // unknown
    const auto lugares = t.da_regiao("R1");
    ASSERT_EQ(lugares.size(), 2U);
    EXPECT_EQ(lugares[0].tile, Vec2(6, 6));
    EXPECT_TRUE(lugares[0].firme && !lugares[1].firme);
    EXPECT_TRUE(t.da_regiao("R2").empty());
    EXPECT_EQ(t.regiao({5, 7}), "R1");
    EXPECT_EQ(t.regiao({5, 3}), "");
    EXPECT_EQ(Terras(Valor()).em({1, 1}), 0U);
}

TEST(Terras, AWalkerGoesRoundAWallAndStraightOnWhereThereIsNone) {
    // Two columns of three cells, joined below only; the lake on the right belongs to nobody.
    const std::string terras("\1\0\1\0\0\0\1\0\1\0\0\0\1\0\1\0\0\0", 18);
    const std::string passagens("\2\2\0\2\2\0\1\0\0", 9);
    const Terras t(dic({{"CELL", 4},
                        {"tw", 3},
                        {"th", 3},
                        {"comp16", true},
                        {"comp", em_base64(terras)},
                        {"passa", em_base64(passagens)}}));
    EXPECT_THAT(t.a_pe({2, 2}, {6, 2}), ElementsAre(Vec2(2, 2), Vec2(2, 10), Vec2(6, 10), Vec2(6, 2)));
    EXPECT_THAT(t.a_pe({1, 1}, {2, 11}), ElementsAre(Vec2(1, 1), Vec2(2, 11)));
    EXPECT_THAT(t.a_pe({2, 2}, {6, 2}, 10), ElementsAre(Vec2(2, 2))) << "further than he asked for";
    EXPECT_TRUE(Terras(Valor()).a_pe({2, 2}, {6, 2}).empty());
}

TEST(Terras, AWalkerKeepsOutOfARegionThatHeAvoidsWhereAnotherWayLeads) {
    // Three columns of cells. The first two of the middle one are wild.
    const auto mundo = [](size_t linhas) {
        constexpr std::string_view PASSAGENS("\3\3\2\3\3\2\1\1\0", 9);
        std::string terras;
        for (size_t i = 0; i < 3 * linhas; ++i) terras += std::string("\1\0", 2);
        const std::string bravas("\1\0\0\0\1\0\1\0\1\0\1\0", 12);
        return Terras(dic({{"CELL", 4},
                           {"tw", 3},
                           {"th", linhas},
                           {"comp16", true},
                           {"comp", em_base64(terras)},
                           {"passa", em_base64(PASSAGENS.substr(0, 3 * linhas))},
                           {"terra", dic({{"BRAVA", em_base64(bravas)}})}}));
    };
    const auto evita = [](std::string_view regiao) { return regiao == "BRAVA"; };
    EXPECT_THAT(mundo(3).a_pe({2, 2}, {10, 2}), ElementsAre(Vec2(2, 2), Vec2(10, 2)));
    EXPECT_THAT(mundo(3).a_pe({2, 2}, {10, 2}, evita),
                ElementsAre(Vec2(2, 2), Vec2(2, 10), Vec2(10, 10), Vec2(10, 2)));
    EXPECT_EQ(Terras::comprimento(mundo(2).a_pe({2, 2}, {10, 2}, evita)), 8) << "there is no other way";
}

TEST(Terras, AShipGoesRoundAnIslandAndKeepsOffItsShore) {
    constexpr size_t LADO = 12;
    std::string terras(2 * LADO * LADO, '\0');
    for (const size_t y : {5, 6})
        for (size_t x = 3; x < 9; ++x) terras[2 * (y * LADO + x)] = 1;
    const Terras t(
        dic({{"CELL", 1}, {"tw", LADO}, {"th", LADO}, {"comp16", true}, {"comp", em_base64(terras)}}));
    const auto caminho = t.por_mar({6.5, 1.5}, {6.5, 10.5});
    ASSERT_GT(caminho.size(), 2U);
    EXPECT_TRUE(std::ranges::any_of(caminho, [](Vec2 p) { return p.x < 2 || p.x > 10; }));
    EXPECT_THAT(t.por_mar({1, 1}, {9, 1}), ElementsAre(Vec2(1, 1), Vec2(9, 1)));
}
