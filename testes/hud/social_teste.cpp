// Friends, party and guild on the screen.
#include "cliente/jogo/social/social_hud.h"

#include <thread>

#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/social/quadro_do_grupo.h"
#include "cliente/rede/rede.h"
#include "comum/js.h"
#include "motor/rede/porta_web.h"
#include "motor/valores/json.h"
#include "testes/hud/na_hud.h"

namespace {

// Feeds reports about friends, party, guild and trade to the social part of the HUD and checks
// what the panel, the window, the chat and the hero's own data make of them. Most tests hand the
// data over directly or emit it as a notice of the network, without a line. Trocando opens a real
// port in the same process instead, connects the client to it and keeps offers unanswered until
// the test replies. Nothing moves there by itself: frames must run for messages to come and go.
struct Social : NaHud {
    Social() {
        jogo.jid = "p1";
        estado().character = dic({{"level", 5}});
    }
    // A party of the hero and as many others, the last one away.
    static Valor grupo(int outros, const char* loot = "ultimo") {
        const Valor membros = lista();
        // Member 1 is the hero, whose "p1" matches the jid set above. For grupo(2) there are p1
        // and p2 online and p3 away, with levels 1, 2 and 3. The leader is given by persId, so 2
        // must come out as "p2".
        for (int i = 1; i <= outros + 1; ++i)
            membros.juntar(dic({{"persId", i},
                                {"jid", "p" + std::to_string(i)},
                                {"nome", "N" + std::to_string(i)},
                                {"classe", "x"},
                                {"nivel", i},
                                {"online", i <= outros},
                                {"hp", 5},
                                {"hpMax", 10}}));
        return dic({{"id", 7}, {"lider", 2}, {"max", 6}, {"loot", loot}, {"membros", membros}});
    }
    size_t cartoes() {
        return static_cast<size_t>(std::ranges::count_if(hud.social->filhos(), [](const auto& f) {
            return dynamic_cast<CartaoDoGrupo*>(f.get()) != nullptr;
        }));
    }
};

TEST_F(Social, OQuadroMostraOsOutrosEAFichaOsConta) {
    EXPECT_FALSE(hud.social->mostrado());
    hud.social->por_grupo(grupo(2));
    quadro(2);
    EXPECT_TRUE(hud.social->mostrado());
    EXPECT_EQ(cartoes(), 2);
    const Valor party = estado().character["party"];
    EXPECT_EQ(party["leader"].vista(), "p2");
    EXPECT_EQ(party["members"], lista({"p1", "p2", "p3"}));
    EXPECT_EQ(party["niveis"], lista({1, 2}));  // who is away makes monsters neither weaker nor stronger

    // A card that is held down outlives the next report of everybody's life.
    const No* primeiro = hud.social->filhos().back().get();
    hud.social->por_grupo(grupo(2));
    EXPECT_EQ(hud.social->filhos().back().get(), primeiro);
    // The same kind of loot told twice is no news and leaves no line in the chat; only the change
    // to "lider" below does.
    EXPECT_EQ(hud.chat->linhas().back().texto.find("Tipo de saque"), std::string::npos);
    hud.social->por_grupo(grupo(2, "lider"));
    EXPECT_EQ(hud.chat->linhas().back().texto.find("Tipo de saque do grupo: Líder"), 0);

    // An empty value means that there is no party any more: the panel, its cards and the hero's
    // "party" must all go.
    hud.social->por_grupo({});
    quadro(2);
    EXPECT_FALSE(hud.social->mostrado());
    EXPECT_EQ(cartoes(), 0);
    EXPECT_TRUE(estado().character["party"].nulo());
}

TEST_F(Social, AJanelaMostraAmigosEGuardaAAba) {
    hud.social->por_listas(json_ou_nulo(R"({"pedidos": [{"persId": 4, "nome": "Zeca"}],
        "amigos": [{"persId": 2, "nome": "Fora", "online": false}, {"persId": 3, "nome": "Aqui", "online": true}]})"));
    hud.janelas->abrir("social");
    quadro(3);
    EXPECT_TRUE(robo.achar("Amigos (1)"));
    EXPECT_TRUE(robo.achar("Amigos (1/2 online)"));
    EXPECT_TRUE(robo.achar("Zeca"));
    hud.social->por_guilda(
        json_ou_nulo(R"({"id": 7, "nome": "Boa Gente", "tag": "BG", "meuCargo": "lider"})"));
    // The number 7 becomes the text "g7", and the rank "lider" becomes a plain yes or no.
    EXPECT_EQ(estado().character["guild"]["id"].vista(), "g7");
    EXPECT_TRUE(estado().character["guild"]["leader"].logico());
}

TEST_F(Social, NoticiasDoGrupoNaoRoubamOBotaoApertado) {
    hud.social->aba = "grupo";
    hud.social->por_grupo(grupo(1));
    hud.janelas->abrir("social");
    quadro(2);
    // The place is taken once, before the press. The news comes between press and release, with
    // frames for the window to redraw itself, and the release at the same place must still count
    // as a click on the tab.
    const Vec2 amigos = robo.lugar(*robo.achar("Amigos")).meio();
    palco.enviar(Evento::do_botao(amigos, true));
    quadro();
    hud.social->por_grupo(grupo(2));
    quadro(2);
    palco.enviar(Evento::do_botao(amigos, false));
    quadro(2);
    EXPECT_EQ(hud.social->aba, "amigos");
}

// The server tells what has changed for all members; what is the hero's own stays.
TEST_F(Social, DaGuildaChegaSoOQueMudou) {
    const auto chega = [](const char* g) {
        rede().aviso("guilda").emitir(dic({{"guilda", json_ou_nulo(g)}}));
    };
    chega(R"({"id": 7, "bau": [null]})");
    EXPECT_TRUE(hud.social->guilda().nulo()) << "a part is no guild";
    chega(R"({"id": 7, "nome": "Boa Gente", "meuCargo": "oficial", "bau": [null],
              "evo": {"nivel": 1, "eu": {"moedas": 9}}})");
    // The rank is left out and "eu" is null, so both keep their old values, while the chest and
    // the level take the new ones.
    chega(R"({"id": 7, "nome": "Boa Gente", "bau": [{"id": "X"}], "evo": {"nivel": 2, "eu": null}})");
    const Valor& g = hud.social->guilda();
    EXPECT_EQ(g["meuCargo"].vista(), "oficial");
    EXPECT_EQ(g["bau"][0]["id"].vista(), "X");
    EXPECT_EQ(g["evo"]["nivel"].inteiro(), 2);
    EXPECT_EQ(g["evo"]["eu"]["moedas"].inteiro(), 9);
    chega("null");
    EXPECT_TRUE(hud.social->guilda().nulo());
}

// He trades with Rui. What he offers the server answers only when the test lets it.
struct Trocando : Social {
    Trocando() {
        dados().trocar("items", json_ou_nulo(R"({"items": {"A": {"name": "Erva"}, "B": {"name": "Faca"},
            "C": {"name": "Sopa"}, "D": {"name": "Couro"}}})"));
        estado().character = json_ou_nulo(R"({"level": 5, "inventory": [{"id": "A", "qty": 1},
            {"id": "B", "qty": 1}, {"id": "C", "qty": 1}, {"id": "D", "qty": 1}]})");
        jogo.net = &jogo.criar<NetJogo>(jogo);
        jogo.outros = &jogo.criar<Outros>(jogo);
        // A message is a list of request number, name and content. An offer is only stored;
        // anything else is answered at once with an open trade, which brings up the window awaited
        // below.
        porta.ao_receber = [this](int64_t id, const Valor& m, size_t) {
            linha = id;
            if (m[1].vista() == "troca:oferta") return ofertas.push_back(m);
            responder(m, json_ou_nulo(R"({"ok": true, "troca": {"ver": 1, "eu": {"itens": []},
                "outro": {"nome": "Rui", "itens": []}}})"));
        };
        // Port 0 lets the system pick a free one, so its number can be asked for only after
        // opening. ASSERT cannot stand in a constructor, hence EXPECT.
        EXPECT_TRUE(porta.abrir(0));
        laco().iniciar(jogo.No::vida(), ligar("ws://127.0.0.1:" + std::to_string(porta.porta())));
        ate([&] { return hud.janelas->aberta("troca"); });
    }
    // Disconnects while the port, the game and the HUD are still there, and gives the closing one
    // frame before they are destroyed.
    ~Trocando() override {
        rede().desconectar();
        quadro();
    }
    // The address is taken by value because the coroutine may outlive the temporary text it was
    // called with.
    static Tarefa<void> ligar(std::string onde) { co_await rede().conectar(onde); }
    void responder(const Valor& pedido, const Valor& r) {
        porta.enviar(linha, escrever_json(lista({pedido[0], r})));
    }
    // Each round runs a frame and then sleeps a millisecond, so the socket gets real time too;
    // after 20000 rounds, at least 20 seconds, it gives up.
    void ate(const std::function<bool()>& pronto) {
        for (int i = 0; i < 20000 && !pronto(); ++i) {
            quadro();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_TRUE(pronto());
    }
    // The places of all that he offers after a press on that thing.
    std::string apertar(const char* nome) {
        // Counted before the press, so that the wait ends with a new offer and not with an older
        // one.
        const size_t antes = ofertas.size();
        robo.apertar(nome);
        ate([&] { return ofertas.size() > antes; });
        std::string r;
        for (const Valor& l : ofertas.back()[2]["itens"].elementos())
            r += std::to_string(l["slot"].inteiro());
        return r;
    }
    PortaWeb porta;
    std::vector<Valor> ofertas;  // as they came
    int64_t linha = 0;
};

TEST_F(Trocando, QuickTapsOnASlowLineAddUp) {
    // No offer has been answered yet, so each must build on the last one sent and not on the empty
    // list the server confirmed. Slots 0 and 1 give "01"; Faca pressed again takes 1 out of
    // "0123".
    EXPECT_EQ(apertar("Erva"), "0");
    EXPECT_EQ(apertar("Faca"), "01");
    EXPECT_EQ(apertar("Sopa"), "012");
    EXPECT_EQ(apertar("Couro"), "0123");
    EXPECT_EQ(apertar("Faca"), "023") << "and a second press takes it back";
    // Once the server has said no to all of them, nothing is offered any more.
    const auto& linhas = hud.chat->linhas();
    for (const Valor& m : ofertas) responder(m, dic({{"erro", "Não dá."}}));
    // Five presses made five offers, and their equal refusals gather in one chat line counted five
    // times. Only then is the offer empty again, so Faca alone gives "1".
    ate([&] { return linhas.back().texto == "Não dá." && linhas.back().vezes == 5; });
    EXPECT_EQ(apertar("Faca"), "1");
}

}  // namespace
