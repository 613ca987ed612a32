// Stalls, attempts and the test configuration.
#include "comum/dados.h"
#include "motor/valores/json.h"
#include "servidor/rede/batida.h"
#include "servidor/rede/tentativas.h"
#include "servidor/teste/modo_teste.h"
#include "testes/casa/casa.h"

namespace {

// A clock that moves when a test writes r.agora.ms. The loop reads it through a lambda bound to
// this object, so agora is declared first and the struct must not be copied or moved.
struct RelogioParado {
    Monotonico agora{1000000};
    Laco laco{[this] { return agora; }};
};

}  // namespace

TEST(Batida, ForgivesAStallForItsLengthAndThreeSeconds) {
    RelogioParado r;
    Batida b;
    EXPECT_EQ(b.pausa().numero, 0);
    b.comecar();
    const auto depois = [&](int64_t ms) {
        r.agora.ms += ms;
        r.laco.quadro();
    };
    depois(250);
    depois(1000);  // 750 late: not worth a word
    EXPECT_EQ(b.pausa().numero, 0);
    // No frame runs here, so pausa() itself must notice the overdue beat: with beats due every 250
    // ms, 2000 ms of silence is 1750 late.
    r.agora.ms += 2000;
    EXPECT_GT(b.pausa().numero, 0);  // nobody has beaten yet
    r.laco.quadro();
    // 1750 late plus 3000 of grace makes 4750: the pause still counts at 4500 and is gone after
    // the last step.
    for (int passou = 0; passou < 4750; passou += 250) {
        EXPECT_GT(b.pausa().numero, 0) << passou;
        depois(250);
    }
    EXPECT_EQ(b.pausa().numero, 0);
}

TEST(Batida, PausesThatFollowUponEachOtherAreOne) {
    RelogioParado r;
    Batida b;
    b.comecar();
    const auto parar = [&](int64_t ms) {
        r.agora.ms += ms;
        r.laco.quadro();
        return b.pausa();
    };
    EXPECT_EQ(parar(250).numero, 0);
    EXPECT_EQ(parar(2250).numero, 1);
    // The first stop was 2000 late and this one 3000. It falls within the first one's grace, so
    // the number stays 1 and the lengths add up to 5000.
    const Batida::Pausa segunda = parar(3250);
    EXPECT_EQ(segunda.numero, 1);
    EXPECT_EQ(segunda.ms, 5000);
    for (int i = 0; i < 40; ++i) parar(250);
    EXPECT_EQ(b.pausa().numero, 0);
    r.agora.ms += 2250;
    EXPECT_EQ(b.pausa().numero, 2) << "at this very moment";
    EXPECT_EQ(parar(0).numero, 2);
}

TEST(Tentativas, AreForgottenAfterTheirWindow) {
    RelogioParado r;
    Tentativas t;
    for (int i = 0; i < 12; ++i) EXPECT_TRUE(t.permitido("l:1.2.3.4", 12, 60000));
    EXPECT_FALSE(t.permitido("l:1.2.3.4", 12, 60000));
    EXPECT_TRUE(t.permitido("l:1.2.3.4", 60, 60000));  // another limit on the same list
    EXPECT_TRUE(t.permitido("l:4.3.2.1", 12, 60000));
    // Exactly one window later the old attempts no longer count; a limit of 1 passes only on an
    // empty list.
    r.agora.ms += 60000;
    EXPECT_TRUE(t.permitido("l:1.2.3.4", 1, 60000));
}

TEST(Tentativas, APlaceIsTakenAtOnceAndGivenBackUnlessItIsKept) {
    RelogioParado r;
    Tentativas t;
    {
        // The place is held as long as this object lives: leaving the block gives it back.
        const Tentativas::Vaga uma = t.pegar("c:x", 1, 60000);
        EXPECT_TRUE(uma);
        EXPECT_FALSE(t.pegar("c:x", 1, 60000));
    }
    Tentativas::Vaga outra = t.pegar("c:x", 1, 60000);
    EXPECT_TRUE(outra);
    outra.ficar();
    EXPECT_FALSE(t.pegar("c:x", 1, 60000));
}

TEST(Tentativas, AHomeIsOneAddress) {
    EXPECT_EQ(rede_de("2001:db8:1:2:aaaa::1"), rede_de("2001:db8:1:2::ffff"));
    EXPECT_NE(rede_de("2001:db8:1:2::1"), rede_de("2001:db8:1:3::1"));
    EXPECT_NE(rede_de("10.0.0.1"), rede_de("10.0.0.2"));
    // Mapped IPv4 addresses share their first 64 bits, by which the IPv6 homes above are told
    // apart, so they have to be compared as IPv4.
    EXPECT_NE(rede_de("::ffff:10.0.0.1"), rede_de("::ffff:10.0.0.2"));
}

class ConfiguracaoDeTeste : public Casa {};

TEST_F(ConfiguracaoDeTeste, MergesIntoTheTableAndNeverLeaksIntoAnOrdinaryServer) {
    dados().trocar("servidor",
                   json_ou_nulo(R"({"testeTodosAdmin": true, "conta": {"senhaMin": 8, "senhaMax": 128},
        "seguranca": {"movimento": {"saltoPx": 900, "acao": "expulsar"}, "novo": 1}})"));
    EXPECT_FALSE(modo_teste().todos_admin);
    // Objects merge key by key, so senhaMax and acao survive, while the plain novo gives way to an
    // object. rede enters although the table lacked it; outra does not, and the flag
    // criarSubclasse stays out of the table.
    ligar_modo_teste(R"({"criarSubclasse": 1, "conta": {"senhaMin": 4}, "rede": {"rajada": 9},
        "seguranca": {"movimento": {"saltoPx": 5}, "novo": {"a": 1}}, "outra": {"b": 2}})");
    EXPECT_EQ(dados().obter("servidor"), json_ou_nulo(R"({"testeTodosAdmin": true, "rede": {"rajada": 9},
        "conta": {"senhaMin": 4, "senhaMax": 128},
        "seguranca": {"movimento": {"saltoPx": 5, "acao": "expulsar"}, "novo": {"a": 1}}})"));
    EXPECT_TRUE(modo_teste().criar_subclasse);
    EXPECT_FALSE(modo_teste().todos_admin);
    desligar_modo_teste();
    EXPECT_FALSE(modo_teste().criar_subclasse);
}
