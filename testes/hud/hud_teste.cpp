// What lies over the world: the log and its refusals, keys, fingers, places that stay on the screen.
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/joystick.h"
#include "cliente/jogo/hud/menu_hud.h"
#include "cliente/jogo/hud/painel_regiao.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/hud/relogio.h"
#include "cliente/jogo/hud/trava_toque.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/vida/pocoes.h"
#include "cliente/rede/rede.h"
#include "cliente/ui/kit.h"
#include "comum/js.h"
#include "testes/hud/na_hud.h"

using testing::ElementsAre;

namespace {

// --- the log ---

TEST_F(NaHud, RecusasFicamVermelhasEAbasSoFiltram) {
    // The log may already hold lines, so this count is both the base for the two new ones and the
    // index of the first of them.
    const size_t antes = hud.chat->linhas().size();
    jogo.dizer("Mochila organizada.");
    jogo.negar("Alvo longe demais.");
    ASSERT_EQ(hud.chat->linhas().size(), antes + 2);
    EXPECT_EQ(hud.chat->linhas().back().texto, "Alvo longe demais.");
    EXPECT_TRUE(hud.chat->linhas().back().erro);
    EXPECT_FALSE(hud.chat->linhas()[antes].erro);

    // Both lines go straight into the log with a channel and a speaker, as the talk of others
    // does. The guild tab then hides Lia and the system tab hides Tomé, yet nothing is removed:
    // "Mochila organizada." shows again as soon as its own tab is open.
    hud.chat->dizer({.canal = "local", .texto = "[b]olá[/b]", .nome = "Lia"});
    hud.chat->dizer({.canal = "guilda", .texto = "reunião", .nome = "Tomé"});
    quadro(2);
    EXPECT_TRUE(robo.achar("Lia: [b]olá[/b]")) << "words of players mark nothing";
    hud.chat->abrir_aba("guilda");
    quadro(2);
    EXPECT_FALSE(robo.achar("Lia: "));
    EXPECT_TRUE(robo.achar("[Guilda] Tomé: reunião"));
    hud.chat->abrir_aba("sistema");
    quadro(2);
    EXPECT_FALSE(robo.achar("reunião"));
    EXPECT_TRUE(robo.achar("Mochila organizada."));

    // The oldest lines go, whatever the tab.
    for (int i = 0; i < 250; ++i) jogo.dizer(std::to_string(i));
    // The numbers run from 0 to 249 and the oldest one left is 50, so the log keeps 250 - 50 = 200
    // lines. Age alone decides what goes: the system line from the start is lost even though the
    // system tab is the open one.
    EXPECT_EQ(hud.chat->linhas().size(), Chat::LINHAS);
    quadro(2);
    EXPECT_FALSE(robo.achar("Mochila organizada."));
    EXPECT_EQ(hud.chat->linhas().front().texto, "50");
}

// A sentence the game says again raises the count of the line that already has it and brings that
// line to the end, so two refusals that alternate take two lines and not a hundred. What a player
// says stays close above them.
TEST_F(NaHud, OJogoSeRepeteSemAfastarOQueOsOutrosDizem) {
    // A reference to the log itself, so each check below reads the lines as they stand at that
    // moment.
    const auto& linhas = hud.chat->linhas();
    hud.chat->dizer({.canal = "grupo", .texto = "cuidado!", .nome = "Rui"});
    // The swarm is called in the first 20 rounds only, while the two refusals go on for 30 more
    // and move past it. The log then ends with "cuidado!", the swarm, Rasgo and Fendente, in that
    // order, which is what the indexes counted from the end rely on.
    for (int i = 0; i < 50; ++i) {
        jogo.negar("Mana insuficiente para Rasgo.");
        jogo.negar("Mana insuficiente para Fendente.");
        if (i < 20) jogo.dizer("Rainha Melada: Enxame!");
    }
    ASSERT_GE(linhas.size(), 4u);
    EXPECT_EQ(linhas[linhas.size() - 4].texto, "cuidado!");
    EXPECT_EQ(linhas[linhas.size() - 3].texto, "Rainha Melada: Enxame!");
    EXPECT_EQ(linhas.back().texto, "Mana insuficiente para Fendente.");
    EXPECT_EQ(linhas.back().vezes, 50);
    quadro(2);
    EXPECT_TRUE(robo.achar("Rasgo. ×50"));
    // "#2" asks the robot for the second match of the same words, so finding none proves that
    // there is a single row.
    EXPECT_FALSE(robo.achar("Mana insuficiente para Rasgo.#2")) << "it stands once";

    // A player's line ends the run. The refusal after it starts a new line with a count of 1,
    // since raising the old one would leave the question of Rui without a visible answer.
    hud.chat->dizer({.canal = "grupo", .texto = "mana?", .nome = "Rui"});
    jogo.negar("Mana insuficiente para Rasgo.");
    EXPECT_EQ(linhas.back().vezes, 1) << "after an answer it is said anew";
}

// On a touch screen the chat starts folded. News from the game, from the pass and from the
// bestiary must still be readable without opening it, and the later ones must not push out the
// first.
TEST_F(NoToque, OQueFoiFeitoSeLeSemAbrirOChat) {
    jogo.dizer("Carta enviada para Rui.");
    // The message is emitted on the client's own signal, just as if the server had sent it, so the
    // handlers run without a connection.
    rede().mensagem.emitir("passe:missao", dic({{"nome", "Volta pelo Bairro"}, {"xp", 250}}));
    rede().mensagem.emitir("bestiario",
                           dic({{"l", lista({dic({{"kills", 10}, {"texto", "+1% de dano em Rato"}})})}}));
    quadro(2);
    EXPECT_TRUE(robo.achar("Carta enviada para Rui.")) << "what comes next does not take it away";
    EXPECT_TRUE(robo.achar("Volta pelo Bairro"));
    EXPECT_TRUE(robo.achar("Bestiário, 10 vitórias: +1% de dano em Rato."));
    // A note goes into the log but not over the folded chat, because the player has already seen
    // it elsewhere. The check after the chat is opened shows that it was kept.
    jogo.anotar("+14 XP");  // floats over the hero
    quadro(2);
    EXPECT_FALSE(robo.achar("+14 XP"));
    robo.apertar("Mostrar o chat");
    quadro(2);
    EXPECT_TRUE(robo.achar("+14 XP"));
}

// The parser is tried alone, without a HUD. It remembers between calls whom the last whisper went
// to, so the order of these checks matters: "chegou?" reaches Lia only because "/w Lia" came
// before it.
TEST(Chat, OQueSeDigitaVaiAoCanalCerto) {
    Fala f;
    // Puts channel, text and addressee in one list, so that a single comparison covers the whole
    // result and a failure shows all three.
    const auto ler = [&](const char* t, const char* aba = "geral") {
        const Fala::Envio e = f.ler(t, aba);
        return std::vector<std::string>{e.canal, e.texto, e.para};
    };
    // Spaces around the words are cut off, and the general tab, which gathers everything, speaks
    // on the local channel.
    EXPECT_THAT(ler("  olá  "), ElementsAre("local", "olá", ""));
    EXPECT_THAT(ler("olá", "guilda"), ElementsAre("guilda", "olá", ""));
    // A command counts more than the open tab, and its letter may be large or small.
    EXPECT_THAT(ler("/G vendo couro", "guilda"), ElementsAre("global", "vendo couro", ""));
    EXPECT_THAT(ler("/w Lia  já vou"), ElementsAre("privado", "já vou", "Lia"));
    EXPECT_THAT(ler("chegou?", "privado"), ElementsAre("privado", "chegou?", "Lia")) << "it goes on with her";
    // The one to answer is kept apart from the one last written to: "/r" goes to Tomé although the
    // last whisper went to Lia.
    f.respondo = "Tomé";
    EXPECT_THAT(ler("/r sim"), ElementsAre("privado", "sim", "Tomé"));
    // Blank input and a command with nothing after it give an empty text, which means that there
    // is nothing to send.
    EXPECT_TRUE(f.ler("   ", "geral").texto.empty());
    EXPECT_TRUE(f.ler("/g", "geral").texto.empty());
    // A whisper without words and an unknown command also send nothing, but they come back with a
    // warning to show, so the player learns why.
    for (const char* errado : {"/w Lia", "/voar"}) {
        EXPECT_TRUE(f.ler(errado, "geral").texto.empty());
        EXPECT_FALSE(f.ler(errado, "geral").aviso.empty()) << errado;
    }
    EXPECT_FALSE(Fala().ler("oi", "privado").aviso.empty()) << "to whom?";
    // Names may contain spaces, so the known names decide where the addressee ends. "lia flor oi"
    // fits both "Lia" and "Lia Flor"; the longer one wins, in the spelling of the list, and the
    // text begins after it.
    const Fala::Envio e = f.ler("/w lia flor oi, tudo bem?", "geral", {"Lia", "Lia Flor", "Flor"});
    EXPECT_EQ(e.para + "|" + e.texto, "Lia Flor|oi, tudo bem?");
}

// --- keys ---

TEST_F(NaHud, LetrasDoChatNaoAbremJanelas) {
    std::vector<std::string> abertas;
    // Each window asked for by key is written down here. A letter that slipped past the chat field
    // would therefore show up as an extra entry.
    hud.abrir_janela.ligar([&](const std::string& j) { abertas.push_back(j); });
    teclar(Tecla::I);
    EXPECT_THAT(abertas, ElementsAre("inventory"));
    teclar(Tecla::Enter);
    EXPECT_TRUE(hud.chat->escrevendo());
    teclar(Tecla::I);
    teclar(Tecla::Esc);
    EXPECT_FALSE(hud.chat->escrevendo());
    EXPECT_EQ(abertas.size(), 1u) << "the first Esc only leaves the field";
    teclar(Tecla::M);
    EXPECT_THAT(abertas, ElementsAre("inventory", "map"));
}

// One Esc closes one thing: first the menu, then the window under it. Only when nothing is left
// does the key open the settings.
TEST_F(NaHud, EscFechaOQueEstaPorCima) {
    hud.janelas->abrir("notas");
    hud.popups->menu({300, 300}, "Brás", "Cruzado", {{"Já é seu amigo"}});
    quadro(2);
    teclar(Tecla::Esc);
    EXPECT_FALSE(hud.popups->aberto("menu"));
    EXPECT_TRUE(hud.janelas->aberta("notas"));
    teclar(Tecla::Esc);
    EXPECT_FALSE(hud.janelas->aberta("notas"));
    teclar(Tecla::Esc);
    EXPECT_TRUE(hud.janelas->aberta("settings"));
}

// --- questions ---

TEST_F(NaHud, UmRelogioDizQuantoFaltaEQuandoAcabou) {
    // Static, so that the clock installed below can read it without a capture. The test moves time
    // on by changing this value and need not wait.
    static double agora = 1e12;
    const auto relogio = std::exchange(JS::relogio, [] { return agora; });
    int fins = 0;
    // The end lies 65000 ms ahead, which reads as 1:05. Adding 66000 ms later puts the clock one
    // second past it.
    auto& r = hud.pendurar<Relogio>(Canto::Topo, 2, "Esgoto", agora + 65000, [&] { ++fins; });
    r.por_linha(kit::marcado("Restam %s", 3));
    quadro(3);
    EXPECT_TRUE(robo.achar("1:05"));
    EXPECT_TRUE(robo.achar("Restam 3"));
    agora += 66000;
    // Many frames pass after the end, because the callback must run once at the end and not in
    // every frame from then on.
    quadro(60);
    EXPECT_EQ(fins, 1);
    // The clock is shared by the whole program, so the old one has to come back or the tests that
    // follow would run on a frozen time.
    JS::relogio = relogio;
}

// Only one question stands at a time. The new one discards the old together with its action, so a
// late yes can never leave the guild; the string would show any action that ran, and in what
// order.
TEST_F(NaHud, APerguntaNovaTomaOLugarDaAntiga) {
    std::string feito;
    hud.confirmar("Sair da guilda?", [&] { feito += "guilda"; });
    hud.confirmar(
        "Vender tudo?", [&] { feito += "venda"; }, "Vender");
    quadro(2);
    EXPECT_FALSE(robo.achar("Sair da guilda?"));
    robo.apertar("Vender");
    EXPECT_EQ(feito, "venda");
    EXPECT_FALSE(robo.achar("Vender tudo?"));
}

TEST_F(NoToque, AvisosFicamNaTelaQuandoOTelefoneVira) {
    jogo.negar("Alvo longe demais.");
    // The action is empty because only the places of the two buttons matter here. Without a third
    // argument the button that agrees reads "Sim".
    hud.confirmar("Sair da guilda?", {});
    // The stage changes size while the refusal and the question are already up, so they have to be
    // placed again and not only when they are made.
    palco.por_tamanho(412, 915);
    quadro(2);
    const Ret negado = robo.lugar(*robo.achar("Alvo longe demais."));
    EXPECT_GE(negado.x, 0);
    EXPECT_LE(negado.direita(), 412);
    const Ret sim = robo.lugar(*robo.achar("Sim")), nao = robo.lugar(*robo.achar("Cancelar"));
    EXPECT_GE(sim.x, 0);
    EXPECT_LE(nao.direita(), 412);
}

TEST_F(NoToque, OQueSoSeContaEsperaAJanelaFechar) {
    // Gives the window a tall body of the test's own, so that nothing here depends on what the
    // real bag shows.
    hud.janelas->provar("inventory", [](JanelasHud&, Coluna& corpo) { corpo.por_minimo({200, 900}); });
    hud.janelas->abrir("inventory");
    hud.avisos->conquista(dic({{"nome", "Pé na Estrada"},
                               {"desc", "Conheça 5 regiões."},
                               {"recompensa", dic({{"bronze", 300}})},
                               {"titulo", "Andarilha"}}));
    hud.avisos->cartao({.chave = "grupo", .texto = "Tomé chama.", .respostas = {{"Aceitar"}, {"Recusar"}}});
    // Sixty frames give the achievement ample time to appear, so its absence means that it is
    // waiting behind the window and is not merely late.
    quadro(60);
    EXPECT_FALSE(robo.achar("Pé na Estrada"));
    EXPECT_TRUE(robo.achar("Tomé chama.")) << "who asks cannot wait";
    hud.janelas->fechar("inventory");
    quadro(60);
    EXPECT_TRUE(robo.achar("Pé na Estrada"));
    EXPECT_TRUE(robo.achar("+300 ouro · Título: Andarilha"));
}

// --- places ---

// Everything that may stand on the screen at once, on every kind of screen: nothing over its neighbour.
struct Cheia : NaHud, testing::WithParamInterface<std::tuple<bool, int, int>> {
    // The parameters are touch or mouse, then the width and the height of the stage.
    Cheia() : NaHud(std::get<0>(GetParam()), std::get<1>(GetParam()), std::get<2>(GetParam())) {}
    // Hangs a plain box of a known size where a real panel would stand. The HUD places it, while
    // the list only points to it, in the order of the calls; the last check of the test finds its
    // two hints by that order.
    void pendurar(const char* nome, Canto onde, int ordem, Vec2 tamanho) {
        auto& c = hud.pendurar<Controle>(onde, ordem);
        c.nome = nome;
        c.por_minimo(tamanho);
        pecas.push_back(&c);
    }
    std::vector<Controle*> pecas;
};
TEST_P(Cheia, NadaFicaPorCimaDoVizinho) {
    const Valor buffs = lista();
    // Ten effects, named A to J, with an end so far away that none runs out during the test. They
    // make the hero's panel as full as it is meant to get here.
    for (int i = 0; i < 10; ++i)
        buffs.juntar(dic({{"nome", std::string(1, static_cast<char>('A' + i))}, {"until", 9e15}}));
    estado().character = dic({{"name", "Lia"}, {"buffs", buffs}});
    // The map gets a height only; with a minimum width of 0 the panel keeps its own.
    hud.regiao->mapa->por_minimo({0, hud.toque ? 148.0 : 174.0});
    pendurar("relogio", Canto::Direita, 1, {120, 26});
    pendurar("grupo", Canto::Esquerda, 1, {168, 52});
    pendurar("alvo", Canto::Topo, 1, {300, 66});
    pendurar("dicas", Canto::Dicas, 1, {200, 36});
    pendurar("pesca", Canto::Dicas, 3, {200, 36});
    hud.avisos->cartao(
        {.chave = "grupo", .texto = "Tomé chama você.", .respostas = {{"Aceitar"}, {"Recusar"}}});
    hud.avisos->cartao({.chave = "juri", .titulo = "Júri", .texto = "Você foi sorteado."});
    hud.toast_mostrar("Vale das Brumas", "Zavivu");
    quadro(10);
    std::vector<std::pair<std::string, Ret>> lugares{
        {"unidade", na_tela(*hud.unit)}, {"regiao", na_tela(*hud.regiao)}, {"menu", na_tela(*hud.menu)}};
    // Under fingers the chat is folded, so its rectangle takes no part there.
    if (!hud.toque) lugares.emplace_back("chat", na_tela(*hud.chat));
    for (const Controle* c : pecas) lugares.emplace_back(c->nome, na_tela(*c));
    for (const auto& c : hud.avisos->filhos())
        lugares.emplace_back("cartão " + c->nome, na_tela(static_cast<Controle&>(*c)));
    // The banner is looked up by its words, and "J" is the tenth and last effect: if the row of
    // effects ran into something, its end would be the first to do so.
    for (const char* texto : {"Vale das Brumas", "J"})
        lugares.emplace_back(texto, robo.lugar(*robo.achar(texto)));
    // Half a pixel of tolerance, so that a rounded position at the very edge does not count as
    // outside.
    const Ret tela = Ret({}, palco.tamanho()).crescido(0.5);
    for (size_t i = 0; i < lugares.size(); ++i) {
        const auto& [nome, r] = lugares[i];
        // With the upper left and the lower right corner inside, the whole rectangle is inside.
        EXPECT_TRUE(tela.contem(r.canto()) && tela.contem(r.canto() + r.tamanho())) << nome;
        // Each pair is compared once. One rectangle is shrunk by a pixel, so neighbours that
        // merely touch do not count as overlapping.
        for (size_t j = 0; j < i; ++j)
            EXPECT_FALSE(r.crescido(-1).cruza(lugares[j].second)) << nome << " over " << lugares[j].first;
    }
    // These are "pesca" with order 3 and "dicas" with order 1. The higher order has the smaller y,
    // so the first hint keeps its place at the bottom when another joins it.
    EXPECT_LT(na_tela(*pecas[4]).y, na_tela(*pecas[3]).y) << "hints grow upwards";
}
// Three screens with a mouse and four under fingers, the latter both upright and lying, since the
// places depend on the shape as well as on the size.
INSTANTIATE_TEST_SUITE_P(Telas, Cheia,
                         testing::Values(std::tuple(false, 1024, 768), std::tuple(false, 1280, 720),
                                         std::tuple(false, 1920, 1080), std::tuple(true, 915, 412),
                                         std::tuple(true, 412, 915), std::tuple(true, 360, 640),
                                         std::tuple(true, 640, 360)));

TEST_F(NaHud, OChatArrastadoFicaInteiroNaTela) {
    // Gives the skill bar a real width, as it is the neighbour that the chat could push aside; its
    // place is kept for the check after the loop.
    hud.barra->por_minimo({500, 90});
    quadro();
    const double barra = hud.barra->posicao.x;
    // Each case is a stored place, the scale of the interface, the stretch of the chat in both
    // directions and the window. The place was valid once or never; in every case the chat has to
    // end up whole on the screen.
    const struct {
        const char* o_que;
        double x, y, interface, largura, altura;
        int tela_w, tela_h;
    } casos[] = {{"dragged out at the right", 5000, -300, 1, 1.3, 1.4, 1280, 720},
                 {"dragged out below", 30, 5000, 1, 1.3, 1.4, 1280, 720},
                 {"a larger interface", 851, 460, 1.25, 1.3, 1.4, 1280, 720},
                 {"a smaller window", 851, 460, 1, 1.3, 1.4, 900, 600},
                 {"larger than the window", 200, 90, 1.4, 3, 4, 900, 600}};
    for (const auto& c : casos) {
        // The whole configuration is replaced, so nothing of the previous case lingers. The new
        // values take effect with the adjustment that follows the change of size.
        config().s = dic({{"chatX", c.x},
                          {"chatY", c.y},
                          {"uiScale", c.interface},
                          {"chatW", c.largura},
                          {"chatH", c.altura}});
        palco.por_tamanho(c.tela_w, c.tela_h);
        hud.ajustar();
        quadro(3);
        const Ret chat = na_tela(*hud.chat);
        EXPECT_TRUE(Ret(0, 0, c.tela_w, c.tela_h).crescido(0.5).contem(chat.canto())) << c.o_que;
        EXPECT_TRUE(Ret(0, 0, c.tela_w, c.tela_h).crescido(0.5).contem(chat.canto() + chat.tamanho()))
            << c.o_que;
        // Fitting must not be reached by squeezing the chat until it is useless: it stays at least
        // 300 wide.
        EXPECT_GE(chat.w, 300) << c.o_que;
    }
    config().s = dic({{"chatX", 5000}, {"chatY", -300}});
    palco.por_tamanho(1280, 720);
    hud.ajustar();
    quadro();
    EXPECT_LE(hud.barra->posicao.x, barra) << "it does not push the skills away";
    // A stored value may be of the wrong type. The chat then falls back to its usual x of 12.
    config().s.por("chatX", "longe");
    hud.ajustar();
    quadro();
    EXPECT_EQ(hud.chat->posicao.x, 12) << "what is no number is no place";
}

TEST_F(NaHud, ASubzonaEOAnelEmVoltaDaVila) {
    // The town stands at 10,10, far from the middle of the region at 50,30. The middle is nearer
    // to 30,10 than to 10,10, so rings drawn around it could not give the answers below; they have
    // to start at the town.
    dados().trocar(
        "world",
        dic({{"regions",
              dic({{"vale", dic({{"tileX", 0}, {"tileY", 0}, {"widthTiles", 100}, {"heightTiles", 60}})}})},
             {"net", dic({{"towns", dic({{"vale", lista({10, 10})}})}})}}));
    // The bounds are shares of a distance, not tiles. The first ring has no lower bound and so
    // holds the town itself, and each next one begins where the last ended.
    dados().trocar("game",
                   dic({{"regionSubzones", lista({dic({{"id", "centro"}, {"to", 0.3}}),
                                                  dic({{"id", "meio"}, {"from", 0.3}, {"to", 0.7}}),
                                                  dic({{"id", "borda"}, {"from", 0.7}, {"to", 1}})})}}));
    const auto em = [](double x, double y) { return PainelRegiao::subzona(x, y, "vale")["id"].texto(); };
    EXPECT_EQ(em(10, 10), "centro");
    EXPECT_EQ(em(30, 10), "meio");
    EXPECT_EQ(em(99, 59), "borda");
    // A region that the world does not know gives a null value and not the nearest ring.
    EXPECT_TRUE(PainelRegiao::subzona(1, 1, "mar").nulo());
}

struct TelefoneEstreito : NaHud {
    TelefoneEstreito() : NaHud(true, 360, 640) {}
};
TEST_F(TelefoneEstreito, UmPainelLargoFicaInteiroNaTela) {
    for (const double interface : {1.0, 1.3}) {
        config().s.por("uiScale", interface);
        hud.ajustar();
        Pocoes::janela(hud);
        quadro(3);
        // The close button, the switch and two plus buttons stand at different places across the
        // panel, so together they show whether either side is cut off.
        for (const char* texto : {"✕", "Ativar", "+", "+#2"}) {
            const Visual* v = robo.achar(texto);
            // Stops the test when a control is missing, because the next line reads through the
            // pointer.
            ASSERT_TRUE(v) << texto << ", interface " << interface;
            const Ret r = robo.lugar(*v);
            EXPECT_TRUE(r.x >= 0 && r.direita() <= 360) << texto << ", interface " << interface;
        }
        // The panel is closed before the next scale, or the robot could find controls of the old
        // one.
        robo.tocar("✕");
        quadro(3);
    }
}

TEST_F(TelefoneEstreito, NadaCobreOHeroi) {
    hud.regiao->mapa->por_minimo({0, 148});
    // The missions make the region's panel tall. A target 340 wide on a screen of 360 then cannot
    // stand beside it and has to find room above or below.
    hud.regiao->missoes->criar<Controle>().por_minimo({0, 90});
    auto& alvo = hud.pendurar<Controle>(Canto::Topo, 1);
    alvo.por_minimo({340, 66});
    hud.toast_mostrar("Vale das Brumas", "Zavivu");
    quadro(3);
    // The hero takes x 150 to 210 and y 265 to 345, around the middle of the stage.
    const Ret heroi(150, 265, 60, 80), nome = robo.lugar(*robo.achar("Vale das Brumas"));
    for (const Ret& r : {na_tela(alvo), nome}) {
        EXPECT_FALSE(r.cruza(heroi));
        EXPECT_FALSE(r.cruza(na_tela(*hud.regiao)));
    }
    EXPECT_FALSE(nome.cruza(na_tela(alvo)));
}

// The enemy in the Arena and its score, one below the other.
TEST_F(NoToque, WhomHeFacesAndTheScoreLeaveTheHeroFree) {
    palco.por_tamanho(412, 915);
    hud.regiao->mapa->por_minimo({0, 148});
    hud.regiao->missoes->criar<Controle>().por_minimo({0, 85});
    // Both hang in the same place with orders 1 and 2, so the score comes after the enemy.
    // Together they ask for 79 + 105 = 184 of height, which must not reach the hero, whose box
    // begins at y 380.
    auto &alvo = hud.pendurar<Controle>(Canto::Topo, 1), &placar = hud.pendurar<Controle>(Canto::Topo, 2);
    alvo.por_minimo({340, 79}), placar.por_minimo({340, 105});
    hud.toast_mostrar("Vale das Brumas", "Zavivu");
    quadro(3);
    const Ret heroi(176, 380, 60, 100), nome = robo.lugar(*robo.achar("Vale das Brumas"));
    for (const Ret& r : {na_tela(alvo), na_tela(placar)}) {
        EXPECT_FALSE(r.cruza(heroi));
        EXPECT_FALSE(r.cruza(na_tela(*hud.regiao)));
        EXPECT_FALSE(r.cruza(nome));
    }
}

struct TelefoneDeitado : NaHud {
    TelefoneDeitado() : NaHud(true, 800, 360) {}
};
TEST_F(TelefoneDeitado, UmaInterfaceMaiorNaoEncolheOsPaineis) {
    // Gives the height of the hero's panel as it appears on the screen, after scaling, so the two
    // interfaces can be compared directly.
    const auto altura = [&](double interface) {
        config().s.por("uiScale", interface);
        hud.ajustar();
        quadro(3);
        return na_tela(*hud.unit).h;
    };
    const double antes = altura(1);
    // On a low screen a larger scale leaves the layout less room, and the panels could come out
    // smaller than before. One hundredth is allowed for rounding.
    EXPECT_GE(altura(1.3), 0.99 * antes);
}

// --- fingers ---

TEST_F(NoToque, UmDedoApertaUmaVez) {
    int vezes = 0;
    // Counts the requests for a window. A tap that was handled twice would already give 2 after
    // the first touch.
    hud.abrir_janela.ligar([&](const std::string&) { ++vezes; });
    robo.tocar("Mostrar o menu");
    const Vec2 mochila = robo.lugar(*robo.achar("Inventário")).meio();
    robo.tocar(mochila);
    EXPECT_EQ(vezes, 1);
    robo.tocar(mochila, 1);
    EXPECT_EQ(vezes, 2);
}

TEST_F(NoToque, AAlavancaPulaParaODedoEVoltaParaCasa) {
    // Stands for the world behind the HUD and counts the clicks that get through to it.
    struct Chao : No {
        int cliques = 0;
        void ao_evento(Evento& e) override { cliques += e.clicou(); }
    };
    const auto& chao = palco.raiz().criar<Chao>();
    const Vec2 casa = hud.joy->posicao, livre(300, 400);
    // Puts finger 0 down or lifts it, and lets a frame pass so that the HUD can react before the
    // next check.
    const auto dedo = [&](Vec2 onde, bool baixo) {
        palco.enviar(Evento::do_toque(0, onde, baixo)), quadro();
    };
    dedo(livre, true);
    EXPECT_TRUE(hud.joy->flutua());
    EXPECT_EQ(na_tela(*hud.joy).meio(), livre);
    // A pull of 40 to the right, with no share upwards or downwards, so y has to be exactly 0.
    palco.enviar(Evento::do_arrasto(0, livre + Vec2(40, 0), {40, 0}));
    quadro();
    EXPECT_GT(hud.joy->vetor().x, 0.5);
    EXPECT_EQ(hud.joy->vetor().y, 0);
    // An adjustment puts the groups back in their places, but the stick must stay under the finger
    // that holds it, or the hero would change direction.
    hud.ajustar();  // the other thumb opens the chat
    EXPECT_EQ(na_tela(*hud.joy).meio(), livre);
    dedo(livre, false);
    EXPECT_EQ(hud.joy->vetor(), Vec2());
    EXPECT_EQ(hud.joy->posicao, casa);
    EXPECT_EQ(chao.cliques, 0) << "the finger that walks presses nothing in the world";
    // Down and up without a pull. Only the lifting tells a tap from a walk, and a tap is handed on
    // to the world as a click.
    dedo(livre, true), dedo(livre, false);
    quadro();
    EXPECT_EQ(chao.cliques, 1) << "one that only taps does";

    // At x 900 of 1280 the finger is on the right side: the stick stays where it is and the world
    // gets the click, the second one.
    dedo({900, 400}, true);
    EXPECT_FALSE(hud.joy->flutua()) << "the right side belongs to the other thumb";
    dedo({900, 400}, false);
    EXPECT_EQ(chao.cliques, 2);
    // With a stored place the stick no longer jumps to the finger, even in the free area where it
    // did so before.
    config().s.por("hudJoyX", 0.1);
    dedo(livre, true);
    EXPECT_FALSE(hud.joy->flutua()) << "the player gave it a place";
    dedo(livre, false);
}

TEST_F(NoToque, UmBotaoDeJanelaSobreAAlavancaAindaSeAperta) {
    int apertado = 0;
    auto& b = hud.criar<Botao>("30 min", EstiloDeBotao::novo({}), [&] { ++apertado; });
    // The button covers the whole stage and is made after the stick, so it lies over it. A press
    // beside the centre of the stick belongs to the button, which must get it once.
    b.por_lugar({0, 0, 1280, 720});
    quadro(2);
    const Vec2 ali = na_tela(*hud.joy).meio() + Vec2(20, 0);
    for (const bool baixo : {true, false}) palco.enviar(Evento::do_toque(0, ali, baixo)), quadro();
    quadro(2);
    EXPECT_EQ(apertado, 1);
}

TEST_F(NoToque, UmGrupoForaDaTelaApareceDentroEGuardaOQueFoiPedido) {
    // The places are shares of the screen. These two would put the stick beyond the left and the
    // lower edge.
    config().s.por("hudJoyX", -0.9);
    config().s.por("hudJoyY", 0.5);
    hud.ajustar();
    quadro();
    const Ret r = na_tela(*hud.joy);
    // Drawn with a margin of 2: x is 2 and the bottom is 720 - 2 = 718. The stored wish stays at
    // -0.9, so that a larger screen can still honour it.
    EXPECT_EQ(r.x, 2);
    EXPECT_EQ(r.baixo(), 718);
    EXPECT_EQ(config().s["hudJoyX"].real(), -0.9);

    // Unlocked, a finger moves the group and steers nobody.
    hud.trava->hud_cadeado(true);
    quadro();
    // The drag is added to the stored place and not to the one shown: -0.9 + 0.95 = 0.05.
    robo.deslizar(r.meio(), r.meio() + Vec2(1280 * 0.95, 0));
    EXPECT_NEAR(config().s["hudJoyX"].real(), 0.05, 0.001);
    EXPECT_EQ(hud.joy->vetor(), Vec2());
}

TEST_F(NoToque, BotoesDeDentroDaBarraFicamOndeElaOsPos) {
    Controle& dentro = hud.barra->criar<Controle>();
    dentro.por_lugar({0, 0, 330, 310});
    Controle& bolinha = dentro.criar<Controle>();
    // A negative x puts the small button left of its parent, yet still on the stage. Keeping
    // pieces on the screen has to work with stage coordinates, or this one would be pulled into
    // the bar.
    bolinha.por_lugar({-52, 230, 44, 44});
    hud.trava->peca("bolas", bolinha, bolinha.posicao);
    hud.ajustar();
    EXPECT_EQ(bolinha.posicao, Vec2(-52, 230)) << "it is not outside the screen, only outside the bar";
}

TEST_F(NoToque, WhoIsSpokenToSeesItOverTheFoldedChat) {
    hud.chat->dizer({.canal = "sistema", .texto = "Ratinho derrotado: +14 XP."});
    hud.chat->dizer({.canal = "global", .texto = "Vendo capim.", .nome = "Tomé"});
    quadro(2);
    // Over the folded chat neither the system's line nor talk on the global channel appears; only
    // what is said to the player himself does. Both are in the log all the same, as the opened
    // chat shows.
    EXPECT_FALSE(robo.achar("+14 XP") || robo.achar("Vendo capim."));
    hud.chat->dizer({.canal = "privado", .texto = "Vamos pescar?", .nome = "Rui"});
    quadro(2);
    const Ret recado = robo.lugar(*robo.achar("Vamos pescar?"));
    EXPECT_TRUE(Ret({}, palco.tamanho()).contem(recado.canto()));
    robo.tocar("Mostrar o chat");
    quadro(2);
    EXPECT_TRUE(robo.achar("Vendo capim."));
}

TEST_F(NaHud, WhatComesAtOnceIsToldInTurn) {
    hud.toast_mostrar("Missão concluída", "100 XP");
    hud.toast_mostrar("Nível 2", "Nova habilidade: Dreno");
    // A few frames in, the first banner stands alone. The second waits for it to finish and
    // neither replaces it nor is lost.
    quadro(5);
    EXPECT_TRUE(robo.achar("100 XP"));
    EXPECT_FALSE(robo.achar("Nível 2"));
    quadro(150);
    EXPECT_TRUE(robo.achar("Nova habilidade: Dreno"));
}

TEST_F(NaHud, ABannerGivesWayToAWindowAndComesAgainAfterIt) {
    hud.toast_mostrar("Nível 2", "Nova habilidade: Dreno");
    quadro(10);
    // The window takes the banner away before it was read to the end, so it is kept and told again
    // once the window is closed.
    hud.janelas->abrir("inventory");
    quadro(10);
    EXPECT_FALSE(robo.achar("Nova habilidade: Dreno"));
    hud.toast_mostrar("Missão concluída", "100 XP");
    quadro(10);
    EXPECT_TRUE(robo.achar("100 XP")) << "what comes while it is open is told over it";
    hud.janelas->fechar("inventory");
    // Long enough for the banner shown over the window to run out, if it must, and for the
    // interrupted one to return.
    quadro(200);
    EXPECT_TRUE(robo.achar("Nova habilidade: Dreno"));
}

TEST_F(NaHud, AWarningThatNoLongerHoldsIsNotGiven) {
    hud.toast_mostrar("Brejo", "Zavivu");
    hud.toast_mostrar("Entrou em área de conflito");
    // The warning is still in line behind the name of the place when the area turns peaceful. It
    // has to be dropped now, as by its turn it would be false.
    hud.regiao->por_area_pvp(dic({{"verde", true}}));
    quadro(150);
    EXPECT_FALSE(robo.achar("Entrou em área de conflito"));
}

TEST_F(NoToque, OBotaoDoChatMandaOQueFoiEscrito) {
    hud.chat->escrever();
    quadro();
    robo.digitar("Oi");
    robo.tocar("Enviar");
    // The refusal proves that the button carried the text as far as the attempt to send it.
    EXPECT_TRUE(robo.achar("Sem conexão com o servidor.")) << "there is none in this test";
}

}  // namespace
