/*
 * Checks which monsters live at a given tile of a region. A fixture lays out the town, the road
 * and the faction's birthplace, and its helpers build the inhabitants anew for each question and
 * join their names, so that "12" means monsters 1 and 2. The last test replaces the region table
 * and asks who belongs to a region once a dungeon has claimed guests.
 */
#include "comum/regras/monstros/moradores.h"

#include <gmock/gmock.h>

#include <cstdio>

#include "comum/lugares.h"
#include "testes/comum/tabelas.h"

namespace {

// Two regions of 400 by 400 tiles with a town in the middle of each; heroes are born in one of them.
struct Terra : testing::Test {
    Terra() {
        // Being born in A is what sets the two regions apart, as their land and the place of their
        // towns are the same.
        tabela("game", R"({"faccoes": {"lista": {"povo": {"nascer": "A"}}}})");
        tabela("world",
               R"({"widthTiles": 400, "heightTiles": 400, "regions": {"A": {"bbox": [0, 0, 1, 1]}, "B": {"bbox": [0, 0, 1, 1]}},
                            "net": {"towns": {"A": [200, 200], "B": [200, 200]}, "roads": [{"pts": [[300, 0], [300, 180]]}]}})");
    }
    // Two families on rising levels. The elite 9 shares family and level with 2, yet must not turn
    // up among the names, since elites are asked about separately.
    static Moradores de(const char* regiao) {
        const Valor r = j(R"({"monsters": [
            {"name": "1", "level": 1, "familia": "RATO"}, {"name": "2", "level": 2, "familia": "RATO"},
            {"name": "9", "level": 2, "familia": "RATO", "category": "elite"},
            {"name": "3", "level": 3, "familia": "GOBLIN"}, {"name": "4", "level": 4, "familia": "GOBLIN"}]})");
        r.por("id", regiao);
        return Moradores(r);
    }
    static std::string em(const char* regiao, double x, double y) {
        std::string nomes;
        for (const Valor& m : de(regiao).em(x, y)) nomes += m["name"].texto();
        return nomes;
    }
};

}  // namespace

// Around the first town a ring of about 90 tiles belongs to the weakest: 89 tiles away still gives
// 1 and 2, and elites come at 91 but not at 89. Farther north the levels rise.
TEST_F(Terra, BeforeTheGatesOfAFirstTownLiveTheWeakest) {
    EXPECT_EQ(em("A", 200, 111), "12") << "to the north as well as to the south";
    EXPECT_EQ(em("A", 289, 200), "12");
    EXPECT_EQ(em("A", 300, 190), "23");
    EXPECT_EQ(em("A", 200, 1), "34");
    EXPECT_EQ(em("A", 200, 399), "12") << "the south is for beginners";
    EXPECT_FALSE(de("A").vem_elite(200, 111));
    EXPECT_TRUE(de("A").vem_elite(200, 109));
    EXPECT_TRUE(de("B").vem_elite(200, 200));
}

TEST_F(Terra, ElsewhereFamiliesShareTheLandFromTheSouthButAlongRoadsLivesTheGentlerOne) {
    EXPECT_EQ(em("B", 200, 399), "12");
    // One tile past the middle the second family takes over.
    EXPECT_EQ(em("B", 200, 199), "34");
    EXPECT_EQ(em("B", 290, 100), "12") << "ten tiles from the road";
    // At twenty tiles the road no longer counts, and the north has its own family again.
    EXPECT_EQ(em("B", 280, 100), "34");
}

TEST_F(Terra, WhoKeepsToADungeonIsMetAtItsDoor) {
    tabela("regions", R"({"regions": [{"id": "A", "monsters": [{"name": "1"}]},
                                      {"id": "B", "monsters": [{"name": "2"}, {"name": "3", "category": "elite"}]}]})");
    // The guest is listed twice on purpose: it must still appear once in the region of the door.
    const char* gruta = R"({"masmorras": {"gruta": {"regioes": ["A"], "escuridao": {"sempreAberta": %d},
                            "monstros": [{"regiao": "B", "nome": "3"}, {"regiao": "B", "nome": "3"}]}}})";
    const auto gente = [](const char* regiao) {
        std::string nomes;
        for (const Valor& m : Moradores::da_terra(Lugares::regiao(regiao))) nomes += m["name"].texto();
        return nomes;
    };
    char texto[400];
    // The text has to be complete before the table reads it, which the comma guarantees.
    std::snprintf(texto, sizeof texto, gruta, 1), tabela("masmorras", texto);
    EXPECT_EQ(gente("A") + " " + gente("B"), "13 2");
    std::snprintf(texto, sizeof texto, gruta, 0), tabela("masmorras", texto);
    EXPECT_EQ(gente("A") + " " + gente("B"), "1 23") << "guests of a dungeon that closes live elsewhere";
}
