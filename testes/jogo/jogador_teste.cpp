// The hero's legs: keys and stick, breath, walls, people and what skills do to him.
#include "cena.h"
#include "motor/palco/controles/campo.h"

using testing::DoubleNear;

namespace {

// Moves the hero with real key and stick input and measures how far he gets. andar() lets time
// pass and returns the way covered, so most expectations are speeds in pixels: 140 a second
// walking, 224 running. por_alguem() puts one circle in his way, and walls are added to the same
// stage. Keys stay down until released, and position, record and clock carry over within a test,
// so the order of its steps matters. The last test asks the soft collision directly, without a
// stage.
struct Andando : CenaDeTeste {
    Jogador& eu = palco.raiz().criar<Jogador>();

    Vec2 andar(double s) {
        const Vec2 antes = eu.posicao;
        segundos(s);
        return eu.posicao - antes;
    }
    // A person or monster, seen from the hero.
    void por_alguem(Vec2 onde, bool monstro = false) {
        // The place is worked out once, from where the hero stands now, and copied into the
        // callback. The circle therefore stays put when he walks, and he must be set back to his
        // start before the call, not after it.
        const Circulo c{eu.centro() + onde, 10, 0, monstro};
        eu.circulos = [c] { return std::vector{c}; };
    }
};

TEST_F(Andando, TeclasEAlavancaDaoADirecaoEAPressa) {
    quadros(1);
    tecla(Tecla::D, true);
    tecla(Tecla::Direita, true);
    EXPECT_THAT(andar(1).x, DoubleNear(140, 3)) << "two keys to the right are not faster than one";
    EXPECT_EQ(eu.facing, "right");
    tecla(Tecla::S, true);
    EXPECT_THAT(andar(1).comprimento(), DoubleNear(140, 3)) << "nor is a slanting way";
    // Half a tilt gives half the speed, 140 × 0.5 = 70, and y points down, so -70 is up. D is
    // still held here, yet x must stay 0.
    eu.joystick = {0, -0.5};
    const Vec2 d = andar(1);
    EXPECT_THAT(d.x, DoubleNear(0, 0.01)) << "the stick replaces the keys";
    EXPECT_THAT(d.y, DoubleNear(-70, 2));
    EXPECT_EQ(eu.facing, "up");
    // With the stick at rest the keys count again. D and Direita are still down, so A and Esquerda
    // cancel them once S is let go.
    eu.joystick = {};
    tecla(Tecla::A, true);
    tecla(Tecla::Esquerda, true);
    tecla(Tecla::S, false);
    EXPECT_THAT(andar(0.5).comprimento(), DoubleNear(0, 3)) << "left and right together";
}

TEST_F(Andando, QuemEscreveNaoAnda) {
    palco.focar(&palco.raiz().criar<Campo>());
    tecla(Tecla::D, true);
    EXPECT_EQ(andar(0.5), Vec2());
}

TEST_F(Andando, OFolegoAcabaEVoltaInteiroAntesDeCorrerOutraVez) {
    tecla(Tecla::ShiftEsq, true);
    tecla(Tecla::D, true);
    EXPECT_THAT(andar(2.9).x, DoubleNear(224 * 2.9, 10));
    // He has now run for 3.2 seconds, and his breath lasts between 2.9 and that.
    andar(0.3);
    EXPECT_TRUE(eu.cansado);
    // Shift and D stay down throughout, so running again after 3 + 1.1 seconds comes from
    // recovered breath and not from a new key press.
    andar(3);
    EXPECT_FALSE(eu.correndo) << "still out of breath, however hard he tries";
    andar(1.1);
    EXPECT_TRUE(eu.correndo);

    // The hold lasts as long as this variable, here to the end of the test; without a name it
    // would be dropped at once.
    const auto parado = eu.passos.segurar();
    const double antes = eu.folego;
    EXPECT_EQ(andar(0.5), Vec2());
    EXPECT_LT(eu.folego, antes) << "who struggles on the spot loses breath too";
}

TEST_F(Andando, OQueAsHabilidadesFazemComAsPernas) {
    const double longe = JS::agora() + 1e6;
    // Speeds against the usual 140: slowed is half, hasty 1.3 times, agile 1.1 times. The last
    // case has end times long past and must change nothing.
    const struct {
        const char* o_que;
        Valor ficha;
        double px_por_s;
    } casos[] = {
        {"slowed", dic({{"slowUntil", longe}}), 70},
        {"rooted", dic({{"rootUntil", longe}}), 0},
        {"stunned", dic({{"atordAte", longe}}), 0},
        {"hasty", dic({{"buffs", lista({dic({{"talentBuff", "pressa"}, {"until", longe}})})}}), 182},
        {"agile", dic({{"buffs", lista({dic({{"talentBuff", "agilidade"}, {"until", longe}})})}}), 154},
        {"long ago", dic({{"slowUntil", 5}, {"rootUntil", 5}}), 140},
    };
    tecla(Tecla::D, true);
    for (const auto& c : casos) {
        // The whole record is replaced, so no effect of the case before is left.
        estado().character = c.ficha;
        EXPECT_THAT(andar(1).x, DoubleNear(c.px_por_s, 4)) << c.o_que;
    }
}

TEST_F(Andando, QuemComeuParaAndarAndaMaisMasNaoACavalo) {
    dados().trocar("classes",
                   json_ou_nulo(R"({"classes": [{"id": "g", "specializations": [{"attributes": {}}]}]})"));
    estado().character =
        json_ou_nulo(R"({"classId": "g", "buffsServidor": [{"comida": "velocidade", "value": 0.07}]})");
    estado().character["buffsServidor"][0].por("until", JS::agora() + 20000);
    tecla(Tecla::D, true);
    andar(1);
    // Twelve seconds make the small gain plain: 140 × 1.07 × 12 is 1797.6 against 1680 without
    // food, with a tolerance of 5.
    EXPECT_THAT(andar(12).x, DoubleNear(140 * 1.07 * 12, 5));
    eu.em_veic = true;
    EXPECT_THAT(andar(1).x, DoubleNear(140, 3));
    eu.em_veic = false;
    // Moves the clock 30 seconds on, past the 20 that the food lasts. It is global and has to go
    // back to 0 for the tests that follow.
    JS::desloc = 30000;
    andar(1);
    EXPECT_THAT(andar(1).x, DoubleNear(140, 3)) << "it has worn off";
    JS::desloc = 0;
}

TEST_F(Andando, QuemTemMedoFogeDoMonstro) {
    // The monster stands on the right, where the D key leads, so flight and key pull in opposite
    // directions.
    por_alguem({60, 0}, true);
    estado().character =
        dic({{"buffs", lista({dic({{"talentBuff", "medo"}, {"until", JS::agora() + 1e6}})})}});
    tecla(Tecla::D, true);
    EXPECT_LT(andar(1).x, -100) << "whatever the keys say";
}

TEST_F(Andando, SaiDoMuroEmQueUmaHabilidadeOPos) {
    // The wall reaches from -40 to 40 on both axes and so closes round the hero at the origin. One
    // frame has to be enough to free him.
    palco.raiz().criar<Muro>(std::vector{Ret(-40, -40, 80, 80)});
    quadros(1);
    EXPECT_FALSE(Muro::bloqueia(eu.caixa.movido(eu.posicao)));
}

TEST_F(Andando, DobraAQuinaEmQueSoRocou) {
    // Feet from y -10 to 0: the first wall covers four pixels of them, the second one all.
    auto& muro = palco.raiz().criar<Muro>(std::vector{Ret(50, -4, 40, 60)});
    quadros(1);
    tecla(Tecla::D, true);
    EXPECT_GT(andar(1).x, 110);
    eu.posicao = {};
    muro.trocar({Ret(50, -40, 40, 80)});
    // This wall covers his feet from top to bottom, so there is no corner to slip round. He stops
    // at 43, which leaves 7 pixels from his position to the wall's edge at 50.
    EXPECT_THAT(andar(1), Vec2(43, 0)) << "before a wall he stands";
    eu.posicao = {};
    // It covers the feet as fully as the wall before, from -11 to 1, but carries the PESSOA layer,
    // and that alone makes him go round it.
    muro.trocar({Ret(50, -11, 22, 12)});
    muro.camadas |= PESSOA;
    EXPECT_GT(andar(1).x, 100) << "around people he goes";
}

TEST_F(Andando, PassaPelasPessoasMasNaoPelosMonstros) {
    quadros(1);
    por_alguem({60, 0}, true);
    tecla(Tecla::D, true);
    // 60 - 40 leaves 20 pixels between the two centres.
    EXPECT_THAT(andar(1.5).x, DoubleNear(40, 0.5)) << "up to the monster and no farther";

    eu.posicao = {};
    por_alguem({60, 0});
    EXPECT_GT(andar(1.5).x, 100) << "around a person that stands right in the way";
    // The circle's centre in the world: hero's centre is 5 above his position, and the circle lies
    // 60 to the right of it.
    const Vec2 pessoa = Vec2(60, -5);
    EXPECT_GE(eu.centro().distancia(pessoa), 20);
}

TEST_F(Andando, QuemEEmpurradoNaoCorre) {
    // Five pixels behind him is close enough to overlap, so he is being pushed in the very
    // direction he runs. Shift is down and still he keeps to 140.
    por_alguem({-5, 0});
    tecla(Tecla::ShiftEsq, true);
    tecla(Tecla::D, true);
    quadros(2);
    EXPECT_THAT(eu.velocity.comprimento(), DoubleNear(140, 0.1));
}

TEST(Colisao, DoisNoMesmoPontoVaoCadaUmParaOSeuLado) {
    dados().trocar("game", dic());
    // Two centres on one point give no direction to push in; the sign in the third field chooses
    // the side. The push of 20 is the sum of the two radii.
    const Circulo um{{10, 10}, 10, -1, false}, outro{{10, 10}, 10, 1, false};
    EXPECT_EQ(ColisaoMacia::empurrao({10, 10}, 10, {&um, 1}, true), Vec2(-20, 0));
    EXPECT_EQ(ColisaoMacia::empurrao({10, 10}, 10, {&outro, 1}, true), Vec2(20, 0));
    const Circulo monstro{{10, 10}, 10, 1, true};
    EXPECT_EQ(ColisaoMacia::empurrao({10, 10}, 10, {&monstro, 1}, false), Vec2());
}

}  // namespace
