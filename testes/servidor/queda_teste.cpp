// The server's machine loses power while players play: nobody loses more than what came after the last save, and
// what passes between them is neither lost nor doubled.
#include <signal.h>
#include <spawn.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>

#include "comum/dados.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/valores/json.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/justica/justica_servidor.h"
#include "testes/casa/elenco.h"
#include "testes/comum/tabelas.h"

// Runs a second copy of the test program as the server, lets pretended players work against it
// over sockets, kills it and then opens its folder in this process to count everything again. The
// fixture changes the tables in its constructor, which parent and child both run, so they play by
// the same rules. A life has a fixed order: a server in this process is put away, the child
// starts, and it must be gone before abrir reads what it left. Players note what they sent or were
// told, and the checks hold the disk against those notes.
extern char** environ;

namespace {

constexpr const char* PASTA = "ORV_TESTE_QUEDA";  // tells the server's process where to live
constexpr const char* ACUSADA = "Malvada";        // stands trial whenever there are jurors
constexpr int JOGADORES = 25, QUEDAS = 4, OURO_DO_NIVEL = 10;

class Queda : public Elenco {
  protected:
    // Players who write and sell without a pause.
    Queda() {
        // por puts a whole section in place of the old one, while dic_em reaches into a section
        // and leaves its other keys alone.
        const Valor s = dados().obter("servidor").clonar();
        s.por("correio", j(R"({"porMinuto": 100000, "caixaMax": 100000})"));
        s.por("leilao", j(R"({"maxAnuncios": 100000})"));
        s.por("social", j(R"({"guilda": {"tagRegex": "^[A-Z]+$", "permissoes": {"convidar": ["lider"],
            "guardar": ["lider", "membro"], "retirar": ["lider", "membro"]}}})"));
        s.dic_em("rede").por("mensagensPorSegundo", 100000), s["rede"].por("rajada", 100000);
        s.dic_em("pvp").por("juri", j(R"({"jurados": 2, "conversaSeg": 0, "penasMin": [1]})"));
        dados().trocar("servidor", s);
        tabela("farm", R"({"plots": {"P": {"size": 8}}, "leilao": {"duracoesHoras": [24]}})");
        // A season without end, whose every level pays gold and diamonds.
        const Valor passe =
            j(R"({"temporada": {"id": "t1", "nome": "Maré", "inicio": "2024-01-01", "dias": 90000,
            "niveis": 2000, "xpNivel": 100, "premiumPreco": 20, "compraBase": 5, "compraPasso": 0},
            "xp": {}, "sorteio": {"diariasPorDia": 0, "semanaisPorSemana": 0}, "missoes": {}})");
        // Level n pays 10 gold on track g and 3 diamonds on track p. With xp and missoes empty,
        // levels come from buying alone, which the season's test counts on.
        for (int n = 1; n <= 2000; ++n)
            passe.lista_em("niveis").juntar(dic({{"n", n},
                                                 {"g", dic({{"tipo", "ouro"}, {"qtd", OURO_DO_NIVEL}})},
                                                 {"p", dic({{"tipo", "diamante"}, {"qtd", 3}})}}));
        dados().trocar("passe", passe);
    }

    // Another process with this test's world; gives its port.
    int subir() {
        // An earlier life's port must go first, or the wait below would read it at once and
        // players would knock at a dead server.
        std::filesystem::remove(pasta_ + "/porta");
        setenv(PASTA, pasta_.c_str(), 1);
        setenv("TMPDIR", pasta_.c_str(), 1);   // it cannot tidy up
        setenv("GTEST_TOTAL_SHARDS", "1", 1);  // its only test is no share of anything
        setenv("GTEST_SHARD_INDEX", "0", 1);
        // The link leads to this very program, so both sides run the same code. The test is
        // disabled by its name and needs the last flag to run.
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
    // Somebody who was there before the last fall.
    void voltar(Heroi& h, const std::string& token, int porta) {
        // Token and id come from an earlier life of the server, so entering again already shows
        // that account and character outlived it. A failed ASSERT leaves this method alone, which
        // is why callers wrap it in ASSERT_NO_FATAL_FAILURE.
        ASSERT_TRUE(h.entrar(porta));
        ASSERT_TRUE(h.pedir("sessao", dic({{"token", token}}))["ok"].logico());
        ASSERT_TRUE(entrar(h, h.id)["ok"].logico());
    }
    // SIGKILL cannot be caught, so the server gets no chance to save or close anything. waitpid
    // returns when the process is gone, so its hold on the files has ended before they are opened
    // here.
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
    // If the parent dies first, the kernel kills this process too; its loop would otherwise go on
    // for good.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    // Has to come before abrir, so that the server opens the parent's world.
    pasta_ = pasta;
    abrir();
    // Written under another name and renamed when complete: the parent finds no port or a whole
    // one, and not the 41 of 41234.
    std::ofstream(pasta_ + "/porta.nova") << servidor->porta();
    std::filesystem::rename(pasta_ + "/porta.nova", pasta_ + "/porta");
    for (;;) {
        passar(0.1);
        const JusticaServidor& justica = *servidor->justica;
        // A judge and two jurors make a court, so a trial waits for three in the queue. In tests
        // where nobody enrols, the loop just keeps the server running.
        if (justica.juri.fila.todos().size() < 3) continue;
        for (const Conexao::Ref& cx : std::vector(servidor->presentes.todos()))
            if (cx->pers->nome == ACUSADA && !justica.julgamento_de(cx->pers_id()))
                servidor->justica->iniciar_julgamento(cx, "");
    }
}

TEST_F(Queda, EveryoneIsAtMostOneSaveOld) {
    const int porta = subir();

    // Everyone walks about and saves a number that grows.
    struct Salva : Heroi {
        // mandada goes up before a save is sent and aceita after its answer, so a fall in between
        // can leave 12 and 11, with either one on disk.
        int mandada = 0, aceita = 0;
        static Tarefa<void> jogar(Salva* h) {
            while (h->rede.conectado()) {
                h->ficha.por("barSet", ++h->mandada);
                const Valor tudo = dic({{"character", h->ficha}});
                const Valor m = dic({{"dados", escrever_json(tudo)}, {"forcar", true}});
                // Sent ahead of the save with the same number; this order lets the check ask for a
                // position at least as new as the save.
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
    // A loop may still be in its pause of 0.02 s when the line drops; this gives them time to run
    // out first.
    passar(0.1);

    abrir();
    for (const Salva& h : herois) {
        const Valor r = guardada(h.id);
        const int64_t marca = r["character"]["barSet"].inteiro();
        // With 12 sent and 11 accepted, 11 and 12 both pass; 10 would have lost a promised save.
        EXPECT_TRUE(marca >= h.aceita && marca <= h.mandada) << marca << " of " << h.mandada;
        EXPECT_GT(h.aceita, 0);
        const int64_t passo = r["position"]["x"].inteiro() - 100;
        EXPECT_TRUE(passo >= marca && passo <= h.mandada) << passo << " of " << h.mandada;
    }
    EXPECT_EQ(linha("PRAGMA integrity_check")["integrity_check"].vista(), "ok");
}

namespace {

// Three who share a guild do with each other whatever moves things and gold, all at once. Only stamps cost anything.
class Feira : public Queda {
  protected:
    static constexpr double ERVAS = 60, OURO = 5000;  // of each
    static constexpr const char *ERVA = "ITM_ERVA_v01", *PACOTE = "ITM_PACOTE_v01",
                                *ESPADA = "ITM_ESPADA_v01";
    const Valor melhorada = dic({{"mel", 3}});

    // feitas starts again with each life and tells when enough has happened for the next fall.
    // cartas keeps growing, like the rows of correio it is held against.
    struct Mercador : Heroi {
        std::string nome, token;
        std::vector<const Mercador*> outros;
        uint32_t sorte = 1;
        int feitas = 0;  // in this life of the server
        int cartas = 0;  // of which he was told that they are on their way

        // The state wraps at 32 bits; only its upper half is used, at most 65535, so the int is
        // not negative and the result lies in 0 to n - 1. From 1 the state becomes 1015568748, its
        // upper half 15496, and sortear(2) gives 0.
        int sortear(int n) { return static_cast<int>((sorte = sorte * 1664525 + 1013904223) >> 16) % n; }
        // What he does next, and with each of whose things; "" when there is only one way to do it.
        struct Passo {
            const char *tipo, *lista = "", *chave = "";
            Valor dados = dic();
        };
        Passo passo();
        static Tarefa<void> negociar(Mercador* eu);
    };

    void chegar();
    void negociar();
    // TOTAL gives 0.0 where SUM would give null, so an empty table needs no care. With 1 as o_que
    // it counts rows.
    double soma(const std::string& o_que, const std::string& de, const std::vector<Valor>& valores = {}) {
        return linha("SELECT TOTAL(" + o_que + ") n FROM " + de, valores)["n"].real();
    }
    // Wherever it is now, and as it was.
    double ha(std::string_view item, const Valor& meta = {});
    double ouro();

    Mercador lia, bia, ana;
    Mercador* const todos[3] = {&lia, &bia, &ana};
};

// Draws a step without asking whether it can work, since negociar counts just the ones answered
// with ok. Slots 0 to 5 are the six places of the bag that chegar packs.
Feira::Mercador::Passo Feira::Mercador::passo() {
    const Mercador& outro = *outros[static_cast<size_t>(sortear(2))];
    const int slot = sortear(6), qtd = 1 + sortear(5);
    const Valor algo = dic({{"slot", slot}, {"qtd", qtd}});
    switch (sortear(14)) {
        case 0:
            return {"correio:enviar", "", "",
                    dic({{"para", outro.nome}, {"ouro", 10 * qtd}, {"anexos", lista({algo})}})};
        case 1:
            return {"correio:retirar", "correio:caixa", "cartas"};
        case 2:
            return {"leilao:vender", "", "", dic({{"slot", slot}, {"qtd", qtd}, {"precoUnit", 7}})};
        case 3:
            return {"leilao:comprar", "leilao:listar", "anuncios", dic({{"qtd", 1}})};
        case 4:
            return {"leilao:cancelar", "leilao:meus", "anuncios"};
        case 5:
            return {"leilao:receber"};
        case 6:
            return {"guilda:bauGuardar", "", "", algo};
        case 7:
            return {"guilda:bauRetirar", "", "", dic({{"j", sortear(4)}, {"qtd", qtd}})};
        case 8: {
            // Bids over the highest offer he last heard of. With none known the 100 is used, so
            // the first bid is 150 and the next one over it 200.
            const double maior = aviso("fazenda:lotes")["l"][0]["topo"].real(100);
            return {"fazenda:lance", "", "", dic({{"lote", 1}, {"valor", maior + 50}})};
        }
        case 9: {
            const Valor isto = dic({{"lugar", "inventory"}, {"idx", slot}});
            return {"chao:soltar", "", "",
                    dic({{"x", onde["x"]}, {"y", onde["y"]}, {"itens", lista({isto})}})};
        }
        case 10:
            return {"chao:pegar", "chao:lista", "l"};
        case 11:
            return {"troca:pedir", "", "", dic({{"persId", outro.id}})};
        case 12:
            return {"troca:oferta", "", "", dic({{"bronze", qtd}, {"itens", lista({algo})}})};
        default:
            return {"troca:confirmar", "", "", dic({{"ver", aviso("troca:estado")["ver"]}})};
    }
}

Tarefa<void> Feira::Mercador::negociar(Mercador* eu) {
    while (eu->rede.conectado()) {
        co_await espera(0.01);
        const Passo p = eu->passo();
        // Without a list the step's own data is the one element and the loop runs once. With a
        // list, its entries take that place and each is asked for by its id.
        Valor com = lista({p.dados});
        if (*p.lista) {
            const Valor r = co_await eu->rede.pedir(p.lista);
            com = r[p.chave];
        }
        for (const Valor& um : com.elementos()) {
            const Valor m = p.dados.clonar();
            if (*p.lista) m.por("id", um["id"]);
            // An answer lost in the fall is not counted even if the deed was done, so both numbers
            // are lower bounds.
            const Valor r = co_await eu->rede.pedir(p.tipo, m);
            eu->feitas += r["ok"].logico();
            eu->cartas += r["ok"].logico() && p.tipo == std::string_view("correio:enviar");
        }
    }
}

// Prepares the world once, on a server in this process, where mex can fill bags and purses
// directly. All three leave at the end, so that nobody is present when the first round puts this
// server away.
void Feira::chegar() {
    abrir();
    const char* const nomes[] = {"Lia", "Bia", "Ana"};
    for (size_t i = 0; i < 3; ++i) {
        Mercador& m = *todos[i];
        m.nome = nomes[i], m.sorte = static_cast<uint32_t>(77 * i + 1);
        m.outros = {todos[(i + 1) % 3], todos[(i + 2) % 3]};
        ASSERT_NO_FATAL_FAILURE(nascer(m, m.nome));
        m.token = conexao(m)->token;
        // Must be listening before Lia invites, or nobody would accept.
        m.rede.aviso("social:convite").ligar([&m](const Valor& convite) {
            m.rede.mandar("social:responder", dic({{"id", convite["id"]}, {"aceitar", true}}));
        });
        servidor->mex->mexer(m.id, [&](const Valor& ch) {
            const Valor bolsa = lista({dic({{"id", PACOTE}, {"qty", 1}})});
            bolsa.juntar(dic({{"id", ESPADA}, {"qty", 1}, {"meta", melhorada.clonar()}}));
            // Package and sword hold two places; growing the bag to six first leaves four for the
            // herbs.
            bolsa.redimensionar(6);
            RegrasItens::por(bolsa, ERVA, ERVAS);
            ch.por("inventory", bolsa);
            ch.dic_em("currency").por("bronze", OURO);
        });
    }
    ASSERT_TRUE(lia.pedir("guilda:criar", j(R"({"nome": "Boa Gente", "tag": "BG"})"))["ok"].logico());
    for (const Mercador* m : lia.outros)
        ASSERT_TRUE(lia.pedir("guilda:convidar", dic({{"persId", m->id}}))["ok"].logico());
    ASSERT_TRUE(ate([&] { return soma("1", "guilda_membros") == 3; }));
    servidor->fazendas->salvar(FazendasServidor::nova("faz1", "P", {100, 100, 8, 8}, lia.id, lia.nome));
    const Valor lote = j(R"({"id": "faz1", "minimo": 100, "horas": 24})");
    ASSERT_TRUE(lia.pedir("fazenda:leiloar", lote)["ok"].logico());
    for (Mercador* m : todos) m->rede.desconectar();
    ASSERT_TRUE(ate([&] { return servidor->presentes.todos().empty(); }));
}

// Until the server falls.
void Feira::negociar() {
    const int porta = subir();
    for (Mercador* m : todos) {
        m->feitas = 0;
        ASSERT_NO_FATAL_FAILURE(voltar(*m, m->token, porta));
        laco().iniciar(Mercador::negociar(m));
    }
    // An EXPECT, so that the child is brought down even if the players got too little done.
    EXPECT_TRUE(ate([&] { return std::ranges::all_of(todos, [](auto* m) { return m->feitas > 20; }); }));
    derrubar();
    ASSERT_TRUE(
        ate([&] { return std::ranges::none_of(todos, [](auto* m) { return m->rede.conectado(); }); }));
    passar(0.1);
}

// Looks through bags, letters, auctions and their box, guild chest and ground. No table of trades
// is read, so a thing on offer has to be still in its owner's bag to be counted.
double Feira::ha(std::string_view item, const Valor& meta) {
    double n = 0;
    const auto juntar = [&](const Valor& id, const Valor& m, double qtd) {
        // A sword without its mel of 3 would not count, nor would a herb that had picked up some
        // meta.
        if (id.vista() == item && m == meta) n += qtd;
    };
    for (const Mercador* m : todos)
        for (const Valor& l : guardada(m->id)["character"]["inventory"].elementos())
            juntar(l["id"], l["meta"], RegrasItens::quantos(l));
    // What came with a letter already taken has moved to a bag and would count twice.
    for (const Valor& c : servidor->banco.linhas("SELECT anexos FROM correio WHERE retirada = 0"))
        for (const Valor& a : json_ou_nulo(c["anexos"].vista()).elementos())
            juntar(a["itemId"], a["meta"], a["qtd"].real());
    for (const char* tabela : {"leilao", "leilao_caixa", "guilda_bau", "chao_itens"})
        for (const Valor& l : servidor->banco.linhas(std::string("SELECT itemId, meta, qtd FROM ") + tabela))
            juntar(l["itemId"], json_ou_nulo(l["meta"].vista()), l["qtd"].real());
    return n;
}

// Adds what is held to what was spent on stamps, so the sum has to stay 15000. There is one lot,
// and only its highest bid is counted, so whoever is outbid must have his gold back.
double Feira::ouro() {
    double n =
        soma("bronze", "leilao_caixa") + soma("maior", "(SELECT MAX(valor) maior FROM fazenda_lances)");
    for (const Mercador* m : todos) n += RegrasItens::bronze(guardada(m->id)["character"]);
    for (const Valor& c : servidor->banco.linhas("SELECT anexos, ouro, retirada FROM correio")) {
        // Paid for every letter, taken or not. One attachment and 30 gold make 37 while the letter
        // waits; once taken it makes 7 and the 30 show up in a purse.
        n += 5 + 2 * static_cast<double>(json_ou_nulo(c["anexos"].vista()).tamanho());  // stamps
        if (c["retirada"].real() == 0) n += c["ouro"].real();
    }
    return n;
}

}  // namespace

TEST_F(Feira, WhatPassesBetweenPlayersIsNeitherLostNorDoubled) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    for (int vez = 0; vez < QUEDAS; ++vez) {
        servidor.reset();
        ASSERT_NO_FATAL_FAILURE(negociar());
        abrir();
        // Nothing is refilled between rounds, so the same 180 herbs must come through all the
        // falls.
        ASSERT_EQ(ha(ERVA), 3 * ERVAS) << "after fall " << vez;
        ASSERT_EQ(ha(PACOTE), 3) << "after fall " << vez;
        ASSERT_EQ(ha(ESPADA, melhorada), 3) << "after fall " << vez;
        ASSERT_EQ(ouro(), 3 * OURO) << "after fall " << vez;
        ASSERT_GE(soma("1", "correio"), lia.cartas + bia.cartas + ana.cartas) << "after fall " << vez;
    }
}

// They buy levels of the season without a pause, and claim what each of them pays.
TEST_F(Queda, DiamondsAndPrizesOfTheSeasonAreNeitherLostNorDoubled) {
    constexpr int DIAMANTES = 100000;
    struct Comprador : Heroi {
        std::string token;
        double ouro = 0;                    // before all this
        int64_t nivel = 0, resgatados = 0;  // of which he was told
        int feitas = 0;

        static Tarefa<void> comprar(Comprador* eu) {
            while (eu->rede.conectado()) {
                // Asks for a level by its number, so after a refusal he asks for the same one
                // again.
                const Valor pedido = dic({{"alvo", eu->nivel + 1}});
                const Valor r = co_await eu->rede.pedir("passe:comprarNivel", pedido);
                if (r["ok"].logico()) eu->nivel = r["nivel"].inteiro();
                const Valor premios = co_await eu->rede.pedir("passe:resgatarTudo");
                eu->resgatados += static_cast<int64_t>(premios["resgatados"].tamanho());
                eu->feitas += premios["ok"].logico();
                co_await espera(0.01);
            }
        }
    };
    std::array<Comprador, 3> todos;
    abrir();
    for (size_t i = 0; i < todos.size(); ++i) {
        Comprador& c = todos[i];
        ASSERT_NO_FATAL_FAILURE(nascer(c, std::string("Dona ") + static_cast<char>('A' + i)));
        c.token = conexao(c)->token, c.ouro = RegrasItens::bronze(conexao(c)->ch);
        servidor->banco.executar("UPDATE contas SET diamantes = ? WHERE id = ?",
                                 {DIAMANTES, conexao(c)->conta->id});
        ASSERT_TRUE(c.pedir("passe:premium")["ok"].logico());
        c.rede.desconectar();
    }
    ASSERT_TRUE(ate([&] { return servidor->presentes.todos().empty(); }));

    for (int vez = 0; vez < QUEDAS; ++vez) {
        SCOPED_TRACE(vez);
        servidor.reset();
        const int porta = subir();
        for (Comprador& c : todos) {
            ASSERT_NO_FATAL_FAILURE(voltar(c, c.token, porta));
            // A purchase may have gone through though its answer was lost in the fall, so his own
            // note is replaced by what the server says.
            c.nivel = c.pedir("passe:ver")["nivel"].inteiro(), c.feitas = 0;
            laco().iniciar(Comprador::comprar(&c));
        }
        ASSERT_TRUE(ate([&] { return std::ranges::all_of(todos, [](auto& c) { return c.feitas > 10; }); }));
        derrubar();
        ASSERT_TRUE(
            ate([&] { return std::ranges::none_of(todos, [](auto& c) { return c.rede.conectado(); }); }));
        passar(0.1);

        abrir();
        for (const Comprador& c : todos) {
            const Valor l = linha(R"sql(
                SELECT j.nivel, c.diamantes, (SELECT SUM(niveis) FROM passe_compras WHERE persId = p.id) comprados,
                    (SELECT SUM(diamantes) FROM passe_compras WHERE persId = p.id) pagos,
                    (SELECT COUNT(*) FROM passe_resgates WHERE persId = p.id AND trilha = 'g') ouro,
                    (SELECT COUNT(*) FROM passe_resgates WHERE persId = p.id AND trilha = 'p') pedras
                FROM personagens p JOIN contas c ON c.id = p.contaId JOIN passe_jogador j ON j.persId = p.id
                WHERE p.id = ?)sql",
                                  {c.id});
            EXPECT_EQ(l["nivel"], l["comprados"]);
            EXPECT_GE(l["nivel"].inteiro(), c.nivel);
            EXPECT_GE(l["ouro"].inteiro() + l["pedras"].inteiro(), c.resgatados);
            // pagos has to include what premium cost, as that was bought after the diamonds were
            // set. With pagos 40 and four stones claimed, 100000 - 40 + 12 leaves 99972.
            EXPECT_EQ(l["diamantes"].inteiro(), DIAMANTES - l["pagos"].inteiro() + 3 * l["pedras"].inteiro());
            // The gold lies in the saved character, its claim in a table: either one kept without
            // the other breaks the sum.
            EXPECT_EQ(RegrasItens::bronze(guardada(c.id)["character"]),
                      c.ouro + OURO_DO_NIVEL * l["ouro"].real());
        }
    }
}

// The accused bribes, her judge takes it and sends her to jail all the same, and the court is paid.
TEST_F(Queda, BribesAndWhatACourtEarnsAreNeitherLostNorDoubled) {
    // AO_JUIZ and AO_JURADO are what the court pays for each seat, on top of the gold that was
    // there.
    constexpr double OURO = 5000, AO_JUIZ = 2000, AO_JURADO = 1000;
    struct Parte : Heroi {
        std::string token;
        int sentencas = 0, subornos = 0;  // of which this one was told

        // Plays whatever role the phase and papel of a notice call for. It is called once per
        // player, since the handlers stay through the falls; a second call would count each
        // verdict twice.
        void ouvir_tribunal() {
            rede.aviso("juri:convite").ligar([this](const Valor& d) {
                if (!d["fim"].logico())
                    rede.mandar("juri:responder", dic({{"id", d["id"]}, {"aceitar", true}}));
            });
            rede.aviso("juri:estado").ligar([this](const Valor& d) {
                const std::string_view fase = d["j"]["fase"].vista(), papel = d["papel"].vista();
                if (fase == "voto") rede.mandar("juri:votar", dic({{"culpado", true}}));
                if (fase == "oferta" && papel == "reu") rede.mandar("juri:oferecer", dic({{"bronze", 7}}));
                if (fase == "suborno" && papel == "juiz")
                    rede.mandar("juri:suborno", dic({{"aceitar", true}}));
                if (fase == "decide" && papel == "juiz")
                    rede.mandar("juri:decidir", dic({{"culpado", true}, {"pena", 1}}));
                if (d["fimJulgamento"].nulo()) return;
                ++sentencas, subornos += d["j"]["suborno"]["aceito"].logico();
                // Back into the queue for the next trial; the accused stays out, so that she is
                // not taken for a juror.
                if (papel != "reu") rede.mandar("juri:cadastrar");
            });
        }
    };
    std::array<Parte, 4> todos;
    abrir();
    for (size_t i = 0; i < todos.size(); ++i) {
        Parte& p = todos[i];
        // The first one gets the name the child looks for when it opens a trial.
        ASSERT_NO_FATAL_FAILURE(nascer(p, i ? std::string("Jurado ") + static_cast<char>('A' + i) : ACUSADA));
        p.token = conexao(p)->token;
        servidor->mex->mexer(p.id, [&](const Valor& ch) { ch.dic_em("currency").por("bronze", OURO); });
        p.ouvir_tribunal();
        p.rede.desconectar();
    }
    ASSERT_TRUE(ate([&] { return servidor->presentes.todos().empty(); }));

    for (int vez = 0; vez < QUEDAS; ++vez) {
        SCOPED_TRACE(vez);
        servidor.reset();
        const int porta = subir(), antes = todos[0].sentencas;
        for (Parte& p : todos) {
            ASSERT_NO_FATAL_FAILURE(voltar(p, p.token, porta));
            if (&p != &todos[0]) p.rede.mandar("juri:cadastrar");
        }
        ASSERT_TRUE(ate([&] { return todos[0].sentencas > antes; }));
        derrubar();
        ASSERT_TRUE(
            ate([&] { return std::ranges::none_of(todos, [](auto& p) { return p.rede.conectado(); }); }));
        passar(0.1);

        abrir();
        // On a busy machine somebody may come too late to sit in it.
        const Valor l = linha(
            "SELECT COUNT(*) n, SUM(subornoAceito) subornos, COUNT(juizId) juizes, "
            "SUM(json_array_length(jurados)) jurados FROM julgamentos");
        EXPECT_GE(l["n"].inteiro(), todos[0].sentencas);
        EXPECT_GE(l["subornos"].inteiro(), todos[0].subornos);
        // Without a single bribe the sum below would say nothing about bribes.
        EXPECT_GT(todos[0].subornos, 0);
        double ouro = 0;
        for (const Parte& p : todos) ouro += RegrasItens::bronze(guardada(p.id)["character"]);
        // A bribe moves 7 from accused to judge and leaves the sum alone. One trial with a full
        // court makes 20000 + 2000 + 2 * 1000 = 24000. COUNT(juizId) skips trials whose judge is
        // null.
        EXPECT_EQ(ouro, 4 * OURO + l["juizes"].real() * AO_JUIZ + l["jurados"].real() * AO_JURADO);
    }
}
