// Windows: how large they are, where they stand, how they are moved, and what stays when they are built anew.
#include "cliente/jogo/janelas/janelas.h"

#include "cliente/jogo/hud/chat.h"
#include "cliente/ui/kit.h"
#include "motor/palco/controles/rolagem.h"
#include "testes/hud/na_hud.h"

using namespace kit;

namespace {

using enum Janela::Feitio;

// The measuring needs no window and no stage, only the kind, the wanted width, the screen and the
// height of the content, so each rule can be checked as plain numbers.
TEST(Janela, CabeNaTelaESegueOConteudo) {
    struct Caso {
        const char* qual;
        Janela::Feitio feitio;
        double largura;
        Vec2 tela;
        bool toque;
        double corpo;  // how high it is
        Vec2 tamanho;
        double cabeca;
    };
    // A common window adds 72 to its content, 300 + 72 = 372, until it is 200 short of a mouse
    // screen: 1080 gives 880 and 720 gives 520. On the narrow phone the width yields, 528 - 32 =
    // 496. Maps and shops ignore how little they hold.
    for (const Caso& c : {
             Caso{"as high as its content", Comum, 560, {1920, 1080}, false, 300, {560, 372}, 42},
             {"a little too long: the head gives its share",
              Comum,
              560,
              {1920, 1080},
              false,
              868,
              {560, 880},
              40},
             {"much too long", Comum, 560, {1280, 720}, false, 3000, {560, 520}, 28},
             {"a narrow phone", Comum, 560, {528, 1173}, true, 300, {496, 372}, 42},
             {"a phone that lies", Comum, 560, {1173, 528}, true, 900, {560, 432}, 28},
             {"a map takes the screen", Mapa, 1100, {1280, 720}, false, 50, {1100, 660}, 42},
             {"a map under fingers", Mapa, 1100, {1173, 528}, true, 50, {1161, 516}, 42},
             {"a shop stands still", Loja, 1000, {1920, 1080}, false, 50, {1000, 640}, 42},
             {"a workbench", Melhoria, 780, {1920, 1080}, false, 5000, {780, 880}, 42},
             {"auctions under fingers", Leilao, 900, {800, 600}, true, 5000, {776, 516}, 42},
         }) {
        // The content is asked for its height at a given width, since text may wrap. Here the
        // answer is the same for every width.
        const auto m = Janela::medir(c.feitio, c.largura, c.tela, c.toque, [&](double) { return c.corpo; });
        EXPECT_EQ(m.tamanho, c.tamanho) << c.qual;
        EXPECT_EQ(m.cabeca, c.cabeca) << c.qual;
    }
}

// The same helpers serve mouse and touch, depending on the base. Members of a base that is a
// template parameter are found only through "this", hence its use throughout.
template <class Base>
struct ComJanelas : Base {
    JanelasHud& janelas = *this->hud.janelas;

    ComJanelas() {
        const Valor profissoes = lista();
        // The description of each trade carries its name, so the text on the screen tells which
        // one is chosen.
        for (const char* p : {"Lenhador", "Pesca", "Caça", "Criação"})
            profissoes.juntar(dic({{"id", p}, {"name", p}, {"desc", std::string("Sobre ") + p}}));
        dados().trocar("game", dic({{"professions", dic({{"gathering", profissoes}})},
                                    {"xpCurve", dic({{"base", 100}, {"growth", 1}})}}));
    }
    // Two frames pass before the window is handed back, so that its size and place are settled
    // when a test reads them.
    Janela& abrir(const char* id) {
        janelas.abrir(id);
        this->quadro(2);
        return *janelas.aberta(id);
    }
    // A spot 100 to the right of and 20 below the corner, which lies in the head even when that is
    // at its lowest, 28.
    Vec2 meio_da_cabeca(const Janela& j) { return this->na_tela(j).canto() + Vec2(100, 20); }
    // Press, move and release are separate steps, so a test can look at the window, or change
    // something, while the button is held.
    void segurar(Vec2 onde) {
        this->palco.enviar(Evento::do_botao(onde, true));
        this->quadro();
    }
    void mover(Vec2 para) {
        // The event also carries the way since the last pointer position, so the moves have to
        // come in the order in which a hand would make them.
        this->palco.enviar(Evento::do_movimento(para, para - this->palco.ponteiro()));
        this->quadro();
    }
    void soltar(Vec2 onde) {
        this->palco.enviar(Evento::do_botao(onde, false));
        this->quadro();
    }
};
using Janelas = ComJanelas<NaHud>;
using JanelasNoToque = ComJanelas<NoToque>;

TEST_F(Janelas, EmpilhamEFechamPelaFrente) {
    const Vec2 primeira = abrir("settings").posicao;
    const Janela& segunda = abrir("professions");
    const Vec2 meio = ((janelas.tamanho() - segunda.tamanho()) / 2).piso();
    // The second window is centred and then shifted by 26 and 22, so that the head of the first
    // can still be seen and pressed. The last child is the one in front.
    EXPECT_EQ(segunda.posicao, meio + Vec2(26, 22));
    EXPECT_EQ(janelas.filhos().back().get(), &segunda);

    // A press on anything of the other one, also on what does something, brings it to the front.
    const Vec2 cabeca = meio_da_cabeca(*janelas.aberta("settings"));
    segurar(cabeca), soltar(cabeca);
    EXPECT_EQ(janelas.filhos().back()->nome, "settings");
    // A press without a pull only changes the order and leaves the place alone.
    EXPECT_EQ(janelas.aberta("settings")->posicao, primeira);
    teclar(Tecla::Esc);
    EXPECT_FALSE(janelas.aberta("settings"));
    teclar(Tecla::Esc);
    EXPECT_FALSE(janelas.aberta("professions"));
    teclar(Tecla::Esc);
    EXPECT_TRUE(janelas.aberta("settings")) << "with nothing left to close, Esc opens the settings";
}

TEST_F(Janelas, ALojaFechadaDizPorQueNaoAbre) {
    dados().trocar("game", dic({{"shopping", dic({{"ativo", false}})}}));
    janelas.abrir("shopping");
    EXPECT_FALSE(janelas.aberta("shopping"));
    // The refusal goes to the chat, so the player is told why no window came. When the table has
    // no word on the matter, the shop counts as open.
    EXPECT_EQ(hud.chat->linhas().back().texto, "Indisponível no momento.");
    dados().trocar("game", dic());
    janelas.abrir("shopping");
    EXPECT_TRUE(janelas.aberta("shopping"));
}

// --- what outlives a rebuild ---

// A window with a search, a letter that it keeps by itself, an amount with a suggestion, and a long list.
struct Guardado {
    std::string carta;
    double sugestao = 10;
};
// Runs anew at each rebuild and makes all the controls again. What has to last is either in the
// state, as the letter is, or carried over by the window under the name of the control, as the
// search is.
void formulario(JanelasHud& janelas, Coluna& corpo) {
    auto& g = janelas.estado<Guardado>();
    campo_win(corpo, "Buscar").nome = "busca";
    auto& carta = campo_win(corpo, "Carta");
    carta.nome = "carta";
    carta.por_texto(g.carta);
    // Every change is written back at once. The reference stays valid because the state outlives
    // the controls that use it.
    carta.mudou.ligar([&g](const std::string& t) { g.carta = t; });
    campo_num(corpo, "preco", g.sugestao, 1, 500);
    auto& lista = corpo.criar<Rolagem>();
    lista.nome = "lista";
    lista.por_minimo({0, 100});
    espaco(lista, 1000);
}

TEST_F(Janelas, OQueSeEscreveSobreviveAJanelaRefeita) {
    janelas.provar("social", formulario);
    Janela& j = abrir("social");
    // Looks the field up by name each time, as a rebuild destroys the old one and a kept pointer
    // would dangle.
    const auto campo = [&](const char* nome) { return j.corpo->achar<Campo>(nome); };
    const auto escrever = [&](const char* nome, std::string texto) {
        campo(nome)->focar();
        campo(nome)->selecionar_tudo();
        palco.enviar(Evento::do_texto(std::move(texto)));
        quadro();
    };
    const auto refazer = [&] { janelas.render("social"), quadro(2); };
    escrever("carta", "Oi");
    escrever("preco", "9000");
    escrever("busca", "couro");
    // Puts the cursor before the last letter. If the rebuild keeps it there, the X typed later
    // gives "courXo"; a cursor sent to the end would give "couroX".
    teclar(Tecla::Esquerda);
    j.corpo->achar<Rolagem>("lista")->rolar_para({0, 300});
    refazer();
    EXPECT_EQ(campo("preco")->texto(), "500") << "never more than there may be";
    EXPECT_EQ(j.corpo->achar<Rolagem>("lista")->lugar().y, 300);
    ASSERT_TRUE(campo("busca")->focado());
    palco.enviar(Evento::do_texto("X"));
    quadro();
    EXPECT_EQ(campo("busca")->texto(), "courXo");

    // The window's own word counts more: the letter is sent, another thing has another price.
    janelas.estado<Guardado>() = {"", 25};
    // The state now holds an empty letter and a suggestion of 25 instead of 10. A changed value
    // from the window replaces what was typed, while an unchanged one, as in the rebuild before,
    // gives way to it.
    refazer();
    EXPECT_EQ(campo("carta")->texto(), "");
    EXPECT_EQ(campo("preco")->texto(), "25");

    // What the server changes waits until the hand rests.
    const Campo* antes = campo("busca");
    // Typing starts the wait. After 10 frames the field is still the same object, and after 60
    // more it is another one with the same text, so the rebuild came late and lost nothing.
    palco.enviar(Evento::do_texto("Y"));
    janelas.atualizar_todas();
    quadro(10);
    EXPECT_EQ(campo("busca"), antes);
    quadro(60);
    EXPECT_NE(campo("busca"), antes);
    EXPECT_EQ(campo("busca")->texto(), "courXYo");
}

TEST_F(NaHud, AbasFicamAVistaEOutraComecaNoAlto) {
    hud.janelas->provar("social", [](JanelasHud& janelas, Coluna& corpo) {
        // The tabs are put in the upper part of the window, outside the body that scrolls, so
        // their height must not change when the list moves.
        abas(*janelas.aberta("social")->topo, {{"amigos", "Amigos"}, {"perto", "Perto"}}, "amigos",
             [&janelas](const std::string&) { janelas.render("social"); });
        corpo.por_minimo({200, 3000});
    });
    hud.janelas->abrir("social");
    quadro(2);
    auto* lista = hud.janelas->aberta("social")->achar<Rolagem>("corpo");
    const double y = robo.lugar(*robo.achar("Perto")).y;
    lista->rolar_para({0, 500});
    quadro(2);
    EXPECT_EQ(robo.lugar(*robo.achar("Perto")).y, y);
    robo.apertar("Perto");
    quadro(2);
    // Another tab is other content, so the old scroll position is not carried over, unlike in a
    // rebuild of the same one.
    EXPECT_EQ(lista->lugar().y, 0);
}

TEST_F(Janelas, SoSeMoveQuemEPuxadoDeVerdade) {
    Janela& j = abrir("professions");
    const Vec2 antes = j.posicao, aperto = meio_da_cabeca(j);
    // A pull of 7 is still a press and one of 9 starts the move. The window follows from that
    // point on: 59 - 9 = 50 to the right and 30 down.
    segurar(aperto);
    mover(aperto + Vec2(7, 0));
    EXPECT_EQ(j.posicao, antes);
    mover(aperto + Vec2(9, 0));
    mover(aperto + Vec2(59, 30));
    EXPECT_EQ(j.posicao, antes + Vec2(50, 30));
    mover({-500, 3000});
    // However far the pointer goes, 60 of the width and 40 of the height stay on the screen.
    EXPECT_EQ(j.posicao, Vec2(60 - j.tamanho().x, 720 - 40)) << "a piece stays to take hold of";
    // What changes in it meanwhile does not tear it away; later it comes back to the screen.
    janelas.render("professions");
    // Rebuilt while it is held, the window stays where the hand has it. Only a rebuild after the
    // release brings it back whole, 4 from the edges.
    quadro(2);
    EXPECT_LT(j.posicao.x, 0);
    soltar({0, 700});
    janelas.render("professions");
    quadro(2);
    EXPECT_EQ(j.posicao, Vec2(4, 720 - j.tamanho().y - 4));

    j.por_largura(320);
    quadro(2);
    EXPECT_EQ(j.posicao, ((janelas.tamanho() - j.tamanho()) / 2).piso()) << "another width is another window";
}

TEST_F(Janelas, OServidorNaoRoubaOBotaoApertado) {
    abrir("professions");
    const Vec2 pesca = robo.lugar(*robo.achar("Pesca")).meio();
    // The server's update comes between press and release. Had it replaced the button at once, the
    // release would meet a control that was never pressed, and the click would be lost.
    mover(pesca);
    segurar(pesca);
    janelas.atualizar();
    quadro(3);
    soltar(pesca);
    quadro(2);
    EXPECT_TRUE(robo.achar("Sobre Pesca"));

    estado().character.por("professions", dic({{"Caça", dic({{"level", 7}, {"xp", 50}})}}));
    // With no button held the update goes through, and the new level 7 appears. The chosen trade
    // is kept apart from the controls, so it survives both this and the closing below.
    janelas.atualizar();
    quadro(2);
    EXPECT_TRUE(robo.achar("7/60"));
    EXPECT_TRUE(robo.achar("Sobre Pesca")) << "what was chosen outlives the controls";
    janelas.fechar("professions");
    abrir("professions");
    EXPECT_TRUE(robo.achar("Sobre Pesca")) << "and the window";
}

TEST_F(Janelas, NotasAntigasVemUmaPorQuadro) {
    const Valor notas = lista();
    // Six notes, of which four show at once and two wait behind the button. The mark in the titles
    // has to appear as plain text, and only one note is called new.
    for (int i = 1; i <= 6; ++i) notas.juntar(dic({{"titulo", "[b]Nota " + std::to_string(i)}}));
    dados().trocar("notas", dic({{"notas", notas}}));
    abrir("notas");
    EXPECT_TRUE(robo.achar("[b]Nota 4"));
    EXPECT_TRUE(robo.achar("NOVO"));
    EXPECT_FALSE(robo.achar("NOVO#2"));
    robo.apertar("Ver notas anteriores (2)");
    janelas.fechar("notas");  // while they come
    quadro(3);
    // Opened again after being closed halfway, the window starts from the beginning and offers the
    // two older notes once more; what was still to come did not reach a closed window.
    abrir("notas");
    robo.apertar("Ver notas anteriores (2)");
    quadro(4);
    EXPECT_TRUE(robo.achar("[b]Nota 6"));
}

TEST_F(JanelasNoToque, ODedoNumaListaRolaEForaDelaLevaAJanela) {
    const Janela& j = abrir("settings");
    const Vec2 antes = j.posicao;
    const Ret r = na_tela(j);
    // Swipes inside the body, sideways as well as along the list, belong to the content and leave
    // the window in place.
    robo.deslizar(r.meio(), r.meio() + Vec2(60, 0));
    robo.deslizar(r.meio(), r.meio() - Vec2(0, 60));
    EXPECT_EQ(j.posicao, antes);
    const Vec2 cabeca = meio_da_cabeca(j);
    robo.deslizar(cabeca, cabeca + Vec2(0, 60));
    // Some of the 60 is used up before the pull counts as a move, so only more than half of it is
    // asked for.
    EXPECT_GT(j.posicao.y, antes.y + 30);
}

}  // namespace
