// a_pe::caminho finds the way on foot around what stands between two places: a monster's to whoever strikes it, or
// the one that somebody saved himself by a leap. It looks sixteen tiles far. `pode(x, y)`: may one stand there?
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <utility>
#include <vector>

#include "comum/medidas.h"
#include "motor/valores/vec2.h"

namespace a_pe {

// Nothing is between these places, or as near to `la` as that.
template <class Pode>
bool em_linha(Vec2 de, Vec2 la, double perto, const Pode& pode) {
    constexpr double SONDA = TILE / 4;
    const double d = de.distancia(la);
    for (double s = SONDA; s < d - perto; s += SONDA)
        if (!pode(de.x + (la.x - de.x) * s / d, de.y + (la.y - de.y) * s / d)) return false;
    return true;
}

constexpr int LONGE = 16;  // tiles
// One slips through between two trees that touch at a corner.
constexpr std::pair<int, int> VIZINHOS[] = {{1, 0}, {-1, 0}, {0, 1},  {0, -1},
                                            {1, 1}, {1, -1}, {-1, 1}, {-1, -1}};

// The middle of each tile on the way from `de` to within `perto` of `la`, the next one last, of `passos` tiles at
// most; if it does not lead so near, then as near as it does, though no farther off than `ou`.
template <class Pode>
std::optional<std::vector<Vec2>> caminho(Vec2 de, Vec2 la, double perto, double ou, int passos,
                                         const Pode& pode) {
    constexpr int LADO = 2 * LONGE + 1;
    struct Passo {
        int i = 0, j = 0, n = 0;
        size_t antes = 0;
    };
    std::array<bool, LADO * LADO> visto{};
    std::array<Passo, LADO * LADO> fila;
    const double x0 = std::floor(de.x / TILE) - LONGE, y0 = std::floor(de.y / TILE) - LONGE;
    size_t vez = 0, fim = 0, melhor = 0;
    const auto onde = [&](size_t k) {
        return Vec2{(x0 + fila[k].i + 0.5) * TILE, (y0 + fila[k].j + 0.5) * TILE};
    };
    const auto ir = [&](const Passo& p) {
        if (p.i < 0 || p.j < 0 || p.i >= LADO || p.j >= LADO || p.n > passos) return;
        if (std::exchange(visto[static_cast<size_t>(p.j * LADO + p.i)], true)) return;
        fila[fim] = p;
        if (p.n == 0 || pode(onde(fim).x, onde(fim).y)) ++fim;
    };
    const auto falta = [&](size_t k) { return onde(k).distancia(la); };
    for (ir({LONGE, LONGE}); vez < fim && falta(melhor) > perto; ++vez) {
        const Passo p = fila[vez];
        if (falta(vez) < falta(melhor)) melhor = vez;
        for (const auto& [di, dj] : VIZINHOS) ir({p.i + di, p.j + dj, p.n + 1, vez});
    }
    if (falta(melhor) > std::max(perto, ou)) return {};
    std::vector<Vec2> r;
    for (size_t k = melhor; k > 0; k = fila[k].antes) r.push_back(onde(k));
    return r;
}

}  // namespace a_pe
