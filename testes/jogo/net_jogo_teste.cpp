// The character's record between the client and the server. The server here answers what the test tells it
// to.
#include <thread>

#include "cena.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/rede/rede.h"
#include "motor/rede/porta_web.h"

namespace {

// Checks what the client sends of the character's record and what it takes over from the server.
// After conectar a PortaWeb in the same process plays the server: it notes each request in pedidos
// and answers with what respostas holds under the request's name. Tests that only need the server
// to speak skip the connection and emit its messages through rede(). The record is reached through
// ch, while mensagens and mudou gather what the game says and how often net reports a change.
struct Salvo : CenaDeTeste {
    Jogo& jogo = palco.raiz().criar<Jogo>();
    NetJogo& net = jogo.criar<NetJogo>(jogo);
    Valor ch = dic({{"level", 10}, {"xp", 50}, {"currency", dic({{"bronze", 5}, {"outra", 1}})}});
    std::vector<Dito> mensagens;
    int mudou = 0;

    PortaWeb porta;
    std::vector<std::pair<std::string, Valor>> pedidos;
    std::map<std::string, Valor> respostas;

    Salvo() {
        // Both names now stand for one record: what net changes in the character is seen through
        // ch, and the other way round.
        estado().character = ch;
        jogo.dito.ligar(jogo.No::vida(), [this](const Dito& d) { mensagens.push_back(d); });
        net.mudou.ligar(jogo.No::vida(), [this] { ++mudou; });
    }
    // The members are destroyed only after this body, so porta is still there while the client
    // disconnects and the last frame runs.
    ~Salvo() override {
        jogo.liberar();
        rede().desconectar();
        palco.quadro(QUADRO);
    }
    // Waits for real sockets: each turn plays a frame of 1 ms and also sleeps for 1 ms, which
    // gives the connection time to work. After 60000 turns, at least a minute, it gives up. The
    // failed ASSERT leaves only this function, so the calling test goes on.
    void ate(const std::function<bool()>& pronto) {
        for (int i = 0; i < 60000 && !pronto(); ++i) {
            us += 1000;
            palco.quadro(0.001);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_TRUE(pronto());
    }
    Tarefa<void> enviar_dono() { co_await net.dono_enviar(); }
    void conectar() {
        // A request is a list of three: its first entry goes back unchanged with the answer, the
        // second is its name and the third its data. A name without an entry in respostas is
        // answered with an empty value.
        porta.ao_receber = [this](int64_t id, const Valor& m, size_t) {
            pedidos.emplace_back(m[1].texto(), m[2]);
            porta.enviar(id, escrever_json(lista({m[0], respostas[m[1].texto()]})));
        };
        // Port 0 lets the system choose a free one, which porta.porta() then tells.
        ASSERT_TRUE(porta.abrir(0));
        laco.iniciar(jogo.No::vida(), ligar("ws://127.0.0.1:" + std::to_string(porta.porta())));
        ate([] { return rede().conectado(); });
    }
    // The address is taken by value because the coroutine may still need it after the caller's
    // temporary text is gone.
    static Tarefa<void> ligar(std::string onde) { co_await rede().conectar(onde); }

    void empurrar(const Valor& d) { rede().mensagem.emitir("pers:atualizar", d); }
    static Valor dono(int bronze) {
        return dic({{"inventory", lista({Valor()})}, {"bronze", bronze}, {"bank", 7}});
    }
};

TEST_F(Salvo, FecharAJanelaSalvaAntes) {
    conectar();
    // Whatever was asked while connecting is forgotten, so that the one request counted below is
    // the one from concluir.
    pedidos.clear();
    ch.por("level", 11);
    // No frame is played between this call and the check: concluir must itself wait until the
    // record has reached the server.
    net.concluir();
    ASSERT_EQ(pedidos.size(), 1u);
    EXPECT_EQ(pedidos[0].first, "pers:estado");
    EXPECT_TRUE(pedidos[0].second["forcar"].logico());
    // The record travels as a JSON text inside the message, so it has to be parsed once more.
    EXPECT_EQ(json_ou_nulo(pedidos[0].second["dados"].texto())["character"]["level"].real(), 11);
}

TEST_F(Salvo, OQueOServidorMandaValePelaVersao) {
    const struct {
        // The order matters, because each case meets the version the one before it left behind.
        const char* o_que;
        Valor versao, motivo;
        int bronze;
    } casos[] = {
        {"a new version", 4, "loja:comprar", 100},
        {"the one that is known", 4, "inv:equipar", 100},
        {"an older one, after the server began anew", 2, "loja:comprar", 300},
        {"an administrator's change, whatever its version", 2, "admin", 400},
        {"one without a version", {}, "loja:comprar", 500},
    };
    int n = 0;
    for (const auto& c : casos) {
        // Each message carries a bronze of its own, 100, 200 and so on, so one that is not applied
        // shows as the older number: the second sends 200 and 100 stays.
        empurrar(dic({{"versao", c.versao}, {"motivo", c.motivo}, {"dono", dono(++n * 100)}}));
        EXPECT_EQ(ch["currency"]["bronze"].inteiro(), c.bronze) << c.o_que;
    }
    // The server's part names only bronze, and the other currency must survive it.
    EXPECT_EQ(ch["currency"]["outra"].inteiro(), 1);
    // The last message had no version, so the 2 from the ones before it stays.
    EXPECT_EQ(net.dono_v, 2);
    // All five messages report a change, even the one whose goods were not taken over.
    EXPECT_EQ(mudou, 5);
}

TEST_F(Salvo, OTituloVaiComAConquista) {
    dados().trocar("achievements",
                   dic({{"conquistas", lista({dic({{"id", "equipe"}, {"titulo", "Equipe"}})})}}));
    const auto ganhas = [&](const Valor& quais) {
        empurrar(dic({{"servidor", dic({{"missoesSrv", dic({{"conquistas", quais}})}})}}));
    };
    ch.por("titulo", "Equipe");
    ganhas(dic({{"equipe", 1}}));
    // A message that says nothing of achievements leaves the title alone. Only a list without the
    // achievement, as below, takes it away.
    empurrar(dic({{"versao", 1}}));
    EXPECT_EQ(ch["titulo"].vista(), "Equipe");
    ganhas(dic());
    EXPECT_TRUE(ch["titulo"].nulo());
}

TEST_F(Salvo, NivelEExperienciaSeguemOServidor) {
    const auto nivel = [&] { return std::pair(ch["level"].inteiro(), ch["xp"].inteiro()); };
    net.xp_do_servidor(10, 40);
    EXPECT_EQ(nivel(), std::pair(int64_t{10}, int64_t{40})) << "the server may take away";
    net.xp_do_servidor(11, 3);
    EXPECT_EQ(nivel(), std::pair(int64_t{11}, int64_t{3}));
    EXPECT_EQ(mensagens.at(0).texto, "Você alcançou o nível 11.");
    // The loss of experience before it was silent; only the new level is announced.
    EXPECT_EQ(mensagens.size(), 1U);
    dados().trocar("servidor", dic({{"combate", dic({{"nivelDoServidorDesce", false}})}}));
    // With the setting off, a lower level is passed over as a whole: the 0 experience is not taken
    // either.
    net.xp_do_servidor(9, 0);
    EXPECT_EQ(nivel(), std::pair(int64_t{11}, int64_t{3}));
    // This level comes with a pushed record and not through xp_do_servidor, and the setting does
    // not hold it back.
    empurrar(dic({{"versao", 1}, {"dono", dono(1)}, {"nivel", 2}, {"xp", 1}}));
    EXPECT_EQ(nivel(), std::pair(int64_t{2}, int64_t{1})) << "an administrator always may";
}

TEST_F(Salvo, ProfissoesDoAparelhoSoAvancam) {
    dados().trocar("servidor", dic({{"coleta", dic({{"profsDoAparelho", lista({"pesca"})}})}}));
    const auto prof = [](int nivel, int xp) { return dic({{"level", nivel}, {"xp", xp}}); };
    // pesca is listed in the table and keeps the further of the two, 40 over 39 at the same level.
    // forja is not listed and takes the second argument's level 2, although 9 is higher.
    const Valor r = NetJogo::profs_mesclar(dic({{"pesca", prof(5, 40)}, {"forja", prof(9, 0)}}),
                                           dic({{"pesca", prof(5, 39)}, {"forja", prof(2, 0)}}));
    EXPECT_EQ(r, dic({{"pesca", prof(5, 40)}, {"forja", prof(2, 0)}}));
}

TEST_F(Salvo, SalvaSozinho) {
    conectar();
    ch.por("fazendaSrv", dic({{"plantas", dic()}})), ch.por("animals", lista({dic({{"id", "A1"}})}));
    // Nobody calls salvar here: a little over five seconds of play are enough for the record to be
    // sent.
    segundos(5.1);
    ate([&] { return !pedidos.empty(); });
    EXPECT_EQ(pedidos[0].first, "pers:estado");
    const Valor salvo = json_ou_nulo(pedidos[0].second["dados"].vista());
    EXPECT_EQ(salvo["character"]["level"], ch["level"]);
    EXPECT_FALSE(salvo["character"].tem("fazendaSrv")) << "large farms are longer than a line may be";
    EXPECT_FALSE(salvo["character"].tem("animals")) << "full pens would hold up all else, every few seconds";

    respostas["pers:estado"] = dic({{"erro", "Não bate."}, {"recusado", true}});
    laco.iniciar(jogo.No::vida(), net.salvar(true));
    ate([&] { return !mensagens.empty(); });
    EXPECT_EQ(mensagens[0].texto, "Não bate.");
    EXPECT_TRUE(mensagens[0].nega);
    // The save asked for with true does carry the animals, which the one that goes by itself
    // leaves out.
    EXPECT_EQ(json_ou_nulo(pedidos.back().second["dados"].vista())["character"]["animals"], ch["animals"]);
}

TEST_F(Salvo, OQueOServidorNaoAceitaVoltaAtras) {
    conectar();
    respostas["pers:dono"] = dic({{"erro", "Não."}, {"corrigir", dono(3)}, {"versao", 8}});
    // The client claims a million, the server answers with its own 3, and the claim has to give
    // way.
    ch["currency"].por("bronze", 1000000);
    laco.iniciar(jogo.No::vida(), enviar_dono());
    ate([&] { return mudou > 0; });
    EXPECT_EQ(pedidos[0].second["dono"]["bronze"].inteiro(), 1000000);
    EXPECT_EQ(ch["currency"]["bronze"].inteiro(), 3);
    // The correction brings its version along, and later messages are measured against it.
    EXPECT_EQ(net.dono_v, 8);
    ASSERT_EQ(mensagens.size(), 1U);
    EXPECT_TRUE(mensagens[0].nega);
}

// While the world is being built the players around are already announced.
TEST_F(Salvo, QuemChegaEnquantoOMundoSeMontaNaoSePerde) {
    conectar();
    rede().segurar_avisos(true);
    // From here on the server sends two notices before each answer, so both have arrived by the
    // time the request is done.
    porta.ao_receber = [this](int64_t id, const Valor& m, size_t) {
        porta.enviar(id, escrever_json(lista({"jog+", dic({{"id", "p2"}, {"nome", "Bento"}})})));
        porta.enviar(id, escrever_json(lista({"vis", dic({{"j", lista({lista({"p2", 5, 6})})}})})));
        porta.enviar(id, escrever_json(lista({m[0], dic({{"ok", true}})})));
    };
    bool entrou = false;
    const auto entrar = [](bool& pronto) -> Tarefa<void> {
        co_await rede().pedir("pers:entrar");
        pronto = true;
    };
    laco.iniciar(jogo.No::vida(), entrar(entrou));
    ate([&] { return entrou; });
    // Those who listen for the notices are made only now. Without the holding back, the notices
    // would have gone by with nobody there to hear them.
    jogo.veiculos = &jogo.criar<VeiculosCliente>(jogo);
    jogo.barco = &jogo.criar<BarcoCliente>(jogo);
    jogo.outros = &jogo.criar<Outros>(jogo);
    // The held notices are let go in the order they came: the card first, without which the place
    // would belong to nobody.
    rede().segurar_avisos(false);
    ASSERT_TRUE(jogo.outros->jogadores.contains("p2"));
    EXPECT_EQ(jogo.outros->jogadores["p2"].pos, Vec2(5, 6)) << "the card came before the place";
}

// They stand among what the server granted, which comes with the record too: a second copy would count twice.
TEST_F(Salvo, BonusDaGuildaContamUmaVez) {
    const auto bonus = [](const char* qual, bool da_guilda) {
        return dic({{"nome", qual}, {"until", 4e12}, {"guilda", da_guilda}});
    };
    ch.por("buffsServidor", lista({bonus("velho", true), bonus("sopa", false)}));
    rede().aviso("guilda:bonus").emitir(dic({{"bonus", lista({bonus("novo", true)})}}));
    // The notice replaces what the guild gave before, keeps what came from elsewhere and adds the
    // new bonus at the end.
    EXPECT_EQ(ch["buffsServidor"], lista({bonus("sopa", false), bonus("novo", true)}));
    EXPECT_TRUE(ch["buffs"].vazio());
    EXPECT_EQ(mudou, 1);
}

}  // namespace
