/*
 * Animates a finished figure by shifting whole rows of its points, with no frames drawn by hand.
 * `mover` copies the layer into a Massa, lets one animation squash, lean, shift or lift it, and
 * moves the result out. Frames index small tables without a check, so they must lie in 0 to 5, and
 * in 0 to 4 for "death". An unknown animation gives the figure back unchanged.
 */
#include "ferramentas/arte_figuras/desenho/movimento.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

using Passos = std::array<int, 6>;

class Massa {
  public:
    explicit Massa(const Camada& parado) : c_(parado), chao_(parado.moldura().pe.y) {
        while (topo_ < chao_ && std::ranges::none_of(c_.linha(topo_), &Camada::Ponto::cheio)) ++topo_;
    }

    // Drops `n` evenly spaced rows; the feet stay.
    void achatar(int n) {
        const int altura = chao_ + 1 - topo_;
        // At least three rows stay; a figure of three rows or fewer is left as it is. `topo_`
        // keeps the height from before the squash, and later steps measure with it.
        n = std::min(n, altura - 3);
        if (n <= 0) return;
        const Camada antes = c_;
        const int ficam = altura - n;
        for (int i = 0; i < altura; ++i) {
            const auto destino = c_.linha(topo_ + i);
            if (i < n) {
                std::ranges::fill(destino, Camada::Ponto{});
                continue;
            }
            // Samples the middle of each row that stays. With 10 rows and n = 2 the sources are 0,
            // 1, 3, 4, 5, 6, 8, 9: rows 2 and 7 drop out and the lowest stays in place.
            const int origem = topo_ + static_cast<int>((i - n + 0.5) * altura / ficam);
            for (int x = 0; x < c_.lado(); ++x) destino[x] = antes.em(x, origem);
        }
    }

    // Leans: `n` at the top, nothing at the feet.
    void pender(int n) {
        const Camada antes = c_;
        for (int y = 0; y < c_.lado(); ++y) {
            // With n = 3, top 24 and ground 44, row 24 moves by 3, row 34 by 1 and row 44 not at
            // all.
            const int k = static_cast<int>(
                std::nearbyint(static_cast<double>(n * std::max(0, chao_ - y)) / (chao_ - topo_ + 1)));
            for (int x = 0; x < c_.lado(); ++x) c_.em(x, y) = ler(antes, x - k, y);
        }
    }

    void deslocar(int dx, int dy) {
        const Camada antes = c_;
        for (int y = 0; y < c_.lado(); ++y)
            for (int x = 0; x < c_.lado(); ++x) c_.em(x, y) = ler(antes, x - dx, y - dy);
    }

    // One foot up: the left or the right half of the lowest rows.
    void erguer_pe(bool esquerdo) {
        const int de = esquerdo ? 0 : c_.moldura().pe.x, ate = esquerdo ? c_.moldura().pe.x : c_.lado();
        // Works in place because it goes downwards: each row takes the one below before that is
        // overwritten.
        for (int y = chao_ - 4; y <= chao_; ++y)
            for (int x = de; x < ate; ++x) c_.em(x, y) = y < chao_ ? c_.em(x, y + 1) : Camada::Ponto{};
    }

    int topo() const { return topo_; }
    int altura() const { return chao_ + 1 - topo_; }
    Camada pronta() { return std::move(c_); }

  private:
    static Camada::Ponto ler(const Camada& c, int x, int y) {
        // `em` checks no bounds, and shifted reads can fall outside the frame, so `cheio` is asked
        // first.
        return c.cheio(x, y) ? c.em(x, y) : Camada::Ponto{};
    }

    Camada c_;
    const int chao_;
    int topo_ = 0;
};

void andar(Massa& m, int quadro, int rumo, bool tem_pernas) {
    // Frames 0 and 1 lift the left half, 3 and 4 the right; 2 and 5 stand on both feet.
    if (!tem_pernas && quadro % 3 != 2) m.erguer_pe(quadro < 2);
    m.achatar(Passos{1, 0, 0, 1, 0, 0}[quadro]);
    m.pender(rumo ? rumo : Passos{1, 0, 0, -1, 0, 0}[quadro]);
    if (quadro % 3 == 1) m.deslocar(0, -1);
}

// Draws back for two frames, then strikes. Upwards, a figure whose top is at row 4 rises by 2
// instead of 4, since row 2 is the limit.
void atacar(Massa& m, int quadro, int rumo, int frente) {
    m.achatar(Passos{2, 3, 0, 0, 1, 0}[quadro]);
    m.pender(Passos{-2, -3, 3, 2, 1, 0}[quadro] * rumo);
    // Never out of the frame at the top.
    m.deslocar(rumo * Passos{-1, -2, 5, 5, 2, 0}[quadro],
               std::max(2 - m.topo(), frente * Passos{-1, -1, 4, 4, 2, 0}[quadro]));
}

void morrer(Massa& m, int quadro) {
    static constexpr std::array<double, 5> quanto = {0, 0.25, 0.45, 0.65, 0.78};
    // A figure 20 rows high loses 3, 5, 9, 13 and then 15 rows.
    m.achatar(quadro ? static_cast<int>(m.altura() * quanto[quadro]) : 3);
}

}  // namespace

Camada mover(const Camada& parado, std::string_view animacao, int quadro, Lado lado, bool tem_pernas) {
    const int rumo = lado == Lado::Esquerda ? -1 : lado == Lado::Direita ? 1 : 0;
    const int frente = lado == Lado::Baixo ? 1 : lado == Lado::Cima ? -1 : 0;
    Massa m(parado);
    if (animacao == "idle") m.achatar(Passos{0, 1, 1, 0, 0, 0}[quadro]);
    if (animacao == "walk" || animacao == "run") andar(m, quadro, rumo, tem_pernas);
    if (animacao == "attack") atacar(m, quadro, rumo, frente);
    if (animacao == "hurt") {
        m.achatar(quadro ? 1 : 2);
        // Leans away from where it looks; seen from the front or the back it leans to the left.
        m.pender(-(quadro ? 1 : 3) * (rumo ? rumo : 1));
    }
    if (animacao == "death") morrer(m, quadro);
    return m.pronta();
}
