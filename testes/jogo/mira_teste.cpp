// Areas on the ground: who stands in them, and where the player may aim.
#include "cliente/jogo/habilidades/mira.h"

#include "cena.h"

// Checks which points lie within the shapes of an aim, and then lets a player aim on a real stage,
// where a click outside the sector keeps the aim waiting and one inside it ends it.
TEST(Mira, CirclesConesAndBands) {
    const Mira roda{.onde = {10, 0}, .raio = 5}, leque{.ang = 0, .longe = 10, .cone = PI / 4},
        faixa{.ang = PI / 2, .longe = 10, .meia = 2};
    EXPECT_TRUE(roda.contem({14, 2}));
    EXPECT_FALSE(roda.contem({4, 0}));
    // The cone reaches its angle to either side: (5, 4) lies at about 39 degrees, within 45, and
    // (4, 5) at about 51.
    EXPECT_TRUE(leque.contem({5, 4}));
    EXPECT_FALSE(leque.contem({4, 5}));
    EXPECT_FALSE(leque.contem({11, 0}));
    // The band runs along y from 0 to 10 and is 2 wide to either side.
    EXPECT_TRUE(faixa.contem({-1, 9}));
    EXPECT_FALSE(faixa.contem({3, 9}));
    EXPECT_FALSE(faixa.contem({0, -1}));
}

struct Mirando : CenaDeTeste {};

TEST_F(Mirando, APlaceOutsideTheSectorIsNotTaken) {
    Jogo& jogo = palco.raiz().criar<Jogo>();
    jogo.iniciar("CHR", {500, 500});
    quadros(2);
    const Vec2 eu = jogo.jogador->centro();
    std::optional<Vec2> onde;
    const Ref<MiraNoChao> mira = jogo.cena().objetos->criar<MiraNoChao>(
        jogo, Mira{.raio = 20}, 200, [&](const Mira& m) { onde = m.onde; },
        [eu] { return Mira{.onde = eu, .longe = 200, .cone = 0.5}; });
    const auto apertar = [&](Vec2 longe) {
        // Clicks are given in screen places, so the place in the world is converted first.
        const Vec2 ali = palco.para_tela(eu + longe);
        for (const bool baixo : {true, false}) palco.enviar(Evento::do_botao(ali, baixo));
        quadros(1);
    };
    apertar({-100, 0});
    // The refused click neither calls back nor takes the aim away, so he can try again.
    EXPECT_TRUE(mira && !onde);
    apertar({100, 0});
    EXPECT_FALSE(mira);
    ASSERT_TRUE(onde);
    EXPECT_NEAR(onde->x, eu.x + 100, 1);
    jogo.liberar();
    palco.quadro(QUADRO);
}
