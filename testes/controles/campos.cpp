/*
 * Drives text fields on a stage without a window by sending it keys, text and mouse events, then
 * reads back the text, the focus, the selection and the clipboard. The fixture clicks its one
 * field before a test body runs, so typing reaches that field at once. A node on the root collects
 * the key presses that get past it, which tells a key spent on writing from one left for the game.
 * The last test builds a stage of its own and counts pixels in a drawn frame.
 */
#include "mesa.h"

struct Campos : Mesa {
    struct Atalhos : No {
        std::vector<Tecla> teclas;
        void ao_evento(Evento& e) override {
            // Releases are left out: teclar sends a press and a release, so one key that gets
            // through adds one entry.
            if (e.tipo == Evento::Tipo::Tecla && e.baixo) teclas.push_back(e.tecla);
        }
    };
    // These three run in this order, after Mesa has built palco and tela; campo is created inside
    // coluna, so it has to come last.
    Atalhos& atalhos = palco.raiz().criar<Atalhos>();
    Coluna& coluna = tela.criar<Coluna>(4);
    Campo& campo = coluna.criar<Campo>("Nome");

    Campos() {
        coluna.por_tamanho({300, 0});
        clicar(campo);
    }
};

TEST_F(Campos, EscreverComAcentos) {
    ASSERT_TRUE(campo.focado());
    std::vector<std::string> ouvidos;
    campo.mudou.ligar([&](const std::string& t) { ouvidos.push_back(t); });
    for (const char* letra : {"J", "o", "ã", "o", "🐟"}) {
        teclar(Tecla::I);
        digitar(letra);
    }
    EXPECT_EQ(campo.texto(), "João🐟");
    EXPECT_EQ(ouvidos.size(), 5u);
    EXPECT_TRUE(atalhos.teclas.empty());  // "I" opens no bag while somebody writes

    // Apagar takes the whole fish. From the end of "João" two steps left stand before "ã", which
    // Delete removes: "Joo".
    teclar(Tecla::Apagar);
    teclar(Tecla::Esquerda), teclar(Tecla::Esquerda);
    teclar(Tecla::Delete);
    EXPECT_EQ(campo.texto(), "Joo");
    digitar("a\u0303");  // an accent that came by itself
    teclar(Tecla::Apagar);
    EXPECT_EQ(campo.texto(), "Joo");

    // The field spends Esc on giving up the focus, so the one key collected afterwards is the I.
    teclar(Tecla::Esc);
    EXPECT_FALSE(campo.focado());
    teclar(Tecla::I);
    EXPECT_EQ(atalhos.teclas.size(), 1u);
}

TEST_F(Campos, MaximoContaLetras) {
    // The limit counts letters: "ação" is four of them in six bytes.
    campo.por_maximo(4);
    digitar("açãozinho");
    EXPECT_EQ(campo.texto(), "ação");
    digitar("x");
    EXPECT_EQ(campo.texto(), "ação");
    teclar(Tecla::A, false, true, 'a');
    digitar("é");  // what is selected makes room
    EXPECT_EQ(campo.texto(), "é");
}

TEST_F(Campos, SelecionarCopiarColar) {
    digitar("uma duas\ntrês");  // one line only
    EXPECT_EQ(campo.texto(), "uma duas três");
    teclar(Tecla::Esquerda, true, true);
    EXPECT_EQ(campo.selecionado(), "três");
    // The cut leaves "uma duas " with its space at the end, and the paste at the start puts "três"
    // right before it.
    teclar(Tecla::X, false, true, 'x');
    teclar(Tecla::Inicio);
    teclar(Tecla::V, false, true, 'v');
    EXPECT_EQ(campo.texto(), "trêsuma duas ");

    campo.por_segredo(true);
    teclar(Tecla::A, false, true, 'a');
    teclar(Tecla::C, false, true, 'c');
    EXPECT_EQ(palco.area_de_transferencia(), "três");  // a secret is not copied
    // Dots have their own places: a click behind the last one goes to the end.
    mandar(Evento::do_botao(na_tela(campo).canto() + Vec2(290, 10), true));
    // The click also drops what Ctrl+A had marked; otherwise "!" would replace the whole text.
    mandar(Evento::do_botao(na_tela(campo).canto() + Vec2(290, 10), false));
    digitar("!");
    EXPECT_EQ(campo.texto(), "trêsuma duas !");
}

// Nobody would see the space that a line end leaves in a password.
TEST_F(Campos, OFimDeLinhaNaoVemJunto) {
    const std::pair<const char*, const char*> CASOS[] = {{"cavalo azul\n", "cavalo azul"},
                                                         {"\r\ncavalo azul\r\n\r\n", "cavalo azul"},
                                                         {"cavalo \n", "cavalo "},
                                                         {"cavalo\nazul", "cavalo azul"},
                                                         {"\n", ""}};
    // Line ends at either end vanish, one in the middle turns into a space, and a space that was
    // copied stays.
    for (const auto& [copiado, colado] : CASOS) {
        campo.por_texto("");
        palco.copiar(copiado);
        teclar(Tecla::V, false, true, 'v');
        EXPECT_EQ(campo.texto(), colado);
    }
    auto& longo = coluna.criar<CampoLongo>();
    clicar(longo);
    palco.copiar("primeira\n");
    teclar(Tecla::V, false, true, 'v');
    EXPECT_EQ(longo.texto(), "primeira\n");
}

TEST_F(Campos, EnviarPodeEsvaziarOCampo) {
    std::string enviado;
    campo.enviou.ligar([&](const std::string& t) {
        // The field is emptied before t is read, so this fails if t is a mere view of the field's
        // own text.
        campo.por_texto("");
        enviado = t;
    });
    digitar("olá a todos");
    teclar(Tecla::Enter);
    EXPECT_EQ(enviado, "olá a todos");
    EXPECT_EQ(campo.texto(), "");
    EXPECT_TRUE(campo.focado());
}

TEST_F(Campos, SoOsSignosDele) {
    campo.por_signos("0123456789");
    digitar("2.5ão0");
    EXPECT_EQ(campo.texto(), "250");
}

TEST_F(Campos, TabVaiAoProximo) {
    auto& senha = coluna.criar<Campo>("Senha");
    coluna.criar<Campo>("Escondido").mostrar(false);
    // Tab passes over the hidden field and, after the last visible one, goes round to the first;
    // with shift it goes round the other way.
    teclar(Tecla::Tab);
    EXPECT_TRUE(senha.focado());
    teclar(Tecla::Tab);
    EXPECT_TRUE(campo.focado());
    teclar(Tecla::Tab, true);
    EXPECT_TRUE(senha.focado());
}

TEST_F(Campos, VariasLinhas) {
    auto& longo = coluna.criar<CampoLongo>();
    clicar(longo);
    digitar("primeira");
    teclar(Tecla::Enter);
    digitar("segunda");
    teclar(Tecla::Cima), teclar(Tecla::Fim);
    digitar("!");
    EXPECT_EQ(longo.texto(), "primeira!\nsegunda");
    teclar(Tecla::Baixo), teclar(Tecla::Inicio);
    // At the start of the second line Apagar removes the line end itself, which joins the two
    // lines.
    teclar(Tecla::Apagar);
    EXPECT_EQ(longo.texto(), "primeira!segunda");
}

// What is marked shows, from whichever end it was marked.
TEST(CamposNaTela, ASelecaoApareceNosDoisSentidos) {
    // The 0 keeps a driver that the environment has already chosen. It has to be set before Palco
    // starts.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Palco palco({.largura = 200, .altura = 40, .sincronizar = false});
    auto& campo = palco.raiz().criar<Campo>();
    campo.camada = 1;
    campo.por_lugar({0, 0, 200, 0});
    campo.por_texto("Lia das Brumas");
    campo.focar();
    // Goes to one end, then with shift to the other, and counts the pixels with enough red along
    // one row of the drawn frame.
    const auto marcados = [&](Tecla de, Tecla ate) {
        palco.enviar(Evento::da_tecla(de, true));
        palco.enviar(Evento::da_tecla(ate, true, true));
        palco.quadro(0.02);
        const Imagem foto = palco.foto();
        int n = 0;
        for (int x = 0; x < foto.largura(); ++x) n += foto.ler(x, foto.altura() / 3).r > 60;
        return n;
    };
    const int para_a_frente = marcados(Tecla::Inicio, Tecla::Fim);
    EXPECT_GT(para_a_frente, 60);
    EXPECT_NEAR(marcados(Tecla::Fim, Tecla::Inicio), para_a_frente, 4);
}
