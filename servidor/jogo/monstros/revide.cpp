#include "servidor/jogo/monstros/revide.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "comum/js.h"
#include "comum/medidas.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/mundo/presenca.h"

namespace {

constexpr double LEMBRA_MS = 1000, SONDA = TILE / 4;
constexpr int LONGE = 16;  // tiles: farther it follows nobody
constexpr int VOLTA = 32;  // … and it takes no longer way around
// It slips through between two trees that touch at a corner.
constexpr std::pair<int, int> VIZINHOS[] = {{1, 0}, {-1, 0}, {0, 1},  {0, -1},
                                            {1, 1}, {1, -1}, {-1, 1}, {-1, -1}};

PontoDeMob meio(int tx, int ty) { return {(tx + 0.5) * TILE, (ty + 0.5) * TILE}; }
int tile(double px) { return static_cast<int>(std::floor(px / TILE)); }

}  // namespace

bool RevideDeMonstros::pode(MobDoServidor& m, const Conexao::Ref& cx) const {
    if (m.passivo) return true;
    const auto& onde = cx->estado<Presenca>().pos;
    if (!onde || AlvosDeMonstros::em_paz(*onde)) return false;
    auto& ja = m.chega;
    const double agora = JS::agora();
    if (ja.quem != cx->id || agora - ja.t > LEMBRA_MS || agora < ja.t)
        ja = {cx->id, agora, caminho(m, {onde->x, onde->y}).has_value()};
    return ja.sim;
}

bool RevideDeMonstros::em_linha(const MobDoServidor& m, PontoDeMob la, double alcance) const {
    const double d = m.pos.distancia(la);
    for (double s = SONDA; s < d - alcance; s += SONDA)
        if (!m_.pode(m, m.pos.x + (la.x - m.pos.x) * s / d, m.pos.y + (la.y - m.pos.y) * s / d)) return false;
    return true;
}

std::optional<std::vector<PontoDeMob>> RevideDeMonstros::caminho(const MobDoServidor& m,
                                                                 PontoDeMob la) const {
    if (em_linha(m, la, m.alcance)) return std::vector<PontoDeMob>{};

    constexpr int LADO = 2 * LONGE + 1;
    struct Passo {
        int i = 0, j = 0, n = 0;
        size_t de = 0;  // the step before
    };
    std::array<bool, LADO * LADO> visto{};
    std::array<Passo, LADO * LADO> fila;
    const int x0 = tile(m.pos.x) - LONGE, y0 = tile(m.pos.y) - LONGE;
    size_t de = 0, ate = 0, melhor = 0;
    const auto onde = [&](const Passo& p) { return meio(x0 + p.i, y0 + p.j); };
    const auto ir = [&](const Passo& p) {
        if (p.i < 0 || p.j < 0 || p.i >= LADO || p.j >= LADO || p.n > VOLTA) return;
        if (std::exchange(visto[static_cast<size_t>(p.j * LADO + p.i)], true)) return;
        if (p.n == 0 || m_.pode(m, onde(p).x, onde(p).y)) fila[ate++] = p;
    };
    const auto falta = [&](size_t k) { return onde(fila[k]).distancia(la); };
    for (ir({LONGE, LONGE}); de < ate && falta(melhor) > m.alcance; ++de) {
        const Passo p = fila[de];
        if (falta(de) < falta(melhor)) melhor = de;
        for (const auto& [di, dj] : VIZINHOS) ir({p.i + di, p.j + dj, p.n + 1, de});
    }
    if (falta(melhor) > m.alcance * PRESO_ESTICA) return {};
    std::vector<PontoDeMob> r;
    for (size_t k = melhor; k > 0; k = fila[k].de) r.push_back(onde(fila[k]));
    std::ranges::reverse(r);
    return r;
}
