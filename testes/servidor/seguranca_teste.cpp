// What the server believes of the steps and records that players' games report.
#include "servidor/mundo/seguranca.h"

#include <gmock/gmock.h>

#include "comum/dados.h"
#include "comum/js.h"
#include "motor/valores/json.h"
#include "servidor/mundo/presenca.h"
#include "testes/servidor/elenco.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class SegurancaTeste : public Elenco {
  protected:
    void movimento(const char* json) {
        const Valor S = dados().obter("servidor");
        S["seguranca"].por("movimento", json_ou_nulo(json));
        dados().trocar("servidor", S);
    }
    // "" or what the report says, for a hero at x on a map at that moment.
    std::string passo(double x, int64_t t, bool veic = false, const char* mapa = "mundo") {
        Posicao pos;
        pos.mapa = mapa, pos.x = x;
        const auto v = Seguranca::conferir_pos(cx, pos, {t}, veic);
        return v ? v->tipo + " " + v->detalhe : "";
    }
    Conexao cx;
};

}  // namespace

TEST_F(SegurancaTeste, AJumpIsOneStepTooLong) {
    EXPECT_EQ(passo(5000, 1000), "") << "the first report is where the way begins";
    EXPECT_EQ(passo(5900, 5000), "");
    EXPECT_EQ(passo(6801, 9000), "salto 901 px");
    Seguranca::liberar_salto(cx);
    const int64_t agora = laco().agora().ms;
    EXPECT_EQ(passo(0, agora), "") << "a teleport was allowed";
    EXPECT_EQ(passo(5000, agora + 1), "salto 5000 px") << "but only one";
    Seguranca::liberar_salto(cx, 10);
    EXPECT_EQ(passo(0, agora + 5000), "salto 5000 px") << "and not for ever";
    EXPECT_EQ(passo(9000, agora + 5001, false, "int:casa"), "");
    EXPECT_EQ(passo(0, agora + 5002), "") << "a room has places of its own";
    EXPECT_EQ(passo(50, agora + 5100, false, "int:casa"), "");
    EXPECT_EQ(passo(70, agora + 5200, false, "int:casa"), "");
    EXPECT_EQ(passo(4000, agora + 5300), "salto 4000 px") << "one leaves a house where one went in";
}

TEST_F(SegurancaTeste, SpeedIsJudgedOverSeveralSteps) {
    for (int i = 0; i < 4; ++i) EXPECT_EQ(passo(300 * i, 100 * i), "");
    EXPECT_EQ(passo(1200, 400), "velocidade 2400 px/s");
    EXPECT_EQ(cx.estado<Seguranca::Movimento>().violacoes, 1);
    // At 1000 px/s for ten seconds nothing happens, and the past is forgiven.
    for (int i = 1; i <= 100; ++i) ASSERT_EQ(passo(1200 + 90 * i, 400 + 100 * i), "") << i;
    EXPECT_EQ(cx.estado<Seguranca::Movimento>().violacoes, 0);
}

TEST_F(SegurancaTeste, WhoWalkedOnWhileHisLineWasSilentIsNotFast) {
    for (int i = 0; i < 4; ++i) EXPECT_EQ(passo(15 * i, 1000 + 100 * i), "");
    EXPECT_EQ(passo(700, 5300), "");
    for (int i = 1; i < 10; ++i) EXPECT_EQ(passo(700 + 15 * i, 5300 + 100 * i), "");
}

TEST_F(SegurancaTeste, NobodyRunsWithoutBreath) {
    movimento(R"({"corrida": {"velPx": 200}})");
    const auto correr = [&](double px_s, int decimos, bool veic = false) {
        const auto& ult = cx.estado<Seguranca::Movimento>().ult;
        for (int i = 0; i < decimos; ++i)
            if (const auto r = passo((ult ? ult->x : 0) + px_s / 10, (ult ? ult->t.ms : 0) + 100, veic);
                !r.empty())
                return std::to_string(i) + " " + r;
        return std::string();
    };
    EXPECT_EQ(correr(190, 200), "");
    // Three seconds of stamina and two of grace.
    EXPECT_EQ(correr(220, 49), "");
    EXPECT_EQ(correr(190, 40), "") << "rests";
    EXPECT_EQ(correr(220, 29), "");
    EXPECT_THAT(correr(220, 20), HasSubstr("corrida correu além do fôlego (220 px/s)"));
    EXPECT_EQ(correr(900, 100, true), "") << "a cart has no breath to lose";
}

TEST_F(SegurancaTeste, WhoJumpsAgainAndAgainIsSentAway) {
    movimento(R"({"acao": "expulsar"})");
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    for (const double x : {0, 3000, 0}) h.rede.mandar("pos", dic({{"x", x}, {"y", 500}}));
    h.pedir("ping");
    EXPECT_TRUE(h.rede.conectado()) << "twice may be the line's fault";
    h.rede.mandar("pos", dic({{"x", 3000}, {"y", 500}}));
    ASSERT_TRUE(ate([&] { return !h.rede.conectado(); }));
    EXPECT_EQ(registros("seguranca:salto"), 3);
}

TEST_F(SegurancaTeste, ARunnerIsSentAwayAndAJumperNoted) {
    movimento(R"({"acao": "expulsar"})");
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    const auto ir = [&](double x) { h.rede.mandar("pos", dic({{"x", x}, {"y", 500}})); };
    ir(0), ir(3000);
    h.pedir("ping");
    EXPECT_EQ(conexao(h)->estado<Presenca>().pos->x, 3000) << "a slow line looks like a jump";
    EXPECT_EQ(linha("SELECT * FROM registros WHERE tipo = 'seguranca:salto'")["detalhe"].vista(),
              "Lia: 3000 px");
    for (int i = 0; i < 13; ++i) ir(i % 2 ? 0 : 800);
    ASSERT_TRUE(ate([&] { return !h.rede.conectado(); }));
    EXPECT_EQ(h.aviso("aviso"),
              dic({{"texto", "Movimento impossível detectado: conexão encerrada."}, {"codigo", 4011}}));
    EXPECT_EQ(registros("seguranca:velocidade"), 3);
}

TEST_F(SegurancaTeste, RecordsThatCannotBeTrue) {
    abrir();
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
    EXPECT_THAT(conferir("null", R"({"inventory": [{"id": "ITM_ERVA_v01", "qty": 150}]})", 0, de_antes),
                ElementsAre());

    // An hour at 12 levels, 60 things and 60 bronze a minute, and what is allowed at once.
    const char* antes = R"({"level": 1, "currency": {"bronze": 5}, "bank": 10})";
    EXPECT_THAT(conferir(antes, R"({"level": 15, "bank": 3710})", 3600000), ElementsAre());
    EXPECT_THAT(conferir(antes, R"({"level": 16, "bank": 3711})", 3600000),
                ElementsAre("subiu 15 níveis em 60.0 min (máximo 14)",
                            "ganhou 3701 de ouro em 60.0 min (máximo 3700)"));
    const std::string ervas = R"({"inventory": [)" + [] {
        std::string t;
        for (int i = 0; i < 5; ++i) t += R"({"id": "ITM_ERVA_v01", "qty": 20},)";
        return t + "null]}";
    }();
    EXPECT_THAT(conferir(antes, ervas), ElementsAre(HasSubstr("ganhou 100 itens em 1.0 min (máximo 80)")));
}
