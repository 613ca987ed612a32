/*
 * Lays out a text lazily and draws it. Escrito keeps one laid-out block that measuring and drawing
 * share, and asks its subclass for the stretches to put in it: one for a plain text, one per
 * marked part for a rich one. Changing the text or its letter only marks the block as stale, and
 * the next call that needs it builds it again in `dispor`.
 */
#include "motor/palco/controles/rotulo.h"

#include <algorithm>
#include <cmath>

#include "motor/palco/controles/tema.h"

namespace {

// A text that wraps needs no width of its own, but a narrow place would make a tower of single letters of it.
constexpr double LARGURA_DE_QUEBRA = 120, LARGURA_DE_CORTE = 24;

}  // namespace

Escrito::Escrito(Letra letra) : letra_(std::move(letra)) {}

void Escrito::mudou_o_texto() {
    // -1 matches no width that is asked for, so the next `dispor` lays out anew; 0 would mean a
    // layout without limit.
    disposto_para_ = -1;
    mudou_de_medida();
}

void Escrito::por_letra(Letra letra) {
    if (letra == letra_) return;
    letra_ = std::move(letra);
    mudou_a_letra();
}

void Escrito::por_cor(Cor cor) {
    if (letra_.cor == cor) return;
    letra_.cor = cor;
    // Stretches carry the colour, so TextoRico must drop those it has built.
    mudou_a_letra();
}

void Escrito::alinhar(Alinhar horizontal, Alinhar vertical) {
    // Read only when drawing, so the layout stays valid.
    horizontal_ = horizontal, vertical_ = vertical;
}
void Escrito::quebrar(bool sim) {
    quebra_ = sim;
    mudou_o_texto();
}
void Escrito::cortar(bool sim) {
    corta_ = sim;
    mudou_o_texto();
}
void Escrito::por_linhas(int maximo) {
    // Clamped before the cast, which would wrap: 300 becomes 255, not 44.
    linhas_ = static_cast<uint8_t>(std::clamp(maximo, 0, 255));
    mudou_o_texto();
}
void Escrito::por_entrelinha(double pontos) {
    entrelinha_ = static_cast<float>(pontos);
    mudou_o_texto();
}

// The block is kept while limit and fonts are the same, or when it was laid out without limit and
// fits: a text 80 wide, measured at 0, also serves for 200, but is broken again for 60.
const BlocoDeTexto& Escrito::dispor(double largura) const {
    const float limite = quebra_ || corta_ ? static_cast<float>(largura) : 0;
    // Whatever is not narrower than the text leaves it as it is.
    const bool serve = limite == disposto_para_ || (disposto_para_ == 0 && limite >= bloco_.largura());
    if (serve && fontes_ == Fonte::mudancas()) return bloco_;
    bloco_.dispor(trechos(), {.largura = limite,
                              .quebrar = quebra_,
                              .reticencias = corta_,
                              .maximo_de_linhas = linhas_,
                              .entrelinha = entrelinha_});
    disposto_para_ = limite;
    fontes_ = Fonte::mudancas();
    return bloco_;
}

const BlocoDeTexto& Escrito::bloco() const { return dispor(tamanho().x); }

double Escrito::medir_largura() const {
    const double inteira = dispor(0).largura();
    if (!quebra_ && !corta_) return inteira;
    // With a minimum set, that decides the width. Otherwise a wrapping text 300 wide asks for 120,
    // and one 90 wide for 90.
    return minimo_pedido().x > 0 ? 0 : std::min(inteira, quebra_ ? LARGURA_DE_QUEBRA : LARGURA_DE_CORTE);
}

// At least 1, as a width of 0 would lay the text out without limit.
double Escrito::medir_altura(double largura) const { return dispor(std::max(largura, 1.0)).altura(); }

void Escrito::desenhar(Pintor& p) {
    const BlocoDeTexto& b = dispor(std::max(tamanho().x, 1.0));
    // Negative when the text is higher than its place: centred, it then sticks out above and
    // below.
    const double sobra = tamanho().y - b.altura();
    const double y = vertical_ == Alinhar::Inicio   ? 0
                     : vertical_ == Alinhar::Centro ? std::floor(sobra / 2)
                                                    : sobra;
    escrever(p, b, trechos(), {0, y}, tamanho().x, letra_, horizontal_);
}

// --- Rotulo ---

Rotulo::Rotulo(std::string texto) : Rotulo(std::move(texto), tema().letra) {}
Rotulo::Rotulo(std::string texto, Letra letra) : Escrito(std::move(letra)), texto_(std::move(texto)) {}

void Rotulo::por_texto(std::string texto) {
    if (texto == texto_) return;
    texto_ = std::move(texto);
    mudou_o_texto();
}

std::span<const Trecho> Rotulo::trechos() const {
    // Kept in a member because the returned span points at it.
    trecho_ = letra_.trecho(texto_);
    return {&trecho_, 1};
}

// --- TextoRico ---

TextoRico::TextoRico(std::string_view marcado) : TextoRico(marcado, tema().letra) {}
TextoRico::TextoRico(std::string_view marcado, Letra letra, Fonte::Ref negrito)
    : Escrito(std::move(letra)), marcado_(ler_marcas(marcado)), negrito_(std::move(negrito)) {
    quebrar();
}

void TextoRico::por_texto(std::string_view marcado) {
    marcado_ = ler_marcas(marcado);
    mudou_a_letra();
}

void TextoRico::mudou_a_letra() {
    // `trechos` compares only the number of parts and the fonts, so a new text with as many parts
    // would otherwise keep the old stretches.
    trechos_.clear();
    mudou_o_texto();
}

std::span<const Trecho> TextoRico::trechos() const {
    if (trechos_.size() == marcado_.partes.size() && trechos_de_ == Fonte::mudancas()) return trechos_;
    trechos_de_ = Fonte::mudancas();
    trechos_.clear();
    trechos_.reserve(marcado_.partes.size());
    const Fonte* negrito = negrito_ ? negrito_.get() : fonte_negrita_padrao().get();
    for (const auto& parte : marcado_.partes) {
        // `ate` is exclusive: from 2 to 5 takes three bytes.
        Trecho t = letra_.trecho(std::string_view(marcado_.texto).substr(parte.de, parte.ate - parte.de));
        if (parte.negrito) t.fonte = negrito;
        if (parte.tamanho) t.tamanho = static_cast<float>(*parte.tamanho);
        t.cor = parte.cor.value_or(letra_.cor);
        t.inclinado = parte.italico;
        t.alinhar = parte.alinhar;
        trechos_.push_back(t);
    }
    return trechos_;
}
