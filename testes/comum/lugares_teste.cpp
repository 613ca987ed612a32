/*
 * Checks which town a fallen hero wakes in, weighing distance against level, on two towns in one
 * row so that the expected tile columns can be worked out by hand.
 */
#include "comum/lugares.h"

#include "testes/comum/tabelas.h"

// Two towns 200 tiles from each other: one for beginners, one whose weakest monsters are of level 12.
TEST(Lugares, BeginnersDoNotWakeAmongMonstersThatAreTooStrong) {
    tabela("regions", R"({"regions": [{"id": "CALMA", "levelMin": 1}, {"id": "BRAVA", "levelMin": 12}]})");
    tabela("world", R"({"net": {"towns": {"CALMA": [100, 100], "BRAVA": [300, 100]}}})");
    const auto acorda = [](double tile_x, double nivel) {
        return Lugares::vila_para_acordar(tile_x * 32, 3200, nivel)[0].real();
    };
    EXPECT_EQ(acorda(230, 1), 100);
    // Level 11 is still let into the town of level 12, whereas level 1 is sent 130 tiles back.
    EXPECT_EQ(acorda(230, 11), 300);
    EXPECT_EQ(acorda(190, 60), 100) << "the nearest for whoever can bear both";
    EXPECT_EQ(acorda(900, 9), 300) << "nobody falls in order to travel";
    EXPECT_EQ(Lugares::cidade_perto(230 * 32, 3200), "BRAVA");
    tabela("world", "{}");
    EXPECT_TRUE(Lugares::vila_para_acordar(0, 0, 1).nulo());
}
