// The server's machine loses power while players play: nobody loses more than what came after the last save.
#include <signal.h>
#include <spawn.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "motor/valores/json.h"
#include "testes/servidor/elenco.h"

extern char** environ;

namespace {

constexpr const char* PASTA = "ORV_TESTE_QUEDA";  // tells the server's process where to live
constexpr int JOGADORES = 25;

class Queda : public Elenco {};

}  // namespace

// Not a test by itself: the process that the next one starts, and kills.
TEST_F(Queda, DISABLED_ServirAteCair) {
    const char* pasta = std::getenv(PASTA);
    if (!pasta) GTEST_SKIP();
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    pasta_ = pasta;
    abrir();
    std::ofstream(pasta_ + "/porta.nova") << servidor->porta();
    std::filesystem::rename(pasta_ + "/porta.nova", pasta_ + "/porta");
    for (;;) passar(1);
}

TEST_F(Queda, EveryoneIsAtMostOneSaveOld) {
    setenv(PASTA, pasta_.c_str(), 1);
    setenv("TMPDIR", pasta_.c_str(), 1);   // it cannot tidy up
    setenv("GTEST_TOTAL_SHARDS", "1", 1);  // its only test is no share of anything
    setenv("GTEST_SHARD_INDEX", "0", 1);
    const char* argumentos[] = {"/proc/self/exe", "--gtest_filter=Queda.DISABLED_ServirAteCair",
                                "--gtest_also_run_disabled_tests", nullptr};
    pid_t outro = 0;
    ASSERT_EQ(posix_spawn(&outro, argumentos[0], nullptr, nullptr, const_cast<char**>(argumentos), environ),
              0);
    unsetenv(PASTA);
    unsetenv("TMPDIR");
    int porta = 0;
    ASSERT_TRUE(ate([&] { return static_cast<bool>(std::ifstream(pasta_ + "/porta") >> porta); }));

    // Everyone walks about and saves a number that grows.
    struct Salva : Heroi {
        int mandada = 0, aceita = 0;
        static Tarefa<void> jogar(Salva* h) {
            while (h->rede.conectado()) {
                h->ficha.por("marca", ++h->mandada);
                const Valor onde = dic({{"world", true}, {"x", 100 + h->mandada}, {"y", 200}});
                const Valor tudo = dic({{"character", h->ficha}, {"position", onde}});
                const Valor m = dic({{"dados", escrever_json(tudo)}, {"forcar", true}});
                h->rede.mandar("pos", dic({{"x", 100 + h->mandada}, {"y", 200}}));
                const Valor r = co_await h->rede.pedir("pers:estado", m);
                if (r["ok"].logico() && !r["adiado"].logico()) h->aceita = h->mandada;
                co_await espera(0.02);
            }
        }
    };
    std::vector<Salva> herois(JOGADORES);
    for (int i = 0; porta && i < JOGADORES; ++i) {
        Salva& h = herois[static_cast<size_t>(i)];
        const std::string nome = "Heroi " + std::string(1, static_cast<char>('A' + i));
        EXPECT_TRUE(h.entrar(porta));
        h.pedir("conta:convidado");
        const Valor novo = dic({{"nome", nome}, {"classe", "guerreiro"}, {"faccao", "zavivu"}});
        EXPECT_TRUE(entrar(h, h.pedir("pers:criar", novo)["personagem"]["id"].inteiro())["ok"].logico());
    }
    for (Salva& h : herois) laco().iniciar(Salva::jogar(&h));
    EXPECT_TRUE(ate([&] { return herois.back().aceita >= 10; }));
    kill(outro, SIGKILL);
    waitpid(outro, nullptr, 0);
    EXPECT_TRUE(ate([&] { return !herois.back().rede.conectado(); }));
    passar(0.1);

    abrir();
    for (const Salva& h : herois) {
        const Valor r = guardada(h.id);
        const int64_t marca = r["character"]["marca"].inteiro();
        EXPECT_TRUE(marca >= h.aceita && marca <= h.mandada) << marca << " of " << h.mandada;
        EXPECT_GT(h.aceita, 0);
        const int64_t passo = r["position"]["x"].inteiro() - 100;
        EXPECT_TRUE(passo >= marca && passo <= h.mandada) << passo << " of " << h.mandada;
    }
    EXPECT_EQ(linha("PRAGMA integrity_check")["integrity_check"].vista(), "ok");
}
