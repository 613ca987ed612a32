// What is drawn, read back point by point from a window that nobody sees.
#include <SDL.h>
#include <gmock/gmock.h>

#include "ferramentas/arte_mundo/arte/cores.h"
#include "motor/arquivos/arquivos.h"
#include "motor/palco/controles/fundo.h"
#include "motor/palco/mosaico.h"
#include "motor/palco/palco.h"
#include "motor/palco/pintor.h"
#include "motor/palco/robo.h"
#include "motor/palco/sprite.h"
#include "motor/palco/vista.h"

namespace {

// NADA is opaque black, the colour the tests read wherever nothing has been drawn.
constexpr Cor8 VERMELHO{255, 0, 0, 255}, VERDE{0, 255, 0, 255}, AZUL{0, 0, 255, 255}, NADA{0, 0, 0, 255};

std::string nome(Cor8 c) {
    return std::to_string(c.r) + "," + std::to_string(c.g) + "," + std::to_string(c.b);
}
// Each channel may be off by 2, so an expected 128 accepts 126 to 130. Alpha is not compared. The
// listener prints the colour that was read, since a failure would otherwise show only the expected
// one.
MATCHER_P(Parece, cor, "looks like " + nome(cor)) {
    *result_listener << nome(arg);
    return std::abs(arg.r - cor.r) <= 2 && std::abs(arg.g - cor.g) <= 2 && std::abs(arg.b - cor.b) <= 2;
}

struct Bloco : Visual {
    explicit Bloco(Cor c, Ret r = {0, 0, 10, 10}) : cor(c), onde(r) {}
    Cor cor;
    Ret onde;
    void desenhar(Pintor& p) override { p.ret(onde, cor); }
};

// The function runs again on each call of desenhar. Many tests let it capture their locals by
// reference, so the node must not be drawn after the test body has ended.
struct Pintura : Visual {
    explicit Pintura(std::function<void(Pintor&)> f) : faz(std::move(f)) {}
    std::function<void(Pintor&)> faz;
    void desenhar(Pintor& p) override { faz(p); }
};

// One window serves the whole suite, because SetUpTestSuite runs once before the first fixture is
// built. That order also lets raiz bind to a living window in each new fixture. Whatever a test
// changes in the window stays for the next one unless TearDown puts it back.
struct Tela : testing::Test {
    static std::unique_ptr<Palco> janela;
    static void SetUpTestSuite() {
        // SDL chooses its video driver when video is initialised, so the variable has to be set
        // before the Palco is made.
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        janela = std::make_unique<Palco>(
            Palco::Opcoes{.titulo = "teste", .largura = 100, .altura = 60, .sincronizar = false});
    }
    static void TearDownTestSuite() { janela = nullptr; }
    No& raiz = janela->raiz();
    Imagem imagem;

    // The locals of the test body are already gone here. The nodes must be released before the
    // frame runs, or a Pintura would draw through references to dead variables. The scale goes
    // back to 1 for the next test.
    void TearDown() override {
        raiz.liberar_filhos();
        janela->por_escala(1);
        janela->quadro(0.1);
    }
    // Takes x and y in pixels of the photo, not in interface points. The first call runs a frame
    // and keeps its photo, and later calls read that same photo. A test that changes the scene
    // after reading must empty imagem first, or it goes on seeing the old picture.
    Cor8 em(int x, int y) {
        if (imagem.vazia()) {
            janela->quadro(0.1);
            imagem = janela->foto();
        }
        return imagem.ler(x, y);
    }
};
std::unique_ptr<Palco> Tela::janela;

}  // namespace

// The red block is created first but has ordem 5, so it covers its later green sibling at (2, 2).
// The blue one starts at x = 5 and wins at (7, 2) by its parent's camada, although that parent's
// ordem is -100.
TEST_F(Tela, CamadaVenceOrdemEOrdemVenceAArvore) {
    auto& mundo = raiz.criar<Visual>();
    auto& alto = mundo.criar<Bloco>("#f00");
    alto.ordem = 5;
    mundo.criar<Bloco>("#0f0");
    auto& hud = raiz.criar<Visual>();
    hud.camada = 60;
    hud.ordem = -100;
    hud.criar<Bloco>("#00f", Ret(5, 0, 10, 10));
    EXPECT_THAT(em(2, 2), Parece(VERMELHO));
    EXPECT_THAT(em(7, 2), Parece(AZUL));
}

// Both blocks hang 20 above their position: the red one fills y 10 to 30, the green one 5 to 25.
// At y = 20 they overlap, and the red line at 30 lies below the green one at 25, so red covers
// green.
TEST_F(Tela, QuemEstaMaisAbaixoCobreSalvoSeALinhaDizOutraCoisa) {
    auto& objetos = raiz.criar<Visual>();
    objetos.ordenar_filhos = true;
    auto& frente = objetos.criar<Bloco>("#f00", Ret(0, -20, 10, 20));
    frente.posicao = {0, 30};
    auto& fundo = objetos.criar<Bloco>("#0f0", Ret(0, -20, 10, 20));
    fundo.posicao = {0, 25};
    EXPECT_THAT(em(5, 20), Parece(VERMELHO));
    // Moves the green sorting line from 25 to 525 without moving the block. At y = 28 there is
    // still only red, which proves that the picture stayed where it was.
    fundo.adianta = 500;
    imagem = {};
    EXPECT_THAT(em(5, 20), Parece(VERDE)) << "its picture has not moved, only its line";
    EXPECT_THAT(em(5, 28), Parece(VERMELHO));
}

// The block is a grandchild of the node that carries tint, opacity and clip, with a plain Visual
// in between, so all three have to pass down through the whole branch.
TEST_F(Tela, TintaOpacidadeERecorteValemParaORamoTodo) {
    struct Corta : Visual {
        std::optional<Ret> recorte() const override { return Ret(0, 0, 20, 20); }
    };
    auto& ramo = raiz.criar<Corta>();
    ramo.tinta = Cor(2, 1, 1);
    ramo.opacidade = 0.5;
    auto& neto = ramo.criar<Visual>().criar<Bloco>(Cor(0.25, 0.5, 0), Ret(0, 0, 40, 40));
    neto.rotacao = 0.001;  // the way for shapes that are not upright
    // The tint makes 0.25 · 2 = 0.5 of red and 0.5 · 1 = 0.5 of green. Half opacity over black
    // leaves 0.25 of each, and 0.25 · 255 is about 64.
    EXPECT_THAT(em(10, 10), Parece(Cor8{64, 64, 0, 255}));
    EXPECT_THAT(em(25, 10), Parece(NADA));
    EXPECT_THAT(em(10, 25), Parece(NADA));
}

TEST_F(Tela, ImagensAparecemNitidasCortadasEspelhadasEComoLuz) {
    Imagem quatro(2, 2);
    quatro.em(0, 0) = VERMELHO, quatro.em(1, 0) = VERDE, quatro.em(0, 1) = AZUL,
                 quatro.em(1, 1) = {255, 255, 255, 128};
    const Textura t = nova_textura(quatro);
    raiz.criar<Pintura>([t](Pintor& p) {
        // Each of the four pixels becomes a square of 10. Red at x = 9 and pure green at x = 10
        // show that enlarging does not blend neighbours. The white one has alpha 128 and so gives
        // 128 grey over black.
        p.imagem(t, Ret(0, 0, 20, 20));
        p.imagem(t, Ret(20, 0, 20, 20), {.espelhar_x = true});
        // Only the green pixel is cut out and enlarged twentyfold. Its outermost columns, x = 40
        // and x = 59, must not take in anything from the red beside it.
        p.imagem(t.regiao({1, 0, 1, 1}), Ret(40, 0, 20, 20));
        p.ret({60, 0, 20, 20}, "#00f");
        // The additive mode lasts as long as g lives, here to the end of the function. The guard
        // needs a name, since an unnamed one would be destroyed at once. Red added to the blue
        // below gives (255, 0, 255).
        const auto g = p.aditivo();
        p.ret({60, 0, 20, 20}, "#f00");
    });
    EXPECT_THAT(em(9, 9), Parece(VERMELHO));
    EXPECT_THAT(em(10, 9), Parece(VERDE));
    EXPECT_THAT(em(15, 15), Parece(Cor8{128, 128, 128, 255}));
    EXPECT_THAT(em(25, 5), Parece(VERDE));
    EXPECT_THAT(em(40, 10), Parece(VERDE));
    EXPECT_THAT(em(59, 10), Parece(VERDE)) << "nothing of its neighbours";
    EXPECT_THAT(em(70, 10), Parece(Cor8{255, 0, 255, 255}));
}

TEST_F(Tela, MateriaisColoremOQueEDesenhadoComEles) {
    // The table is 32 blocks of 32 columns side by side. The block number becomes the red of the
    // answer, the column within the block its blue, and the row its green. Pure red looks up
    // column 31 of block 0, which holds (0, 0, 255), hence the blue expected at (70, 10).
    Imagem lut(1024, 32);
    for (int i = 0; i < 1024; ++i)
        for (int g = 0; g < 32; ++g)
            lut.em(i, g) = {static_cast<uint8_t>(i / 32 * 255 / 31), static_cast<uint8_t>(g * 255 / 31),
                            static_cast<uint8_t>(i % 32 * 255 / 31), 255};
    const Textura tabela = nova_textura(lut, Feitio::Dados),
                  amarelo = nova_textura(Imagem(20, 20, {255, 255, 0, 255}));
    // Each pair of braces ends the life of its guard, so that one material does not reach into the
    // next drawing.
    raiz.criar<Pintura>([=](Pintor& p) {
        {
            const auto g = p.com(Material::cinza(1));
            p.ret({0, 0, 20, 20}, "#0f0");
        }
        {
            const auto g = p.com(Material("corte").por("corte", 10));
            p.ret({20, 0, 20, 20}, "#0f0");
        }
        {
            const auto g = p.com(Material("circulo"));
            p.imagem(amarelo, {40, 0});
        }
        // The red has to be drawn first and without a material: the colour table works on what
        // already lies under its rectangle, not on the colour given to that rectangle.
        p.ret({60, 0, 20, 20}, "#f00");
        const auto g = p.com(Material("tabela_de_cores").por("lut", tabela));  // red and blue change places
        p.ret({60, 0, 20, 20}, {});
    });
    // 182 is 0.7152 · 255, the weight of green in Rec. 709 luminance.
    EXPECT_THAT(em(10, 10), Parece(Cor8{182, 182, 182, 255}));
    EXPECT_THAT(em(30, 5), Parece(VERDE));
    EXPECT_THAT(em(30, 15), Parece(NADA));
    EXPECT_THAT(em(50, 10), Parece(Cor8{255, 255, 0, 255}));
    // The circle has its centre at (50, 10) and a radius of 10. This point is 9 away on both axes,
    // about 12.7 in all, and so falls outside.
    EXPECT_THAT(em(41, 1), Parece(NADA));
    EXPECT_THAT(em(70, 10), Parece(AZUL));
}

// The workshop marks what burns by its colour, and the film of night knows the marks.
TEST_F(Tela, DeNoiteSoBrilhaOQueQueima) {
    const Textura luz = nova_textura(Imagem(4, 4, {255, 255, 255, 255}), Feitio::Dados);
    // Five fire colours stand side by side, ten columns each. The upper ten rows carry the colour
    // as acesa returns it, the lower ten the plain one, so both halves lie under the same night. A
    // sixth colour in FOGO would need a wider picture.
    Imagem cores(50, 20);
    for (int x = 0; x < 50; ++x)
        for (int y = 0; y < 20; ++y) {
            const arte::Cor c = arte::FOGO[static_cast<size_t>(x / 10)];
            cores.em(x, y) = arte::cor8(y < 10 ? arte::acesa(c) : c);
        }
    const Textura fogo = nova_textura(cores);
    raiz.criar<Pintura>([=](Pintor& p) {
        p.imagem(fogo, {0, 0});
        const auto g = p.com(Material("noite").por("cor_noite", Cor(0, 0, 0, 0.62)).por("luz", luz));
        p.ret({0, 0, 60, 20}, BRANCO);
    });
    for (size_t i = 0; i < arte::FOGO.size(); ++i) {
        const int x = 10 * static_cast<int>(i) + 5;
        const Cor8 pintada = arte::cor8(arte::FOGO[i]);
        // The marked half is compared with the plain colour, so mark and night together may shift
        // a channel by no more than 2. The plain half must lose over two fifths of its red.
        EXPECT_THAT(em(x, 5), Parece(pintada)) << i;
        EXPECT_LT(em(x, 15).r, pintada.r * 0.6) << i;
    }
}

TEST_F(Tela, OPacoteDaPngJpgESvg) {
    const std::string pasta = testing::TempDir() + "imagens";
    gravar_imagem(Imagem(10, 10, {0, 255, 0, 128}), pasta + "/meia.png");
    gravar_imagem(Imagem(10, 10, VERMELHO), pasta + "/cheia.jpg");
    const std::string svg =
        R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 10 5"><rect width="5" height="5" fill="blue"/></svg>)";
    gravar_arquivo(pasta + "/metade.svg", svg);
    // The first 60 characters end long before the closing tag. The broken PNG below begins like a
    // real one but has only text after that.
    gravar_arquivo(pasta + "/estragada.svg", svg.substr(0, 60));
    gravar_arquivo(pasta + "/estragada.png", "\x89PNG e mais nada");
    // The package is shared by the whole process, so its layers are kept here and put back at the
    // end of the test.
    const auto antes = pacote().camadas();
    ASSERT_TRUE(pacote().montar_pasta(pasta));
    raiz.criar<Pintura>([](Pintor& p) {
        p.imagem(textura("meia.png"), {0, 0});
        p.imagem(textura("cheia.jpg"), {10, 0});
        // Asked for at height 10, the 10 by 5 drawing becomes 20 by 10. Its blue left half then
        // fills x 20 to 30, which is why (28, 9) is blue and (32, 5) is empty.
        p.imagem(textura_svg("metade.svg", 10), {20, 0});
    });
    EXPECT_THAT(em(5, 5), Parece(Cor8{0, 128, 0, 255}));
    EXPECT_THAT(em(15, 5), Parece(VERMELHO));
    EXPECT_THAT(em(28, 9), Parece(AZUL));
    EXPECT_THAT(em(32, 5), Parece(NADA));
    EXPECT_EQ(textura("metade.svg").tamanho(), Vec2(10, 5)) << "at its own size unless asked otherwise";
    // A damaged or missing picture gives a texture that tests false; it does not throw.
    for (const char* ruim : {"estragada.svg", "estragada.png", "nenhuma.png"})
        EXPECT_FALSE(textura(ruim)) << ruim;
    pacote().por_camadas(antes);
}

// The player may choose 85 % or 125 %: frames stay as thick on all sides, and what is clipped ends where its
// box does.
TEST_F(Tela, MoldurasSaoIguaisEmTodaEscala) {
    for (const double escala : {0.85, 1.25, 1.5}) {
        janela->por_escala(escala);
        raiz.liberar_filhos();
        for (int i = 0; i < 3; ++i) {
            // The boxes stand 21 points apart and each one a point lower, so they begin at
            // different fractions of a pixel. At 1.25 their left edges fall on 1.25, 27.5 and
            // 53.75.
            auto& v = raiz.criar<Pintura>([](Pintor& p) {
                borda_em_degraus(p, {0, 0, 17, 17}, 1, "#f00");
                // Box and inset are each brought to pixels before one is taken from the other.
                // Scaling the inner box on its own could round its sides differently and leave a
                // frame thicker on one side.
                const Ret dentro = p.em_pixels(Ret(0, 0, 17, 17)).crescido(-p.em_pixels(2));
                p.ret(dentro, "#0f0");
                // The blue is drawn over the whole inner box, but the clip lets only its lowest 4
                // points through.
                const auto g = p.recortado({dentro.x, dentro.baixo() - 4, dentro.w, 4});
                p.ret(dentro, "#00f");
            });
            v.camada = 1;
            v.posicao = {1.0 + i * 21, 1.0 + i};
        }
        imagem = {};
        for (int i = 0; i < 3; ++i) {
            const int x = static_cast<int>((9.5 + i * 21) * escala), y = static_cast<int>((8 + i) * escala);
            // Walks from inside the box over green and blue to the first red pixel, then counts
            // red ones until the colour changes. It also stops at the background, so a missing
            // frame gives 0 instead of an endless walk. The comparison is exact, without the
            // matcher's tolerance.
            const auto grossura = [&](int dx, int dy) {
                int n = 0, px = x, py = y;
                while (em(px, py) != VERMELHO && em(px, py) != NADA) px += dx, py += dy;
                while (em(px, py) == VERMELHO) px += dx, py += dy, ++n;
                return n;
            };
            // Gives 2 pixels at 0.85 (1.7), and 3 at both 1.25 (2.5, rounded away from zero) and
            // 1.5.
            const int certa = static_cast<int>(std::round(2 * escala));
            for (const auto& [dx, dy] : {std::pair(-1, 0), {1, 0}, {0, -1}, {0, 1}})
                EXPECT_EQ(grossura(dx, dy), certa)
                    << "at " << escala << ", box " << i << ", side " << dx << dy;
            int baixo = y;
            while (em(x, baixo) != VERMELHO && baixo < 60) ++baixo;
            // The pixel right above the lower frame must be blue: the clip may neither stop short
            // of the inner box nor leave a green row under it.
            EXPECT_THAT(em(x, baixo - 1), Parece(AZUL));
        }
    }
}

TEST_F(Tela, IconesGuardamAFormaEmTodaEscala) {
    Imagem listras(8, 8, VERMELHO);
    // A row has 8 pixels, so the even indices are the even columns and the stripes stand upright.
    for (int i = 0; i < 64; i += 2) listras.dados()[i] = VERDE;
    auto& v = raiz.criar<Pintura>([t = nova_textura(listras)](Pintor& p) { p.imagem(t, {0, 0}); });
    v.camada = 1;
    janela->por_escala(1.5);
    int verde = 0, vermelho = 0;
    for (int x = 0; x < 12; ++x) verde += em(x, 5).g, vermelho += em(x, 5).r;
    // Eight columns spread over 12 pixels, so each pair gets 3. Picking the nearest column would
    // give one colour twice the width of the other, 2040 against 1020. Equal sums of about 1530
    // need a mixed pixel between two stripes.
    EXPECT_NEAR(verde, vermelho, 60) << "stripes as broad as each other";
    EXPECT_THAT(em(0, 5), Parece(VERDE)) << "and not blurred";
}

// Pictures lie together on a few large textures, which are made anew when they are full.
TEST_F(Tela, ImagensFicamQuandoVemMuitasOutras) {
    std::vector<Textura> todas{nova_textura(Imagem(1000, 1000, VERMELHO))};
    for (int i = 0; i < 5; ++i) todas.push_back(nova_textura(Imagem(1000, 1000, VERDE)));
    todas[3] = nova_textura(Imagem(1000, 1000, AZUL));  // where another one has just gone
    // The vector is captured by reference and keeps all six textures alive while the frame is
    // drawn. Each large picture is shrunk to a strip 10 wide, and the red one, made first, must
    // have kept its content.
    raiz.criar<Pintura>([&](Pintor& p) {
        for (size_t i = 0; i < todas.size(); ++i)
            p.imagem(todas[i], Ret(static_cast<double>(i) * 10, 0, 10, 10));
    });
    for (int i = 0; i < 6; ++i)
        EXPECT_THAT(em(i * 10 + 5, 5), Parece(i == 0 ? VERMELHO : i == 3 ? AZUL : VERDE)) << i;
}

TEST_F(Tela, ACameraMostraOMundoENaoMexeNaInterface) {
    auto& mundo = raiz.criar<Visual>();
    Telhas telhas(10);
    telhas.por(1, nova_textura(Imagem(10, 10, VERMELHO)));
    telhas.por(2, nova_textura(Imagem(10, 10, VERDE)));
    auto& chao = mundo.criar<Mosaico>();
    chao.posicao = {1000, 1000};
    // Two rows of three: 1, 2, 0 above and 1, 99, -3 below. Only 1 and 2 have a picture.
    const std::vector<int32_t> ids{1, 2, 0, 1, 99, -3};
    chao.por_telhas(telhas, ids, 3);
    auto& hud = raiz.criar<Visual>();
    hud.camada = 60;
    hud.criar<Bloco>("#00f");
    auto& camera = mundo.criar<Camera>();
    camera.posicao = {1010, 1010};  // in the middle, at (50, 30)
    // A tile of 10 covers 20 pixels, so the world follows the zoom alone and is not enlarged again
    // by the interface scale. The first tile fills x 30 to 50 and y 10 to 30.
    camera.zoom = 2;
    camera.tornar_atual();
    janela->por_escala(2);
    auto& vista = raiz.criar<Vista>(Vec2(20, 20));
    vista.centro = {1010, 1010};
    // The view fills its texture on request, so it has to be asked before the frame that em
    // photographs. It shows the world from 1000 to 1020 on both axes, and the interface scale
    // makes that 40 pixels wide.
    vista.pedir();
    auto& mostra = raiz.criar<Pintura>([&](Pintor& p) { p.imagem(vista.textura(), {0, 20}); });
    mostra.camada = 61;

    EXPECT_THAT(em(35, 15), Parece(VERMELHO));
    EXPECT_THAT(em(55, 15), Parece(VERDE));
    EXPECT_THAT(em(75, 15), Parece(NADA)) << "0 is no tile";
    EXPECT_THAT(em(35, 35), Parece(VERMELHO));
    EXPECT_THAT(em(55, 35), Parece(NADA)) << "neither is a number without a picture";
    EXPECT_THAT(em(19, 19), Parece(AZUL)) << "interface points are two pixels large";
    EXPECT_THAT(em(21, 5), Parece(NADA));
    EXPECT_THAT(em(10, 50), Parece(VERMELHO)) << "the second view, at its own zoom";
    EXPECT_THAT(em(30, 50), Parece(VERDE));
    // Both conversions use interface points: at scale 2 the middle pixel (50, 30) is (25, 15).
    EXPECT_EQ(janela->para_mundo({25, 15}), Vec2(1010, 1010));
    EXPECT_EQ(janela->para_tela({1010, 1010}), Vec2(25, 15));

    // The window shows 50 by 30 world points, so a camera at 1010 would begin at 985. The limit
    // moves that edge to 1000, and pixel (25, 5) shows world point (1012.5, 1002.5), inside the
    // green tile.
    camera.limites = Ret(1000, 1000, 500, 500);
    imagem = {};
    EXPECT_THAT(em(25, 5), Parece(VERDE)) << "the view stops at the world's edge";
}

TEST_F(Tela, ASegundaVistaMostraOQueACameraNaoVe) {
    auto& objetos = raiz.criar<Visual>();
    objetos.ordenar_filhos = true;
    for (const Vec2 onde : {Vec2(0, 0), Vec2(5000, 5000)})
        objetos.criar<Sprite>(nova_textura(Imagem(10, 10, VERMELHO))).posicao = onde;
    raiz.criar<Camera>().tornar_atual();
    auto& vista = raiz.criar<Vista>(Vec2(20, 20));
    vista.centro = {5000, 5000};
    auto& mostra = raiz.criar<Pintura>([&](Pintor& p) { p.imagem(vista.textura(), {0, 0}); });
    mostra.camada = 61;
    // One frame runs with the main camera alone, which is 5000 points away from the second sprite.
    // The view asks only afterwards, so a sprite passed over in the first frame must still turn up
    // in it.
    janela->quadro(0.1);
    vista.pedir();
    EXPECT_THAT(em(10, 10), Parece(VERMELHO));
    EXPECT_THAT(em(50, 30), Parece(VERMELHO));
}

TEST_F(Tela, QuemAndaComACameraNaoTreme) {
    auto& heroi = raiz.criar<Visual>();
    heroi.firme = true;
    heroi.criar<Bloco>("#f00", Ret(-5.3, -5, 10, 10));
    auto& camera = raiz.criar<Camera>();
    camera.zoom = 1.5;
    camera.tornar_atual();
    int esquerda = -1;
    // The camera is rounded to whole pixels but the hero is not. At x = 1000.13 the hero is at
    // pixel 1500.195 and the camera at 1500. This remainder changes at every step, and with firme
    // set it must not move the hero's left edge.
    for (double x = 1000; x < 1002; x += 0.13) {
        heroi.posicao = {x, 1000};
        camera.posicao = (heroi.posicao * 1.5).arredondado() / 1.5;
        imagem = {};
        int agora = 0;
        while (agora < 100 && em(agora, 30) != VERMELHO) ++agora;
        // The first round sets the column that all later rounds are held to; -1 means none has
        // been found yet.
        if (esquerda < 0) esquerda = agora;
        EXPECT_EQ(agora, esquerda) << "at " << x;
    }
}

TEST_F(Tela, UmDesenhoGuardadoMudaSoQuandoSePede) {
    int vezes = 0;
    Cor cor = "#f00";
    auto& v = raiz.criar<Pintura>([&](Pintor& p) {
        ++vezes;
        p.ret({0, 0, 10, 10}, cor);
    });
    v.desenho_guardado(true);
    EXPECT_THAT(em(5, 5), Parece(VERMELHO));
    // The count is taken after the first photo and only compared later, so the test does not
    // depend on how many times the first drawing ran. The new colour would betray any redrawing,
    // because the function reads cor by reference.
    const int antes = vezes;
    v.posicao = {20, 0};
    cor = "#0f0";
    imagem = {};
    EXPECT_THAT(em(25, 5), Parece(VERMELHO)) << "moved without being drawn again";
    EXPECT_EQ(vezes, antes);
    v.redesenhar();
    imagem = {};
    EXPECT_THAT(em(25, 5), Parece(VERDE));
}

TEST_F(Tela, ORoboAchaApertaEDizOQueLheFalta) {
    struct Placa : Visual {
        Placa(std::string t, Vec2 onde, std::string* s) : texto(std::move(t)), soltos(s) {
            posicao = onde;
            ponteiro = Ponteiro::Para;
        }
        std::string texto, *soltos;
        std::string leitura() const override { return texto; }
        std::optional<Ret> moldura() const override { return Ret(0, 0, 20, 10); }
        // Only the release is noted, so one full press leaves one entry in soltos.
        void ao_ponteiro(Evento& e) override {
            if (e.soltou()) *soltos += texto + ";";
        }
    };
    std::string soltos;
    raiz.criar<Placa>("Entrar como convidado", Vec2(0, 0), &soltos);
    raiz.criar<Placa>("Entrar", Vec2(30, 0), &soltos);
    raiz.criar<Placa>("Coberto", Vec2(60, 0), &soltos);
    // Lies exactly over "Coberto" and was created later, so it takes every press meant for that
    // place.
    raiz.criar<Placa>("Aviso", Vec2(60, 0), &soltos);
    Robo robo(*janela);
    robo.passo = 0.1;
    robo.paciencia_s = 0.5;
    const auto roteiro = Roteiro::ler(
        "apertar Entrar   # the whole text before a part of one\n"
        "apertar \"Entrar#2\"\n\n"
        "tocar convidado\n"
        "apertar entrar 30 0\n");
    EXPECT_TRUE(roteiro.tocar(robo, "/tmp"));
    // The exact "Entrar" comes before the longer text, #2 takes the next match, and "convidado" is
    // found as part of a text. The last line finds Entrar in lower case and presses 30 points
    // further right, which lands on "Aviso" at x 60 to 80.
    EXPECT_EQ(soltos, "Entrar;Entrar como convidado;Entrar como convidado;Aviso;");
    EXPECT_THROW(robo.apertar("Coberto"), RoboPerdido);
    EXPECT_THROW(robo.apertar("Sair"), RoboPerdido);
    EXPECT_THROW(robo.apertar("COMO"), RoboPerdido) << "part of a sentence is not a heading";
    // An unknown command or an unclosed quote is refused while the script is read, before any step
    // of it is played.
    EXPECT_THROW(Roteiro::ler("apertar Entrar\npular 3\n"), RoboPerdido);
    EXPECT_THROW(Roteiro::ler("digitar \"sem fim\n"), RoboPerdido);
}

// Keys, mouse and wheel as the system reports them; the robot and other tests begin one step later.
TEST_F(Tela, OQueOSistemaContaChegaAQuemJoga) {
    struct Ouvinte : No {
        std::string ouviu;
        void ao_evento_cru(Evento& e) override {
            using T = Evento::Tipo;
            const std::string onde = " " + std::to_string(std::lround(e.pos.x)) + "," +
                                     std::to_string(std::lround(e.pos.y)) + (e.shift ? " shift; " : "; ");
            if (e.tipo == T::Tecla) ouviu += nome_da_tecla(e.tecla) + (e.baixo ? " desce; " : " sobe; ");
            if (e.tipo == T::Texto) ouviu += "texto " + e.texto + "; ";
            if (e.tipo == T::Movimento) ouviu += "anda " + std::to_string(std::lround(e.movimento.x)) + onde;
            if (e.tipo == T::Botao) ouviu += (e.clicou(Mouse::Direito) ? "direito" : "solta") + onde;
            if (e.tipo == T::Roda) ouviu += "roda " + std::to_string(std::lround(e.roda.y)) + onde;
            if (e.tipo == T::Foco) ouviu += e.baixo ? "volta; " : "vai embora; ";
        }
    };
    auto& ouvinte = raiz.criar<Ouvinte>();
    janela->por_escala(2);
    // Lets the change of scale and any waiting events pass through before the record is emptied,
    // so that only the events pushed below are written down.
    janela->quadro(0.1);
    ouvinte.ouviu.clear();

    // SDL_PushEvent copies the event into the queue, so the local one may end here. Fields that
    // resto does not set stay zero.
    const auto conta = [](uint32_t tipo, const std::function<void(SDL_Event&)>& resto) {
        SDL_Event e{};
        e.type = tipo;
        resto(e);
        SDL_PushEvent(&e);
    };
    const auto tecla = [&](bool desce, SDL_Scancode qual, uint16_t modificadores) {
        conta(desce ? SDL_KEYDOWN : SDL_KEYUP,
              [&](SDL_Event& e) { e.key.keysym.scancode = qual, e.key.keysym.mod = modificadores; });
    };
    const auto mouse = [&](int x, int andou) {
        conta(SDL_MOUSEMOTION, [&](SDL_Event& e) { e.motion.x = x, e.motion.y = 20, e.motion.xrel = andou; });
    };
    const auto botao = [&](bool desce) {
        conta(desce ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP,
              [](SDL_Event& e) { e.button.button = SDL_BUTTON_RIGHT, e.button.x = 60, e.button.y = 20; });
    };
    const auto foco = [&](uint8_t qual) {
        conta(SDL_WINDOWEVENT, [&](SDL_Event& e) { e.window.event = qual; });
    };
    tecla(true, SDL_SCANCODE_LSHIFT, KMOD_LSHIFT);
    mouse(40, 10), mouse(60, 20);  // two reports, one way
    botao(true), botao(false);
    conta(SDL_MOUSEWHEEL, [](SDL_Event& e) { e.wheel.preciseY = -1; });
    conta(SDL_TEXTINPUT, [](SDL_Event& e) { e.text.text[0] = 'a'; });
    janela->quadro(0.1);
    // Pixels become points at scale 2: (60, 20) is read as 30,10. The two movements of 10 and 20
    // pixels arrive as one of 15 points. Shift is told with buttons and wheel, but not with the
    // movement.
    EXPECT_EQ(
        ouvinte.ouviu,
        "SHIFT desce; anda 15 30,10; direito 30,10 shift; solta 30,10 shift; roda -1 30,10 shift; texto a; ");

    // Keys that lift while another window has the keyboard are not held for ever.
    EXPECT_TRUE(janela->shift());
    ouvinte.ouviu.clear();
    foco(SDL_WINDOWEVENT_FOCUS_LOST), foco(SDL_WINDOWEVENT_FOCUS_GAINED);
    janela->quadro(0.1);
    EXPECT_EQ(ouvinte.ouviu, "vai embora; volta; ");
    EXPECT_FALSE(janela->shift());
}

// Who has put the game away goes on playing, and it costs him no drawing.
TEST_F(Tela, EscondidaNadaSeDesenha) {
    struct Relogio : No {
        int quadros = 0;
        void ao_quadro(double) override { ++quadros; }
    };
    int pinturas = 0;
    raiz.criar<Pintura>([&](Pintor&) { ++pinturas; });
    auto& relogio = raiz.criar<Relogio>();
    // The window of the current GL context is the one Palco made, and this gives the test its SDL
    // handle.
    SDL_Window* sistema = SDL_GL_GetCurrentWindow();
    SDL_HideWindow(sistema);
    janela->quadro(0.1), janela->quadro(0.1);
    EXPECT_EQ(pinturas, 0);
    EXPECT_EQ(relogio.quadros, 2);
    SDL_ShowWindow(sistema);
    janela->quadro(0.1);
    EXPECT_EQ(pinturas, 1);
}

TEST(OutraJanela, OQueRestaDaAnteriorNaoLheTiraNada) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const Palco::Opcoes opcoes{.titulo = "teste", .largura = 40, .altura = 40, .sincronizar = false};
    auto janela = std::make_unique<Palco>(opcoes);
    const auto pintada = [](Cor8 c) {
        Imagem i(8, 8);
        std::fill_n(i.dados(), 64, c);
        return nova_textura(i);
    };
    std::optional resta = pintada(VERMELHO);
    // The first window has to be gone before the second is made. A plain reassignment would build
    // the new one while the old one still lived. The red texture stays behind on purpose, without
    // its window.
    janela = nullptr;
    janela = std::make_unique<Palco>(opcoes);
    janela->raiz().criar<Sprite>(pintada(VERDE)).posicao = {20, 20};
    // The old texture is released only after the new window has its own picture. Graphics contexts
    // may give out the same numbers again, so a careless release could take the green picture
    // away.
    resta.reset();
    janela->quadro(0.1);
    EXPECT_THAT(janela->foto().ler(20, 20), Parece(VERDE));
}
