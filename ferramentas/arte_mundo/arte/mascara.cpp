/*
 * Combines, moves, grows and fills pixel masks, and computes smooth noise from a grid of random
 * values. A mask holds one byte per pixel, 0 or 1; shapes are added to what is already set, and
 * the copying operations leave their source as it was. The noise draws its grid once and
 * afterwards just reads it.
 */
#include "ferramentas/arte_mundo/arte/mascara.h"

#include <algorithm>
#include <cmath>

#include "ferramentas/base/sorteio.h"

namespace arte {

// Points are paired by index, so both masks need the same width and height; this is not checked.
Mascara& Mascara::operator|=(const Mascara& m) {
    for (size_t i = 0; i < pontos_.size(); ++i) pontos_[i] |= m.pontos_[i];
    return *this;
}

Mascara& Mascara::operator&=(const Mascara& m) {
    for (size_t i = 0; i < pontos_.size(); ++i) pontos_[i] &= m.pontos_[i];
    return *this;
}

Mascara Mascara::operator~() const {
    Mascara r = *this;
    // Logical not keeps the bytes at 0 or 1, which the bitwise operators above rely on.
    for (auto& p : r.pontos_) p = !p;
    return r;
}

Mascara Mascara::movida(int dx, int dy) const {
    Mascara r(largura_, altura_);
    cada([&](int x, int y) { r.por(x + dx, y + dy); });
    return r;
}

// Reads the old mask and writes to a copy, so the shape grows by exactly one pixel in four
// directions; in place, new points would spread further.
Mascara Mascara::crescida() const {
    Mascara r = *this;
    cada([&](int x, int y) { r.por(x + 1, y), r.por(x - 1, y), r.por(x, y + 1), r.por(x, y - 1); });
    return r;
}

bool Mascara::vazia() const {
    return std::none_of(pontos_.begin(), pontos_.end(), [](uint8_t p) { return p; });
}

void Mascara::elipse(double cx, double cy, double rx, double ry) {
    rx = std::max(rx, .5), ry = std::max(ry, .5);
    const int x0 = std::max(0, static_cast<int>(cx - rx) - 1),
              x1 = std::min(largura_ - 1, static_cast<int>(cx + rx) + 1);
    const int y0 = std::max(0, static_cast<int>(cy - ry) - 1),
              y1 = std::min(altura_ - 1, static_cast<int>(cy + ry) + 1);
    for (int y = y0; y <= y1; ++y)
        for (int x = x0; x <= x1; ++x) {
            const double u = (x - cx) / rx, v = (y - cy) / ry;
            // The limit just below 1 drops lone pixels at the tips: with rx = 5 around a whole cx,
            // the middle row reaches 4 to each side.
            if (u * u + v * v <= .985) pontos_[indice(x, y)] = 1;
        }
}

// Fills between the crossings of each row with the edges; corners and edges belong to the shape.
void Mascara::poligono(const std::vector<Ponto>& cantos) {
    struct Lado {
        int x0, y0, y_min, y_max;
        float inclinacao;
    };
    std::vector<Lado> lados;
    int y_min = altura_ - 1, y_max = 0;
    auto fila = [&](int xa, int xb, int y) {
        if (y < 0 || y >= altura_) return;
        for (int x = std::max(0, xa); x <= std::min(xb, largura_ - 1); ++x) pontos_[indice(x, y)] = 1;
    };
    for (size_t i = 0; i < cantos.size(); ++i) {
        const Ponto &a = cantos[i], &b = cantos[(i + 1) % cantos.size()];
        const int x0 = static_cast<int>(std::nearbyint(a.x)), y0 = static_cast<int>(std::nearbyint(a.y));
        const int x1 = static_cast<int>(std::nearbyint(b.x)), y1 = static_cast<int>(std::nearbyint(b.y));
        y_min = std::min({y_min, y0, y1}), y_max = std::max({y_max, y0, y1});
        // Level edges are filled at once and not stored, which also keeps the slope from dividing
        // by zero.
        if (y0 == y1)
            fila(std::min(x0, x1), std::max(x0, x1), y0);
        else
            lados.push_back(
                {x0, y0, std::min(y0, y1), std::max(y0, y1), static_cast<float>(x1 - x0) / (y1 - y0)});
    }
    std::vector<float> cortes;
    for (int y = std::max(0, y_min); y <= std::min(y_max, altura_ - 1); ++y) {
        cortes.clear();
        // Crossings must pair up from left to right. For corners (8,0), (0,4), (8,8), row 4 yields
        // 0 twice from the ending edge, 0 from the starting one and 8: the pairs 0-0 and 0-8 fill
        // it. With 0 counted twice in all, the 8 would be left alone.
        for (const Lado& l : lados) {
            if (y < l.y_min || y > l.y_max) continue;
            cortes.push_back((y - l.y0) * l.inclinacao + l.x0);
            // An edge that ends here still closes the row above.
            if (y == l.y_max && y < y_max) cortes.push_back(cortes.back());
        }
        std::sort(cortes.begin(), cortes.end());
        for (size_t i = 1; i < cortes.size(); i += 2)
            fila(static_cast<int>(std::floor(cortes[i - 1] + .5F)),
                 static_cast<int>(std::ceil(cortes[i] - .5F)), y);
    }
}

Ruido::Ruido(int largura, int altura, double celula, uint32_t semente)
    : celula_(celula), colunas_(static_cast<int>(largura / celula) + 3) {
    Sorteio sorteio = Sorteio::simples(semente);
    nos_.resize(static_cast<size_t>(colunas_) * (static_cast<int>(altura / celula) + 3));
    for (double& n : nos_) n = sorteio.real();
}

double Ruido::operator()(int x, int y) const {
    const double fx = x / celula_, fy = y / celula_;
    const int j = static_cast<int>(fx), i = static_cast<int>(fy);
    double u = fx - j, v = fy - i;
    // The curve is flat at both ends, so cell borders do not show: .25 becomes about .16.
    u = u * u * (3 - 2 * u), v = v * v * (3 - 2 * v);
    // Nothing is clipped, so x and y must lie inside the size given at construction; the spare
    // nodes there cover the right and lower neighbours.
    const double* n = &nos_[static_cast<size_t>(i) * colunas_ + j];
    return (n[0] * (1 - u) + n[1] * u) * (1 - v) + (n[colunas_] * (1 - u) + n[colunas_ + 1] * u) * v;
}

}  // namespace arte
