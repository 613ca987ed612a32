/*
 * Paints the still pictures and the animation sheets of a book out of palette colours. Small
 * painters for boxes, frames, ribbons and arrows build up livro_aberto, the open book from which
 * the page backgrounds, the upright sheets and the opening animation start. Positions on the book
 * are canvas coordinates bounded by the constants at the top; animation frames are square cells
 * laid over that canvas, so their painters shift everything by CELULA_X and CELULA_Y. Nothing is
 * kept between calls, and paginas_do_bestiario runs all the painters and pairs each result with
 * its name.
 */
#include "ferramentas/livro/paginas.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "ferramentas/base/paleta.h"

namespace {

constexpr int LARGURA = 302, ALTURA = 207;
// Canvas point (x, y) lies at (x - 19, y + 68) in a cell. The added height is for the rising leaf:
// the cover's top edge, canvas row 12, lies at row 80 and climbs at most 51 points, to row 29.
constexpr int CELULA = 272, CELULA_X = 19, CELULA_Y = -68;  // where the animations lie on the canvas
constexpr int COLUNAS = 4;
constexpr int LOMBADA = 153, CIMA = 20, BAIXO = 180, ESQUERDA = 36, DIREITA = 271;  // the pages
constexpr int CAPA = 8, PAGINA = 111, DOBRA = 10;  // the cover's edge; a page without what lies at the spine

// Neither the ramp's name nor the step is checked here, so both must exist in the palette.
Cor8 cor(std::string_view rampa, int i, int alfa = 255) {
    Cor8 c = paleta()[static_cast<size_t>(indice_rampa(rampa))].cores[static_cast<size_t>(i)];
    c.a = static_cast<uint8_t>(alfa);
    return c;
}

// An opaque colour simply replaces the point. A translucent one goes through colar as a picture of
// one point, which lays it over what is already there.
void caixa(Imagem& p, int x, int y, int w, int h, Cor8 c) {
    for (int j = y; j < y + h; ++j)
        for (int i = x; i < x + w; ++i) {
            if (c.a == 255) {
                p.pintar(i, j, c);
                continue;
            }
            if (!p.dentro(i, j)) continue;
            Imagem um(1, 1, c);
            p.colar(um, i, j);
        }
}

void moldura(Imagem& p, int x, int y, int w, int h, Cor8 c) {
    caixa(p, x, y, w, 1, c), caixa(p, x, y + h - 1, w, 1, c), caixa(p, x, y, 1, h, c),
        caixa(p, x + w - 1, y, 1, h, c);
}

// A place sunk into the page, for a picture or a line of text.
void nicho(Imagem& p, int x, int y, int w, int h, bool fundo = true) {
    if (fundo) caixa(p, x + 1, y + 1, w - 2, h - 2, cor("sand", 3));
    moldura(p, x, y, w, h, cor("sand", 2));
    // A half-transparent line under the upper edge reads as its shadow, which makes the place look
    // sunk. The lighter corners below round the frame off.
    caixa(p, x + 1, y + 1, w - 2, 1, cor("sand", 2, 140));
    for (int i : {x, x + w - 1})
        for (int j : {y, y + h - 1}) p.pintar(i, j, cor("sand", 4));
}

void faixa(Imagem& p, int x, int y, int w, int h) {  // a title's ribbon, pointed at both ends
    for (int j = 0; j < h; ++j) {
        // Whole-number division makes the point: with h = 13 the rows 0, 1, 11 and 12 give 1 and
        // those between give 0, so the middle reaches 3 points beyond the text on each side and
        // the outer rows 2.
        const int recuo = std::abs(j - h / 2) * 3 / h;
        caixa(p, x - 3 + recuo, y + j, w + 6 - 2 * recuo, 1, cor("sand", j == 0 ? 5 : j == h - 1 ? 2 : 3));
    }
}

void seta(Imagem& p, int x, int y, bool direita, int alto = 11) {
    for (int j = 0; j < alto; ++j) {
        // The rows grow to the middle and shrink again: for alto = 11 they are 1, 2 … 6 … 2, 1
        // points long. The flat side is at x for a right arrow and at x + 5 for a left one, whose
        // tip then touches x.
        const int n = alto / 2 - std::abs(j - alto / 2) + 1;
        for (int i = 0; i < n; ++i)
            p.pintar(direita ? x + i : x + alto / 2 - i, y + j,
                     cor(i == n - 1 ? "wood" : "rose", i == n - 1     ? 0
                                                       : j < alto / 2 ? 3
                                                                      : 2));
    }
}

bool mancha(int x, int y) {  // the paper is not the same everywhere
    // Dividing first makes the specks blocks of 3 by 2 points. The hash depends on the place
    // alone, so the same specks come back in each drawing; unsigned numbers are needed because the
    // products may wrap round.
    const unsigned h = static_cast<unsigned>(x / 3) * 73856093U ^ static_cast<unsigned>(y / 2) * 19349663U;
    return (h >> 7) % 71 == 0;
}

Cor8 papel(int longe_da_lombada, int x, int y) {
    // The paper darkens towards the spine: tone 2 up to 2 points away, 3 up to 7, then 4. Specks
    // have tone 3 as well, so they show only from 8 points on.
    const int tom = longe_da_lombada < 3 ? 2 : longe_da_lombada < 8 ? 3 : mancha(x, y) ? 3 : 4;
    return cor("sand", tom);
}

void capa(Imagem& p, int x0, int y0, int x1, int y1) {
    caixa(p, x0, y0, x1 - x0, y1 - y0, cor("rose", 1)), moldura(p, x0, y0, x1 - x0, y1 - y0, cor("rose", 0));
    moldura(p, x0 + 1, y0 + 1, x1 - x0 - 2, y1 - y0 - 2, cor("rose", 2));
    for (int i : {x0, x1 - 12})
        for (int j : {y0, y1 - 12}) {  // brass corners
            // Each corner is a triangle mirrored so that k = 0 and l = 0 are its outer edges,
            // which are light; k + l = 11 is the slanting inner edge, which is dark.
            const bool direita = i != x0, baixo = j != y0;
            for (int k = 0; k < 12; ++k)
                for (int l = 0; l < 12 - k; ++l)
                    p.pintar(direita ? i + 11 - k : i + k, baixo ? j + 11 - l : j + l,
                             cor("gold", k == 0 || l == 0 ? 4
                                         : k + l == 11    ? 1
                                                          : 3));
        }
}

Imagem livro_aberto() {
    Imagem p(LARGURA, ALTURA);
    const int x0 = ESQUERDA - CAPA, x1 = DIREITA + CAPA, y0 = CIMA - CAPA, y1 = BAIXO + CAPA;
    caixa(p, x0 + 3, y1, x1 - x0, 4, cor("ink", 0, 90));
    capa(p, x0, y0, x1, y1);
    // From the widest to the narrowest, so that each leaf leaves a rim of one point of the one
    // before. The lowest, k = 4, ends at BAIXO + 3, and the line of the spine is 3 points longer
    // to reach it.
    for (int k = 4; k > 0; --k)  // the leaves below the open one
        caixa(p, ESQUERDA - k, CIMA - 1 + k, DIREITA - ESQUERDA + 2 * k, BAIXO - CIMA,
              cor("sand", k % 2 ? 2 : 4));
    for (int y = CIMA; y < BAIXO; ++y)
        for (int x = ESQUERDA; x < DIREITA; ++x) p.em(x, y) = papel(std::abs(x - LOMBADA), x, y);
    caixa(p, LOMBADA, CIMA, 1, BAIXO - CIMA + 3, cor("wood", 2));
    return p;
}

Imagem fundo_do_compendio() {
    Imagem p = livro_aberto();
    faixa(p, 55, 29, 88, 13), faixa(p, 206, 33, 54, 14);
    for (int x : {53, 84, 115, 167, 198, 229})
        for (int y : {48, 79, 110, 141}) nicho(p, x, y, 28, 28);
    return p;
}

void registro_a_esquerda(Imagem& p) {
    faixa(p, 62, 29, 74, 13), faixa(p, 52, 160, 62, 13);
    nicho(p, 49, 53, 6, 104);
}

// Small signs beside the lines of the record sheet: life, defence, attack, level.
void sinais(Imagem& p) {
    constexpr std::array<std::array<const char*, 7>, 4> DESENHOS = {{
        {".r.r...", "rrrrr..", "rRrrr..", ".rrr...", "..r....", ".......", "......."},
        {"sssss..", "sSsss..", "sSsss..", ".sss...", "..s....", ".......", "......."},
        {"....w..", "...w...", "g.w....", ".g.....", "g.g....", ".......", "......."},
        {"..o....", "ooooo..", ".ooo...", ".o.o...", ".......", ".......", "......."},
    }};
    constexpr std::array<int, 4> LINHAS = {121, 135, 148, 161};
    for (size_t k = 0; k < DESENHOS.size(); ++k) {
        nicho(p, 176, LINHAS[k] - 1, 84, 13);
        for (int j = 0; j < 7; ++j)
            for (int i = 0; i < 7; ++i) {
                // A capital is the highlight of its small letter, a dot lets the niche show
                // through, and a letter not named below, here o, becomes gold.
                const char c = DESENHOS[k][static_cast<size_t>(j)][i];
                if (c == '.') continue;
                const Cor8 t = c == 'r'   ? cor("rose", 2)
                               : c == 'R' ? cor("rose", 4)
                               : c == 's' ? cor("sea", 2)
                               : c == 'S' ? cor("sea", 4)
                               : c == 'w' ? cor("stone", 2)
                               : c == 'g' ? cor("wood", 2)
                                          : cor("gold", 2);
                p.pintar(183 + i, LINHAS[k] + 3 + j, t);
            }
    }
}

Imagem fundo_do_registro(bool lista) {
    Imagem p = livro_aberto();
    registro_a_esquerda(p);
    nicho(p, 172, 28, 90, 25);
    // The list needs the lower part of the right page free, so this variant ends before the niches
    // and signs.
    if (lista) {
        faixa(p, 174, 55, 76, 12);
        return p;
    }
    nicho(p, 160, 55, 55, 65), nicho(p, 219, 64, 46, 55);
    sinais(p);
    return p;
}

Imagem frente(bool compendio) {
    Imagem p(LARGURA, ALTURA);
    for (int x = 0; x < 4; ++x) {  // the ribbon that keeps the page, its end cut like a swallow's tail
        const Cor8 c = cor("teal", x == 0 ? 4 : x == 3 ? 2 : 3);
        // The two outer columns hang 14 points below the page and the two inner ones 11, which
        // cuts the notch of 3.
        const bool ponta = x == 0 || x == 3;
        caixa(p, LOMBADA - 2 + x, CIMA - 2, 1, 8, c), caixa(p, LOMBADA - 2 + x, BAIXO, 1, ponta ? 14 : 11, c);
    }
    if (compendio) seta(p, 43, 103, false), seta(p, 260, 103, true);
    return p;
}

// For a phone held upright: the right page lies below the left one, and the book opens upwards.
Imagem em_pe(const Imagem& fundo, const Imagem& frente) {
    // PAGINA leaves out canvas columns 147 to 159 round the spine. With ALTA = 160 the sheet is
    // 127 by 346: the left page fills rows 8 to 167, the fold 10 more, and the right page rows 178
    // to 337.
    constexpr int ALTA = BAIXO - CIMA, L = PAGINA + 2 * CAPA, A = 2 * (ALTA + CAPA) + DOBRA;
    Imagem p(L, A), aberto = fundo;
    // The front goes on before the pages are cut out, so each arrow moves with its own page. The
    // ribbon lies in the strip at the spine and drops out.
    aberto.colar(frente, 0, 0);
    capa(p, 0, 0, L, A);
    for (const bool direita : {false, true}) {
        const int y = CAPA + (direita ? ALTA + DOBRA : 0);
        caixa(p, CAPA - 1, y - 1, PAGINA + 2, ALTA + 2, cor("sand", 2));
        p.colar(aberto.recorte(direita ? DIREITA - PAGINA : ESQUERDA, CIMA, PAGINA, ALTA), CAPA, y);
    }
    for (int x = CAPA + 6; x < L - CAPA - 8; x += 12) {  // the thread that holds the pages
        // Each stitch covers the fold and 3 points of both pages. The dark box is one point wider
        // and taller than the gold on it and remains as its shadow.
        caixa(p, x, CAPA + ALTA - 3, 3, DOBRA + 6, cor("rose", 0));
        caixa(p, x, CAPA + ALTA - 3, 2, DOBRA + 5, cor("gold", 3));
        caixa(p, x, CAPA + ALTA - 3, 1, DOBRA + 5, cor("gold", 4));
    }
    return p;
}

Imagem linha(bool escolhida) {
    Imagem p(82, 12);
    if (!escolhida) {
        caixa(p, 0, 11, 82, 1, cor("sand", 2));
        return p;
    }
    caixa(p, 0, 0, 82, 12, cor("gold", 4)), moldura(p, 0, 0, 82, 12, cor("gold", 2));
    caixa(p, 1, 1, 80, 1, cor("gold", 5));
    return p;
}

Imagem corredica() {
    Imagem p(6, 12);
    caixa(p, 0, 0, 6, 12, cor("rose", 2)), moldura(p, 0, 0, 6, 12, cor("rose", 0));
    caixa(p, 1, 1, 1, 10, cor("rose", 4)), caixa(p, 2, 5, 2, 2, cor("gold", 4));
    return p;
}

// A leaf, or the cover, on its way from the right side (0) to the left side (1): it lifts towards the reader.
void folha_no_ar(Imagem& p, int cx, int cy, double t, bool capa) {
    const int larga = DIREITA - LOMBADA + (capa ? 8 : 0), cima = CIMA - (capa ? 8 : 0),
              baixo = BAIXO + (capa ? 8 : 0);
    // The turn is half a circle: the cosine gives the visible width, negative once the leaf is
    // past the spine, and the sine how far it is lifted.
    const double a = t * std::numbers::pi, lado = std::cos(a), alto = std::sin(a);
    // At t = 0.5 the width is nearly 0; the minimum of 1 keeps the division by n below valid and
    // the upright leaf visible.
    const int n = std::max(1, static_cast<int>(std::abs(lado) * larga));
    for (int i = 0; i <= n; ++i) {
        // k runs from 0 at the spine to 1 at the free edge. Upright, that edge has its top 51
        // points higher and its bottom 41, so it is 10 points taller and looks nearer.
        const double k = static_cast<double>(i) / n, sobe = alto * k * 46, cresce = alto * k * 5;
        const int x = cx + LOMBADA + (lado >= 0 ? i : -i);
        const int y0 = cy + cima - static_cast<int>(sobe + cresce),
                  y1 = cy + baixo - static_cast<int>(sobe - cresce);
        for (int y = y0; y < y1; ++y) {
            // Distance to the nearest edge, without the spine's side: there the leaf is bound and
            // gets no border.
            const int dentro = std::min({y - y0, y1 - 1 - y, n - i});
            // A leaf shows paper on both sides, the cover only after the middle, when its inside
            // is seen, with a leather rim.
            if (!capa || lado < 0) {
                const int sombra = alto > 0.85 ? 1 : 0;
                p.pintar(x, y,
                         dentro == 0          ? cor("sand", 2)
                         : capa && dentro < 6 ? cor("rose", 1)
                                              : cor("sand", (i < 6 ? 3 : 4) - sombra));
                continue;
            }
            // Measured on the cover as it lies flat, not on the screen, so the eye and its ring
            // are squeezed together with the cover. The eye is 22 points to each side and about 12
            // up and down.
            const double ex = (k - 0.5) * larga,
                         ey = (static_cast<double>(y - y0) / (y1 - y0) - 0.5) * (baixo - cima),
                         r = std::hypot(ex, ey);
            const bool olho = std::hypot(ex, ey * 1.8) < 22, pupila = r < 8;
            p.pintar(x, y,
                     dentro == 0        ? cor("rose", 0)
                     : dentro == 4      ? cor("gold", 3)
                     : pupila           ? cor("ink", 0)
                     : olho             ? cor("gold", r < 12 ? 2 : 4)
                     : r > 30 && r < 32 ? cor("gold", 3)
                                        : cor("rose", alto > 0.6 ? 2 : 1));
        }
    }
}

// The book closed is its right half only: cover, block and what is not yet opened.
Imagem abrir(int quadros) {
    Imagem folha(CELULA * COLUNAS, CELULA * ((quadros + COLUNAS - 1) / COLUNAS));
    const Imagem aberto = livro_aberto();
    for (int q = 0; q < quadros; ++q) {
        Imagem p(CELULA, CELULA);
        // Includes both ends, 0 and 1, so quadros must be at least 2.
        const double t = static_cast<double>(q) / (quadros - 1);
        const int meio = LOMBADA - 2;
        p.colar(aberto.recorte(meio, 0, LARGURA - meio, ALTURA), meio - CELULA_X, -CELULA_Y);
        folha_no_ar(p, -CELULA_X, -CELULA_Y, t, true);
        // The last frame is covered by the whole open book, so the animation ends on the picture
        // that the backgrounds are built on.
        if (q == quadros - 1) p.colar(aberto, -CELULA_X, -CELULA_Y);
        folha.colar(p, q % COLUNAS * CELULA, q / COLUNAS * CELULA);
    }
    return folha;
}

Imagem virar(int quadros, bool direita) {
    Imagem folha(CELULA * COLUNAS, CELULA * ((quadros + COLUNAS - 1) / COLUNAS));
    for (int q = 0; q < quadros; ++q) {
        Imagem p(CELULA, CELULA);
        // Taken at the middle of each step: 15 frames run from 1/30 to 29/30, since a leaf lying
        // flat would add nothing to the page under it. Turning back runs the same way from the
        // other end.
        const double t = (q + 0.5) / quadros;
        folha_no_ar(p, -CELULA_X, -CELULA_Y, direita ? t : 1 - t, false);
        folha.colar(p, q % COLUNAS * CELULA, q / COLUNAS * CELULA);
    }
    return folha;
}

Imagem seta_solta(bool direita) {
    Imagem p(7, 11);
    seta(p, 0, 0, direita);
    return p;
}

}  // namespace

// The names become part of file names in the program that writes the pictures, so renaming one
// here renames its file.
std::vector<std::pair<std::string, Imagem>> paginas_do_bestiario() {
    return {{"FUNDO_COMP", fundo_do_compendio()},
            {"FRENTE_COMP", frente(true)},
            {"FUNDO_REG", fundo_do_registro(false)},
            {"FUNDO_REG2", fundo_do_registro(true)},
            {"FRENTE_REG", frente(false)},
            {"PE_COMP", em_pe(fundo_do_compendio(), frente(true))},
            {"PE_REG", em_pe(fundo_do_registro(false), frente(false))},
            {"PE_REG2", em_pe(fundo_do_registro(true), frente(false))},
            {"SLIDER", corredica()},
            {"SETA_D", seta_solta(true)},
            {"SETA_E", seta_solta(false)},
            {"SEL", linha(true)},
            {"BARRA", linha(false)},
            {"LIVRO_ABRIR", abrir(12)},
            {"VIRAR_D", virar(15, true)},
            {"VIRAR_E", virar(15, false)}};
}
