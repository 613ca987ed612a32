/*
 * Fills and reshapes a grid of palette colours in which zero or above is paint and a negative
 * value is empty. Boxes and lines write to the grid directly, while ellipses and polygons are
 * first marked in a mask of the same size and then painted through it. The const methods leave
 * this picture as it is. espelhado and contornado move the foot point, lights, doors and chimneys
 * along with the points, but recorte and ampliado carry over nothing except colours.
 */
#include "ferramentas/arte_mundo/arte/quadro.h"

#include <algorithm>
#include <cmath>

namespace arte {

Molde::Molde(std::string_view texto) {
    while (texto.starts_with('\n')) texto.remove_prefix(1);
    while (texto.ends_with('\n')) texto.remove_suffix(1);
    // The last row may have no newline after it, so the step is held to the text that is left. A
    // blank row between others stays as an empty string: "ab\n\ncd" gives three rows.
    for (size_t fim; !texto.empty(); texto.remove_prefix(std::min(texto.size(), fim + 1))) {
        fim = std::min(texto.find('\n'), texto.size());
        linhas_.emplace_back(texto.substr(0, fim));
        largura_ = std::max(largura_, static_cast<int>(fim));
    }
}

Quadro::Quadro(int largura, int altura, Cor fundo)
    : pe{largura / 2, altura - 1},
      largura_(largura),
      altura_(altura),
      pontos_(static_cast<size_t>(largura) * altura, fundo) {}

void Quadro::caixa(int x, int y, int largura, int altura, Cor c) {
    // The limits are half-open and cut to the grid before the loop, so indice needs no check
    // inside it. A width or height of zero or less paints nothing.
    const int x0 = std::max(0, x), x1 = std::min(largura_, x + largura);
    const int y0 = std::max(0, y), y1 = std::min(altura_, y + altura);
    for (int j = y0; j < y1; ++j)
        for (int i = x0; i < x1; ++i) pontos_[indice(i, j)] = c;
}

void Quadro::linha(double x0, double y0, double x1, double y1, Cor c, int grossura) {
    // One step for each point along the longer axis leaves no gaps, and the minimum of 1 avoids
    // dividing by zero when both ends meet. From (0, 0) to (4, 2) n is 4. A thick line grows to
    // the right and down from its path.
    const int n = std::max(1, static_cast<int>(std::max(std::abs(x1 - x0), std::abs(y1 - y0))));
    for (int k = 0; k <= n; ++k)
        caixa(static_cast<int>(std::nearbyint(x0 + (x1 - x0) * k / n)),
              static_cast<int>(std::nearbyint(y0 + (y1 - y0) * k / n)), grossura, grossura, c);
}

void Quadro::elipse(double cx, double cy, double rx, double ry, Cor c) {
    Mascara m = mascara_vazia();
    m.elipse(cx, cy, rx, ry);
    pintar(m, c);
}

void Quadro::poligono(const std::vector<Ponto>& cantos, Cor c) {
    Mascara m = mascara_vazia();
    m.poligono(cantos);
    pintar(m, c);
}

void Quadro::pintar(const Mascara& onde, Cor c) {
    onde.cada([&](int x, int y) { ponto(x, y, c); });
}

void Quadro::escurecer(const Mascara& onde) {
    onde.cada([&](int x, int y) { ponto(x, y, mais_escura(em(x, y))); });
}

void Quadro::escurecer(int x, int y, int largura, int altura) {
    for (int j = std::max(0, y); j < std::min(altura_, y + altura); ++j)
        for (int i = std::max(0, x); i < std::min(largura_, x + largura); ++i)
            ponto(i, j, mais_escura(em(i, j)));
}

void Quadro::estampar(const Molde& molde, const Chave& chave, int x, int y, bool espelhado) {
    for (int j = 0; j < molde.altura(); ++j) {
        const std::string& fila = molde.linhas()[j];
        const int n = static_cast<int>(fila.size());
        for (int i = 0; i < n; ++i) {
            const char letra = fila[espelhado ? n - 1 - i : i];
            // Only '.' leaves the point under it alone. A letter the Chave was not given yields
            // nada, which is written and so clears the point.
            if (letra != '.') ponto(x + i, y + j, chave[letra]);
        }
    }
}

void Quadro::colar(const Quadro& q, int x, int y) {
    for (int j = 0; j < q.altura_; ++j)
        for (int i = 0; i < q.largura_; ++i)
            if (const Cor c = q.pontos_[q.indice(i, j)]; c >= 0) ponto(x + i, y + j, c);
}

Mascara Quadro::solido() const {
    Mascara m = mascara_vazia();
    for (int y = 0; y < altura_; ++y)
        for (int x = 0; x < largura_; ++x)
            if (pontos_[indice(x, y)] >= 0) m.por(x, y);
    return m;
}

Quadro Quadro::espelhado() const {
    Quadro q = *this;
    // Reads from this picture and writes to the copy, so no point is overwritten before it is
    // used. The copied sombra is not turned, as the light stays at the upper left.
    for (int y = 0; y < altura_; ++y)
        for (int x = 0; x < largura_; ++x) q.pontos_[indice(x, y)] = pontos_[indice(largura_ - 1 - x, y)];
    q.pe.x = largura_ - 1 - pe.x;
    for (Brilho& b : q.brilhos) b.x = largura_ - 1 - b.x;
    for (auto* lugares : {&q.portas, &q.chamines})
        for (Lugar& p : *lugares) p.x = largura_ - 1 - p.x;
    return q;
}

Quadro Quadro::recorte(int x, int y, int largura, int altura) const {
    Quadro q(largura, altura);
    for (int j = 0; j < altura; ++j)
        for (int i = 0; i < largura; ++i) q.ponto(i, j, em(x + i, y + j));
    return q;
}

Quadro Quadro::ampliado(int vezes) const {
    Quadro q(largura_ * vezes, altura_ * vezes);
    for (int y = 0; y < q.altura_; ++y)
        for (int x = 0; x < q.largura_; ++x) q.ponto(x, y, em(x / vezes, y / vezes));
    return q;
}

Imagem Quadro::imagem(int vezes) const {
    Imagem im(largura_, altura_);
    for (int y = 0; y < altura_; ++y)
        for (int x = 0; x < largura_; ++x) im.em(x, y) = cor8(pontos_[indice(x, y)]);
    return vezes > 1 ? im.ampliada(vezes) : im;
}

Quadro Quadro::contornado() const {
    Quadro q(largura_ + 2, altura_ + 2);
    q.colar(*this, 1, 1);
    // Goes one point past each side, because the line also lies outside the old edge; em answers
    // nada there.
    for (int y = -1; y <= altura_; ++y)
        for (int x = -1; x <= largura_; ++x) {
            if (em(x, y) >= 0) continue;
            // The first neighbour that has a colour and is no flame decides, looking below, right,
            // left and then above. A positive dx + dy means the figure lies below or to the right,
            // so this point is on its lit side.
            for (const auto& [dx, dy] : {std::pair{0, 1}, {1, 0}, {-1, 0}, {0, -1}}) {
                const Cor c = em(x + dx, y + dy);
                if (c < 0 || std::ranges::find(FOGO, c) != FOGO.end()) continue;  // a flame has no edge
                q.ponto(x + 1, y + 1, do_contorno(c, dx + dy > 0));
                break;
            }
        }
    // Whatever is stored in picture coordinates moves by one with the points; sombra is measured
    // from the foot point and stays.
    q.pe = {pe.x + 1, pe.y + 1}, q.sombra = sombra, q.parede = parede;
    if (q.parede) ++q.parede->x;
    q.brilhos = brilhos, q.portas = portas, q.chamines = chamines;
    for (Brilho& b : q.brilhos) ++b.x, ++b.y;
    for (auto* lugares : {&q.portas, &q.chamines})
        for (Lugar& p : *lugares) ++p.x, ++p.y;
    return q;
}

void Quadro::somar_sombra(Mascara& chao, int x, int y) const {
    if (sombra) {
        chao.elipse(x + sombra->dx, y + sombra->dy, sombra->rx, sombra->ry);
    } else if (parede) {
        // a is the wall's left end on the ground once the foot point stands on x. With pe.x 20,
        // parede->x 5 and x 100 it is 85.
        const double a = x - pe.x + parede->x, b = a + parede->largura, f = y;
        chao.poligono(
            {{a + 2, f + 2}, {b, f + 2}, {b + 9, f - 5}, {b + 9, f - 24}, {b, f - 30}, {a + 2, f - 10}});
    }
}

}  // namespace arte
