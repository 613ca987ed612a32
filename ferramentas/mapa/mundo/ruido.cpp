/*
 * Makes smooth noise from a seed, and a scattered number for a tile, the same on every run. The
 * constructor fills a grid of random nodes, em blends the four round a place, and solto asks em at
 * a turned place.
 */
#include "ferramentas/mapa/mundo/ruido.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "ferramentas/mapa/mundo/medidas.h"

namespace {

// Flat at both ends, so no creases show along the nodes.
double suave(double t) { return t * t * (3 - 2 * t); }

}  // namespace

Ruido::Ruido(uint32_t semente, double passo)
    : passo_(passo),
      colunas_(static_cast<int>(LARGURA_MUNDO / passo) + 3),
      linhas_(static_cast<int>(ALTURA_MUNDO / passo) + 3) {
    // Only the raw engine is used: its numbers are fixed by the language, those of std:: distributions are
    // not.
    std::mt19937 sorte(semente);
    nos_.resize(static_cast<size_t>(colunas_) * linhas_);
    for (float& n : nos_) {
        // Two draws join into a fraction of 53 bits, stretched to between -1 and 1.
        const double alto = sorte() >> 5, baixo = sorte() >> 6;
        n = static_cast<float>((alto * 67108864.0 + baixo) / 9007199254740992.0 * 2 - 1);
    }
}

double Ruido::em(double x, double y) const {
    // Stays below the last node, as the blend also reads the next column and row: with 10 columns
    // `i` is at most 8.
    x = std::clamp(x / passo_, 0.0, colunas_ - 1.001);
    y = std::clamp(y / passo_, 0.0, linhas_ - 1.001);
    const int i = static_cast<int>(x), j = static_cast<int>(y);
    const double fx = suave(x - i), fy = suave(y - j);
    const float* n = &nos_[static_cast<size_t>(j) * colunas_ + i];
    const float* m = n + colunas_;
    return (n[0] * (1 - fx) + n[1] * fx) * (1 - fy) + (m[0] * (1 - fx) + m[1] * fx) * fy;
}

double Ruido::solto(double x, double y) const {
    // Turned places that fall off the world's edge are folded back in.
    auto dobrar = [](double v, double tamanho) {
        v = std::abs(v);
        return v > tamanho ? 2 * tamanho - v : v;
    };
    // 0.8 and 0.6 turn without stretching.
    return em(dobrar(0.8 * x + 0.6 * y, LARGURA_MUNDO), dobrar(0.8 * y - 0.6 * x, ALTURA_MUNDO));
}

uint32_t sorte_do_lugar(int x, int y, uint32_t uso) {
    uint32_t h =
        static_cast<uint32_t>(x) * 0x9E3779B1U ^ static_cast<uint32_t>(y) * 0x85EBCA77U ^ uso * 0xC2B2AE3DU;
    h = (h ^ (h >> 15)) * 0x2C1B3C6DU;
    h = (h ^ (h >> 12)) * 0x297A2D39U;
    return h ^ (h >> 15);
}
