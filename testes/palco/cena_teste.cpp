// The tree of nodes: who lives, who is asked first, who slides along what.
#include <gmock/gmock.h>

#include "motor/arquivos/onda.h"
#include "motor/palco/audio.h"
#include "motor/palco/corpo.h"
#include "motor/palco/palco.h"
#include "motor/palco/sprite.h"
#include "motor/palco/transicao.h"

using testing::ElementsAre;

namespace {

// Runs a stage without a window on a clock turned by hand, and checks the order in which nodes are
// asked, enter, leave and move. Most tests build small node types that write into the shared
// diario, send events or frames, and compare the whole list, so a call too many fails as surely as
// a missing one. quadro is the one way time passes: it moves the clock and the stage by the same
// step. Events given to enviar are looked at after a frame has run.
struct Cena : testing::Test {
    int64_t agora = 0;
    Laco relogio{[this] { return Monotonico{agora}; }};
    Palco janela{{.largura = 200, .altura = 100, .janela = false}};
    No& raiz = janela.raiz();
    std::vector<std::string> diario;

    void quadro(double dt = 0.1) {
        // The clock counts whole milliseconds while the stage gets the step as it is: 0.0501 moves
        // the clock by 50. It goes first, so that the frame already sees the new time.
        agora += std::lround(dt * 1000);
        janela.quadro(dt);
    }
};

// Writes down everything that reaches it, and takes what it is told to take.
struct Ouvinte : Visual {
    Ouvinte(std::vector<std::string>& d, std::string n, std::string p = "") : diario(&d), pega(std::move(p)) {
        nome = std::move(n);
    }
    // Points to the one list of the fixture, so the order between different nodes can be read from
    // it.
    std::vector<std::string>* diario;
    std::string pega;
    // Gives it a surface of 50 by 50; a click at (10, 10) lands on it while it stands at the
    // origin.
    std::optional<Ret> moldura() const override { return Ret(0, 0, 50, 50); }

    void anotar(const char* estagio, Evento& e) {
        // Written down before it is taken, so the node that takes the event is the last one in the
        // list.
        diario->push_back(nome + " " + estagio);
        if (pega == estagio) e.consumir();
    }
    void ao_evento_cru(Evento& e) override { anotar("cru", e); }
    void ao_ponteiro(Evento& e) override { anotar("ponteiro", e); }
    void ao_tecla(Evento& e) override { anotar("tecla", e); }
    void ao_evento(Evento& e) override { anotar("evento", e); }
};

}  // namespace

TEST_F(Cena, UmEventoPassaOsEstagiosAteQueAlguemOUse) {
    const Evento clique = Evento::do_botao({10, 10}, true), tecla = Evento::da_tecla(Tecla::F, true);
    // Each stage goes from child to parent before the next begins. A key has no place on the
    // screen, so its second stage goes to the focused node: "pai tecla" comes and "filho tecla"
    // does not.
    const struct {
        const char* caso;
        Evento evento;
        std::string pai_pega, filho_pega;
        std::vector<std::string> esperado;
    } casos[] = {
        {"nobody takes the click",
         clique,
         "",
         "",
         {"filho cru", "pai cru", "filho ponteiro", "pai ponteiro", "filho evento", "pai evento"}},
        {"a layer over all input", clique, "", "cru", {"filho cru"}},
        {"the thing under the pointer", clique, "", "ponteiro", {"filho cru", "pai cru", "filho ponteiro"}},
        {"what it lets pass reaches its parent",
         clique,
         "ponteiro",
         "",
         {"filho cru", "pai cru", "filho ponteiro", "pai ponteiro"}},
        {"a key nobody takes",
         tecla,
         "",
         "",
         {"filho cru", "pai cru", "pai tecla", "filho evento", "pai evento"}},
        {"the focus keeps what it uses from the shortcuts",
         tecla,
         "tecla",
         "",
         {"filho cru", "pai cru", "pai tecla"}},
    };
    for (const auto& c : casos) {
        auto& pai = raiz.criar<Ouvinte>(diario, "pai", c.pai_pega);
        auto& filho = pai.criar<Ouvinte>(diario, "filho", c.filho_pega);
        // With Passa the child lets the pointer go on to its parent; without that "pai ponteiro"
        // would be missing.
        pai.ponteiro = filho.ponteiro = Visual::Ponteiro::Passa;
        janela.focar(&pai);
        // Drops what the previous case left behind, including its closing release.
        diario.clear();
        janela.enviar(c.evento);
        quadro();
        EXPECT_EQ(diario, c.esperado) << c.caso;
        pai.liberar();
        // The press has to be ended before the next case, or its pointer would still be held.
        janela.enviar(Evento::do_botao({10, 10}, false));
        quadro();
    }
}

TEST_F(Cena, OQueFoiApertadoSeguraOPonteiroAteSoltar) {
    auto& botao = raiz.criar<Ouvinte>(diario, "botao");
    auto& outro = raiz.criar<Ouvinte>(diario, "outro");
    // The two lie apart: x 0 to 50 and 100 to 150. The move to 110 is over outro, yet it goes to
    // botao, which was pressed; after the release the move to 111 reaches outro.
    outro.posicao = {100, 0};
    botao.ponteiro = outro.ponteiro = Visual::Ponteiro::Para;
    janela.enviar(Evento::do_botao({10, 10}, true));
    janela.enviar(Evento::do_movimento({110, 10}));
    janela.enviar(Evento::do_botao({110, 10}, false));
    janela.enviar(Evento::do_movimento({111, 10}));
    quadro();
    std::erase_if(diario, [](const std::string& s) { return !s.ends_with("ponteiro"); });
    EXPECT_THAT(diario, ElementsAre("botao ponteiro", "botao ponteiro", "botao ponteiro", "outro ponteiro"));
}

TEST_F(Cena, OPrimeiroDedoTambemEMouseECadaDedoSeguraOQueTocou) {
    struct Toques : Ouvinte {
        using Ouvinte::Ouvinte;
        // Tells a touch from the mouse event made out of it. Finger 0 produces both, finger 1 just
        // the touch.
        void ao_ponteiro(Evento& e) override {
            diario->push_back(nome + (e.tipo == Evento::Tipo::Botao   ? " mouse"
                                      : e.tipo == Evento::Tipo::Toque ? " dedo" + std::to_string(e.dedo)
                                                                      : " outro"));
        }
    };
    auto& esquerda = raiz.criar<Toques>(diario, "e");
    auto& direita = raiz.criar<Toques>(diario, "d");
    direita.posicao = {100, 0};
    esquerda.ponteiro = direita.ponteiro = Visual::Ponteiro::Para;
    janela.enviar(Evento::do_toque(0, {10, 10}, true));
    janela.enviar(Evento::do_toque(1, {110, 10}, true));
    // Finger 1 lets go over the left one, but d was the one it touched, so d hears of it.
    janela.enviar(Evento::do_toque(1, {10, 10}, false));
    janela.enviar(Evento::do_toque(0, {10, 10}, false));
    quadro();
    // Entries of the last stage, "evento", are left in on purpose of the comparison: that none
    // turns up shows that Para ends the way of a press there.
    std::erase_if(diario, [](const std::string& s) { return s.ends_with("outro") || s.ends_with("cru"); });
    EXPECT_THAT(diario, ElementsAre("e dedo0", "e mouse", "d dedo1", "d dedo1", "e dedo0", "e mouse"));
}

TEST_F(Cena, DoisDedosQueSeAfastamSaoUmaPinca) {
    struct Mapa : No {
        double zoom = 1;
        Vec2 meio;
        void ao_evento(Evento& e) override {
            if (e.tipo == Evento::Tipo::Pinca) zoom *= e.fator, meio = e.pos;
        }
    };
    auto& mapa = raiz.criar<Mapa>();
    janela.enviar(Evento::do_toque(0, {50, 50}, true));
    // A single finger that moves is no pinch, and it sets the start: with the second one at 100
    // the fingers are 40 apart.
    janela.enviar(Evento::do_arrasto(0, {60, 50}, {10, 0}));
    janela.enviar(Evento::do_toque(1, {100, 50}, true));
    quadro();
    EXPECT_EQ(mapa.zoom, 1) << "one finger alone, and one that only came";
    janela.enviar(Evento::do_arrasto(1, {120, 50}, {20, 0}));
    // The distance goes from 40 to 60 and then to 100. The factors 1.5 and 100 / 60 multiply to
    // 2.5, and the middle lies at (20 + 120) / 2 = 70.
    janela.enviar(Evento::do_arrasto(0, {20, 50}, {-40, 0}));
    quadro();
    EXPECT_NEAR(mapa.zoom, 2.5, 1e-9);
    EXPECT_EQ(mapa.meio, Vec2(70, 50));
    janela.enviar(Evento::do_toque(1, {120, 50}, false));
    // With one finger left, its movement must not change the zoom any more.
    janela.enviar(Evento::do_arrasto(0, {40, 50}, {20, 0}));
    quadro();
    EXPECT_NEAR(mapa.zoom, 2.5, 1e-9);
}

TEST_F(Cena, UmBotaoPodeFecharAPropriaJanelaEnquantoEApertado) {
    struct Fecha : Visual {
        // Long enough to lie outside the string object itself in the usual libraries, so reading
        // it after the node's destruction would go to memory given back.
        std::string depois = "still readable after its window has gone";
        std::string* lido;
        explicit Fecha(std::string* l) : lido(l) { ponteiro = Ponteiro::Para; }
        std::optional<Ret> moldura() const override { return Ret(0, 0, 50, 50); }
        void ao_ponteiro(Evento&) override {
            // The parent goes first, and this node with it, yet palco() and its own field are used
            // afterwards. That holds as long as a freed node lives until its handler has returned.
            pai()->liberar();
            palco().raiz().criar<Visual>().nome = "nova janela";
            *lido = depois;
        }
    };
    std::string lido;
    auto& janelinha = raiz.criar<Visual>();
    const Ref<Visual> ref = janelinha;
    const Ref<Fecha> botao = janelinha.criar<Fecha>(&lido);
    janela.enviar(Evento::do_botao({10, 10}, true));
    // The release comes when the pressed button has already been freed, and must not find it.
    janela.enviar(Evento::do_botao({10, 10}, false));
    quadro();
    EXPECT_EQ(lido, "still readable after its window has gone");
    EXPECT_FALSE(ref);
    EXPECT_FALSE(botao);
    EXPECT_TRUE(raiz.achar("nova janela"));
    // A second call of the handler would have made a second window.
    EXPECT_EQ(raiz.filhos().size(), 1u);
}

TEST_F(Cena, TarefasETemporizadoresAcabamComONo) {
    struct Dono : No {
        int voltas = 0;
        // Lies outside the node, so it can still be read when the node has gone.
        int* fora;
        explicit Dono(int* f) : fora(f) {}
        // Has no end of its own: it stops because the node that started it goes. Waking once more
        // after that, it would count in a field that no longer exists.
        Tarefa<void> contar() {
            for (;;) {
                co_await espera(0.05);
                ++voltas, ++*fora;
            }
        }
        void ao_entrar() override {
            iniciar(contar());
            cada(0.05, [this] { ++*fora; });
        }
    };
    int contado = 0;
    auto& dono = raiz.criar<Dono>(&contado);
    quadro();
    const int antes = contado;
    EXPECT_GT(antes, 0);
    dono.liberar();
    // Half a second, in which both counters would have gone on many times at 0.05 s each.
    for (int i = 0; i < 5; ++i) quadro();
    EXPECT_EQ(contado, antes);
}

TEST_F(Cena, QuadrosVaoPelaPrioridadeDepoisPelaArvoreEAguentamMudancas) {
    struct Passo : No {
        std::vector<std::string>* diario;
        std::function<void()> faz;
        Passo(std::vector<std::string>& d, std::string n, std::function<void()> f = {})
            : diario(&d), faz(std::move(f)) {
            nome = std::move(n);
        }
        void ao_quadro(double) override {
            diario->push_back(nome);
            if (faz) faz();
        }
    };
    auto& a = raiz.criar<Passo>(diario, "a");
    a.criar<Passo>(diario, "a1");
    Passo* morto = nullptr;
    raiz.criar<Passo>(diario, "b", [&] {
        // Emptied before the removal, so that the next frame does not remove it again. This
        // happens in b's turn, before that of the node removed, which therefore must not appear.
        if (morto) std::exchange(morto, nullptr)->retirar();  // destroyed on the spot
    });
    morto = &raiz.criar<Passo>(diario, "morto");
    raiz.criar<Passo>(diario, "c", [&] {
        // The new node waits for the next frame to get its first turn. In the second frame there
        // are five children, so another one is made, and it too is not yet in the list: "novo"
        // stands there once.
        if (raiz.filhos().size() < 6) raiz.criar<Passo>(diario, "novo");
    });
    // Made last but run first, since the priority counts before the place in the tree.
    raiz.criar<Passo>(diario, "primeiro").por_prioridade(-10);
    quadro();
    EXPECT_THAT(diario, ElementsAre("primeiro", "a", "a1", "b", "c"));
    // Switching a off silences a1 below it as well.
    a.ligar(false);
    diario.clear();
    quadro();
    EXPECT_THAT(diario, ElementsAre("primeiro", "b", "c", "novo"));
}

TEST_F(Cena, UmNoMontadoForaEntraUmaVezEAntesDosFilhos) {
    struct Entra : No {
        std::vector<std::string>* diario;
        Entra(std::vector<std::string>& d, std::string n) : diario(&d) { nome = std::move(n); }
        void ao_entrar() override {
            diario->push_back("+" + nome);
            // Made while the parent enters, and it enters before "filho", which was there earlier:
            // the parent's own call is finished before the others have their turn.
            if (nome == "pai") criar<Entra>(*diario, "feito ao entrar");
        }
        void ao_sair() override { diario->push_back("-" + nome); }
    };
    auto pai = std::make_unique<Entra>(diario, "pai");
    pai->criar<Entra>(diario, "filho");
    // Outside the tree nothing enters, not even a child that already has its parent.
    EXPECT_TRUE(diario.empty());
    auto& p = raiz.juntar(std::move(pai));
    auto& outro = raiz.criar<No>();
    // The move counts as leaving but not as entering anew. So the list has one round of "+" and
    // two of "-", and "feito ao entrar" is not made a second time.
    p.mudar_de_pai(outro);
    outro.liberar();
    EXPECT_THAT(diario, ElementsAre("+pai", "+feito ao entrar", "+filho", "-filho", "-feito ao entrar",
                                    "-pai", "-filho", "-feito ao entrar", "-pai"));
}

TEST_F(Cena, TransicoesChegamExatamenteEVaoEmOrdem) {
    auto& v = raiz.criar<Visual>();
    bool acabou = false;
    // The opacity runs beside the position; the scale waits for the longer of the two. That puts
    // it between 0.4 and 0.6 s, and the call after it.
    transicao(v)
        .ate(v.posicao, {10, 0}, 0.2)
        .junto()
        .ate(v.opacidade, 0.5, 0.4)
        .ate(v.escala, {2, 2}, 0.2, curva::volta_sai)
        .chamar([&] { acabou = true; });
    quadro(0);
    // Half of 0.2 s has gone, so x is 5 of 10, and the scale has not begun.
    quadro(0.1), quadro(0);
    EXPECT_NEAR(v.posicao.x, 5, 1e-9);
    EXPECT_EQ(v.escala, Vec2(1, 1));
    for (int i = 0; i < 4; ++i) quadro(0.1);
    quadro(0);
    // Compared without tolerance: the end value itself is set, not just nearly reached.
    EXPECT_EQ(v.posicao, Vec2(10, 0));
    EXPECT_EQ(v.opacidade, 0.5);
    // At 0.5 s the scale is halfway through its time and already past its goal.
    EXPECT_GT(v.escala.x, 2) << "shoots beyond the end on its way";
    EXPECT_FALSE(acabou);
    for (int i = 0; i < 3; ++i) quadro(0.1);
    EXPECT_EQ(v.escala, Vec2(2, 2));
    EXPECT_TRUE(acabou);
}

TEST_F(Cena, AnimacoesContamQuadrosEAvisamOFim) {
    const Textura t = nova_textura(Imagem(4, 1));
    // "anda" has four pictures and goes round, "golpe" has three and stops, both at 10 a second.
    const auto quadros = std::make_shared<const Quadros>(Quadros{
        {"anda", {cortar_folha(t, 1, 1, 4), 10, true}}, {"golpe", {cortar_folha(t, 1, 1, 3), 10, false}}});
    auto& s = raiz.criar<SpriteAnimado>(quadros);
    int fins = 0;
    s.terminou.ligar([&] { ++fins; });
    ASSERT_TRUE(s.tocar("anda", 2));
    // An unknown name is refused and leaves "anda" running, as the steps below show.
    EXPECT_FALSE(s.tocar("dança"));
    for (const int esperado : {3, 0, 1}) {
        // A little more than the 0.1 s of one picture, so that rounding cannot hold it back. From
        // picture 2 it goes to 3, round to 0, and on to 1.
        quadro(0.1001);
        EXPECT_EQ(s.quadro(), esperado);
    }
    s.tocar("golpe");
    s.velocidade = 2;
    // At double speed a picture lasts 0.05 s.
    quadro(0.0501);
    EXPECT_EQ(s.quadro(), 1);
    quadro(0.2);
    EXPECT_EQ(s.quadro(), 2) << "the last picture stays";
    EXPECT_FALSE(s.tocando());
    quadro(0.2);
    // One end, from "golpe"; neither the round of "anda" nor the frame after the end adds to it.
    EXPECT_EQ(fins, 1);
}

TEST_F(Cena, UmCorpoDeslizaAoLongoDosMuros) {
    // Two pieces of floor with their top at 100 meet at x = 64, and a wall stands from x = 128 to
    // 160, down to 132.
    auto& muro =
        raiz.criar<Muro>(std::vector{Ret(0, 100, 64, 32), Ret(64, 100, 64, 32), Ret(128, 0, 32, 132)});
    auto& c = raiz.criar<Corpo>();
    // Lies around the position, 5 to each side: on the floor the body stands at 95, against the
    // wall at 123.
    c.caixa = {-5, -5, 10, 10};
    // Where one direction is barred, the other goes on: from (50, 95) by (30, 8) the 8 is lost and
    // the 30 is kept, across the seam. The leap of 400 would end beyond the floor, so the whole
    // way must be tested and not just its end.
    const struct {
        const char* caso;
        Vec2 de, passo, ate;
        bool bate;
    } casos[] = {
        {"nothing in the way", {50, 50}, {10, 10}, {60, 60}, false},
        {"along the floor, over the seam of two walls", {50, 95}, {30, 8}, {80, 95}, true},
        {"into the corner", {110, 90}, {40, 40}, {123, 95}, true},
        {"a leap does not go through", {50, 50}, {0, 400}, {50, 95}, true},
        {"away from a wall that it touches", {123, 50}, {-10, 0}, {113, 50}, false},
        {"past the end of a wall", {165, 140}, {-60, 0}, {105, 140}, false},
    };
    for (const auto& x : casos) {
        c.posicao = x.de;
        EXPECT_EQ(c.mover(x.passo), x.bate) << x.caso;
        EXPECT_LT(c.posicao.distancia(x.ate), 1e-3) << x.caso << ": " << c.posicao.x << ", " << c.posicao.y;
    }
    // The box is 9 deep in the floor: up is 9 away, down would be 33. A step of zero is enough to
    // be pushed out.
    c.posicao = {30, 104};
    c.mover({});
    EXPECT_EQ(c.posicao, Vec2(30, 95)) << "out by the nearest side";
    c.posicao = {62, 116};
    c.mover({});
    EXPECT_FALSE(Muro::bloqueia(c.caixa.movido(c.posicao))) << "out of the middle of a solid block";

    muro.ligar(false);
    c.posicao = {50, 50};
    EXPECT_FALSE(c.mover({0, 60})) << "walls that are switched off";
}

TEST_F(Cena, SemAparelhoUmSomDuraOMesmoEAvisaOFim) {
    // Has to be set before the first sound is played: it tells OpenAL Soft to use no device, so
    // the test needs no sound card.
    setenv("ALSOFT_DRIVERS", "none", 1);
    auto& voz = raiz.criar<Voz>("Efeitos");
    int fins = 0;
    voz.terminou.ligar([&] { ++fins; });
    // 300 samples at 1000 a second last 0.3 s. At double pitch that is 0.15 s: still playing after
    // 0.1 s, over after 0.2 s.
    voz.tocar(nova_gravacao(Onda{.taxa = 1000, .canais = 1, .amostras = std::vector<float>(300)}));
    voz.tom = 2;
    quadro(0.1);
    EXPECT_TRUE(voz.tocando());
    quadro(0.1);
    EXPECT_EQ(fins, 1);
    voz.tocar(nova_gravacao(Onda{.taxa = 1000, .canais = 1, .amostras = std::vector<float>(300)}), true);
    // Far longer than one pass of the sound, so it must have begun again several times without
    // reporting an end.
    for (int i = 0; i < 9; ++i) quadro(0.1);
    EXPECT_TRUE(voz.tocando()) << "a loop goes on";
    voz.parar();
    quadro(0.1);
    EXPECT_EQ(fins, 1) << "stopped is not ended";
}
