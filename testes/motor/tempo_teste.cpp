/*
 * Checks the loop that runs timers, tasks and work on other threads, and the signals that tell
 * listeners of an event. Most tests share a loop whose clock stands still until the test moves it,
 * so waiting times are exact and cost no real time. A step moves that clock and then turns one
 * frame, and what ran is written down in feito, whose order is the proof. Tasks and listeners may
 * be tied to a Vida, and end when it does.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <thread>

#include "motor/tempo/laco.h"
#include "motor/tempo/sinal.h"

using testing::ElementsAre;

namespace {

struct Tempo : testing::Test {
    // Declared before the loop, because members are built in this order and the loop's clock reads
    // it.
    Monotonico agora{1000};
    Laco l{[this] { return agora; }};
    std::vector<std::string> feito;

    // The time jumps first and a single frame follows, so all that fell due in between meets in
    // that one frame.
    void passar(int ms) {
        agora.ms += ms;
        l.quadro();
    }
};

struct Janela {
    Vida vida;
    std::string nome = "janela";
};

Tarefa<int> somar(int a, int b) {
    co_await espera(0.01);
    co_return a + b;
}

// j is used again after the wait. That holds only because the task is started with the Vida inside
// that same Janela and is dropped together with it.
Tarefa<void> usar(Janela* j, std::vector<std::string>* feito) {
    feito->push_back("antes");
    const int soma = co_await somar(2, 3);
    feito->push_back(j->nome + std::to_string(soma));
}

}  // namespace

TEST_F(Tempo, TemporizadoresNaOrdemDoVencimentoESemRepetirOPerdido) {
    l.depois(0.2, [&] { feito.push_back("b"); });
    l.depois(0.1, [&] { feito.push_back("a"); });
    const int c = l.cada(0.25, [&] { feito.push_back("c"); });
    // At 300 ms all three are due, at 100, 200 and 250, and run in that order although b was set
    // before a.
    passar(300);
    EXPECT_THAT(feito, ElementsAre("a", "b", "c"));
    // Some eight turns of c were missed in these 2000 ms, yet it runs once and does not make up
    // for the rest.
    passar(2000);
    EXPECT_THAT(feito, ElementsAre("a", "b", "c", "c"));
    l.cancelar(c);
    passar(2000);
    EXPECT_EQ(feito.size(), 4u);
}

// What happened a moment ago must not lie ahead for an hour: monsters would stand still, and nobody could be struck.
TEST(Relogio, TheGameGoesOnWhenTheClockIsSetBack) {
    constexpr double HORA = 3600e3;
    struct Caso {
        int64_t firme;
        double parede, jogo;
    };
    SemVolta relogio;
    // Each row is the steady clock, the wall clock and what the game must read. At 700 the wall
    // falls back an hour, but 100 steady ms have passed, so the game goes on by 100 and keeps the
    // hour as a difference. A jump forwards to 12 hours is followed, and the fall to 10 after it
    // again gives just 100 more.
    for (const Caso& c : {Caso{500, 10 * HORA, 10 * HORA},
                          {600, 10 * HORA + 100, 10 * HORA + 100},
                          {700, 9 * HORA + 200, 10 * HORA + 200},  // an hour back
                          {800, 9 * HORA + 300, 10 * HORA + 300},
                          {900, 12 * HORA, 12 * HORA},  // forwards
                          {1000, 10 * HORA, 12 * HORA + 100}})
        EXPECT_EQ(relogio.agora(c.parede, {c.firme}), c.jogo) << c.firme;
}

// However long all of them take, each has its turn, and others get their answers in between.
TEST_F(Tempo, TemporizadoresEmFatias) {
    const Vida vida;
    // Draws a line at the end of each frame in which something ran, so that feito shows which
    // timers shared a frame.
    l.ao_fim_do_quadro(vida, [&] {
        if (!feito.empty() && feito.back() != "-") feito.push_back("-");
    });
    for (const char* quem : {"a", "b", "c"})
        l.cada(0.01, [this, quem] {
            feito.push_back(quem);
            agora.ms += 7;
            // The second b is the ninth entry and stops the loop. Its frame is still finished,
            // which adds the tenth, the last line.
            if (feito.size() > 8) l.parar();
        });
    agora.ms += 10;
    // Without this, one frame would run all three, as in the first test. Each takes 7 ms and is
    // due every 10, so a is late again before c is done, and must still wait for its turn.
    l.fatiar_temporizadores();
    l.rodar(60);
    EXPECT_THAT(feito, ElementsAre("a", "-", "b", "-", "c", "-", "a", "-", "b", "-"));
}

TEST_F(Tempo, TarefaAcabaComADonaTambemPorDentro) {
    auto janela = std::make_unique<Janela>();
    l.iniciar(janela->vida, usar(janela.get(), &feito));
    auto outra = std::make_unique<Janela>();
    l.iniciar(outra->vida, usar(outra.get(), &feito));
    // By now both tasks have written antes, so iniciar ran them up to their first wait. This one
    // is dropped while it waits inside somar, and just the other goes on to 2 + 3 = 5.
    janela.reset();
    passar(20);
    EXPECT_THAT(feito, ElementsAre("antes", "antes", "janela5"));
}

TEST_F(Tempo, TarefaEsperandoUmSinalQueMorreELiberada) {
    // Lives inside the waiting task, so its destructor tells when the task itself is freed.
    struct Marca {
        bool* solta;
        ~Marca() { *solta = true; }
    };
    bool solta = false;
    {
        Sinal<int> sinal;
        // The lambda is gone after this statement while its task still waits, so it captures
        // nothing: what is needed later comes as parameters, which the task keeps.
        l.iniciar([](Sinal<int>* s, bool* f) -> Tarefa<void> {
            const Marca marca{f};
            co_await s->proxima();
        }(&sinal, &solta));
        EXPECT_FALSE(solta);
    }
    EXPECT_TRUE(solta);
}

TEST_F(Tempo, TrabalhoEmFioVoltaComResultadoOuErro) {
    l.iniciar([](std::vector<std::string>* f) -> Tarefa<void> {
        const auto aqui = std::this_thread::get_id();
        // The work must run on another thread, and the lines after the wait must be back on the
        // thread that turns the loop.
        const bool fora = co_await laco().em_fio([aqui] { return std::this_thread::get_id() != aqui; });
        f->push_back(fora && std::this_thread::get_id() == aqui ? "fora e de volta" : "errado");
        try {
            // An error thrown on the other thread comes out of the wait here, where it can be
            // caught like any other.
            co_await laco().em_fio([] { throw std::runtime_error("falhou"); });
        } catch (const std::exception& e) {
            f->push_back(e.what());
        }
    }(&feito));
    // Other threads need real time, which the clock of the test does not give, so this one sleeps
    // for real, at most 30000 times 2 ms.
    for (int i = 0; i < 30000 && feito.size() < 2; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        l.quadro();
    }
    EXPECT_THAT(feito, ElementsAre("fora e de volta", "falhou"));
}

TEST_F(Tempo, SinalAguentaMudancasEnquantoEmite) {
    Sinal<int> s;
    int b = 0;
    // While 1 is being sent, this listener takes away b, which has not had its turn, and adds
    // another. b must no longer be called, and the new one not before the next event. b is
    // captured by reference, as its number is known only further down.
    s.ligar([&](int n) {
        feito.push_back("a" + std::to_string(n));
        s.desligar(b);
        s.ligar([&](int m) { feito.push_back("novo" + std::to_string(m)); });
    });
    b = s.ligar([&](int) { feito.push_back("b"); });
    {
        const Vida curta;
        s.ligar(curta, [&](int) { feito.push_back("morto"); });
    }
    s.emitir(1);
    EXPECT_THAT(feito, ElementsAre("a1"));
    // The novo from the first event hears this one; the second novo, added just now, does not.
    s.emitir(2);
    EXPECT_THAT(feito, ElementsAre("a1", "a2", "novo2"));
}
