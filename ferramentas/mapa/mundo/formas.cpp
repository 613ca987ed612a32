/*
 * Masks become soft shapes by blurring them and cutting the result at a threshold that noise
 * shifts from place to place. The blur works on rows and transposes its output, so a second pass
 * does the columns and turns the grid back. Distances are counted separately, by spreading
 * outwards from the set cells.
 */
#include "ferramentas/mapa/mundo/formas.h"

#include "ferramentas/mapa/mundo/cantos.h"

namespace {

// Running mean along rows; called on the transposed grid for columns.
Grade<float> media_das_linhas(const Grade<float>& g, int raio) {
    const int w = g.largura(), h = g.altura();
    Grade<float> r(h, w);  // transposed
    const float parte = 1.0F / static_cast<float>(2 * raio + 1);
    for (int y = 0; y < h; ++y) {
        float soma = 0;
        // Holds all of the first window but its right end, which the loop adds before it writes.
        for (int x = -raio; x < raio; ++x) soma += g.perto(x, y);
        for (int x = 0; x < w; ++x) {
            soma += g.perto(x + raio, y);
            r.em(y, x) = soma * parte;
            soma -= g.perto(x - raio, y);
        }
    }
    return r;
}

}  // namespace

Grade<float> desfocada(const Mascara& m, int raio) {
    Grade<float> g(m.largura(), m.altura());
    for (size_t i = 0; i < g.dados().size(); ++i) g.dados()[i] = m.dados()[i] ? 1.0F : 0.0F;
    for (int vez = 0; vez < 2; ++vez) g = media_das_linhas(media_das_linhas(g, raio), raio);
    return g;
}

Mascara organica(const Mascara& m, int raio, const Ruido& ruido, double forca) {
    const Grade<float> g = desfocada(m, raio);
    Mascara r(m.largura(), m.altura());
    for (int y = 0; y < m.altura(); ++y)
        for (int x = 0; x < m.largura(); ++x) {
            const double v = g.em(x, y);
            // The lower bound keeps noise from setting cells far outside the mask. At forca 1, a
            // blur of 0.35 with noise 0.5 gives 0.55 and is set.
            r.em(x, y) = v > 0.02 && v + 0.4 * forca * ruido.em(x, y) > 0.5;
        }
    return limpa(r);
}

Mascara distancias(const Mascara& fonte, uint8_t longe) {
    Mascara d(fonte.largura(), fonte.altura(), longe);
    std::vector<std::pair<int, int>> frente, nova;
    for (int y = 0; y < d.altura(); ++y)
        for (int x = 0; x < d.largura(); ++x)
            if (fonte.em(x, y)) d.em(x, y) = 0, frente.push_back({x, y});
    for (uint8_t passo = 1; passo < longe && !frente.empty(); ++passo) {
        nova.clear();
        // `longe` also marks cells not yet reached, so each is set once, by its shortest way
        // without diagonals.
        for (auto [x, y] : frente)
            for (auto [a, b] : {std::pair{x + 1, y}, {x - 1, y}, {x, y + 1}, {x, y - 1}})
                if (d.dentro(a, b) && d.em(a, b) == longe) d.em(a, b) = passo, nova.push_back({a, b});
        frente.swap(nova);
    }
    return d;
}
