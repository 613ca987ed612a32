// Every way in which letters can stand: types, weights, outlines, shadows, signs, marks, lines.
#include "ferramentas/galeria/galeria.h"
#include "motor/palco/controles/tema.h"
#include "motor/palco/transicao.h"

namespace {

// Builds the cards that show what text can do: fonts and weights, outlines and shadows, symbols,
// markup, line breaking, measuring and zoom. cartoes_de_textos lists one builder per card, and
// that builder fills the body with labels or hands a paint function to a Quadrinho. Captions share
// the small muted letter from pequena. Fonts made here by tipo take over the default font's
// fallback list, so signs absent from the chosen file can still be found.
Fonte::Ref tipo(const std::string& arquivo, int peso = 0, int espaco = 0, float inclinacao = 0) {
    return Fonte::nova(
        {"assets/fontes/" + arquivo, peso, espaco, inclinacao, fonte_padrao()->molde().reservas});
}

Letra pequena() {
    // Works on a copy, so the theme's own letter keeps its size and colour.
    Letra l = tema().letra;
    l.tamanho = 11, l.cor = tema().apagado;
    return l;
}

void tipos(Controle& corpo) {
    auto& grade = corpo.criar<Grade>(2, 12, 4);
    // Adds exactly two cells, caption and sample, to a grid of two columns; one cell more or less
    // would shift the rows that follow.
    const auto linha = [&](const char* nome, Fonte::Ref fonte) {
        grade.criar<Rotulo>(nome, pequena());
        grade.criar<Rotulo>("Além do açude, já", Letra{.fonte = std::move(fonte), .tamanho = 15});
    };
    linha("Nunito 400", tipo("Nunito.ttf", 400));
    linha("Nunito 600", tipo("Nunito.ttf", 600));
    linha("Nunito 900", tipo("Nunito.ttf", 900));
    linha("espaçada", tipo("Nunito.ttf", 800, 2));
    linha("inclinada", tipo("Nunito.ttf", 600, 0, 0.22F));
    linha("Cinzel 800", tipo("Cinzel.ttf", 800));
    linha("Pixelify Sans", tipo("PixelifySans.ttf", 600));
    linha("Silkscreen", tipo("Silkscreen-Regular.ttf"));
}

void contornos(Controle& corpo) {
    const Cor creme = "#fff4c9", noite = "#2a160b";
    // Entries name only what sets them apart; font and size come in the loop. "Clarão" has no
    // shadow offset, so its blurred, widened shadow spreads evenly on all sides as a glow.
    const std::pair<const char*, Letra> todas[] = {
        {"Contorno 3", {.cor = creme, .contorno = noite, .contorno_largura = 3}},
        {"Contorno 1", {.cor = creme, .contorno = noite, .contorno_largura = 1}},
        {"Sombra dura", {.cor = creme, .sombra = PRETO, .sombra_desvio = {2, 2}}},
        {"Sombra macia", {.cor = creme, .sombra = PRETO, .sombra_desvio = {0, 3}, .sombra_desfoque = 5}},
        {"Clarão",
         {.cor = "#ffde3b",
          .contorno = "#8a1200",
          .contorno_largura = 3,
          .sombra = Cor(1, 0.48, 0, 0.9),
          .sombra_desvio = {},
          .sombra_desfoque = 6,
          .sombra_cresce = 4}},
        {"Transparente", {.cor = creme.com_alfa(0.5)}}};
    auto& fundo = corpo.criar<Painel>(Fundo{.caixa = {.fundo = "#43853f"}, .margem = 12});
    auto& grade = fundo.criar<Grade>(2, 12, 8);
    // Takes each entry by value, because the table is const and the letter is still changed here.
    for (auto [nome, letra] : todas) {
        letra.fonte = fonte_negrita_padrao(), letra.tamanho = 18;
        grade.criar<Rotulo>(nome, letra).crescer();
    }
}

void signos(Controle& corpo) {
    // Some signs appear both bare and with a variation selector. The astronaut, the flag and the
    // keycap consist of several code points each but must come out as one picture, so they test
    // how text is split into glyphs.
    for (const char* t : {"⚔ ⚔️ ❤ ❤️ ☠️ ⚓ ⛵ ✦ ★ ◎ ○ ● ⌂",
                          "🔥 🧪 🎮 👆 ⌨ 👩🏽‍🚀 🇧🇷 3️⃣ ♪ ■",
                          "✔ ✕ ▸ ▾ → ← ↑ ↓ ⇅ ≥ × − ·", "“Olá!” — ½ º ª € R$ 12"})
        corpo.criar<Rotulo>(t, Letra{.tamanho = 17}).quebrar();
}

void ricos(Controle& corpo) {
    // Tags are nested here, colour inside bold, and the centred and right-aligned parts follow one
    // another with no line break between them.
    corpo.criar<TextoRico>(
        "Entregue [b]3 peles[/b] a [color=#5ee0ff]Tomé[/color] antes que [i]anoiteça[/i]. "
        "[font_size=18]Recompensa:[/font_size] [b][color=#f3c84d]120 ouro[/color][/b] e um "
        "[lb]Elmo] de aço.\n[center]no meio da linha[/center][right]e à direita[/right]");
}

void linhas(Controle& corpo) {
    const char* texto =
        "As águas do norte guardam navios que ninguém mais procura, e quem os acha não volta.";
    // Puts the caption on the body but returns the label inside the bordered panel, so that the
    // caller sets how this one text breaks.
    const auto caixa = [&](const char* nome) -> Rotulo& {
        corpo.criar<Rotulo>(nome, pequena());
        return corpo.criar<Painel>(Fundo{.caixa = {.borda = "#4a4a62", .largura = 1}, .margem = {6, 4}})
            .criar<Rotulo>(texto);
    };
    caixa("quebra nas palavras").quebrar();
    auto& duas = caixa("duas linhas, no meio");
    // Wrapping, cutting and the limit work together: the text may fill two lines, and what exceeds
    // them is cut.
    duas.quebrar(), duas.cortar(), duas.por_linhas(2), duas.alinhar(Alinhar::Centro);
    caixa("uma linha").cortar();
}

// Each text is measured first, then written into the box that it was said to need.
void tamanhos(Pintor& p, Vec2) {
    double x = 0;
    for (const double t : {9.0, 11.0, 13.0, 17.0, 24.0, 36.0}) {
        const Letra letra{.tamanho = t, .cor = "#fbf1d0"};
        const Vec2 m = medir("Àgil", letra);
        // The top of the box is the shared baseline, 48, less the ascent at this size, so small
        // and large letters stand on one line.
        const Ret caixa(x, 48 - letra.tipo().subida(static_cast<float>(t)), m.x, m.y);
        p.contorno(caixa, "#704214");
        escrever(p, "Àgil", caixa.canto(), letra);
        x += m.x + 9;
    }
    // Drawn last because x holds the full width only after the loop.
    p.linha({0, 48}, {x, 48}, Cor(1, 1, 1, 0.2));
}

// Letters are drawn anew for every size at which they stand still.
void em_zoom(Controle& corpo) {
    // The paint function is empty: this Quadrinho only reserves a fixed space in which the labels
    // are placed freely.
    auto& quadro = corpo.criar<Quadrinho>(Vec2(UMA, 84), [](Pintor&, Vec2) {});
    const auto nome = [&](Vec2 onde, double escala, double girar) -> Rotulo& {
        auto& r = quadro.criar<Rotulo>(
            "Lia das Brumas",
            Letra{.tamanho = 12, .cor = "#bfe3ff", .contorno = "#05070c", .contorno_largura = 2});
        r.posicao = onde, r.escala = Vec2(1, 1) * escala, r.rotacao = girar;
        return r;
    };
    nome({0, 0}, 0.75, 0), nome({0, 18}, 1, 0), nome({0, 42}, 2, 0);
    nome({190, 62}, 1, -0.5);
    auto& cresce = nome({120, 6}, 1, 0);
    // Never rests at one scale for long: it grows to 1.8 and shrinks back in 3 seconds, beside
    // labels that stand still at 0.75, 1 and 2.
    transicao(cresce)
        .ate(cresce.escala, {1.8, 1.8}, 1.5, curva::seno)
        .ate(cresce.escala, {1, 1}, 1.5, curva::seno)
        .repetir();
}

}  // namespace

// The paint function tamanhos needs a Quadrinho around it, so its card wraps it in a lambda; the
// other builders take the body directly.
std::vector<Cartao> cartoes_de_textos() {
    return {
        {"Tipos e pesos", 1, tipos},
        {"Contornos e sombras", 1, contornos},
        {"Signos e emojis", 1, signos},
        {"Texto marcado", 1, ricos},
        {"Linhas", 1, linhas},
        {"Medidos antes de escritos", 1, [](Controle& c) { c.criar<Quadrinho>(Vec2(UMA, 64), tamanhos); }},
        {"Nítidos em todo zoom", 1, em_zoom}};
}
