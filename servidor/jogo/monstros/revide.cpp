#include "servidor/jogo/monstros/revide.h"

#include <array>
#include <cmath>
#include <utility>

#include "comum/js.h"
#include "comum/medidas.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/mundo/presenca.h"

namespace {

constexpr double LEMBRA_MS = 1000, TRAVADO_MS = 1500, SONDA = TILE / 2;
constexpr int LONGE = 16;  // tiles: farther it follows nobody
constexpr int VOLTA = 4;   // … and it takes no way of that many tiles more than twice the straight one
constexpr double ESTICA = TILE;  // where there is no more way, it strikes a little farther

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
        ja = {cx->id, agora, chega(m, {onde->x, onde->y})};
    return ja.sim;
}

bool RevideDeMonstros::em_linha(const MobDoServidor& m, PontoDeMob la, double alcance) const {
    const double d = m.pos.distancia(la);
    for (double s = SONDA; s < d - alcance; s += SONDA)
        if (!m_.pode(m, m.pos.x + (la.x - m.pos.x) * s / d, m.pos.y + (la.y - m.pos.y) * s / d)) return false;
    return true;
}

// Is there any way to a place from which it strikes him?
bool RevideDeMonstros::chega(const MobDoServidor& m, PontoDeMob la) const {
    const double alcance = m.alcance + ESTICA;
    if (em_linha(m, la, alcance)) return true;
    const bool travado = m.st == 'c' && m.perto && JS::agora() - m.perto->t > TRAVADO_MS;
    if (travado && !m.parado(JS::agora())) return false;

    constexpr int LADO = 2 * LONGE + 1;
    struct Passo {
        int i = 0, j = 0, n = 0;
    };
    std::array<bool, LADO * LADO> visto{};
    std::array<Passo, LADO * LADO> fila;
    const int x0 = tile(m.pos.x) - LONGE, y0 = tile(m.pos.y) - LONGE,
              ate_onde = 2 * static_cast<int>(m.pos.distancia(la) / TILE) + VOLTA;
    size_t de = 0, ate = 0;
    const auto ir = [&](const Passo& p) {
        if (p.i < 0 || p.j < 0 || p.i >= LADO || p.j >= LADO || p.n > ate_onde) return;
        if (std::exchange(visto[static_cast<size_t>(p.j * LADO + p.i)], true)) return;
        const PontoDeMob ali = meio(x0 + p.i, y0 + p.j);
        if (p.n == 0 || m_.pode(m, ali.x, ali.y)) fila[ate++] = p;
    };
    for (ir({LONGE, LONGE}); de < ate; ++de) {
        const Passo p = fila[de];
        if (meio(x0 + p.i, y0 + p.j).distancia(la) <= alcance) return true;
        for (const auto& [di, dj] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}})
            ir({p.i + di, p.j + dj, p.n + 1});
    }
    return false;
}
