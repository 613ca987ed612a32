/*
 * Cuts a region's height into equal strips, one for each family among its monsters that are not
 * elites, in list order, and picks the strip of a row.
 */
#include "comum/regras/monstros/faixas.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "comum/dados.h"

std::string familia_da_faixa(const Valor& regiao, double tile_y) {
    std::vector<std::string> familias;
    for (const Valor& t : regiao["monsters"].elementos()) {
        const std::string f = t["familia"].texto();
        if (t["category"].vista() != "elite" && !f.empty() && !std::ranges::count(familias, f))
            familias.push_back(f);
    }
    if (familias.size() < 2) return {};
    const Valor mundo = dados().obter("world"), &caixa = mundo["regions"][regiao["id"].vista()]["bbox"];
    // The box holds fractions of the world's height, so the row becomes one too.
    const double y = tile_y / mundo["heightTiles"].real(1);
    const double altura = caixa.eh_lista()
                              ? (y - caixa[1].real()) / std::max(0.000001, caixa[3].real() - caixa[1].real())
                              : 0.5;
    const auto n = static_cast<double>(familias.size());
    // With three families, 0.9 of the way down gives floor(0.3) = 0, the first; the northern rim
    // gives 3, clamped to 2.
    return familias[static_cast<size_t>(std::clamp(std::floor((1 - altura) * n), 0.0, n - 1))];
}
