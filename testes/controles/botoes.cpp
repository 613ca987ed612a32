/*
 * Drives buttons, drop-downs, hints, lists and sliders with made-up mouse, wheel and finger
 * events, and checks what their callbacks heard. Events go through the stage as real ones would,
 * so hit testing, scrolling and dragging compete for them. A frame has to run after building or
 * moving controls, since the events are aimed at places on the screen. Mundo sits at the root and
 * counts the clicks nobody took, so a count of zero shows that the interface kept them. Listas
 * adds a long list to the same fixture, while the last tests build their own.
 */
#include "mesa.h"

struct Botoes : Mesa {
    // Hears what no control wanted.
    struct Mundo : No {
        int cliques = 0, teclas = 0;
        void ao_evento(Evento& e) override {
            cliques += e.clicou();
            teclas += e.tipo == Evento::Tipo::Tecla && e.baixo;
        }
    };
    // Made once the base fixture is built, as it needs palco. The root owns it, and this is just a
    // reference.
    Mundo& mundo = palco.raiz().criar<Mundo>();
};

TEST_F(Botoes, UmBotaoPodeLevarASuaJanelaConsigo) {
    auto& janela = tela.criar<Painel>(tema().moldura);
    auto& coluna = janela.criar<Coluna>(4);
    int depois = 0;
    // The callback frees the window that holds the button while the press is still being told. The
    // button and its list of listeners must outlast that, or the second listener would run on
    // freed memory.
    auto& fechar = coluna.criar<Botao>("Fechar", [&janela] { janela.liberar(); });
    fechar.apertou.ligar([&depois] { ++depois; });  // still hears of the press
    // A Ref does not keep its control alive: it turns false once the window is gone, which is how
    // the test can ask about it.
    const Ref<Controle> ref = &janela;
    clicar(fechar);
    EXPECT_FALSE(ref);
    EXPECT_EQ(depois, 1);

    // Or build it anew, as windows do at every change.
    auto& corpo = tela.criar<Coluna>();
    int vezes = 0;
    // Each press frees the button whose callback is running and builds its successor. The text is
    // fixed when the button is made, so after three presses it reads "Mais 3".
    std::function<void()> montar = [&] {
        corpo.liberar_filhos();
        corpo.criar<Botao>("Mais " + std::to_string(vezes), [&] { ++vezes, montar(); });
    };
    montar();
    // The button is looked up again each time, because the press before has destroyed the last
    // one.
    for (int i = 0; i < 3; ++i) clicar(dynamic_cast<Botao&>(*corpo.filhos()[0]));
    EXPECT_EQ(vezes, 3);
    EXPECT_EQ(dynamic_cast<Botao&>(*corpo.filhos()[0]).texto(), "Mais 3");
    EXPECT_EQ(mundo.cliques, 0);
}

TEST_F(Botoes, OTextoContinuaNaOutraLinhaOndeOLugarEEstreito) {
    auto& b = tela.criar<Botao>("Quem der o último golpe");
    auto& curto = tela.criar<Botao>("➤➤➤➤➤➤");
    // Heights are asked for a given width, without a frame. At half of what one line needs, the
    // text must take clearly more than one line.
    const double largura = b.largura_minima(), uma_linha = b.altura_minima(largura);
    EXPECT_GT(b.altura_minima(largura / 2), 1.5 * uma_linha);
    EXPECT_EQ(curto.altura_minima(curto.largura_minima() / 2), uma_linha);  // there is nowhere to part it
}

TEST_F(Botoes, SoApertaQuemSoltaDentro) {
    int vezes = 0;
    auto& b = tela.criar<Botao>("Vender", [&] { ++vezes; });
    quadro();
    // The frame before this gives the button its place, and without it the point inside would be
    // wrong.
    const Vec2 dentro = na_tela(b).meio(), fora(700, 500);
    mandar(Evento::do_botao(dentro, true));
    EXPECT_TRUE(b.seguro());
    mover(fora);
    mandar(Evento::do_botao(fora, false));
    EXPECT_EQ(vezes, 0);
    // Letting go outside must also end the hold, not merely skip the callback.
    EXPECT_FALSE(b.seguro());

    // In this mode the press counts on the way down, and the release that follows must not count a
    // second time.
    b.ao_descer(true);
    mandar(Evento::do_botao(dentro, true));
    EXPECT_EQ(vezes, 1);
    mandar(Evento::do_botao(dentro, false));
    EXPECT_EQ(vezes, 1);

    // A disabled button does not call back but still takes the click.
    b.ao_descer(false), b.por_ativo(false);
    clicar(b);
    EXPECT_EQ(vezes, 1);
    EXPECT_EQ(mundo.cliques, 0);  // nor does it fall through into the world
}

TEST_F(Botoes, OutroDedoApertaEnquantoOPrimeiroEstaOcupado) {
    int vezes = 0;
    auto& b = tela.criar<Botao>("Atacar", [&] { ++vezes; });
    b.por_lugar({600, 400, 80, 80});
    quadro();
    // The first finger rests on an empty place, as one steering would. Its moves must not take the
    // button from the second finger, and its lifting must not count as a press.
    dedo(0, {100, 500}, true);
    dedo(1, {640, 440}, true);
    EXPECT_TRUE(b.seguro());
    arrastar_dedo({100, 500}, {140, 480}, 3);
    EXPECT_TRUE(b.seguro());
    dedo(1, {640, 440}, false);
    EXPECT_EQ(vezes, 1);
    dedo(0, {140, 480}, false);
    EXPECT_EQ(vezes, 1);
}

TEST_F(Botoes, UmDedoAoLadoDeUmBotaoPequenoOAperta) {
    std::string apertados;
    // A plain control that stops the pointer. It gives the taps beside the buttons something to
    // land on, and later serves as the cover.
    const auto placa = [&](Ret onde) -> Controle& {
        auto& c = tela.criar<Controle>();
        c.ponteiro = Visual::Ponteiro::Para;
        c.por_lugar(onde);
        return c;
    };
    auto& painel = placa({100, 100, 200, 200});
    const auto novo = [&](const char* nome, Ret onde) {
        painel.criar<Botao>("", EstiloDeBotao::novo({}), [&apertados, nome] { apertados += nome; })
            .por_lugar(onde);
    };
    // On the screen "a" spans 150 to 166 and "b" 168 to 184. A tap at 145 is 5 away from "a" and
    // counts for it; at 164 and 169 the button under the finger wins over its neighbour; at 135
    // the distance of 15 is too much.
    novo("a", {50, 50, 16, 16}), novo("b", {68, 50, 16, 16});
    quadro();
    const auto tocar = [&](Vec2 onde) { dedo(0, onde, true), dedo(0, onde, false); };
    tocar({145, 155});  // beside it
    tocar({164, 158});  // on it, though the other one is near
    tocar({169, 158});
    tocar({135, 158});  // too far
    EXPECT_EQ(apertados, "aab");
    // A mouse means what it points at.
    mandar(Evento::do_botao({145, 155}, true)), mandar(Evento::do_botao({145, 155}, false));
    EXPECT_EQ(apertados, "aab");
    // What something covers cannot be meant.
    placa({148, 140, 60, 60});
    quadro();
    // The tap itself lies outside the cover, which starts at 148, but the button it would have
    // reached is hidden.
    tocar({145, 158});
    EXPECT_EQ(apertados, "aab");
}

TEST_F(Botoes, ArrastarESoltar) {
    auto& fonte = tela.criar<Botao>("Bola de fogo");
    fonte.por_lugar({10, 10, 50, 50});
    int cliques = 0;
    fonte.apertou.ligar([&] { ++cliques; });
    // The first function makes the value that is carried, and the second the picture shown during
    // the drag.
    fonte.arrastavel(
        [] {
            return dic({{"hab", "fogo"}, {"tipo", "ativa"}});
        },
        [] { return std::make_unique<Figura>(Textura(), Vec2(48, 48)); });
    std::vector<std::string> caiu;
    const auto alvo = [&](const char* tipo, double x) -> Controle& {
        auto& c = tela.criar<Controle>();
        c.por_lugar({x, 200, 50, 50});
        // The first function says whether the target wants the value, and the second takes it. The
        // type is captured by copy, since the parameter is gone by the time something is dropped.
        c.recebe(
            [tipo](const Valor& v) { return v["tipo"].vista() == tipo; },
            [&caiu, tipo](const Valor& v) { caiu.push_back(std::string(tipo) + ":" + v["hab"].texto()); });
        return c;
    };
    auto &ativa = alvo("ativa", 100), &passiva = alvo("passiva", 300);
    quadro();
    // Goes in several moves, as a hand would: press, a short move, a longer one, then over the
    // target and release.
    const auto levar = [&](const Controle& para) {
        mover({30, 30});
        mandar(Evento::do_botao({30, 30}, true));
        mover({34, 30});
        mover({60, 60});
        mover(na_tela(para).meio());
        mandar(Evento::do_botao(na_tela(para).meio(), false));
    };
    // The target for "passiva" refuses an "ativa", so nothing arrives there.
    levar(passiva);
    EXPECT_TRUE(caiu.empty());
    levar(ativa);
    EXPECT_THAT(caiu, testing::ElementsAre("ativa:fogo"));
    // A drag that started on the button must not end as a click on it, while a plain click
    // afterwards still counts.
    EXPECT_EQ(cliques, 0);
    clicar(fonte);
    EXPECT_EQ(cliques, 1);
}

TEST_F(Botoes, EscolhaAbreAListaEFechaForaDela) {
    std::vector<int> escolhidas;
    auto& e = tela.criar<Escolha>(std::vector<std::string>{"Perto", "Médio", "Longe"}, 1,
                                  [&](int i) { escolhidas.push_back(i); });
    // Searches the whole stage, because the open list need not hang under the control that opened
    // it. The control itself is left out: it shows the chosen text and would pass for an entry.
    const auto achar = [&](const std::string& texto) -> Botao* {
        Botao* achado = nullptr;
        // A lambda cannot name itself, so it is handed to itself as the first argument.
        const auto olhar = [&](const auto& eu, No& no) -> void {
            auto* b = dynamic_cast<Botao*>(&no);
            if (b && b != &e && b->texto() == texto) achado = b;
            for (const auto& f : no.filhos()) eu(eu, *f);
        };
        olhar(olhar, palco.raiz());
        return achado;
    };
    clicar(e);
    ASSERT_TRUE(achar("Longe"));
    clicar(*achar("Longe"));
    EXPECT_THAT(escolhidas, testing::ElementsAre(2));
    EXPECT_EQ(e.texto(), "Longe");
    EXPECT_FALSE(achar("Perto"));

    clicar(e);
    ASSERT_TRUE(achar("Perto"));
    // A click far from the list closes it and chooses nothing. It is used up by that and does not
    // reach the world.
    mandar(Evento::do_botao({700, 500}, true));
    mandar(Evento::do_botao({700, 500}, false));
    EXPECT_FALSE(achar("Perto"));
    EXPECT_EQ(mundo.cliques, 0);
}

TEST_F(Botoes, DicaDepoisDeUmMomento) {
    auto& b = tela.criar<Botao>("✕");
    b.por_dica("Fechar");
    quadro();
    // Looks through the tree for something that reads as the text. The button shows "✕", so a
    // match has to be the hint.
    const auto ha_dica = [&](std::string_view texto = "Fechar") {
        const auto olhar = [&](const auto& eu, const No& no) -> bool {
            const auto* v = dynamic_cast<const Visual*>(&no);
            if (v && v->leitura() == texto) return true;
            return std::ranges::any_of(no.filhos(), [&](const auto& f) { return eu(eu, *f); });
        };
        return olhar(olhar, palco.raiz());
    };
    mover(na_tela(b).meio());
    // Five frames are too soon, and thirty more are enough, so a pointer passing by brings up no
    // hint.
    quadro(5);
    EXPECT_FALSE(ha_dica());
    quadro(30);
    EXPECT_TRUE(ha_dica());
    b.por_dica("Vida 80 / 100");  // told anew while the pointer rests on it
    quadro();
    EXPECT_TRUE(ha_dica("Vida 80 / 100"));
    EXPECT_FALSE(ha_dica());
    // The hint goes with the move itself, with no frame in between.
    mover({500, 500});
    EXPECT_FALSE(ha_dica("Vida 80 / 100"));
}

// Thirty rows of 40 in a view of 300: 1200 high in all, so the list can scroll by 900.
struct Listas : Botoes {
    int apertados = 0;
    Rolagem& lista = tela.criar<Rolagem>();
    Listas() {
        lista.por_lugar({100, 100, 200, 300});
        auto& coluna = lista.criar<Coluna>();
        for (int i = 0; i < 30; ++i)
            coluna.criar<Botao>("Linha " + std::to_string(i), [this] { ++apertados; }).por_minimo({0, 40});
        quadro();
    }
};

TEST_F(Listas, RodaELimites) {
    EXPECT_EQ(lista.maximo().y, 30 * 40 - 300);
    mover({150, 150});
    // A negative turn goes down. The view glides there, hence the frames before looking. A hundred
    // turns at once must stop at the end of the content.
    mandar(Evento::da_roda({150, 150}, -1));
    quadro(40);
    EXPECT_GT(lista.lugar().y, 20);
    mandar(Evento::da_roda({150, 150}, -100));
    quadro(60);
    EXPECT_EQ(lista.lugar().y, lista.maximo().y);
    // Shorter content pulls the view back.
    dynamic_cast<No&>(*lista.filhos()[0]).filhos()[0]->liberar();
    // With one row less the end lies at 860, and a view resting at 900 has to come back to it.
    quadro();
    EXPECT_EQ(lista.lugar().y, 29 * 40 - 300);
    // What lies outside the view cannot be pressed.
    EXPECT_EQ(palco.sob({150, 90}), nullptr);
}

TEST_F(Listas, ODedoRolaSemApertarEUmToqueAperta) {
    // Five pixels are the tremble of a tap. Both ends lie on the row from 300 to 340, so that row
    // is pressed and the list stays put.
    dedo(0, {150, 325}, true);
    arrastar_dedo({150, 325}, {150, 320}, 1);
    dedo(0, {150, 320}, false);
    EXPECT_EQ(apertados, 1);
    EXPECT_EQ(lista.lugar().y, 0);

    // A hundred pixels are a scroll: the row under the finger is not pressed, and the list has
    // followed before the finger is lifted.
    dedo(0, {150, 300}, true);
    arrastar_dedo({150, 300}, {150, 200}, 5);
    const double ao_soltar = lista.lugar().y;
    EXPECT_GT(ao_soltar, 60);
    dedo(0, {150, 200}, false);
    EXPECT_EQ(apertados, 1);
    quadro(10);
    EXPECT_GT(lista.lugar().y, ao_soltar + 20);  // it goes on by itself, ever slower
    // Long enough for the glide to die out. After that the place must be exactly still, not merely
    // slow.
    quadro(400);
    const double parada = lista.lugar().y;
    quadro(10);
    EXPECT_EQ(lista.lugar().y, parada);
}

// A slider in a list: the finger that came to scroll changes nothing, and the one that slides scrolls
// nothing.
TEST_F(Mesa, ODeslizadorNaoSeMexeComALista) {
    auto& lista = tela.criar<Rolagem>();
    lista.por_lugar({0, 0, 200, 100});
    auto& coluna = lista.criar<Coluna>();
    auto& d = coluna.criar<Deslizador>(0, 100, 1, 50);
    // Filler, so that the content is higher than the view and there is something to scroll.
    coluna.criar<Espaco>(400);
    // Lies outside the slider's range, so it shows that soltou has not been heard yet.
    double solto = -1;
    d.soltou.ligar([&](double v) { solto = v; });
    quadro();

    // The finger starts on the slider but moves upwards, so the list takes it over and the value
    // stays at 50.
    dedo(0, {30, 10}, true);
    arrastar_dedo({30, 10}, {30, -30}, 4);
    EXPECT_GT(lista.lugar().y, 0);
    dedo(0, {30, -30}, false);
    EXPECT_EQ(d.valor(), 50);
    // Waits until the glide is over and goes back to the top, or the slider would no longer be at
    // the height touched next.
    quadro(200);
    lista.rolar_para({});
    quadro();

    // The first sideways steps settle that this finger slides. The later drift of 30 downwards
    // then no longer scrolls the list.
    dedo(0, {100, 10}, true);
    arrastar_dedo({100, 10}, {120, 10}, 2);
    arrastar_dedo({120, 10}, {192, 40}, 4);
    EXPECT_EQ(d.valor(), 100);
    EXPECT_EQ(lista.lugar().y, 0);
    // The value follows the finger at once, but soltou waits until it is lifted.
    EXPECT_EQ(solto, -1);
    dedo(0, {192, 40}, false);
    EXPECT_EQ(solto, 100);
    dedo(0, {8, 10}, true);
    dedo(0, {8, 10}, false);
    EXPECT_EQ(d.valor(), 0) << "a tap puts it there";
}

// A bar that lies over the content's edge takes no room from it.
TEST_F(Mesa, ABarraPorCimaNaoEstreitaOConteudo) {
    auto& lista = tela.criar<Rolagem>();
    lista.por_lugar({0, 0, 200, 100});
    auto& dentro = lista.criar<Espaco>(400);
    quadro();
    // By default the bar stands beside the content and narrows it.
    EXPECT_LT(dentro.tamanho().x, 200);
    lista.barras_por_cima(true);
    quadro();
    EXPECT_EQ(dentro.tamanho().x, 200);
    // A press on the outermost pixels near the bottom moves the list without a drag, so the bar
    // still takes the pointer while lying over the content.
    mandar(Evento::do_botao({197, 90}, true));
    EXPECT_GT(lista.lugar().y, 100) << "and can be pulled";
}

// A list that scrolls sideways is as much higher as its bar needs, and only when there is one.
TEST_F(Mesa, ABarraDeitadaNaoCobreOConteudo) {
    auto& coluna = tela.criar<Coluna>();
    // The height is left at 0, so the column and its list take what the content and the bar need.
    coluna.por_lugar({0, 0, 200, 0});
    auto& lista = coluna.criar<Rolagem>(Rolagem::Sentido::Horizontal);
    // Espaco takes the height first: 30 high and 500 wide, in a list of 200.
    auto& fichas = lista.criar<Espaco>(30, 500);
    quadro();
    EXPECT_EQ(fichas.tamanho().y, 30);
    EXPECT_GT(lista.tamanho().y, 30);
    // At 150 the content fits, the bar goes away and so does the room kept for it.
    fichas.por_minimo({150, 30});
    quadro();
    EXPECT_EQ(lista.tamanho().y, 30);
}
