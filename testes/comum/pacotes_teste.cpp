// Packages of trade: what a road pays, and what goes into them.
#include "comum/regras/oficios/regras_pacotes.h"
#include "testes/comum/tabelas.h"

namespace {

using R = RegrasPacotes;

class Pacotes : public ::testing::Test {
  protected:
    // p1 has a recipe and a base price through its difficulty. p2 has neither, so it needs
    // rewardGold and inputs. Both share a name, and no package starts in C.
    void SetUp() override {
        tabela("world", R"({"net": {"towns": {"A": [0, 0], "B": [300, 0], "C": [0, 2000]}}})");
        tabela("regions", R"({"regions": [{"id": "B", "zone": "amarela"}, {"id": "C", "zone": "verde"}]})");
        tabela("farm", R"({"crops": {"M": {"harvest": "MILHO"}}})");
        tabela("items", R"({"items": {"MILHO": {}, "PAU": {"kind": "madeira"}, "ELMO": {"use": "equip"}}})");
        tabela("packages", R"({"difficulty": {"1": {"base": 100}}, "regras": {"zonaMult": {"amarela": 1.2}},
            "packages": [{"id": "p1", "name": "Bolo", "origin": "A", "difficulty": 1,
                          "receita": [{"item": "MILHO", "qtd": 5}, {"grupo": "peixe", "qtd": 2}]},
                         {"id": "p2", "name": "Bolo", "origin": "A", "difficulty": 2, "rewardGold": 40, "inputs": 6},
                         {"id": "p3", "name": "Rede", "origin": "B"}]})");
    }
};

}  // namespace

TEST_F(Pacotes, FartherAndWilderPaysMore) {
    const auto perto = R::viagem("A", "B");
    ASSERT_TRUE(perto);
    EXPECT_EQ(perto->tiles, 300);
    EXPECT_EQ(perto->mult, 2.1);
    EXPECT_EQ(perto->rota, "Média");
    // The way is over 2000 tiles long, enough to reach the ceiling.
    EXPECT_EQ(R::viagem("B", "C")->mult, 5) << "no road pays more than that";
    // Base 100 × 2.1. The next one has no entry for difficulty 2 and starts from its own 40, which
    // gives 84.
    EXPECT_EQ(R::valor(R::pacote("p1"), "A", "B"), 210);
    EXPECT_EQ(R::valor(R::pacote("p2"), "A", "B"), 84);
    // No price at all, as opposed to a price of 0, for a trip to the same town, an unknown town or
    // an unknown package.
    EXPECT_FALSE(R::valor(R::pacote("p1"), "A", "A"));
    EXPECT_FALSE(R::valor(R::pacote("p1"), "A", "Z"));
    EXPECT_FALSE(R::valor(R::pacote("p9"), "A", "B"));
    EXPECT_EQ(R::da_maquina("A").size(), 1u) << "one of each name";
    EXPECT_EQ(R::cidades_entrega(), (std::vector<std::string>{"A", "B"}));
}

TEST_F(Pacotes, ARecipeIsTakenWholeOrNotAtAll) {
    const Valor bolsa = j(R"([{"id": "MILHO", "qty": 4}, {"id": "ITM_PEIXE_1", "qty": 3}, null,
                              {"id": "MILHO", "qty": 9, "meta": {"travado": true}}, {"id": "MILHO", "qty": 3}])");
    const Valor bolo = R::pacote("p1"), falta = R::confere(bolo, bolsa);
    EXPECT_FALSE(falta["ok"].logico());
    // 4 + 3, as the nine locked ones are not his to use.
    EXPECT_EQ(falta["linhas"][0]["tem"].real(), 7);
    EXPECT_EQ(falta["linhas"][1]["tem"].real(), 1) << "one fish a place";
    // The corn would be enough, but the fish is short, so the corn must stay as well.
    EXPECT_FALSE(R::consome(bolo, bolsa));
    EXPECT_EQ(bolsa[0]["qty"].real(), 4);

    bolsa.por(2, dic({{"id", "ITM_PEIXE_2"}}));
    // Corn goes from the front: 4 from the first place and 1 from the last, past the locked stack.
    // A fish place is emptied whole, even the one with three.
    EXPECT_TRUE(R::consome(bolo, bolsa));
    EXPECT_EQ(escrever_json(bolsa),
              R"([null,null,null,{"id":"MILHO","qty":9,"meta":{"travado":true}},{"id":"MILHO","qty":2}])");

    const Valor sem_receita = R::pacote("p2"),
                sacola = j(R"([{"id": "ELMO"}, {"id": "PAU", "qty": 4}, {"id": "MILHO", "qty": 4}])");
    EXPECT_TRUE(R::consome(sem_receita, sacola));
    // Without a recipe, six pieces of whatever is not worn are taken in order: four of PAU and two
    // of MILHO. The helmet stays.
    EXPECT_EQ(escrever_json(sacola), R"([{"id":"ELMO"},null,{"id":"MILHO","qty":2}])");
}
