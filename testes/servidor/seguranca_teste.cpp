// What the server believes of the steps and records that players' games report.
#include "servidor/mundo/seguranca.h"

#include <gmock/gmock.h>

#include "comum/dados.h"
#include "comum/js.h"
#include "motor/tempo/laco.h"
#include "motor/valores/json.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/presenca.h"
#include "testes/casa/elenco.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr const char* A_PE = R"({"folgaAPe": 1.65})";

// Tries the server's judgement of reported steps and of saved records. The tests of distance and
// speed call Seguranca::conferir_pos through passo, on a bare connection and with times of their
// own; others open the server and send reports over a hero's line. The last accepted point stays
// in cx's Movimento and the next step is measured from it, so the order of steps in a test
// matters. Saved records go to conferir_save, which is given the earlier state as well.
class SegurancaTeste : public Elenco {
  protected:
    void movimento(const char* json) {
        const Valor S = dados().obter("servidor");
        S["seguranca"].por("movimento", json_ou_nulo(json));
        dados().trocar("servidor", S);
    }
    // "" or what the report says, for a hero at x on a map at that moment.
    std::string passo(double x, int64_t t, double levado = 0, const char* mapa = "mundo") {
        Posicao pos;
        pos.mapa = mapa, pos.x = x;
        const auto v = Seguranca::conferir_pos(cx, pos, {t}, levado);
        return v ? v->tipo + " " + v->detalhe : "";
    }
    Conexao cx;
};

}  // namespace

// A refused report does not move the starting point: 5870 is accepted because it lies 20 px from
// 5850, not 380 px back from 6250, and 9000 is then a leap of 3130 px from 5870.
TEST_F(SegurancaTeste, AHeroGoesAsFarAsHisLegsCarryHim) {
    movimento(A_PE);
    EXPECT_EQ(passo(5000, 1000), "") << "the first report is where the way begins";
    EXPECT_EQ(passo(5850, 2000), "") << "what he saved up is soon gone";
    EXPECT_EQ(passo(6250, 2100), "velocidade 400 px");
    EXPECT_EQ(passo(5870, 2200), "") << "he stands where he was";
    EXPECT_EQ(passo(9000, 2300), "salto 3130 px");
    // A line that was silent for seconds, or brings all at once.
    EXPECT_EQ(passo(6300, 7300), "");
    // Nineteen more reports at one and the same moment, 95 px in all, pass on the distance saved
    // up. They end at 6395, from where the 3000 px of the next leap are measured.
    for (int i = 1; i < 20; ++i) EXPECT_EQ(passo(6300 + 5 * i, 7300), "") << i;

    EXPECT_EQ(passo(9395, 60000), "salto 3000 px") << "nobody flies over the sea because he said nothing";

    // liberar_salto works by the loop's clock, so from here the reports take their times from it
    // too.
    Seguranca::liberar_salto(cx);
    const int64_t agora = laco().agora().ms;
    EXPECT_EQ(passo(90000, agora), "") << "a teleport was allowed";
    EXPECT_EQ(passo(50000, agora + 1), "salto 40000 px") << "but only one";
    Seguranca::liberar_salto(cx, 10);
    EXPECT_EQ(passo(50000, agora + 5000), "salto 40000 px") << "and not for ever";
    Posicao la;
    la.x = 70000;
    // A leave with a place covers the surroundings of that place: 50000 is refused without using
    // the leave up, and 70100, which is 100 px off, still gets through.
    Seguranca::liberar_salto(cx, 60000, la);
    EXPECT_EQ(passo(50000, agora + 5001), "salto 40000 px") << "nor to another town";
    EXPECT_EQ(passo(70100, agora + 5002), "");

    EXPECT_EQ(passo(9000, agora + 5003, 0, "int:casa"), "");
    EXPECT_EQ(passo(0, agora + 5004), "salto 70100 px") << "one leaves a house where one went in";
    EXPECT_EQ(passo(70110, agora + 5100), "");
}

TEST_F(SegurancaTeste, NobodyIsFasterThanWhatCarriesHim) {
    movimento(A_PE);
    // Pixels of a minute, ten reports a second, each as long as it may be.
    const auto corre = [&](double levado) {
        const auto t0 = cx.estado<Seguranca::Movimento>().ult.value_or(Seguranca::Movimento::Ponto()).t.ms;
        double x = cx.estado<Seguranca::Movimento>().ult.value_or(Seguranca::Movimento::Ponto()).x;
        const double antes = x;
        // Tries the big steps first, all for the same moment. A refused one leaves the last point
        // alone, so x grows by close to the most that would be believed.
        for (int i = 1; i <= 600; ++i)
            for (const double px : {1000.0, 100.0, 20.0, 5.0})
                if (passo(x + px, t0 + 100 * i, levado).empty()) x += px;
        return x - antes;
    };
    passo(0, 1000);
    // 60 * 140 * 8.8 / 7 is 10560 px in a minute. The limit below is a third above it, 14080, and
    // 900 more for what may be saved up at the start.
    constexpr double HONESTO = 60 * 140 * (3 * 1.6 + 4) / 7;  // runs for three seconds, walks for four
    EXPECT_LT(corre(0), HONESTO * 4 / 3 + 900);
    EXPECT_GT(corre(300), 60 * 299) << "a horse is faster";
    EXPECT_LT(corre(300), 60 * 301 + 900);
    const Valor game = dados().obter("game").clonar();
    game.por("player", dic({{"lentidaoCarga", 0.2}}));
    dados().trocar("game", game);
    cx.ch = json_ou_nulo(R"({"inventory": [null, {"id": "ITM_PACOTE_v01"}]})");
    corre(0);  // what he had saved up on the horse
    EXPECT_LT(corre(0), 0.8 * HONESTO * 4 / 3) << "with a parcel in his arms";
    cx.ch = json_ou_nulo(R"({"buffsServidor": [{"comida": "velocidade", "value": 0.5}]})");
    cx.ch["buffsServidor"][0].por("until", JS::agora() + 60000);
    EXPECT_GT(corre(0), 1.4 * HONESTO) << "who has eaten for it is not held back";
    Posicao la;
    la.x = cx.estado<Seguranca::Movimento>().ult->x + 1;
    EXPECT_TRUE(Seguranca::conferir_pos(cx, la, cx.estado<Seguranca::Movimento>().ult->t, 0, true))
        << "he does not leap over rivers";
}

TEST_F(SegurancaTeste, NobodyRunsWithoutBreath) {
    movimento(R"({"folgaAPe": 1.65, "corrida": {"velPx": 200}})");
    // Returns the tenth of a second at which a report was made, with its text, or empty text if
    // the whole run passed. ult is a reference, so it follows the last accepted point through the
    // loop.
    const auto correr = [&](double px_s, int decimos, double levado = 0) {
        const auto& ult = cx.estado<Seguranca::Movimento>().ult;
        for (int i = 0; i < decimos; ++i)
            if (const auto r = passo((ult ? ult->x : 0) + px_s / 10, (ult ? ult->t.ms : 0) + 100, levado);
                !r.empty())
                return std::to_string(i) + " " + r;
        return std::string();
    };
    // 190 px/s lies under velPx 200 and costs no breath, even for 20 seconds.
    EXPECT_EQ(correr(190, 200), "");
    // Three seconds of stamina and two of grace.
    EXPECT_EQ(correr(220, 49), "");
    // Four seconds of rest give back part of the breath: 2.9 seconds at 220 px/s pass, but the two
    // after them do not, though 4.9 passed at the start.
    EXPECT_EQ(correr(190, 40), "") << "rests";
    EXPECT_EQ(correr(220, 29), "");
    EXPECT_THAT(correr(220, 20), HasSubstr("corrida correu além do fôlego (220 px/s)"));
    EXPECT_EQ(correr(900, 100, 900), "") << "a cart has no breath to lose";
}

TEST_F(SegurancaTeste, WithAParcelOneLeapsOverNothingButWhatOneCouldWalkAround) {
    movimento(A_PE);
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    const Conexao::Ref cx = conexao(h);
    cx->ch = cx->ch.clonar();
    cx->ch.por("inventory", json_ou_nulo(R"([{"id": "ITM_PACOTE_v01"}])"));
    // The hero is set down in both places, his position and the point the check remembers;
    // otherwise the way would be measured from his last stop. The ping is answered after the
    // report, so pos then shows what the server decided.
    const auto salta = [&](std::pair<double, double> de, std::pair<double, double> para) {  // in tiles
        Posicao& pos = *cx->estado<Presenca>().pos;
        pos.x = de.first * 32, pos.y = de.second * 32;
        Seguranca::por_em(*cx, pos, laco().agora());
        passar(1.5);
        h.rede.mandar("pos", dic({{"x", para.first * 32}, {"y", para.second * 32}}));
        h.pedir("ping");
        return pos.x == para.first * 32 && pos.y == para.second * 32;
    };
    EXPECT_TRUE(salta({119.5, 19.5}, {115.5, 19.5})) << "a short wall";
    EXPECT_FALSE(salta({50, 30}, {50, 34})) << "the sea";
    EXPECT_FALSE(salta({117.5, 19.5}, {118.5, 19.5})) << "into what stands there";
    // The farm covers x 110 to 125 and y 10 to 25, so the step that was just refused now leads
    // over cleared ground.
    dados().trocar(
        "map_edits",
        json_ou_nulo(R"({"geral": [{"t": "fazenda+", "id": "A", "x": 110, "y": 10, "w": 15, "h": 15}]})"));
    EXPECT_TRUE(salta({117.5, 19.5}, {118.5, 19.5})) << "it was cleared for a farm";
    dados().trocar("map_edits", dic());
}

TEST_F(SegurancaTeste, AJumpIsNotTakenAndWhoDoesNotListenIsSentAway) {
    movimento(R"({"folgaAPe": 1.65, "acao": "expulsar"})");
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    const Posicao antes = *conexao(h)->estado<Presenca>().pos;
    const auto ir = [&](double x) { h.rede.mandar("pos", dic({{"x", x}, {"y", antes.y}})); };
    // A save cannot carry him either, not by a single step, nor can coming back.
    ir(antes.x + 3000);
    // The position in the save is a mere 100 px off, which he could walk, so this shows that a
    // save moves nobody at all, rather than that the way was too long.
    for (const bool mundo : {true, false})
        h.pedir("pers:estado",
                dic({{"dados", escrever_json(dic({{"character", h.ficha},
                                                  {"position", dic({{"world", mundo},
                                                                    {"x", antes.x + 100},
                                                                    {"y", antes.y}})}}))},
                     {"forcar", true}}));
    EXPECT_EQ(conexao(h)->estado<Presenca>().pos->x, antes.x);
    EXPECT_EQ(h.aviso("pos:fica"), dic({{"mapa", "mundo"}, {"x", antes.x}, {"y", antes.y}}));
    ASSERT_TRUE(entrar(h, h.id)["ok"].logico());
    EXPECT_EQ(pos(h).x, antes.x);
    ir(antes.x + 3000);
    h.pedir("ping");
    EXPECT_EQ(conexao(h)->estado<Presenca>().pos->x, antes.x);

    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(h.rede.conectado());
        // Four leaps are sent in this test but three recorded: the second follows the first too
        // soon to count again. The pauses of 3.1 seconds make the last two count, and the third
        // counted one ends the line.
        passar(3.1);
        ir(antes.x + 9000);
        h.pedir("ping");
    }
    ASSERT_TRUE(ate([&] { return !h.rede.conectado(); }));
    EXPECT_EQ(h.aviso("aviso"),
              dic({{"texto", "Movimento impossível detectado: conexão encerrada."}, {"codigo", 4011}}));
    EXPECT_EQ(registros("seguranca:salto"), 3);
}

TEST_F(SegurancaTeste, AServerThatStoodStillCarriesNobody) {
    movimento(A_PE);
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    const double de = pos(h).x;
    const auto ir = [&](double x) { h.rede.mandar("pos", dic({{"x", x}, {"y", pos(h).y}})); };
    constexpr int PARADO_MS = 9000, PASSO_PX = 14;
    demorar(PARADO_MS);
    // Ninety reports of 14 px, together 1260 px at 140 px/s, wait for the server and are handled
    // in one go. They must be believed although hardly any time lies between them, while the 50000
    // px afterwards must not.
    for (int ms = 100; ms <= PARADO_MS; ms += 100)
        ir(de + PASSO_PX * ms / 100);  // all that he has walked meanwhile
    h.pedir("ping");
    EXPECT_EQ(pos(h).x, de + PASSO_PX * PARADO_MS / 100);
    ir(de + 50000);
    h.pedir("ping");
    EXPECT_EQ(pos(h).x, de + PASSO_PX * PARADO_MS / 100);
}

TEST_F(SegurancaTeste, WhoWakesInATownIsCarriedNowhereElse) {
    constexpr double VILA_X = 10 * 32, VILA_Y = 20 * 32, UM_PASSO = 800;  // so far he may go at once anyway
    movimento(A_PE);
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    const auto ir = [&](double x) {
        h.rede.mandar("pos", dic({{"x", x}, {"y", VILA_Y}}));
        h.pedir("ping");
        return pos(h).x;
    };
    // Brings him to within one step of the town before he dies. Waking there then needs no leave
    // to leap, and a leave left over must not carry him 50000 px away.
    Seguranca::liberar_salto(*conexao(h));
    ASSERT_EQ(ir(VILA_X + UM_PASSO), VILA_X + UM_PASSO);
    servidor->vida->morrer(conexao(h), "um teste");
    passar(3.1);
    ASSERT_TRUE(h.pedir("jog:renascer")["ok"].logico());
    EXPECT_EQ(pos(h).x, VILA_X);
    EXPECT_EQ(ir(VILA_X + 50000), VILA_X);
}

TEST_F(SegurancaTeste, RecordsThatCannotBeTrue) {
    abrir();
    // antes is what growth is measured from, and null leaves that out; base holds what he had in
    // older days. fundir replaces whole keys, so a change with an empty currency leaves no bronze
    // at all.
    const auto conferir = [&](const char* antes, const std::string& mudanca, double ms = 0,
                              const char* base = "null") {
        const Valor ch = json_ou_nulo(R"({"level": 3.0, "currency": {"bronze": 5}, "inventory": []})");
        ch.fundir(json_ou_nulo(mudanca));
        return servidor->seg->conferir_save(json_ou_nulo(antes), ch, ms, json_ou_nulo(base));
    };
    const struct {
        const char *mudanca, *motivo;
    } casos[] = {
        {"{}", nullptr},
        {R"({"level": 3.5})", "nível inválido (3.5)"},
        {R"({"level": 61})", "nível inválido (61)"},
        {R"({"xp": -1})", "XP inválida"},
        {R"({"xp": "12", "bank": 1e15})", nullptr},
        {R"({"currency": {}})", "ouro inválido ()"},
        {R"({"currency": {"bronze": 1000000000000001}})", "ouro inválido (1000000000000001)"},
        {R"({"bank": 0.5})", "banco inválido (0.5)"},
        {R"({"houseChest": {}})", "houseChest inválido"},
        {R"({"inventory": [null, {"id": "ITM_ERVA_v01", "qty": 20}]})", nullptr},
        {R"({"inventory": [null, {"id": "ITM_ERVA_v01", "qty": 21}]})",
         "quantidade inválida de ITM_ERVA_v01 (21, máximo 20)"},
        {R"({"bankItems": [{"id": "ITM_ERVA_v01", "qty": 0}]})",
         "quantidade inválida de ITM_ERVA_v01 (0, máximo 20)"},
        {R"({"inventory": [null, 5]})", "item que não existe no jogo em inventory[1] ()"},
        {R"({"inventory": [{"id": "ITM_OURO"}]})", "item que não existe no jogo em inventory[0] (ITM_OURO)"},
        {R"({"equipment": {"arma": "ITM_ESPADA_v01", "elmo": {"id": "ITM_X"}, "pe": null}})",
         "equipamento que não existe no jogo (elmo: ITM_X)"},
    };
    for (const auto& c : casos) {
        const auto motivos = conferir("null", c.mudanca);
        EXPECT_EQ(motivos, c.motivo ? std::vector<std::string>{c.motivo} : std::vector<std::string>{})
            << c.mudanca;
    }
    // A large stack from older days may stay.
    const char* de_antes = R"({"bankItems": [{"id": "ITM_ERVA_v01", "qty": 150}]})";
    // The stack lay in the bank and is now in the inventory: what is excused goes by the thing,
    // not by its place.
    EXPECT_THAT(conferir("null", R"({"inventory": [{"id": "ITM_ERVA_v01", "qty": 150}]})", 0, de_antes),
                ElementsAre());
    // So may what the game no longer knows.
    EXPECT_THAT(conferir("null", R"({"inventory": [{"id": "ITM_OURO"}]})", 0,
                         R"({"equipment": {"arma": "ITM_OURO"}})"),
                ElementsAre());
    EXPECT_THAT(conferir("null", R"({"inventory": [{"id": ""}]})", 0, R"({"inventory": [null]})"),
                ElementsAre("item que não existe no jogo em inventory[0] ()"))
        << "an empty place is no thing";

    // An hour at 12 levels, 60 things and 60 bronze a minute, and what is allowed at once.
    const char* antes = R"({"level": 1, "currency": {"bronze": 5}, "bank": 10})";
    // Levels: 12 for the hour and 2 at once make 14, so 15 passes and 16 does not. Money: 5 and 10
    // are 15 before, 5 and 3710 are 3715 after, a gain of 3700, which is 60 * 60 and 100 at once.
    EXPECT_THAT(conferir(antes, R"({"level": 15, "bank": 3710})", 3600000), ElementsAre());
    EXPECT_THAT(conferir(antes, R"({"level": 16, "bank": 3711})", 3600000),
                ElementsAre("subiu 15 níveis em 60.0 min (máximo 14)",
                            "ganhou 3701 de ouro em 60.0 min (máximo 3700)"));
    const std::string ervas = R"({"inventory": [)" + [] {
        std::string t;
        for (int i = 0; i < 5; ++i) t += R"({"id": "ITM_ERVA_v01", "qty": 20},)";
        return t + "null]}";
    }();
    // No time has passed, yet a full minute is reckoned: 60 things and 20 at once make 80, against
    // five stacks of 20.
    EXPECT_THAT(conferir(antes, ervas), ElementsAre(HasSubstr("ganhou 100 itens em 1.0 min (máximo 80)")));
}
