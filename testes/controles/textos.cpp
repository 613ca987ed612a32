/*
 * Follows text from its bytes to the lines on the screen: stepping through UTF-8, shaping into
 * glyphs, measuring, breaking, shortening with an ellipsis and reading marks in brackets. The
 * breaking tests measure words with the default Letra and use that as the line width, so their
 * expected breaks do not rest on pixel counts written by hand.
 */
#include "mesa.h"
#include "motor/palco/texto/face.h"
#include "motor/palco/texto/utf8.h"

using testing::ElementsAre;

namespace {

// Cuts the lines out of the original text by their byte ranges, so a space at a break stays with
// the line before it and a lost byte would show. It also checks every line against the width asked
// for, with 0.1 to spare for rounding.
std::vector<std::string> linhas(std::string_view texto, RegraDeBloco regra) {
    const Trecho t = Letra{}.trecho(texto);
    BlocoDeTexto b;
    b.dispor({&t, 1}, regra);
    std::vector<std::string> saida;
    for (const auto& l : b.linhas()) {
        saida.emplace_back(texto.substr(l.byte_de, l.byte_ate - l.byte_de));
        EXPECT_LE(l.largura, regra.largura + 0.1) << saida.back();
    }
    return saida;
}

float largura(std::string_view t) { return static_cast<float>(Letra{}.largura(t)); }

}  // namespace

TEST(Textos, QuebraNasPalavras) {
    // One pixel more than two words need, so a third word has to go to the next line.
    const float cabe = largura("uma duas") + 1;
    EXPECT_THAT(linhas("uma duas três quatro", {.largura = cabe}), ElementsAre("uma duas ", "três ", "quatro"));
    // The line end belongs to no line, two in a row leave an empty line between them, and an empty
    // text still has one line.
    EXPECT_THAT(linhas("uma\n\nduas", {.largura = cabe}), ElementsAre("uma", "", "duas"));
    EXPECT_THAT(linhas("", {.largura = cabe}), ElementsAre(""));
    // A number takes its unit along.
    EXPECT_THAT(linhas("dura 15 s", {.largura = largura("dura 15") + 1}), ElementsAre("dura ", "15 s"));
    // A longer word after a number is no unit, so here the break may fall between them.
    EXPECT_THAT(linhas("com 15 anos", {.largura = largura("com 15") + 1}), ElementsAre("com 15 ", "anos"));
    // A word longer than the line breaks inside, and nothing gets lost.
    const auto partes = linhas("inconstitucionalissimamente", {.largura = cabe});
    ASSERT_GE(partes.size(), 3u);
    std::string tudo;
    for (const auto& p : partes) tudo += p;
    EXPECT_EQ(tudo, "inconstitucionalissimamente");
}

TEST(Textos, MedirDaOQueAQuebraPrecisa) {
    // A text that is given exactly its own width stays on one line.
    for (const std::string t : {"Espada de Aço", "12 480", "à vista — já!", "🧪 x 3"}) {
        const Vec2 m = medir(t, Letra{});
        // If the measured width came out even slightly too small, the last word would wrap and the
        // height would grow.
        EXPECT_EQ(medir(t, Letra{}, m.x).y, m.y) << t;
    }
}

TEST(Textos, Reticencias) {
    const Trecho t = Letra{}.trecho("Um nome comprido demais para a coluna");
    for (const float l : {20.f, 60.f, 100.f, 150.f}) {
        BlocoDeTexto b;
        b.dispor({&t, 1}, {.largura = l, .quebrar = false, .reticencias = true});
        // The cut text must fit, yet end less than 20 short of the width: more than needed must
        // not be thrown away.
        EXPECT_TRUE(b.cortado());
        EXPECT_LE(b.largura(), l);
        EXPECT_GT(b.largura(), l - 20);
    }
    BlocoDeTexto inteiro;
    inteiro.dispor({&t, 1}, {.largura = 1000, .quebrar = false, .reticencias = true});
    EXPECT_FALSE(inteiro.cortado());
}

TEST(Textos, SignosSemCaixas) {
    struct Caso {
        const char* texto;
        size_t signos;
        bool em_cores;  // the last one
    };
    const std::vector<Caso> casos{
        {"ação", 4, false},
        {"a\u0301", 1, false},                                        // accent on its own
        {"⚔", 1, false},                                              // plain
        {"⚔\uFE0F", 1, true},                                         // asked for in colour
        {"x\uFE0F", 1, false},                                        // nothing to choose from
        {"🔥", 1, true},
        {"👩🏽‍🚀", 1, true},                                             // woman, tone, joiner, rocket
        {"🇧🇷", 1, true},
        {"\u0001Alvo", 4, false},                                     // the mark of a refusal
        {"a\u200Bb", 2, false},
    };
    for (const Caso& c : casos) {
        const auto m = fonte_padrao()->modelar(c.texto);
        size_t visiveis = 0;
        // Glyph 0 is the box a font shows for what it lacks. Accents and joiners that take no
        // width are not counted, so "a" with its accent is one sign.
        for (const Glifo& g : m->glifos) {
            EXPECT_NE(g.indice, 0u) << "a box in " << c.texto;
            visiveis += g.avanco > 0;
        }
        EXPECT_EQ(visiveis, c.signos) << c.texto;
        // back() on an empty list is undefined, so the test stops here if nothing was shaped.
        ASSERT_FALSE(m->glifos.empty());
        EXPECT_EQ(fonte_padrao()->face(m->glifos.back().face).colorida(), c.em_cores) << c.texto;
    }
}

TEST(Textos, BytesEstragadosNaoSaemDoTexto) {
    // Sequences cut short, a surrogate and an overlong form: none of them is valid UTF-8.
    for (const std::string ruim : {"\xff", "\xc3", "a\xe2\x82", "\xf0\x9f\x94", "\xed\xa0\x80", "\xc0\xaf"}) {
        // The count of turns ends the loop if a step does not move forward, so a mistake fails the
        // test instead of hanging it. i has to land on the end, not behind it.
        size_t i = 0, voltas = 0;
        while (i < ruim.size() && ++voltas < 10) utf8::proximo(ruim, i);
        EXPECT_EQ(i, ruim.size());
        EXPECT_GT(largura(ruim), 0);
        for (size_t j = ruim.size(); j > 0;) {
            const size_t antes = utf8::signo_anterior(ruim, j);
            // Going backwards, the ASSERT does the same: a step that stays in place would never
            // reach 0.
            ASSERT_LT(antes, j);
            j = antes;
        }
    }
}

TEST(Textos, Marcas) {
    // Six parts: "Gasto ", "12", ", ", "já", " [b] " and "fim". [lb] writes a bracket, so what
    // follows it reads as "[b]" without making anything bold.
    const auto t = ler_marcas("Gasto [b][color=#5ee0ff]12[/color][/b], [i]já[/i] [lb]b] [font_size=11]fim[/font_size]");
    EXPECT_EQ(t.texto, "Gasto 12, já [b] fim");
    ASSERT_EQ(t.partes.size(), 6u);
    EXPECT_TRUE(t.partes[1].negrito);
    EXPECT_EQ(t.partes[1].cor, Cor("#5ee0ff"));
    // The colour ends with its mark: the comma after "12" has none.
    EXPECT_FALSE(t.partes[2].cor);
    EXPECT_TRUE(t.partes[3].italico);
    EXPECT_EQ(t.partes[5].tamanho, 11);

    // What is no mark stays as it was written.
    for (const std::string texto : {"[x]", "a [b", "[/b]", "[color=rosa]", "[font_size=9999]", "10 > [5]", "[", "]"})
        EXPECT_EQ(ler_marcas(texto).texto, texto);
    // Whatever a player types shows as it is, and nothing of it marks anything.
    for (const std::string texto : {"[b]oi[/b]", "[lb]", "[[b]", "[color=#fff]x"}) {
        const auto lido = ler_marcas(sem_marcas(texto));
        EXPECT_EQ(lido.texto, texto);
        // A single part means that no piece of the text took a style of its own.
        EXPECT_EQ(lido.partes.size(), 1u);
    }
    // Aligned text stands on lines of its own.
    EXPECT_EQ(ler_marcas("a[center]b[/center]c[right]d[/right]\ne").texto, "a\nb\nc\nd\ne");
}
