/*
 * Checks how containers share out room: rows, columns, flows, grids and controls tied to the
 * window. A test builds a small tree under tela, sets a size or a text, and runs quadro before it
 * reads anything, because sizes and positions are worked out in the frame and not when they are
 * set. The expected numbers are plain sums of minimums, gaps and margins. Most of the trees use
 * blocks of a known size, so that fonts matter just where text is the subject.
 */
#include "mesa.h"

using testing::ElementsAre;

namespace {

// A control with a minimum and a share of the spare room but no content, so its size comes from
// the layout alone.
struct Bloco : Controle {
    explicit Bloco(double w, double h, double cresce_x = 0, double cresce_y = 0) {
        por_minimo({w, h});
        crescer(cresce_x, cresce_y);
    }
};

// Reads the widths in the order of the children. It needs a frame to have run, and a child that is
// no Controle makes the cast throw.
std::vector<double> larguras(const Controle& c) {
    std::vector<double> saida;
    for (const auto& f : c.filhos()) saida.push_back(dynamic_cast<const Controle&>(*f).tamanho().x);
    return saida;
}

}  // namespace

struct Arranjos : Mesa {};

TEST_F(Arranjos, QuemCresceReparteORestoPelasFatias) {
    struct Caso {
        const char* nome;
        std::vector<std::pair<double, double>> filhos;  // minimum, share
        std::vector<double> esperado;
    };
    // The gap is 10 and the row 300 wide. Two equal shares split 290 into 145 each. With three, an
    // even split of 280 would give about 93, less than the first one's 200; so that one keeps 200
    // and the others halve the remaining 80. Shares of 1 and 2 give 96.67 and 193.33, rounded to
    // 97 and 193. Without enough room the minimums stand and the row overflows.
    const std::vector<Caso> casos{
        {"nobody grows", {{50, 0}, {70, 0}}, {50, 70}},
        {"one takes the rest", {{50, 0}, {70, 1}}, {50, 240}},
        {"equal shares give equal widths, whatever the text", {{30, 1}, {90, 1}}, {145, 145}},
        {"never less than the minimum", {{200, 1}, {10, 1}, {10, 1}}, {200, 40, 40}},
        {"shares count", {{0, 1}, {0, 2}}, {97, 193}},
        {"too little room", {{200, 1}, {200, 0}}, {200, 200}},
    };
    for (const Caso& caso : casos) {
        auto& linha = tela.criar<Linha>(10);
        for (const auto& [minimo, fatia] : caso.filhos) linha.criar<Bloco>(minimo, 20, fatia);
        linha.por_tamanho({300, 20});
        quadro();
        EXPECT_EQ(larguras(linha), caso.esperado) << caso.nome;
        // Takes the row out before the next case, so that the rows do not pile up in tela.
        linha.liberar();
    }
}

TEST_F(Arranjos, TextoQueQuebraPedeAAlturaDaLarguraQueTem) {
    auto& painel = tela.criar<Painel>(Fundo{.margem = 10});
    auto& coluna = painel.criar<Coluna>(5);
    auto& texto = coluna.criar<Rotulo>("Um texto comprido que precisa de várias linhas numa janela estreita.");
    texto.quebrar();
    auto& baixo = coluna.criar<Bloco>(10, 10);
    const double uma_linha = texto.letra().altura();

    // The width is given and the height left at 0, so the height has to come from the text once it
    // has been broken at that width.
    painel.por_tamanho({180, 0});
    quadro();
    EXPECT_GE(texto.bloco().linhas().size(), 3u);
    // One pixel of slack, because line heights need not be whole numbers.
    EXPECT_GE(texto.tamanho().y, uma_linha * 3 - 1);
    EXPECT_EQ(baixo.posicao.y, texto.tamanho().y + 5);
    // Margin, text, gap, block, margin.
    EXPECT_EQ(painel.tamanho().y, 10 + texto.tamanho().y + 5 + 10 + 10);

    // The same tree made wider must give the height back. The text's one line is rounded up to
    // whole pixels, and 35 is the two margins, the gap and the block.
    painel.por_tamanho({700, 0});
    quadro();
    EXPECT_EQ(texto.bloco().linhas().size(), 1u);
    EXPECT_EQ(painel.tamanho().y, std::ceil(uma_linha) + 35);
}

TEST_F(Arranjos, FluxoEGrade) {
    auto& fluxo = tela.criar<Fluxo>(10, 4);
    for (int i = 0; i < 5; ++i) fluxo.criar<Bloco>(40, 20);
    // Three blocks and two gaps take 140 of the 150, and a fourth would need 190. So there are two
    // rows, 20 + 4 + 20 = 44 high, and the fourth block starts at 24.
    fluxo.por_tamanho({150, 0});  // three in a row
    auto& grade = tela.criar<Grade>(2, 4);
    for (const double w : {30, 10, 20, 50, 5}) grade.criar<Bloco>(w, w);
    quadro();
    EXPECT_EQ(fluxo.tamanho().y, 44);
    EXPECT_EQ(dynamic_cast<Controle&>(*fluxo.filhos()[3]).posicao, Vec2(0, 24));
    // A column is as wide as its widest block: 30, 20 and 5 give 30, while 10 and 50 give 50. With
    // the gap of 4 that is 84. Rows go by their highest block in the same way.
    EXPECT_THAT(larguras(grade), ElementsAre(30, 50, 30, 50, 30));
    EXPECT_EQ(grade.tamanho(), Vec2(84, 30 + 50 + 5 + 8));
}

TEST_F(Arranjos, PresosSeguemAJanela) {
    auto& canto = tela.criar<Bloco>(100, 40);
    canto.prender({1, 0}, {-16, 16});
    auto& meio = tela.criar<Bloco>(100, 40);
    meio.prender({0.5, 0.5});
    auto& faixa = tela.criar<Bloco>(10, 10);
    // The four anchors are fractions of the window for left, top, right and bottom, and the
    // offsets are added to them. At 800 by 600 the strip runs from 20 to 780 and from 550 to 590,
    // whatever its minimum of 10.
    faixa.ancorar({0, 1, 1, 1}, {20, -50, -20, -10});
    quadro();
    EXPECT_EQ(na_tela(canto), Ret(684, 16, 100, 40));
    EXPECT_EQ(na_tela(faixa), Ret(20, 550, 760, 40));
    // Nothing is placed anew by hand: the resized window and one frame must be enough.
    palco.por_tamanho(1000, 500);
    quadro();
    EXPECT_EQ(na_tela(canto), Ret(884, 16, 100, 40));
    EXPECT_EQ(na_tela(meio), Ret(450, 230, 100, 40));
    EXPECT_EQ(na_tela(faixa), Ret(20, 450, 960, 40));
}

TEST_F(Arranjos, SoOQueMudouEArrumadoEUmaVezPorQuadro) {
    // Counts how often the column lays out its children, then lets it do so as usual.
    struct Contada : Coluna {
        int vezes = 0;
        void arrumar_filhos() override { ++vezes, Coluna::arrumar_filhos(); }
    };
    auto& tudo = tela.criar<Linha>();
    auto& esta = tudo.criar<Contada>();
    auto& outra = tudo.criar<Contada>();
    auto& texto = esta.criar<Rotulo>("um");
    outra.criar<Rotulo>("dois");
    quadro(3);
    EXPECT_EQ(esta.vezes, 1);
    const double antes = outra.posicao.x;
    // Four changes before one frame must cost one layout, and the second frame none. The other
    // column is pushed aside but keeps its size, so its own children are not laid out again.
    for (const char* t : {"três", "quatro", "uma palavra muito maior"}) texto.por_texto(t);
    texto.por_minimo({5, 5});
    quadro(2);
    EXPECT_EQ(esta.vezes, 2);
    EXPECT_EQ(outra.vezes, 1);
    EXPECT_GT(outra.posicao.x, antes);

    // Hidden things take no room, and come back into it.
    const double com = outra.posicao.x;
    esta.mostrar(false);
    quadro();
    EXPECT_EQ(outra.posicao.x, 0);
    esta.mostrar(true);
    quadro();
    EXPECT_EQ(outra.posicao.x, com);
}

// The font object stays the same and is pointed at another file. The label is not told, yet it
// must measure itself again and move its neighbour.
TEST_F(Arranjos, FonteTrocadaMudaTodosOsRotulos) {
    const auto fonte = Fonte::nova({.arquivo = "assets/fontes/Nunito.ttf", .peso = 600});
    auto& linha = tela.criar<Linha>();
    auto& rotulo = linha.criar<Rotulo>("Inventário", Letra{.fonte = fonte});
    auto& depois = linha.criar<Bloco>(10, 10);
    quadro();
    const double legivel = rotulo.tamanho().x;
    // Stops here if the text has no real width, since the ratio below would then prove nothing.
    ASSERT_GT(legivel, 40);
    fonte->apontar({.arquivo = "assets/fontes/Silkscreen-Regular.ttf"});
    quadro();
    EXPECT_GT(rotulo.tamanho().x, legivel * 1.1);
    EXPECT_EQ(depois.posicao.x, rotulo.tamanho().x);
    fonte->apontar({.arquivo = "assets/fontes/Nunito.ttf", .peso = 600});
    quadro();
    // Exactly equal: going back to the first file must leave no trace of the second in the
    // measures.
    EXPECT_EQ(rotulo.tamanho().x, legivel);
}
