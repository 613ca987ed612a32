// The server's machine loses power while players play: nobody loses more than what came after the last save, and
// what passes between them is neither lost nor doubled.
#include <signal.h>
#include <spawn.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "comum/dados.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/valores/json.h"
#include "servidor/ficha/mexer.h"
#include "testes/comum/tabelas.h"
#include "testes/servidor/elenco.h"

extern char** environ;

namespace {

constexpr const char* PASTA = "ORV_TESTE_QUEDA";  // tells the server's process where to live
constexpr int JOGADORES = 25, QUEDAS = 4;

class Queda : public Elenco {
  protected:
    // Players who write and sell without a pause.
    Queda() {
        const Valor s = dados().obter("servidor").clonar();
        s.por("correio", j(R"({"porMinuto": 100000, "caixaMax": 100000})"));
        s.por("leilao", j(R"({"maxAnuncios": 100000})"));
        s.dic_em("rede").por("mensagensPorSegundo", 100000), s["rede"].por("rajada", 100000);
        dados().trocar("servidor", s);
    }

    // Another process with this test's world; gives its port.
    int subir() {
        std::filesystem::remove(pasta_ + "/porta");
        setenv(PASTA, pasta_.c_str(), 1);
        setenv("TMPDIR", pasta_.c_str(), 1);   // it cannot tidy up
        setenv("GTEST_TOTAL_SHARDS", "1", 1);  // its only test is no share of anything
        setenv("GTEST_SHARD_INDEX", "0", 1);
        const char* argumentos[] = {"/proc/self/exe", "--gtest_filter=Queda.DISABLED_ServirAteCair",
                                    "--gtest_also_run_disabled_tests", nullptr};
        EXPECT_EQ(
            posix_spawn(&outro_, argumentos[0], nullptr, nullptr, const_cast<char**>(argumentos), environ),
            0);
        unsetenv(PASTA);
        unsetenv("TMPDIR");
        int porta = 0;
        EXPECT_TRUE(ate([&] { return static_cast<bool>(std::ifstream(pasta_ + "/porta") >> porta); }));
        return porta;
    }
    void derrubar() {
        kill(outro_, SIGKILL);
        waitpid(outro_, nullptr, 0);
    }

  private:
    pid_t outro_ = 0;
};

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
    const int porta = subir();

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
    derrubar();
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

// Two write each other letters with gold and herbs, sell and buy, and fetch what is theirs, while the server falls
// again and again. Only stamps cost anything.
TEST_F(Queda, LettersAndSalesLoseNothingAndDoubleNothing) {
    constexpr double ERVAS = 60, OURO = 5000;
    abrir();
    struct Mercador : Heroi {
        std::string token;
        uint32_t sorte = 1;
        int feitas = 0;  // in this life of the server

        int sortear(int n) { return static_cast<int>((sorte = sorte * 1664525 + 1013904223) >> 16) % n; }
        // What he does next, and with each of whose things; "" when there is only one way to do it.
        struct Passo {
            const char *tipo, *lista = "", *chave = "";
            Valor dados = dic();
        };
        Passo passo(const std::string& outro) {
            const int slot = sortear(6), qtd = 1 + sortear(5);
            switch (sortear(6)) {
                case 0:
                    return {"correio:enviar", "", "",
                            dic({{"para", outro},
                                 {"ouro", 10 * qtd},
                                 {"anexos", lista({dic({{"slot", slot}, {"qtd", qtd}})})}})};
                case 1:
                    return {"correio:retirar", "correio:caixa", "cartas"};
                case 2:
                    return {"leilao:vender", "", "", dic({{"slot", slot}, {"qtd", qtd}, {"precoUnit", 7}})};
                case 3:
                    return {"leilao:comprar", "leilao:listar", "anuncios", dic({{"qtd", 1}})};
                case 4:
                    return {"leilao:cancelar", "leilao:meus", "anuncios"};
                default:
                    return {"leilao:receber"};
            }
        }
        static Tarefa<void> negociar(Mercador* eu, std::string outro) {
            while (eu->rede.conectado()) {
                co_await espera(0.01);
                const Passo p = eu->passo(outro);
                Valor com = lista({p.dados});
                if (*p.lista) {
                    const Valor r = co_await eu->rede.pedir(p.lista);
                    com = r[p.chave];
                }
                for (const Valor& um : com.elementos()) {
                    const Valor m = p.dados.clonar();
                    if (*p.lista) m.por("id", um["id"]);
                    const Valor r = co_await eu->rede.pedir(p.tipo, m);
                    eu->feitas += r["ok"].logico();
                }
            }
        }
    };
    Mercador lia, bia;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    bia.sorte = 77;
    for (Mercador* m : {&lia, &bia}) {
        m->token = conexao(*m)->token;
        servidor->mex->mexer(m->id, [&](const Valor& ch) {
            ch.por("inventory", lista({Valor(), Valor(), Valor(), Valor(), Valor(), Valor()}));
            RegrasItens::por(ch["inventory"], "ITM_ERVA_v01", ERVAS);
            ch.dic_em("currency").por("bronze", OURO);
        });
        m->rede.desconectar();
    }
    ASSERT_TRUE(ate([&] { return servidor->presentes.todos().empty(); }));

    for (int vez = 0; vez < QUEDAS; ++vez) {
        servidor.reset();
        const int porta = subir();
        for (Mercador* m : {&lia, &bia}) {
            m->feitas = 0;
            ASSERT_TRUE(m->entrar(porta));
            ASSERT_TRUE(m->pedir("sessao", dic({{"token", m->token}}))["ok"].logico());
            ASSERT_TRUE(entrar(*m, m->id)["ok"].logico());
            laco().iniciar(Mercador::negociar(m, m == &lia ? "Bia" : "Lia"));
        }
        EXPECT_TRUE(ate([&] { return lia.feitas > 20 && bia.feitas > 20; }));
        derrubar();
        ASSERT_TRUE(ate([&] { return !lia.rede.conectado() && !bia.rede.conectado(); }));
        passar(0.1);

        abrir();
        double ervas = 0, ouro = 0;
        for (const Mercador* m : {&lia, &bia}) {
            const Valor ch = guardada(m->id)["character"];
            ervas += RegrasItens::contar(ch["inventory"], "ITM_ERVA_v01"), ouro += RegrasItens::bronze(ch);
        }
        const auto soma = [&](const char* sql) { return linha(sql)["n"].real(); };
        for (const Valor& c : servidor->banco.linhas("SELECT anexos, ouro, retirada FROM correio")) {
            const Valor anexos = json_ou_nulo(c["anexos"].vista());
            ouro += 5 + 2 * static_cast<double>(anexos.tamanho());  // stamps
            if (c["retirada"].real() != 0) continue;
            ouro += c["ouro"].real(), ervas += anexos[0]["qtd"].real();
        }
        ervas += soma("SELECT TOTAL(qtd) n FROM leilao") + soma("SELECT TOTAL(qtd) n FROM leilao_caixa");
        ouro += soma("SELECT TOTAL(bronze) n FROM leilao_caixa");
        ASSERT_EQ(ervas, 2 * ERVAS) << "after fall " << vez;
        ASSERT_EQ(ouro, 2 * OURO) << "after fall " << vez;
    }
}
