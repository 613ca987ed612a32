// Who farms for long has to show that he is a person, and programs find no answer on the wire.
#include "comum/duracao.h"
#include "comum/js.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/jogo/antibot/antibot_servidor.h"
#include "testes/comum/tabelas.h"
#include "testes/servidor/escritorio.h"

namespace {

// Moves the clock instead of waiting and asks the server whether a player must first prove
// himself. `barrada` puts the question for one kind of request, `vencer` brings a player to the
// point where a challenge is due, and `responder` sends his answer. The first question only starts
// the count, so a test has to ask once before it moves the clock.
class AntiBot : public Escritorio {
  protected:
    Heroi ana;

    void SetUp() override {
        // Set before abrir(). The pause between two challenges is drawn from 50 to 80 minutes.
        dados().obter("game").por("antiBot", j(R"({"intervaloMin": [50, 80]})"));
        abrir();
        nascer(ana, "Ana");
    }
    // The shift of the clock is shared by the whole program and would otherwise reach the next
    // test.
    ~AntiBot() override { JS::desloc = 0; }
    // Does he have to answer first?
    bool barrada(const char* tipo = "coleta:coletar") {
        return servidor->antibot->conferir(conexao(ana), tipo).has_value();
    }
    // 81 minutes lie beyond the longest pause, so the challenge is due whatever was drawn. A
    // failed ASSERT leaves only this method, which is why callers wrap it in
    // ASSERT_NO_FATAL_FAILURE.
    void vencer() {
        ASSERT_FALSE(barrada());
        JS::desloc += 81 * MINUTO_MS;
        ASSERT_TRUE(barrada());
    }
    Valor responder(const char* m) { return ana.pedir("antibot:responder", j(m)); }
};

}  // namespace

TEST_F(AntiBot, AsksAfterAnHourAndLetsWhoReadsGoOn) {
    acaso({0});  // the first letter, over and over
    ASSERT_FALSE(barrada()) << "the first time he is only written down";
    // A draw of 0 gives the shortest pause, 50 minutes: nothing is due at 49, and at 51 it is.
    JS::desloc += 49 * MINUTO_MS;
    ASSERT_FALSE(barrada());
    JS::desloc += 2 * MINUTO_MS;
    EXPECT_FALSE(barrada("coleta:nos")) << "only work that pays";
    ASSERT_TRUE(barrada());
    const Valor desafio = ana.ouvir("antibot:desafio");
    // The solution must not be readable in the message, which carries lines to be drawn.
    EXPECT_EQ(escrever_json(desafio).find("AAAAA"), std::string::npos);
    EXPECT_GT(desafio["dados"]["linhas"].tamanho(), 5U);
    // A wrong answer brings the next challenge in the same reply. Spaces and case do not matter,
    // so " aa aaa" passes for AAAAA.
    const Valor r = responder(R"({"resp": "AAAA3"})");
    EXPECT_EQ(r["erro"].vista(), "Não confere. Tente este outro.");
    EXPECT_NE(r["antibot"]["dados"], Valor());
    EXPECT_TRUE(responder(R"({"resp": " aa aaa"})")["ok"].logico());
    EXPECT_FALSE(barrada());
}

TEST_F(AntiBot, FingersTapNumbersInTheirOrder) {
    ana.pedir("antibot:modo", j(R"({"modo": "celular"})"));
    acaso({0});
    ASSERT_NO_FATAL_FAILURE(vencer());
    EXPECT_EQ(ana.ouvir("antibot:desafio")["dados"]["pedras"].tamanho(), 6U) << "two are not asked for";
    // Typed text, one stone tapped four times, the right stones with the first two swapped, and no
    // answer at all.
    for (const char* errada :
         {R"({"resp": "1234"})", R"({"toques": [[31, 31], [31, 31], [31, 31], [31, 31]]})",
          R"({"toques": [[303, 117], [31, 31], [235, 117], [167, 117]]})", "{}"})
        EXPECT_TRUE(responder(errada).tem("erro")) << errada;
    EXPECT_TRUE(responder(R"({"toques": [[31, 31], [303, 117], [235, 117], [167, 117]]})")["ok"].logico());
    EXPECT_FALSE(barrada());
}

TEST_F(AntiBot, WhoGuessesHasMoreToTapOnAnyLine) {
    ana.pedir("antibot:modo", j(R"({"modo": "celular"})"));
    ASSERT_NO_FATAL_FAILURE(vencer());
    // Gives a wrong answer and returns how many stones the next challenge asks for.
    const auto pedidas = [&] { return responder("{}")["antibot"]["dados"]["qtd"].inteiro(); };
    for (const int n : {4, 4, 4, 4, 4, 5, 6}) EXPECT_EQ(pedidas(), n);
    // The count of misses belongs to more than the line: after a new entry it goes on at 7 and
    // stops growing at 8.
    entrar(ana, ana.id);
    ana.pedir("antibot:modo", j(R"({"modo": "celular"})"));
    ASSERT_TRUE(barrada());
    for (const int n : {7, 8, 8}) EXPECT_EQ(pedidas(), n);
}

TEST_F(AntiBot, AFightStopsTheClock) {
    ASSERT_NO_FATAL_FAILURE(vencer());
    // While he fights, blows pass although the challenge is due. Gathering is still refused.
    em_luta::bateu(conexao(ana));
    EXPECT_FALSE(barrada("mob:golpes")) << "he must be able to end it";
    EXPECT_TRUE(barrada());
    ASSERT_TRUE(ate([&] { return JS::v(ana.aviso("antibot:pausa")["pausa"]); }));
}

TEST_F(AntiBot, WhoFightsAfterAPauseIsAskedWhenTheMonsterIsDead) {
    ASSERT_FALSE(barrada());
    JS::desloc += 180 * MINUTO_MS;
    EXPECT_FALSE(barrada("mob:golpes")) << "the first blow";
    em_luta::bateu(conexao(ana));
    EXPECT_FALSE(barrada("mob:golpes"));
    // The regular check is run by hand. During the fight it must not ask either, and after
    // `venceu` it does.
    servidor->antibot->tick();
    EXPECT_FALSE(barrada("mob:golpes")) << "however long it takes";
    em_luta::venceu(conexao(ana));
    servidor->antibot->tick();
    EXPECT_TRUE(barrada("mob:golpes"));
    EXPECT_FALSE(ana.ouvir("antibot:desafio").nulo());
}

TEST_F(AntiBot, WhoDoesNotAnswerIsPutOut) {
    ASSERT_FALSE(barrada());
    ASSERT_TRUE(dona.pedir("admin:antibot", dic({{"id", ana.id}}))["ok"].logico());
    ASSERT_TRUE(barrada()) << "it is due at once";
    // One second more than the 60 s that the message names.
    JS::desloc += 61e3;
    ASSERT_TRUE(ate([&] { return !conexao(ana); }));
    ASSERT_TRUE(ate([&] { return !ana.aviso("aviso").nulo(); }));
    EXPECT_EQ(ana.aviso("aviso")["texto"].vista(),
              "Verificação não respondida em 60 s: você foi desconectado.");
    EXPECT_EQ(registros("antibot:expirou"), 1);
}
