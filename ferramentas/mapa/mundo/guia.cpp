// The quest guide's picture of the land: what hangs together on foot, where one gets from each spot, and
// where in a region one can stand.
#include <algorithm>
#include <array>
#include <cmath>
#include <functional>

#include "ferramentas/mapa/mundo/alcance.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/pedacos.h"
#include "ferramentas/mapa/mundo/tabelas.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace {

constexpr int CASA = 4;  // tiles a cell; even, so that a cell has a tile at its centre
// Parts smaller than this get number 0, as if nobody could stand there; a part of exactly 60 still
// counts.
constexpr int MENOR_PARTE = 60;

// Walkable parts, numbered from 1 by size; specks are 0.
Grade<uint16_t> partes_por_tamanho(const Cenario& c) {
    const Partes todas(c);
    std::vector<int> ordem;
    for (size_t i = 1; i < todas.tamanho.size(); ++i)
        if (todas.tamanho[i] >= MENOR_PARTE) ordem.push_back(static_cast<int>(i));
    std::ranges::stable_sort(ordem, std::greater(), [&](int i) { return todas.tamanho[i]; });
    // Old number to new, with 0 for whatever was left out. Sizes 50, 900 and 200 for parts 1 to 3
    // give ordem 2, 3 and novo 0, 0, 1, 2.
    std::vector<uint16_t> novo(todas.tamanho.size());
    for (size_t i = 0; i < ordem.size(); ++i) novo[ordem[i]] = static_cast<uint16_t>(i + 1);
    Grade<uint16_t> r(LARGURA_MUNDO, ALTURA_MUNDO);
    for (size_t i = 0; i < r.dados().size(); ++i) r.dados()[i] = novo[todas.numero.dados()[i]];
    return r;
}

// From the middle of one cell to that of its neighbours: bit 0 to the right, 1 below, 2 below to the right, 3
// below to the left. Who must go a long way round a wall does not get there.
class Passagens {
  public:
    // Both grids are kept by reference: they must outlive this object, and maior must be filled
    // for the whole map before de is asked.
    Passagens(const Cenario& c, const Grade<uint16_t>& maior) : c_(c), maior_(maior) {}

    // Walks breadth first from the middle of cell (i, j), then looks up how many steps each
    // neighbour's middle took. A cell without a part gives 0. The other four directions have no
    // bit here; they belong to the byte of the neighbour on that side.
    char de(const Grade<uint16_t>& parte, int i, int j) {
        const auto [x0, y0] = meio(parte, i, j);
        if (x0 < 0) return 0;
        passos_.assign(static_cast<size_t>(LADO) * LADO, -1);
        std::vector<std::pair<int, int>> fila = {{x0, y0}};
        const auto em = [&](int x, int y) -> int& {
            return passos_[static_cast<size_t>(y - y0 + ALCANCE) * LADO + (x - x0 + ALCANCE)];
        };
        em(x0, y0) = 0;
        for (size_t k = 0; k < fila.size(); ++k) {
            // A copy, since push_back below may move the queue's memory.
            const auto [x, y] = fila[k];
            for (auto [a, b] : {std::pair{x + 1, y}, {x - 1, y}, {x, y + 1}, {x, y - 1}}) {
                // The distance test has to come first: em checks nothing itself, and a tile beyond
                // ALCANCE would index outside passos_.
                if (std::max(std::abs(a - x0), std::abs(b - y0)) > ALCANCE || em(a, b) >= 0 ||
                    c_.fechado(a, b))
                    continue;
                em(a, b) = em(x, y) + 1, fila.push_back({a, b});
            }
        }
        constexpr std::array<std::pair<int, int>, 4> VIZINHOS = {{{1, 0}, {0, 1}, {1, 1}, {-1, 1}}};
        char bits = 0;
        for (size_t v = 0; v < VIZINHOS.size(); ++v) {
            const auto [di, dj] = VIZINHOS[v];
            const auto [x, y] = meio(parte, i + di, j + dj);
            if (x < 0 || std::max(std::abs(x - x0), std::abs(y - y0)) > ALCANCE) continue;
            const int direto = std::abs(x - x0) + std::abs(y - y0);
            // A middle 4 tiles straight ahead may cost up to 8 steps; with 9 the bit stays off.
            if (em(x, y) >= 0 && em(x, y) <= direto + DESVIO) bits |= static_cast<char>(1 << v);
        }
        return bits;
    }

  private:
    // Middles of neighbouring cells lie at most 2 * CASA - 1 = 7 tiles apart on an axis, so a
    // reach of 10 leaves at least 3 tiles for a detour. The window is then 21 tiles wide.
    static constexpr int ALCANCE = 2 * CASA + 2, LADO = 2 * ALCANCE + 1, DESVIO = 4;

    // The free tile nearest to the middle of a cell.
    std::pair<int, int> meio(const Grade<uint16_t>& parte, int i, int j) const {
        std::pair<int, int> onde{-1, -1};
        // More than any distance within the cell, which is 4 at most, so a first tile of the right
        // part is always taken; on a tie the earlier one stays.
        int melhor = CASA * CASA;
        if (!maior_.dentro(i, j) || !maior_.em(i, j)) return onde;
        for (int y = j * CASA; y < (j + 1) * CASA; ++y)
            for (int x = i * CASA; x < (i + 1) * CASA; ++x) {
                const int longe = std::abs(x - i * CASA - CASA / 2) + std::abs(y - j * CASA - CASA / 2);
                if (parte.perto(x, y) == maior_.em(i, j) && longe < melhor) melhor = longe, onde = {x, y};
            }
        return onde;
    }

    const Cenario& c_;
    const Grade<uint16_t>& maior_;  // the part that most of a cell belongs to
    std::vector<int> passos_;
};

}  // namespace

void gravar_guia(const Cenario& c, const std::string& pasta) {
    const auto parte = partes_por_tamanho(c);
    const int tw = (LARGURA_MUNDO + CASA - 1) / CASA, th = (ALTURA_MUNDO + CASA - 1) / CASA;
    std::string comp, passa;
    Grade<uint16_t> maior(tw, th);
    std::vector<std::string> terra(c.plano.regioes.size());
    for (int j = 0; j < th; ++j)
        for (int i = 0; i < tw; ++i) {
            std::vector<uint16_t> vistas;
            for (int y = 0; y < CASA; ++y)
                for (int x = 0; x < CASA; ++x)
                    if (const uint16_t p = parte.perto(i * CASA + x, j * CASA + y)) vistas.push_back(p);
            // 0 is not among vistas and so counts as none: one walkable tile of the 16 is enough
            // to give the cell a part. On a tie the part seen first stays.
            uint16_t mais = 0;
            for (const uint16_t p : vistas)
                if (std::count(vistas.begin(), vistas.end(), p) >
                    std::count(vistas.begin(), vistas.end(), mais))
                    mais = p;
            // Two raw bytes a cell, in the machine's own order. Cells without a part are written
            // too, or all later ones would shift.
            comp.append(reinterpret_cast<const char*>(&mais), 2);
            maior.em(i, j) = mais;
            if (!mais) continue;
            const int cx = i * CASA + CASA / 2, cy = j * CASA + CASA / 2;
            bool firme = !c.tem(cx, cy, CONSTRUCAO);
            for (int y = -1; y <= 1; ++y)
                for (int x = -1; x <= 1; ++x) firme = firme && !c.fechado(cx + x, cy + y);
            for (const Lugar& l : c.plano.lugares)
                if (l.fazenda() && cx >= l.x && cy >= l.y && cx < l.x + l.w && cy < l.y + l.h) firme = false;
            // Six bytes a cell: column, row, and 1 or 0 for firm ground. Cells that are not firm
            // are listed as well.
            const uint16_t registro[3] = {static_cast<uint16_t>(i), static_cast<uint16_t>(j), firme};
            terra[c.terreno.regiao.perto(cx, cy)].append(reinterpret_cast<const char*>(registro),
                                                         sizeof registro);
        }
    // This needs a second pass, because each cell looks at maior to its right and below, which the
    // first pass had not filled yet.
    Passagens passagens(c, maior);
    for (int j = 0; j < th; ++j)
        for (int i = 0; i < tw; ++i) passa += passagens.de(parte, i, j);
    Valor por_regiao = dic();
    for (size_t i = 0; i < terra.size(); ++i) por_regiao.por(c.plano.regioes[i].id, base64(terra[i]));
    gravar_arquivo(pasta + "/guia.json.gz", comprimir_gzip(escrever_json(dic({{"CELL", CASA},
                                                                              {"tw", tw},
                                                                              {"th", th},
                                                                              {"comp16", true},
                                                                              {"comp", base64(comp)},
                                                                              {"passa", base64(passa)},
                                                                              {"terra", por_regiao}}))));
}
