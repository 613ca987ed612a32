/*
 * Measures a speech bubble once, when it is made, and then draws box, tail and text from those
 * measures. Everything is laid out upwards from the point, which lies at 0, 0. Its time runs from
 * ao_entrar, not from the constructor.
 */
#include "cliente/atores/balao.h"

#include "cliente/base/fontes.h"
#include "comum/dados.h"
#include "motor/palco/pintor.h"
#include "motor/palco/texto/utf8.h"

namespace {

constexpr Vec2 MARGEM{12, 8};         // of the box around its text, both sides together
constexpr double ACIMA_DA_PONTA = 8;  // where the box ends
constexpr Cor CONTORNO = Cor(0x2a / 255.0, 0x1a / 255.0, 0x05 / 255.0, 0.9);

Valor cfg() { return dados().obter("game")["balaoFala"]; }

}  // namespace

Balao::Balao(std::string_view texto) {
    ordem = 56;
    firme = true;
    const Valor c = cfg();
    const std::string_view curto = utf8::cortar(texto, static_cast<size_t>(c["maxLetras"].inteiro(90)));
    texto_ = std::string(curto) + (curto.size() < texto.size() ? "…" : "");
    letra_ = {.fonte = Fontes::texto(600),
              .tamanho = c["fonte"].real(11),
              .cor = Cor::de(c["corTexto"].vista(), "#1b1b26")};
    const auto largura = static_cast<float>(c["largura"].real(150));
    const Trecho trecho = letra_.trecho(texto_);
    bloco_.dispor({&trecho, 1}, {.largura = largura});
    // Broken text takes the full width, a single line only its own: one that is 60 wide and 14
    // high gets a box of 72 by 22.
    const bool quebrou = bloco_.linhas().size() > 1;
    tamanho_ = Vec2(quebrou ? largura : bloco_.largura(), bloco_.altura()) + MARGEM;
}

void Balao::ao_entrar() {
    depois(dados().obter("servidor")["rede"]["balaoMs"].real(5000) / 1000, [this] { liberar(); });
}

std::optional<Ret> Balao::moldura() const {
    // Box and tail with 2 pixels to spare on each side, which also takes in the shadow that is
    // moved by 1.
    return Ret(-tamanho_.x / 2 - 2, -tamanho_.y - ACIMA_DA_PONTA - 2, tamanho_.x + 4,
               tamanho_.y + ACIMA_DA_PONTA + 4);
}

void Balao::desenhar(Pintor& p) {
    // The colour is read at each drawing, so a changed table shows on bubbles that are already
    // open.
    const Cor fundo = Cor::de(cfg()["corFundo"].vista(), "#fffaf0").com_alfa(0.97);
    const Ret caixa(-tamanho_.x / 2, -tamanho_.y - ACIMA_DA_PONTA, tamanho_.x, tamanho_.y);
    p.caixa(caixa.movido({1, 1}), {.fundo = Cor(0, 0, 0, 0.25), .raio = 6});
    p.caixa(caixa, {.fundo = fundo, .borda = CONTORNO, .largura = 1, .raio = 6});
    // The tail begins one pixel inside the box and is filled after it, which covers the border
    // there; only its two slanting sides then get a line.
    const Vec2 a(-5, -9), b(5, -9), ponta(0, -1);
    p.poligono({a, b, ponta}, fundo);
    p.linha(a, ponta, CONTORNO, 1.5);
    p.linha(b, ponta, CONTORNO, 1.5);
    const Trecho trecho = letra_.trecho(texto_);
    escrever(p, bloco_, {&trecho, 1}, caixa.canto() + MARGEM / 2, tamanho_.x - MARGEM.x, letra_,
             Alinhar::Centro);
}
