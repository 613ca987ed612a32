// "Bestiário": a book, not a frame. Everything has its place on a drawing of 302 by 207 art pixels, shown a
// whole number of times as large.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/fontes.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/texto.h"
#include "ferramentas/galeria/esbocos/esbocos.h"
#include "motor/palco/texto/utf8.h"

using namespace kit;

namespace {

// Draws an open book with two spreads: a grid of monster icons, and a record with a paged list, a
// portrait and figures for the monster chosen. The monsters are gathered once and sorted by level,
// each with a made-up kill count; zero means unknown, and turns pictures into dark shapes and
// names into question marks. A click on an icon, a row or a link changes the chosen monster or the
// spread, then throws away the child controls and builds them anew. Places are given in art pixels
// and multiplied by one scale, which has to be known before anything is built.
constexpr Vec2 LIVRO{302, 207};
constexpr Cor TINTA = "#4a2230", VINHO = "#6b2a35", FOLHA = "#2f6b2a", CLARA = "#fff3d6";

struct Bicho {
    Valor m;
    int abates;
};

// Every kind of monster once, the weakest first. She has met those up to her own level.
std::vector<Bicho> bichos() {
    std::vector<Bicho> todos;
    for (const Valor& r : dados().obter("regions")["regions"].elementos())
        for (const Valor& m : r["monsters"].elementos())
            if (r["continent"].vista() == "Zavivu") todos.push_back({m, 0});
    // Stable, so monsters of equal level keep the order in which the regions list them.
    std::ranges::stable_sort(todos, {}, [](const Bicho& b) { return b.m["level"].real(); });
    int n = 0;
    // The counter moves only for levels up to 22, because && stops before ++n on the others. Each
    // fifth one stays at zero, so that unknown monsters also turn up among the low levels. The
    // product is taken before the remainder: n = 1 gives 40 + 37 = 77, n = 11 gives 40 + 407 % 400
    // = 47.
    for (Bicho& b : todos)
        if (b.m["level"].real() <= 22 && ++n % 5) b.abates = 40 + n * 37 % 400;
    return todos;
}

class Livro : public Controle {
  public:
    explicit Livro(Vec2 tela) : bichos_(bichos()) {
        ponteiro = Ponteiro::Para;
        const double cabe = std::min(tela.x * 0.96 / LIVRO.x, tela.y * 0.94 / LIVRO.y);
        // Whole multiples keep the pixels of the drawing even; below 2 rounding down would waste
        // too much room, so the fraction stays. A 1280 by 720 layer allows min(4.07, 3.27), hence
        // 3 and a book of 906 by 621; a width of 390 gives about 1.24.
        k_ = cabe >= 2 ? std::floor(cabe) : cabe;
        const Vec2 t = LIVRO * k_;
        por_lugar({((tela - t) / 2).piso(), t});
        montar();
    }

    void desenhar(Pintor& p) override {
        p.imagem(arte(compendio_ ? "FUNDO_COMP" : "FUNDO_REG"), area());
        p.imagem(arte(compendio_ ? "FRENTE_COMP" : "FRENTE_REG"), area());
    }

  private:
    static Textura arte(const char* parte) {
        return textura(frase("assets/ui/bestiario/UI_BES_%s_v01.png", parte));
    }

    // From art pixels to the units of this control. What comes out is already scaled and must not
    // go through here again.
    Ret em(double x, double y, double w, double h) const { return {x * k_, y * k_, w * k_, h * k_}; }
    Letra letra(double tam, Cor cor) const {
        return {.fonte = Fontes::arquivo("Cinzel.ttf", 800), .tamanho = tam * k_, .cor = cor};
    }
    void escrito(const Ret& onde, std::string txt, double tam, Cor cor, Alinhar h = Alinhar::Centro) {
        auto& r = criar<Rotulo>(std::move(txt), letra(tam, cor));
        r.alinhar(h), r.quebrar();
        r.por_lugar(onde);
    }
    // An invisible button laid over things already drawn: no text, and only a faint white fill
    // under the pointer. Create it after the picture it covers, so that it lies on top.
    Botao& area_de(const Ret& onde, std::string dica, std::function<void()> f) {
        auto& b = criar<Botao>(
            "",
            EstiloDeBotao::novo({.sobre = Fundo{.caixa = {.fundo = BRANCO.com_alfa(0.2), .raio = 2 * k_}}}),
            std::move(f));
        b.por_lugar(onde);
        b.por_dica(std::move(dica));
        b.seta = Palco::Seta::Mao;
        return b;
    }
    Figura& figura(const Ret& onde, const Textura& t, bool conhecido = true) {
        auto& f = criar<Figura>(t, onde.tamanho());
        f.por_lugar(onde);
        // The dark tint leaves the outline readable but hides the colours.
        if (!conhecido) f.como.cor = Cor(0.16, 0.1, 0.12, 0.75);
        return f;
    }
    static Textura icone(const Bicho& b) {
        return textura(frase("assets/ui/bestiario/icones/UI_BES_ICO_%s_v01.png", b.m["familia"]));
    }
    // The first picture of the monster itself, facing us.
    static Textura retrato(const Bicho& b) {
        const Valor c = Ator::dados_de(b.m["sprite"].vista());
        // Without "frame" a picture is 32 high, and without "frameW" it is as wide as high. The
        // region cuts the top left frame out of the strip.
        const double h = c["frame"].real(32), w = c["frameW"].real(h);
        return textura(c["anims"]["idle"]["image"].vista()).regiao({0, 0, w, h});
    }

    void montar() {
        // The old children go first, or the two spreads would pile up. The closing button belongs
        // to both and is made last.
        liberar_filhos();
        compendio_ ? montar_compendio() : montar_registro();
        auto& x = criar<Botao>(
            "✕",
            EstiloDeBotao::novo({.letra = letra(8, CLARA),
                                 .normal = {.caixa = {.fundo = VINHO, .borda = "#3a1420", .largura = k_}}}),
            [this] { liberar(); });
        x.por_lugar(em(272, 12, 14, 12));
    }
    void virar(bool compendio) {
        compendio_ = compendio;
        montar();
    }

    void montar_compendio() {
        escrito(em(52, 30, 94, 12), "COMPÊNDIO", 9, TINTA);
        escrito(em(204, 34, 58, 13), "REGISTRO ▸", 7, VINHO);
        area_de(em(204, 34, 58, 13), "", [this] { virar(false); });
        constexpr double COLUNAS[] = {53, 84, 115, 167, 198, 229}, LINHAS[] = {48, 79, 110, 141};
        for (size_t i = 0; i < std::min<size_t>(24, bichos_.size()); ++i) {
            const Bicho& b = bichos_[i];
            // Twelve to a page, in four rows of three. For i = 16 the column is 16 / 12 * 3 + 16 %
            // 3 = 4, so x = 198, and the row is 16 % 12 / 3 = 1, so y = 79: the right page, second
            // row, middle.
            const double x = COLUNAS[i / 12 * 3 + i % 3], y = LINHAS[i % 12 / 3];
            if (i == escolhido_)
                criar<Painel>(Fundo{.caixa = {.borda = CLARA, .largura = k_, .raio = 2 * k_}})
                    .por_lugar(em(x, y, 28, 28));
            figura(em(x + 3, y + 3, 22, 22), icone(b), b.abates > 0);
            area_de(em(x, y, 28, 28), b.abates ? frase("%s (Nv %s)", b.m["name"], b.m["level"]) : "???",
                    [this, i] {
                        escolhido_ = i;
                        virar(false);
                    });
        }
    }

    void montar_registro() {
        const Bicho& b = bichos_[escolhido_];
        const bool conhece = b.abates > 0;
        escrito(em(60, 30, 78, 12), "REGISTRO", 9, TINTA);
        escrito(em(46, 160, 74, 13), "◂ COMPÊNDIO", 7, VINHO);
        area_de(em(46, 160, 74, 13), "", [this] { virar(true); });
        // Integer division finds the first of the seven on this page: 16 / 7 * 7 = 14, so number
        // 16 stands in the third row. The last page may be shorter, hence the second test in the
        // loop.
        const size_t primeiro = escolhido_ / 7 * 7;
        for (size_t i = 0; i < 7 && primeiro + i < bichos_.size(); ++i) {
            const Bicho& outro = bichos_[primeiro + i];
            const Ret linha = em(58, 53 + 15 * static_cast<double>(i), 82, 12);
            const bool este = primeiro + i == escolhido_;
            if (este) figura(linha, arte("SEL"));
            // The row is scaled already, so only the inset of 4 is multiplied; the width loses as
            // much, to keep the right edge.
            escrito({linha.x + 4 * k_, linha.y, linha.w - 4 * k_, linha.h},
                    outro.abates ? utf8::maiusculas(outro.m["name"].vista()) : "???", 5.4,
                    este ? VINHO : TINTA, Alinhar::Inicio);
            area_de(linha, "", [this, qual = primeiro + i] {
                escolhido_ = qual;
                montar();
            });
        }
        // The slider follows the page and not the row: it starts at 55 and moves by the share of
        // the list that lies before this page. With 28 monsters, page two sits at 55 + 88 * 7 / 28
        // = 77.
        figura(em(50, 55 + 88 * static_cast<double>(primeiro) / static_cast<double>(bichos_.size()), 6, 12),
               arte("SLIDER"));

        const std::string nome = conhece ? utf8::maiusculas(b.m["name"].vista()) : "???";
        // Counted in characters, not bytes, so accents do not make a name seem longer than it is.
        escrito(em(174, 30, 88, 22), nome, utf8::contar(nome) > 14 ? 7 : 8, TINTA);
        figura(em(157, 58, 54, 60), retrato(b), conhece);
        escrito(em(221, 70, 44, 20), conhece ? "ABATES" : "DERROTE 1 PARA ATIVAR", 6, TINTA);
        if (conhece) {
            escrito(em(221, 84, 44, 14), fmt(b.abates), 12, VINHO);
            escrito(em(221, 98, 44, 10), "PRÓX. 400", 5.4, TINTA);
            escrito(em(221, 107, 44, 10), "+3% DANO", 5.4, FOLHA);
        }
        const std::pair<const char*, double> numeros[] = {{"VIDA", b.m["hp"].real()},
                                                          {"DEFESA", b.m["def"].real()},
                                                          {"ATAQUE", b.m["atq"].real()},
                                                          {"NÍVEL", b.m["level"].real()}};
        constexpr double ALTURAS[] = {121, 135, 148, 161};
        for (size_t i = 0; i < 4; ++i) {
            escrito(em(192, ALTURAS[i], 40, 11), numeros[i].first, 6, TINTA, Alinhar::Inicio);
            escrito(em(220, ALTURAS[i], 36, 11), conhece ? fmt(numeros[i].second) : "?", 8, VINHO,
                    Alinhar::Fim);
        }
    }

    std::vector<Bicho> bichos_;
    double k_ = 3;
    // An index into the sorted list, kept when the spread turns. The record reads it without a
    // test, so the list needs at least 17 entries.
    size_t escolhido_ = 16;
    bool compendio_ = true;
};

}  // namespace

void esboco_bestiario(Hud& hud) {
    hud.arrumar();
    // The window layer is itself scaled, so the screen size is divided by that scale to fit the
    // book in the layer's own units.
    hud.janelas->criar<Livro>(palco().tamanho() / hud.escala_janelas());
}
