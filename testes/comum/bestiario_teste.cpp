// The book of monsters: which ones stand in it, in which order, and what is found on them.
#include <gmock/gmock.h>

#include "comum/acaso.h"
#include "comum/regras/bestiario/regras_bestiario.h"
#include "testes/comum/tabelas.h"

using testing::ElementsAre;

// Lobo is met at 12, 8 and 8: the lowest level gives the model, and of two equal ones the first,
// hence R2 with 5 hp. R2 has no name, so its id stands in. The boss and the nameless one are left
// out. At level 8 names are sorted without regard to case and with numbers by value, 2 before 10,
// and the elite comes after the common ones, although Alfa would be first by name.
TEST(Bestiario, EveryMonsterStandsInItOnceWhereItIsWeakest) {
    tabela("regions", R"({"regions": [
        {"id": "R1", "name": "Serra", "monsters": [{"name": "Lobo", "level": 12}, {"name": "Rei", "boss": true},
                                                   {"name": "Rato 10", "level": 8}, {"name": "rato 2", "level": 8}]},
        {"id": "R2", "monsters": [{"name": "Lobo", "level": 8, "hp": 5}, {"name": "Alfa", "level": 8, "category": "elite"},
                                  {"level": 3}]},
        {"id": "R3", "name": "Vale", "monsters": [{"name": "Lobo", "level": 8, "hp": 9}, {"name": "Sapo"}]}]})");
    const auto todas = RegrasBestiario::criaturas();
    std::vector<std::string> nomes;
    for (const auto& c : todas) nomes.push_back(c.nome);
    ASSERT_THAT(nomes, ElementsAre("Sapo", "Lobo", "rato 2", "Rato 10", "Alfa"));
    const auto& lobo = todas[1];
    EXPECT_THAT(lobo.niveis, ElementsAre(12, 8, 8));
    EXPECT_THAT(lobo.regioes, ElementsAre("Serra", "R2", "Vale"));
    EXPECT_EQ(lobo.regiao, "R2");
    EXPECT_EQ(lobo.modelo["hp"].real(), 5);
    EXPECT_EQ(lobo.nivel_max(), 12);
}
