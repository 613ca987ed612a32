/*
 * Decides where woods stand, as a mask with one value for each tile corner. The constructor sums
 * noise into a liking for wood, chooses a clearing in each chunk by it, adds paths, water and
 * reserved ground to the open tiles, measures the distance from them and lets the woods grow. Each
 * of these steps reads what the one before has finished, so their order is fixed. Afterwards abrir
 * and abrir_passagens only take wood away: the one clears a given rectangle, the other cuts ways
 * out of enclosed clearings.
 */
#include "ferramentas/mapa/mundo/matas.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "ferramentas/base/paralelo.h"
#include "ferramentas/mapa/mundo/cantos.h"
#include "ferramentas/mapa/mundo/chao.h"
#include "ferramentas/mapa/mundo/formas.h"
#include "ferramentas/mapa/mundo/medidas.h"

namespace {

constexpr int W = LARGURA_MUNDO, H = ALTURA_MUNDO;
constexpr int COLUNAS = W / LADO_PEDACO, LINHAS = H / LADO_PEDACO;

// Share of a biome's land under woods.
double parte_de_mata(std::string_view bioma) {
    constexpr std::array<std::pair<std::string_view, double>, 9> PARTES = {{{"campo", .32},
                                                                            {"floresta", .56},
                                                                            {"praia", .27},
                                                                            {"deserto", .05},
                                                                            {"neve", .32},
                                                                            {"pantano", .40},
                                                                            {"mortos", .26},
                                                                            {"rochoso", .20},
                                                                            {"amaldicoada", .36}}};
    for (const auto& [nome, parte] : PARTES)
        if (nome == bioma) return parte;
    // An unknown biome gets the share of the first entry, .32.
    return PARTES.front().second;
}

}  // namespace

Matas::Matas(const Cenario& c) : mata_(W + 1, H + 1), vontade_(W + 1, H + 1) {
    const Ruido grande(621, 46), medio(622, 15), fino(623, 7);
    // Each task writes only its own row, so the rows need no lock.
    para_cada_em_paralelo(H + 1, [&](size_t linha) {
        const int y = static_cast<int>(linha);
        for (int x = 0; x <= W; ++x)
            vontade_.em(x, y) = static_cast<float>(0.22 * grande.solto(x, y) + 0.34 * medio.solto(x, y) +
                                                   0.14 * fino.solto(x, y));
    });
    Mascara aberto(W, H);
    escolher_clareiras(c, aberto);
    // A path in row 10 opens rows 10 to 13. Neighbouring rows can be written at the same time
    // because a mask holds whole bytes; a vector of bool would pack several values into one.
    para_cada_em_paralelo(H, [&](size_t linha) {
        const int y = static_cast<int>(linha);
        for (int x = 0; x < W; ++x) {
            // A crown hides what lies up to three tiles north of its trunk.
            for (int d = 0; d <= 3 && !aberto.em(x, y); ++d)
                if (y >= d && (c.tem_via(x, y - d) || c.tem(x, y - d, ESCADA))) aberto.em(x, y) = 1;
            if (c.tem(x, y, CUIDADO | LIVRE) || c.terreno.molhado(x, y)) aberto.em(x, y) = 1;
        }
    });
    luz_ = distancias(aberto, 16);
    crescer(c);
}

// Where the wood is thinnest anyway: a clearing in the middle of every chunk would show the chunks.
void Matas::escolher_clareiras(const Cenario& c, Mascara& aberto) {
    const Ruido borda(611, 5);
    for (int cy = 0; cy < LINHAS; ++cy)
        for (int cx = 0; cx < COLUNAS; ++cx) {
            // Tries 49 spots, 7 to 25 in steps of 3 both ways, and keeps the one with the lowest
            // score. Every chunk gets a clearing, even where all its spots are bad.
            const uint32_t s = sorte_do_lugar(cx, cy, 601);
            int x0 = 0, y0 = 0;
            double menor = 1e9;
            for (int j = 7; j <= 25; j += 3)
                for (int i = 7; i <= 25; i += 3) {
                    const int x = cx * LADO_PEDACO + i, y = cy * LADO_PEDACO + j;
                    double mal =
                        vontade_.em(x, y) + 0.5 * (vontade_.perto(x - 4, y) + vontade_.perto(x + 4, y) +
                                                   vontade_.perto(x, y - 4) + vontade_.perto(x, y + 4));
                    // Each of the five probes that meets water or taken ground adds 2, up to 10 in
                    // all, so such a spot wins only against others no better.
                    for (auto [a, b] : {std::pair{0, 0}, {-4, -4}, {4, -4}, {-4, 4}, {4, 4}})
                        if (c.terreno.molhado(x + a, y + b) || c.tem(x + a, y + b, SOLIDO | CUIDADO))
                            mal += 2;
                    if (mal < menor) menor = mal, x0 = x, y0 = y;
                }
            // The half width is 6.1 to 9.1 and the half height 6 to 8, in whole steps.
            const double rx = 6.1 + s / 1024 % 4, ry = 6 + s / 8192 % 3;
            clareiras_.push_back({static_cast<double>(x0), static_cast<double>(y0)});
            // The exponent 2.6 gives a shape between an ellipse and a rectangle, and abs is needed
            // because a negative base with such an exponent gives no number. Noise may push the
            // rim well outwards but hardly inwards, as it is cut off at -0.02.
            for (int y = y0 - 12; y <= y0 + 12; ++y)
                for (int x = x0 - 13; x <= x0 + 13; ++x)
                    if (std::pow(std::abs(x - x0) / rx, 2.6) + std::pow(std::abs(y - y0) / ry, 2.6) <
                        1 + 2.2 * std::max(-0.02, borda.solto(x, y)))
                        aberto.por(x, y, 1);
        }
}

// Each chunk takes the places that like a wood best, until it has its share; between the middles of chunks
// the measure changes smoothly, so that no edge shows.
void Matas::crescer(const Cenario& c) {
    const Ruido pais(625, 70), trilha(624, 19), lado(626, 27);
    auto gosto = [&](int x, int y) {
        // Woods like to stand a few steps off the open ground: so they frame it.
        const double d = (luz_.perto(x, y) - 4.5) / 3;
        // The bonus is full 4.5 away from open ground and falls to 37 percent at 1.5 and 7.5.
        return vontade_.em(x, y) + 0.16 * std::exp(-d * d) * (0.4 + lado.solto(x, y));
    };
    // The measure for chunks that have fewer than 8 usable samples.
    Grade<float> medida(COLUNAS, LINHAS, 0.2F);
    para_cada_em_paralelo(LINHAS, [&](size_t linha) {
        const int cy = static_cast<int>(linha);
        std::vector<float> servem;
        for (int cx = 0; cx < COLUNAS; ++cx) {
            servem.clear();
            double querem = 0;
            for (int y = cy * LADO_PEDACO; y < (cy + 1) * LADO_PEDACO; y += 2)
                for (int x = cx * LADO_PEDACO; x < (cx + 1) * LADO_PEDACO; x += 2) {
                    if (c.terreno.molhado(x, y)) continue;
                    // Adds up to the number of samples that should be wooded: 100 dry ones in
                    // floresta make 56. Samples too near open ground count here but not in servem,
                    // so the rest of the chunk makes up for them.
                    querem += parte_de_mata(terra_da_regiao(c.regiao(x, y)));
                    if (luz_.em(x, y) >= 2) servem.push_back(static_cast<float>(gosto(x, y)));
                }
            if (servem.size() < 8) continue;
            querem *= 1.15 + 0.7 * pais.solto(cx * LADO_PEDACO, cy * LADO_PEDACO);
            const auto n =
                static_cast<size_t>(std::clamp(querem, 0.0, 0.82 * static_cast<double>(servem.size())));
            // Puts the value with exactly n others behind it in its place, without a full sort;
            // what lies above it becomes wood. The cap of 0.82 on n also keeps this index from
            // falling below 0.
            std::nth_element(servem.begin(), servem.end() - static_cast<long>(n) - 1, servem.end());
            medida.em(cx, cy) = servem[servem.size() - n - 1];
        }
    });
    para_cada_em_paralelo(H + 1, [&](size_t linha) {
        const int y = static_cast<int>(linha);
        for (int x = 0; x <= W; ++x) {
            if (luz_.perto(x, y) < 1 || luz(x, y) < 1.6) continue;
            if (std::abs(trilha.solto(x, y)) < 0.06) continue;  // lanes, so that no wood is a wall
            // The half puts whole numbers at the middles of chunks: on the border between chunks 0
            // and 1, u is 0.5 and each counts half. Before the first middle u is negative, so
            // floor is needed to give -1, which perto then draws back to 0.
            const double u = x / static_cast<double>(LADO_PEDACO) - 0.5,
                         v = y / static_cast<double>(LADO_PEDACO) - 0.5;
            const int i = static_cast<int>(std::floor(u)), j = static_cast<int>(std::floor(v));
            const double a = u - i, b = v - j;
            const double m = (medida.perto(i, j) * (1 - a) + medida.perto(i + 1, j) * a) * (1 - b) +
                             (medida.perto(i, j + 1) * (1 - a) + medida.perto(i + 1, j + 1) * a) * b;
            mata_.em(x, y) = gosto(x, y) > m;
        }
    });
    // A wood is a mass with a soft rim; what is thin would be a mere row of trees.
    const Mascara macia = organica(mata_, 2, Ruido(627, 5), 0.5);
    // The smoothing can spread wood over open ground again, so the distance is tested once more.
    for (int y = 0; y <= H; ++y)
        for (int x = 0; x <= W; ++x) mata_.em(x, y) = macia.em(x, y) && luz(x, y) >= 1.2;
    mata_ = limpa(mata_);
}

void Matas::abrir(int x0, int y0, int x1, int y1) {
    // The fourth power makes a rectangle with rounded corners. For x from 10 to 14, rx is 2.6 and
    // the edge gives 0.35; a corner of a square that size makes 0.70, below 1, and is cleared
    // unless the noise is strongly negative.
    const double rx = (x1 - x0) / 2.0 + 0.6, ry = (y1 - y0) / 2.0 + 0.6;
    for (int y = y0 - 1; y <= y1 + 1; ++y)
        for (int x = x0 - 1; x <= x1 + 1; ++x) {
            const double u = (x - (x0 + x1) / 2.0) / rx, v = (y - (y0 + y1) / 2.0) / ry;
            if (std::pow(u, 4) + std::pow(v, 4) < 1 + 0.5 * desalinho_.solto(x, y)) mata_.por(x, y, 0);
        }
}

void Matas::abrir_passagens(const Cenario& c) {
    constexpr size_t GRANDE = 3000;  // corners: whoever is in there has a country of his own
    constexpr std::array<std::pair<int, int>, 4> LADOS = {{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}};
    constexpr int VISTO = -1;
    // 0 is ground under trees or closed, a positive number is an open part, and VISTO marks tiles
    // only during one search.
    Grade<int> parte(W, H);
    const auto livre = [&](int x, int y) { return !mata_.em(x, y) && !c.fechado(x, y); };
    std::vector<std::vector<std::pair<int, int>>> clareiras;
    int quantas = 0;
    for (int y0 = 0; y0 < H; ++y0)
        for (int x0 = 0; x0 < W; ++x0) {
            if (parte.em(x0, y0) || !livre(x0, y0)) continue;
            std::vector<std::pair<int, int>> todas = {{x0, y0}};
            parte.em(x0, y0) = ++quantas;
            // Goes by index because the list grows while it is read.
            for (size_t i = 0; i < todas.size(); ++i)
                for (auto [dx, dy] : LADOS) {
                    const int x = todas[i].first + dx, y = todas[i].second + dy;
                    if (!parte.dentro(x, y) || parte.em(x, y) || !livre(x, y)) continue;
                    parte.em(x, y) = quantas, todas.push_back({x, y});
                }
            // Clearings of 13 to 2999 tiles are given a way out; smaller ones stay shut in.
            if (todas.size() < GRANDE && todas.size() > 12) clareiras.push_back(std::move(todas));
        }
    for (const auto& clareira : clareiras) {
        // The shortest way through the trees to any other open ground.
        struct Passo {
            int x, y, de;
        };
        std::vector<Passo> passos;
        std::vector<std::pair<std::pair<int, int>, int>> mexidas;
        const int esta = parte.em(clareira.front().first, clareira.front().second);
        // The search starts from all tiles of the clearing at once, so the way found is the
        // shortest from any of them. VISTO as predecessor marks where the way back ends.
        for (auto [x, y] : clareira) passos.push_back({x, y, VISTO});
        int fim = VISTO;
        // Gives up after 6000 tiles beyond the clearing; fim then stays VISTO and nothing is cut.
        for (size_t i = 0; i < passos.size() && i < clareira.size() + 6000 && fim == VISTO; ++i)
            for (auto [dx, dy] : LADOS) {
                const int x = passos[i].x + dx, y = passos[i].y + dy;
                if (!parte.dentro(x, y) || parte.em(x, y) == esta || parte.em(x, y) == VISTO ||
                    c.fechado(x, y))
                    continue;
                // Trees may be crossed but closed tiles may not, so the first numbered tile met is
                // open ground of another part.
                if (parte.em(x, y) > 0) {
                    fim = static_cast<int>(i);
                    break;
                }
                mexidas.push_back({{x, y}, parte.em(x, y)}), parte.em(x, y) = VISTO;
                passos.push_back({x, y, static_cast<int>(i)});
            }
        // The marks are taken back, or the next clearing would find its way blocked by this
        // search.
        for (const auto& [onde, antes] : mexidas) parte.em(onde.first, onde.second) = antes;
        for (int n = fim; n != VISTO; n = passos[static_cast<size_t>(n)].de) {
            const Passo& p = passos[static_cast<size_t>(n)];
            // Four corners each way free the tile and its neighbours, so the passage is three
            // tiles wide.
            for (int y = p.y - 1; y <= p.y + 2; ++y)
                for (int x = p.x - 1; x <= p.x + 2; ++x) mata_.por(x, y, 0);
        }
    }
}
