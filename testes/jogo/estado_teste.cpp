// What a record lacks when it comes into play, and what the character is worth.
#include <set>

#include "cena.h"
#include "cliente/mundo/camera_jogo.h"

using testing::DoubleNear;

namespace {

// Completes bare character records, reads the stats that follow from them, and then tries the
// camera. The Ficha fixture supplies a class table with one specialization, ficha() makes a record
// for it, and estado().iniciar() fills the gaps and makes it the current character, on which
// stats() and kills() then work. Tests that need the game table or a buff put them in before they
// ask for stats. The camera tests use the plain scene and drive it by wheel events and frames.
Valor vazia(size_t n) {
    Valor l = lista();
    l.redimensionar(n);
    return l;
}

struct Ficha : CenaDeTeste {
    Ficha() {
        // Only A and B carry passive crit, and B unlocks at level 20, so at level 1 its 0.2 must
        // be missing from the sum.
        const auto sk = [](const char* id, int nivel, double crit = 0) {
            return dic({{"id", id}, {"unlockLevel", nivel}, {"critPassivo", crit}});
        };
        // Values for level 1 and level 60 are equal, which keeps the level out of the expected
        // numbers.
        const Valor atributos =
            dic({{"hp1", 100}, {"hp60", 100}, {"atq1", 10}, {"atq60", 10}, {"frenesi", 0.1}});
        const Valor calma =
            dic({{"id", "P1"}, {"efeito", dic({{"tipo", "atributo"}, {"stat", "atq"}, {"valor", 0.5}})}});
        const Valor spec = dic({{"id", "s"},
                                {"attributes", atributos},
                                {"skills", lista({sk("A", 1, 0.3), sk("B", 20, 0.2), sk("C", 1)})},
                                {"passives", lista({calma})}});
        dados().trocar("classes",
                       dic({{"classes", lista({dic({{"id", "c"}, {"specializations", lista({spec})}})})}}));
    }
    static Valor ficha(int nivel, const Valor& mais = dic()) {
        const Valor f = dic({{"classId", "c"}, {"specId", "s"}, {"level", nivel}});
        // Valor is a handle: f is const, yet the merge changes the contents it refers to. Keys in
        // mais win over the three basic ones.
        f.fundir(mais);
        return f;
    }
};

TEST_F(Ficha, OQueFaltaAUmaFichaEPosto) {
    dados().trocar("game", dic({{"personagemNovo", dic({{"barraVazia", true}})},
                                {"inventory", dic({{"slots", 20}})},
                                {"professions", dic({{"gathering", lista({dic({{"id", "pesca"}})})}})}}));
    // The bar sets are given as plain numbers instead of lists, so they have to be rebuilt and not
    // merely kept.
    const Valor ch = estado().iniciar(ficha(1, dic({{"hp", 0}, {"barSets", lista({1, 2})}})));
    // The fallback of -1 tells a missing value apart from a true 0.
    EXPECT_EQ(ch["hp"].inteiro(-1), 0) << "dead is not missing";
    // The first set takes the skills open at level 1 in table order and is padded to five places.
    EXPECT_EQ(ch["barSets"][0], lista({"A", "C", {}, {}, {}})) << "B comes later";
    EXPECT_EQ(ch["barSets"].tamanho(), 3U);
    EXPECT_EQ(ch["bankItems"].tamanho(), 30U);
    EXPECT_EQ(ch["inventory"].tamanho(), 20U);
    EXPECT_EQ(ch["professions"]["pesca"]["level"].inteiro(), 1);
    // A bank that is too short grows from 12 places to the same 30 that a missing one gets.
    EXPECT_EQ(estado().iniciar(ficha(1, dic({{"bankItems", vazia(12)}})))["bankItems"].tamanho(), 30U);
}

TEST_F(Ficha, WhoHasJustDefeatedItKnowsIt) {
    estado().iniciar(ficha(1, dic({{"stats", dic({{"best:Rato", 15}, {"best:Orc", 2}})},
                                   {"statsSrv", dic({{"best:Orc", 40}})}})));
    // Rato stands in the local stats alone, so its 15 counts; for Orc the server's 40 prevails
    // over the local 2.
    EXPECT_EQ(estado().kills("Rato"), 15) << "the server has not told of it yet";
    EXPECT_EQ(estado().kills("Orc"), 40);
}

TEST_F(Ficha, PassivasBarraEBuffsContamAteOTeto) {
    const double logo = JS::agora() + 1e6;
    estado().iniciar(ficha(1, dic({{"passBar", lista({"P1"})}})));
    const Valor st = estado().stats();
    // 10 from the table, raised by half through the passive on the bar, gives 15.
    EXPECT_EQ(st["atq"].inteiro(), 15);
    EXPECT_THAT(st["frenesi"].real(), DoubleNear(0.1, 1e-9));
    // A gives 0.3 and the remaining 0.05 is not from this table. With B it would be 0.55.
    EXPECT_THAT(st["crit"].real(), DoubleNear(0.35, 1e-9)) << "B is on no bar yet";
    EXPECT_THAT(st["evasao"].real(), DoubleNear(0.03, 1e-9));

    dados().trocar("game", dic({{"buffsTalento", dic({{"furia", dic({{"somaCrit", 0.2}})}})}}));
    // The first buff doubles the attack, 10 to 20, and adds 0.2 crit: 0.35 + 0.2 = 0.55, cut to
    // 0.4. The second ran out at 5 ms of the clock; if it still counted, its 9.0 would show in the
    // attack. No passive is on the bar this time.
    const Valor buffs =
        lista({dic({{"talentBuff", "furia"}, {"stat", "atq"}, {"value", 1.0}, {"until", logo}}),
               dic({{"talentBuff", "furia"}, {"stat", "atq"}, {"value", 9.0}, {"until", 5}})});
    estado().iniciar(ficha(1, dic({{"buffs", buffs}})));
    EXPECT_EQ(estado().stats()["atq"].inteiro(), 20);
    EXPECT_THAT(estado().stats()["crit"].real(), DoubleNear(0.4, 1e-9)) << "0.55 is over the ceiling";
    EXPECT_TRUE(estado().character["buffsServidor"].nulo()) << "the record itself stays as it was";
}

TEST_F(CenaDeTeste, ARodaMudaADistanciaDaCamera) {
    auto& c = palco.raiz().criar<CameraJogo>();
    std::vector<std::string> niveis;
    c.nivel_mudou.ligar([&](const std::string& n) { niveis.push_back(n); });
    // Five notches give three signals. The first goes inward from the nearest level and the fourth
    // outward from the farthest, so neither changes anything; the others lead to medio, longe and
    // back to medio.
    for (const double passo : {1, -1, -1, -1, 1}) {
        palco.enviar(Evento::da_roda({5, 5}, passo));
        quadros(1);
    }
    EXPECT_THAT(niveis, testing::ElementsAre("medio", "longe", "medio"));
    EXPECT_EQ(c.zoom, 1.5);
    c.trocar("perto");
    // The step from 2 to 4 lies exactly at 1620, hence a check on either side of it.
    EXPECT_EQ(c.pontos_por_pixel(1619), 2);
    EXPECT_EQ(c.pontos_por_pixel(1620), 4);
    c.tremer(100, 0.008);
    // The second shake is longer but weaker than the one still running. After a frame the offset
    // must have left (0, -5).
    c.tremer(5000, 0.003);
    quadros(1);
    EXPECT_NE(c.desvio, Vec2(0, -5));
}

TEST_F(CenaDeTeste, QuemAndaNaoTremeNaTela) {
    auto& heroi = palco.raiz().criar<Visual>();
    auto& c = palco.raiz().criar<CameraJogo>(&heroi);
    c.tornar_atual();
    c.trocar("medio");
    std::set<double> alturas;
    // The hero goes 1.65 pixels a frame on both axes, so he is mostly between whole pixels. If
    // camera and hero were rounded differently, his height on the screen would flicker between two
    // values and the set would hold more than one.
    for (int i = 0; i < 600; ++i) {
        heroi.posicao = Vec2(13760, 49280) + Vec2(1.65, 1.65) * i;
        quadros(1);
        alturas.insert(palco.para_tela(heroi.posicao).arredondado().y);
    }
    EXPECT_EQ(alturas.size(), 1);
}

}  // namespace
