// What both halves reckon alike about the work of hands.
#include <gtest/gtest.h>

#include "comum/acaso.h"
#include "comum/duracao.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/fazendas/regras_lavoura.h"
#include "comum/regras/monstros/regras_do_couro.h"
#include "comum/regras/pesca/regras_pesca.h"
#include "motor/valores/json.h"
#include "testes/comum/tabelas.h"

namespace {

using R = RegrasColeta;
using L = RegrasLavoura;

}  // namespace

// A tool serves up to the end of its band: the axe of level 7 is enough at 12, and at 13 the next
// one is asked for, by the name it has in the table.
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
    // What is no tool is neither refused nor slowed, even at level 60.
    EXPECT_EQ(R::ferr_falta("PAU", 60), "");
    EXPECT_DOUBLE_EQ(R::ferr_lenta("M7", 26), 1.3);
    EXPECT_EQ(R::ferr_lenta("PAU", 60), 1);
    // Eight levels more cost 360 ms, which is 45 for each. The 646 below is 35% of 1845, rounded:
    // that is the floor for the most skilled hand.
    EXPECT_EQ(R::work_time("lumber", 1, 1), 1845);
    EXPECT_EQ(R::work_time("lumber", 9, 1), 2205);   // no penalty below its level
    EXPECT_EQ(R::work_time("lumber", 1, 101), 646);  // and never faster than that
}

// The levels 1, 7 and 13 open the bands, and both knife and hand are measured by the band of the
// beast. A beast of level 8 therefore asks for 7, not for 8. The axe is refused in spite of its
// high tier, because its kind is not FACA.
TEST(Coleta, AHideAsksForKnifeAndHandOfItsBand) {
    tabela("game", R"({"coureiro": {"niveis": [1, 7, 13]}})");
    tabela("items", R"({"items": {"PELE": {"name": "Pele"}, "MACHADO": {"ferramenta": "MACHADO", "tier": 9},
        "F1": {"ferramenta": "FACA", "tier": 0, "level": 1}, "F7": {"ferramenta": "FACA", "tier": 1, "level": 7}}})");
    const auto falta = [](const char* faca, int sabe, int nivel) {
        const Valor ch = dic({{"equipment", dic({{"faca", faca}})},
                              {"professions", dic({{"coureiro", dic({{"level", sabe}})}})}});
        return RegrasDoCouro::agora().falta(ch, dic({{"couro", "PELE"}, {"nivel", nivel}}));
    };
    EXPECT_EQ(falta("F1", 1, 6), "");
    EXPECT_EQ(falta("F7", 7, 12), "");
    EXPECT_EQ(falta("MACHADO", 60, 1), "Equipe uma faca de esfolar.");
    EXPECT_EQ(falta("F1", 60, 8), "Pele precisa de uma faca Nv 7 (a sua: Nv 1).");
    EXPECT_EQ(falta("F7", 6, 8), "Pele precisa do Coureiro Nv 7 (você: 6).");
}

// Three charges at most, each back after 5 to 15 minutes; the draw of 0.5 makes that 10 minutes,
// or 600000 ms. Spent at 1000, the first is due at 601000, and the next starts from there, due at
// 1201000. By then both are back and no clock runs.
TEST(Coleta, ChargesComeBackOneAfterTheOther) {
    Acaso meio({0.5});
    const R::Limite l{3, 5, 15};
    // An empty record counts as full, so a place that nobody has touched needs no entry.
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
    // Three times 1000, less a quarter of one: 2750.
    EXPECT_EQ(R::tempo_tudo_ms(3, 1000, 0.25), 2750);
}

// The whole part of the bonus is certain, so 1 gives two even with the worst luck, and the
// fraction is left to the draw. Without a bonus no draw is made at all, which matters to whoever
// writes down the luck for a longer series.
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
    // Each catch must use exactly four draws: one more or less would shift the luck of all that
    // follows.
    const auto pescar = [&](double nivel, std::vector<double> sorte) {
        Acaso a(std::move(sorte));
        const RegrasPesca::Peixe p = RegrasPesca::roll_fish(spot, nivel, a);
        EXPECT_EQ(a.sorteios(), 4u);
        return p;
    };
    // Weights of 10 for A and 3 for B put the border at 10/13, about 0.769, between the two draws.
    // `sumiu` is in no table and is passed over. At level 11 B is still out of reach, as it begins
    // at 12, so even 0.99 gives A.
    EXPECT_EQ(pescar(12, {0.76, 0, 0, 0}).especie["id"], Valor("A"));  // 10 of 13
    EXPECT_EQ(pescar(12, {0.78, 0, 0, 0}).especie["id"], Valor("B"));
    EXPECT_EQ(pescar(11, {0.99, 0, 0, 0}).especie["id"], Valor("A"));
    // The band weights add up to 0.9, so 0.95 hits none and the first band, 0 to 0.5, is taken.
    // Its middle is 0.25, and a quarter of the way from 1 to 3 kg is 1.5.
    const RegrasPesca::Peixe p = pescar(1, {0, 0.95, 0.5, 0.999});  // beyond all bands: the first one
    EXPECT_EQ(p.kg, 1.5);
    EXPECT_EQ(p.valor, 13);
    EXPECT_EQ(p.nivel, 3);
    Acaso a;
    // When no species is within reach the fish comes back without one, and the caller must look
    // for that.
    EXPECT_TRUE(RegrasPesca::roll_fish(j(R"({"species": ["B"], "level": 1})"), 1, a).especie.nulo());
    EXPECT_EQ(RegrasPesca::xp_pesca("Comum"), 8);
    // Raro is not in the table, so the built-in 6 applies.
    EXPECT_EQ(RegrasPesca::xp_pesca("Raro"), 6);
}

// An hour in four phases: each watering of the first three saves eight minutes.
class Lavoura : public ::testing::Test {
  protected:
    void SetUp() override {
        tabela("farm", R"({"crops": {
            "MILHO": {"growMinutes": 60, "stages": ["a", "b", "c", "d"], "tipo": "verdura", "yield": [2, 4], "level": 12},
            "UVA": {"growMinutes": 60, "rebrotaMin": 30, "perene": true, "arvore": true, "tam": 3, "xp": 9}},
            "seedReturn": {"byLevel": [[10, 0.5], [20, 0.2]], "wateredBonus": 0.1},
            "blocoVerdura": {"ativo": true, "tam": 2, "colheitaMult": 4}})");
    }
    static constexpr double T0 = 1e12;
    static Valor plantar(const char* qual) { return dic({{"crop", qual}, {"t0", T0}}); }
};

// Four phases of 15 minutes, and a watered one lasts 7. Watered three times, the plant needs 3 * 7
// + 15 = 36 minutes instead of 60. Each phase takes one watering, and the last takes none.
TEST_F(Lavoura, WateredInEveryPhaseItIsReadyInThreeFifthsOfItsTime) {
    const Valor p = plantar("MILHO");
    EXPECT_EQ(L::regar(p, T0), "");
    EXPECT_EQ(L::regar(p, T0), "Esta fase já foi regada.");
    EXPECT_EQ(L::crescimento(p, T0 + 6.9 * MINUTO_MS).fase, 0);
    EXPECT_EQ(L::regar(p, T0 + 7 * MINUTO_MS), "");
    EXPECT_EQ(L::regar(p, T0 + 14 * MINUTO_MS), "");
    EXPECT_TRUE(L::regada_toda(p));
    EXPECT_EQ(L::regar(p, T0 + 21 * MINUTO_MS), "Nesta fase a planta não precisa de rega: é só esperar.");

    L::Crescimento c = L::crescimento(p, T0 + 35 * MINUTO_MS);
    EXPECT_FALSE(c.pronta);
    EXPECT_EQ(c.falta_ms, MINUTO_MS);
    EXPECT_EQ(c.sprite, 2) << "the last picture is for ripe ones";
    EXPECT_TRUE(L::crescimento(p, T0 + 35 * MINUTO_MS, MINUTO_MS).pronta) << "clocks differ a little";
    c = L::crescimento(p, T0 + 50 * MINUTO_MS);
    EXPECT_TRUE(c.pronta);
    EXPECT_EQ(c.sprite, 3);
    // The moment of ripeness stays at 36 minutes, however late one asks.
    EXPECT_EQ(c.pronta_em, T0 + 36 * MINUTO_MS);
    EXPECT_EQ(L::regar(p, T0 + 50 * MINUTO_MS), "Está pronta: é só colher.");
}

// Whatever the plant's age, the given share counts as grown, and the rest runs at its speed: at
// 0.3 there are 42 minutes left, which at 1.5 take 28. Beyond 0.75 the three phases that take
// water are over, so it counts as fully watered.
TEST_F(Lavoura, AnOlderRecordGoesOnWhereItWas) {
    for (const double parte : {0.0, 0.3, 0.8, 1.0}) {
        const Valor p = plantar("MILHO");
        p.por("vel", 1.5);
        L::fixar_progresso(p, parte, T0 + 99 * MINUTO_MS);
        const L::Crescimento c = L::crescimento(p, T0 + 99 * MINUTO_MS);
        EXPECT_NEAR(c.falta_ms, (1 - parte) * 60 * MINUTO_MS / 1.5, 1);
        EXPECT_EQ(c.pronta, parte == 1);
        EXPECT_EQ(L::regada_toda(p), parte > 0.75);
    }
}

// Once harvested, the 30 minutes of `rebrotaMin` count instead of the 60 of the first growth, and
// a speed of 2 halves them to 15. Even the luckiest draw gives no seed back for this perennial. An
// unknown crop does not ripen, however long it stands.
TEST_F(Lavoura, HarvestedTreesGrowAgainAndHelpMakesThemFaster) {
    const Valor p = plantar("UVA");
    p.por("colhida", true);
    EXPECT_EQ(L::crescimento(p, T0 + 29 * MINUTO_MS).sprite, 1);
    EXPECT_TRUE(L::crescimento(p, T0 + 30 * MINUTO_MS).pronta);
    p.por("vel", 2);
    EXPECT_EQ(L::crescimento(p, T0).falta_ms, 15 * MINUTO_MS);
    Acaso sempre({0});
    EXPECT_FALSE(L::semente_volta(p, sempre));
    EXPECT_EQ(L::xp_colheita(L::cultura("UVA"), 3), 9);
    EXPECT_FALSE(L::crescimento(plantar("SUMIU"), T0 + 1e9).pronta);
}

// Vegetables take their side from the block, 2, and so need 2 * 2 seeds; the vine brings its own 3
// and gets no block multiplier. Blocks lie on even tiles, on the negative side too.
TEST_F(Lavoura, WhatIsSownTogetherIsFoundAndHarvestedTogether) {
    const Valor milho = L::cultura("MILHO"), uva = L::cultura("UVA");
    EXPECT_EQ(L::lado(milho), 2);
    EXPECT_EQ(L::sementes(milho), 4);
    EXPECT_EQ(L::lado(uva), 3);
    EXPECT_EQ(L::colheita_mult(uva), 1);
    EXPECT_TRUE(L::alinhado(-2, 4));
    EXPECT_FALSE(L::alinhado(-1, 4));

    Acaso quase_um({0.999}), volta({0.29}), por_pouco({0.25});
    EXPECT_EQ(L::qtd_colheita(milho, 1, quase_um), 4);
    const Valor p = plantar("MILHO");
    // Level 12 is past the row for 10 and falls into the one for 20, so the chance is 0.2 and a
    // draw of 0.25 fails. With the bonus it is 0.3, and 0.29 succeeds.
    EXPECT_FALSE(L::semente_volta(p, por_pouco)) << "0.2 at its level";
    p.por("regadas", lista({0, 1, 2}));
    EXPECT_TRUE(L::semente_volta(p, volta)) << "and 0.1 for whoever waters";
    // The side is read from the table each time and not from the crop, so switching blocks off
    // makes single tiles of them, and any tile will do.
    tabela("farm", R"({"crops": {"MILHO": {}}, "blocoVerdura": {"ativo": false}})");
    EXPECT_EQ(L::lado(milho), 1);
    EXPECT_TRUE(L::alinhado(1, 3));
}
