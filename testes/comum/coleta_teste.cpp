// What both halves reckon alike about the work of hands.
#include <gtest/gtest.h>

#include "comum/acaso.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "testes/comum/tabelas.h"

namespace {

using R = RegrasColeta;

}  // namespace

TEST(Coleta, ToolsServeTheirBandAndLagBehindLaterOnes) {
    tabela("resources", "{}");
    tabela("items", R"({"items": {"M7": {"name": "Machado 7", "ferramenta": "MACHADO", "tier": 1, "level": 7},
        "ITM_FERR_MACHADO_N13": {"name": "Machado 13"}, "PAU": {}}})");
    for (const auto& [nivel, faixa] :
         {std::pair{-1.0, -1.0}, {6.0, 0.0}, {7.0, 1.0}, {59.0, 8.0}, {99.0, 9.0}})
        EXPECT_EQ(R::faixa_ferr(nivel), faixa) << nivel;
    EXPECT_EQ(R::ferr_falta("M7", 12), "");
    EXPECT_EQ(R::ferr_falta("M7", 13),
              "Precisa de Machado 13 (Nv 13) ou melhor — você está com Machado 7 (Nv 7).");
    EXPECT_EQ(R::ferr_falta("PAU", 60), "");
    EXPECT_DOUBLE_EQ(R::ferr_lenta("M7", 26), 1.3);
    EXPECT_EQ(R::ferr_lenta("PAU", 60), 1);
    EXPECT_EQ(R::work_time("lumber", 1, 1), 1845);
    EXPECT_EQ(R::work_time("lumber", 9, 1), 2205);   // no penalty below its level
    EXPECT_EQ(R::work_time("lumber", 1, 101), 646);  // and never faster than that
}

TEST(Coleta, ChargesComeBackOneAfterTheOther) {
    Acaso meio({0.5});
    const R::Limite l{3, 5, 15};
    R::Carga c = R::cargas_agora({}, l, 1000, meio);
    EXPECT_EQ(c.n, 3);
    EXPECT_FALSE(c.prox);
    R::gastar_carga(c, l, 1000, meio);
    R::gastar_carga(c, l, 90000, meio);  // the clock began with the first
    EXPECT_EQ(c.n, 1);
    EXPECT_EQ(*c.prox, 601000);
    const R::Carga depois = R::cargas_agora(c, l, 601000, meio);
    EXPECT_EQ(depois.n, 2);
    EXPECT_EQ(*depois.prox, 1201000);
    EXPECT_FALSE(R::cargas_agora(c, l, 1201000, meio).prox);
    EXPECT_EQ(R::tempo_tudo_ms(3, 1000, 0.25), 2750);
}

TEST(Coleta, AStrokeBringsOneToThree) {
    Acaso nunca({0.999}), sempre({0});
    EXPECT_EQ(R::qtd_golpe(0, sempre), 1);
    EXPECT_EQ(sempre.sorteios(), 0u);
    EXPECT_EQ(R::qtd_golpe(1, nunca), 2);
    EXPECT_EQ(R::qtd_golpe(2.5, nunca), 3);
    EXPECT_EQ(R::qtd_golpe(0.3, nunca), 1);
}

TEST(Coleta, AFishIsDrawnInFourDraws) {
    tabela("fishing", R"({"weightBands": [[0, 0.5, 0.7], [0.5, 1, 0.2]], "xpRaridade": {"Comum": 8}, "fish": [
        {"id": "A", "rarity": "Comum", "fishLevel": [1, 3], "wMin": 1, "wMax": 3, "priceMinBronze": 10},
        {"id": "B", "rarity": "Raro", "fishLevel": [12, 15], "wMin": 1, "wMax": 3, "priceMinBronze": 10}]})");
    const Valor spot = j(R"({"level": 10, "species": ["A", "sumiu", "B"]})");
    const auto pescar = [&](double nivel, std::vector<double> sorte) {
        Acaso a(std::move(sorte));
        const R::Peixe p = R::roll_fish(spot, nivel, a);
        EXPECT_EQ(a.sorteios(), 4u);
        return p;
    };
    EXPECT_EQ(pescar(12, {0.76, 0, 0, 0}).especie["id"], Valor("A"));  // 10 of 13
    EXPECT_EQ(pescar(12, {0.78, 0, 0, 0}).especie["id"], Valor("B"));
    EXPECT_EQ(pescar(11, {0.99, 0, 0, 0}).especie["id"], Valor("A"));
    const R::Peixe p = pescar(1, {0, 0.95, 0.5, 0.999});  // beyond all bands: the first one
    EXPECT_EQ(p.kg, 1.5);
    EXPECT_EQ(p.valor, 13);
    EXPECT_EQ(p.nivel, 3);
    Acaso a;
    EXPECT_TRUE(R::roll_fish(j(R"({"species": ["B"], "level": 1})"), 1, a).especie.nulo());
    EXPECT_EQ(R::xp_pesca("Comum"), 8);
    EXPECT_EQ(R::xp_pesca("Raro"), 6);
}
