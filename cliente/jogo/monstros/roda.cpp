#include "cliente/jogo/monstros/roda.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Vec2 RAIOS{46, 32};             // seen from above at a slant
constexpr double VAO = 0.9, CABEM = 5.4;  // radians: between two of them, and for all together
constexpr double COSTAS = -PI / 2, FRENTE = PI / 2;
constexpr double LADO = 0.01;
constexpr int PASSADAS = 30;

}  // namespace

std::vector<Vec2> lugares_na_roda(Vec2 heroi, std::span<const Vec2> atacantes) {
    struct Um {
        double angulo;
        int quem;  // -1: before and behind the hero, where nobody is put
    };
    std::vector<Um> roda{{COSTAS, -1}, {FRENTE, -1}};
    for (size_t i = 0; i < atacantes.size(); ++i) {
        const Vec2 d = atacantes[i] - heroi;
        // Who comes from the same point goes to both sides.
        const double lado = i % 2 ? LADO : -LADO;
        roda.push_back({std::atan2(d.y / RAIOS.y, d.x / RAIOS.x) + lado, static_cast<int>(i)});
    }
    std::ranges::stable_sort(roda, {}, &Um::angulo);
    const double vao = std::min(VAO, CABEM / static_cast<double>(roda.size()));
    for (int passada = 0; passada < PASSADAS && roda.size() > 1; ++passada)
        for (size_t i = 0; i < roda.size(); ++i) {
            const bool volta = i + 1 == roda.size();
            Um &a = roda[i], &b = roda[volta ? 0 : i + 1];
            const double falta = vao - (b.angulo + (volta ? 2 * PI : 0) - a.angulo);
            if (falta <= 0) continue;
            if (a.quem < 0 && b.quem < 0) continue;
            const double dele = a.quem < 0 ? 0 : b.quem < 0 ? 1 : 0.5;
            a.angulo -= falta * dele, b.angulo += falta * (1 - dele);
        }
    std::vector<Vec2> lugares(atacantes.size());
    for (const Um& um : roda)
        if (um.quem >= 0)
            lugares[static_cast<size_t>(um.quem)] =
                heroi + Vec2(std::cos(um.angulo) * RAIOS.x, std::sin(um.angulo) * RAIOS.y);
    return lugares;
}
