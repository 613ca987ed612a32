// The fight with a fish.
#include <gtest/gtest.h>

#include "cliente/jogo/pesca/luta_com_peixe.h"
#include "comum/acaso.h"
#include "testes/comum/tabelas.h"

// Plays the fishing fight without a screen: andar moves the cursor and the time, tentar strikes
// where the cursor stands. The first test fixes the chance and follows each number, the second
// lets two kinds of players fight a hundred times each, and the third checks what holds when the
// tables are silent.
TEST(LutaComPeixe, GreenTakesLifeRedTwiceAndTheFishIsBeatenOnce) {
    tabela("fishing", R"({"minigame": {"hpBase": 30, "hpGrowth": 1.1, "rarityHp": {"Raro": 2},
                                       "byRarity": {"Raro": {"zone": 0.5, "speed": 1, "time": 3}}}})");
    Acaso meio({0.5});  // cursor and green begin in the middle, and it runs to the right
    LutaComPeixe luta({.especie = j(R"({"rarity": "Raro"})"), .nivel = 2}, 9.1, meio);
    // 30 grows by 1.1 once for level 2, and the rarity doubles it: 33 * 2 = 66.
    EXPECT_EQ(luta.max, 66);
    EXPECT_EQ(luta.tentar().dano, 18);  // in the red
    // The green is 0.5 wide around the middle, so it ends at 0.75, just where the cursor gets to
    // from 0.5.
    luta.andar(0.25);
    const auto beira = luta.tentar();  // the edge of the green still counts
    EXPECT_EQ(beira.dano, 9);
    EXPECT_FALSE(beira.critico);
    luta.andar(0.01);
    EXPECT_EQ(luta.tentar().dano, 0);
    // After a miss the next try comes too soon until time has passed. Hits do not block, or the
    // loop further down would never end.
    EXPECT_TRUE(luta.tentar().cedo);
    // 66 - 18 - 9 = 39: neither the miss nor the hasty try costs the fish anything.
    EXPECT_EQ(luta.hp, 39);

    // From 0.76 the cursor would pass the end. It stops at 1 and turns, so the next 0.5 brings it
    // back to the middle.
    luta.andar(0.74);  // it has turned at the end, and is on its way back
    luta.andar(0.5);
    EXPECT_TRUE(luta.tentar().critico);
    while (!luta.venceu()) luta.tentar();
    // Blows of 18 lead from 39 to 21, to 3 and then to 0, not below.
    EXPECT_EQ(luta.hp, 0);
    EXPECT_FALSE(luta.acabou_o_tempo());
    // 1.5 s have passed so far, and with these 2 it is more than the 3 allowed.
    luta.andar(2);
    EXPECT_TRUE(luta.acabou_o_tempo());
}

TEST(LutaComPeixe, AnEyeBeatsTheFishAndAFastFingerDoesNot) {
    tabela("fishing", R"({"minigame": {"hpBase": 30, "hpGrowth": 1}})");
    constexpr double QUADRO = 1.0 / 60, TECLA_S = 0.1, REPARAR_S = 0.3;
    constexpr int VEZES = 100;
    Acaso acaso;
    const auto vitorias = [&](bool olha) {
        int n = 0;
        for (int i = 0; i < VEZES; ++i) {
            LutaComPeixe luta({.especie = j(R"({"rarity": "Comum"})"), .nivel = 1}, 10, acaso);
            // Both kinds wait 0.3 s at first. After each blow the one who looks needs 0.3 s again,
            // the one who just presses only 0.1 s.
            for (double espera = REPARAR_S; !luta.venceu() && !luta.acabou_o_tempo(); espera -= QUADRO) {
                luta.andar(QUADRO);
                const bool no_verde = luta.cursor > luta.zona && luta.cursor < luta.zona + luta.largura;
                if (espera > 0 || (olha && !no_verde)) continue;
                luta.tentar();
                espera = olha ? REPARAR_S : TECLA_S;
            }
            n += luta.venceu();
        }
        return n;
    };
    // The chance is not fixed here, so the limits leave room for luck.
    EXPECT_GT(vitorias(true), 90);
    EXPECT_LT(vitorias(false), 20);
}

TEST(LutaComPeixe, AnUnknownRarityPlaysByTheCommonRule) {
    tabela("fishing", R"({"minigame": {"hpBase": 10, "hpGrowth": 1}})");
    Acaso acaso({0.5});
    const LutaComPeixe luta({.especie = j(R"({"rarity": "Feio"})"), .nivel = 9}, 10, acaso);
    // A growth of 1 keeps the life at 10, even at level 9.
    EXPECT_EQ(luta.max, 10);
    EXPECT_EQ(luta.tempo, 20);
    EXPECT_DOUBLE_EQ(luta.largura, 0.24);
    // The red is 0.3 of the green: 0.24 * 0.3.
    EXPECT_DOUBLE_EQ(luta.vermelho, 0.072);
}
