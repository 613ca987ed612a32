// The sky: which hour is dark, what falls from it, and which lights open the night.
#include "cliente/mundo/clima.h"

#include "cliente/jogo/habilidades/fx.h"
#include "cliente/mundo/cores_vivas.h"
#include "cliente/mundo/mundo.h"
#include "motor/palco/sprite.h"
#include "motor/palco/vista.h"
#include "motor/valores/json.h"
#include "testes/jogo/cena.h"

using testing::ElementsAre;

namespace {

// Puts a sky over a world without a map, with a bare Visual for a hero, and asks it for its light,
// its weather and its lamps. The tests set hora_fixa, run frames, then read the notices of acendeu
// or the list from lumes(). World and hero are declared before the sky because it is built from
// both. Two tests stand beside it: the colour rule with its table, and the pictures of an effect.
struct NoCeu : CenaDeTeste {
    Mundo& mundo = palco.raiz().criar<Mundo>("nenhum_mapa");
    Visual& heroi = mundo.objetos.criar<Visual>();
    Clima& clima = palco.raiz().criar<Clima>(mundo, &heroi);

    void lampada(Vec2 onde) {
        auto a = std::make_shared<Aparencia>();
        a->luz_raio = 100;
        mundo.objetos.criar<Prop>(mundo, a, "LUZ", onde, onde.y, 1);
    }
};

}  // namespace

TEST_F(NoCeu, TheDayHasItsHours) {
    const struct {
        // Dusk runs from 17.5 to 18.5: at 17.75 a quarter of it is over, so escuro is 0.25 and
        // tarde has sunk to 0.75. Dawn is no mirror of it: at 6.25 the same 0.25 of dark goes with
        // 0.6.
        double hora, escuro, tarde;
    } casos[] = {{12, 0, 0},   {16.5, 0, 0}, {17.5, 0, 1},   {17.75, 0.25, 0.75}, {18, 0.5, 0.5},
                 {18.5, 1, 0}, {0, 1, 0},    {5.5, 1, 0.15}, {6.25, 0.25, 0.6},   {6.5, 0, 0.45}};
    for (const auto& c : casos) {
        SCOPED_TRACE(c.hora);
        EXPECT_NEAR(Clima::luz(c.hora).escuro, c.escuro, 1e-9);
        EXPECT_NEAR(Clima::luz(c.hora).tarde, c.tarde, 1e-9);
    }
    // Every full period of two real hours begins at eight.
    JS::desloc += std::ceil(JS::agora() / 7.2e6) * 7.2e6 - JS::agora() + 1;
    EXPECT_NEAR(clima.hora(), 8, 0.01);
    // The shift belongs to no object of the test, so it would otherwise outlast it.
    JS::desloc = 0;
}

TEST_F(NoCeu, EachLandHasItsWeather) {
    // Hours [22, 2] run over midnight, the first included and the last not: 22 and 1.9 have rain,
    // 21.9 and 2 have none. In the snow land both entries fit at 23, and rain is the answer.
    dados().trocar("game", json_ou_nulo(R"({"clima": {
        "chuva": {"biomas": ["campo", "neve"], "horas": [[22, 2]]}, "neve": {"biomas": ["neve"], "horas": [[0, 24]]}}})"));
    const struct {
        const char* terra;
        double hora;
        const char* tempo;
    } casos[] = {{"campo", 21.9, ""},      {"campo", 22, "chuva"}, {"campo", 1.9, "chuva"},
                 {"campo", 2, ""},         {"neve", 23, "chuva"},  {"neve", 12, "neve"},
                 {"deserto", 12, "areia"}, {"deserto", 14, ""},    {"", 23, ""}};
    for (const auto& c : casos)
        EXPECT_EQ(Clima::tempo_em(c.terra, c.hora), c.tempo) << c.terra << " " << c.hora;
}

TEST_F(NoCeu, LampsAreLitOnceAndBurnByDayUnderARoof) {
    std::vector<bool> avisos;
    clima.acendeu.ligar(clima.vida(), [&](bool acesa) { avisos.push_back(acesa); });
    clima.hora_fixa = 23;
    quadros(3);
    // Three dark frames, one notice: the signal tells of a change, not of a state.
    EXPECT_THAT(avisos, ElementsAre(true));
    EXPECT_FALSE(mundo.predios_aberto());
    clima.hora_fixa = 12;
    quadros(1);
    clima.abrigar([] { return Clima::Luzes{{7, 8, 50, 1}}; });
    quadros(1);
    EXPECT_EQ(clima.lumes().size(), 2);  // the hero's, and that of the room
    clima.ao_ar_livre();
    quadros(1);
    EXPECT_TRUE(clima.lumes().empty());
    EXPECT_THAT(avisos, ElementsAre(true, false, true, false));
}

TEST_F(NoCeu, TheHeroHasTheFirstOfTheLights) {
    clima.hora_fixa = 23;
    heroi.posicao = {400, 300};
    for (int i = 0; i < 60; ++i) lampada({10.0 * i, 200});
    lampada({-500, 200});
    quadros(1);
    auto lumes = clima.lumes();
    // The row has 60 lamps, one more stands far off and the hero brings his own, so the list has
    // to stop at MAXIMO.
    ASSERT_EQ(lumes.size(), Clima::MAXIMO);
    EXPECT_EQ(lumes[0].onde, Vec2(400, 280));

    clima.esc = dic();
    clima.luzes = [] { return Clima::Luzes{{7, 8, 50, 1}}; };
    // No frame has run since luzes was set: the list is put together when it is asked for.
    EXPECT_EQ(clima.lumes()[1].onde, Vec2(7, 8));

    clima.esc = {}, clima.hora_fixa = 12;
    clima.ao_ar_livre();
    quadros(1);
    EXPECT_TRUE(clima.lumes().empty());
}

TEST(Cores, BecomeStrongerButGreyStaysGrey) {
    const struct {
        Cor de;
        std::array<int, 3> para;
    } casos[] = {
        {{0.5, 0.5, 0.5}, {128, 128, 128}}, {{1, 1, 1}, {255, 255, 255}},      {{0, 0, 0}, {0, 0, 0}},
        {{0.2, 0.6, 0.2}, {11, 115, 6}},    {{0.2, 0.4, 0.8}, {15, 112, 210}}, {{1, 0, 0}, {242, 13, 13}}};
    for (const auto& c : casos) {
        const Cor r = CoresVivas::regra({}, c.de);
        EXPECT_NEAR(r.r * 255, c.para[0], 1);
        EXPECT_NEAR(r.g * 255, c.para[1], 1);
        EXPECT_NEAR(r.b * 255, c.para[2], 1);
    }
    // Blue chooses the slice, red the column in it, green the row.
    const Imagem t = CoresVivas::tabela({});
    // The strip has 32 slices, each 32 wide, so column 31 * 32 is where the bluest slice begins.
    EXPECT_GT(t.em(31 * 32, 0).b, 150);
    EXPECT_GT(t.em(31, 0).r, 150);
    EXPECT_GT(t.em(0, 31).g, 100);
}

TEST_F(NoCeu, AnEffectShowsItsPicturesAndGoes) {
    std::vector<Textura> quadros_dele;
    for (int i = 0; i < 4; ++i) quadros_dele.push_back(nova_textura(Imagem(4 + i, 4)));
    Vec2 alvo(50, 60);
    bool viva = true;
    const OpcoesDeFx o{.ms = 50, .voltas = 2, .segue = [&] { return alvo; }, .frente = 2};
    const Ref<Sprite> e = static_cast<Sprite*>(Fx::tocar(mundo.objetos, quadros_dele, alvo, o));
    std::vector<double> larguras;
    EXPECT_GT(e->adianta, 0) << "in front at first";
    // The Ref empties when the effect goes, which happens within the eighth step: 2 rounds of 4
    // pictures at 50 ms.
    for (int i = 0; i < 8 && e; ++i) {
        larguras.push_back(e->textura.largura());
        alvo.x += 10;
        quadros(1, 0.05);
        if (!e) continue;
        EXPECT_EQ(e->posicao, alvo);
        // After step i the picture (i + 1) % 4 is showing: after i = 1 it is picture 2, the first
        // on the ground, and after i = 3 picture 0 is in front again.
        EXPECT_EQ(e->adianta < 0, (i + 1) % 4 >= 2) << "two in front, two on the ground";
    }
    EXPECT_THAT(larguras, ElementsAre(4, 5, 6, 7, 4, 5, 6, 7));
    EXPECT_FALSE(e);

    const Ref<Visual> aura = Fx::tocar(mundo.objetos, quadros_dele, alvo, {.enquanto = [&] { return viva; }});
    quadros(20, 0.05);
    EXPECT_TRUE(aura);
    viva = false;
    quadros(6, 0.05);
    EXPECT_FALSE(aura);
}
