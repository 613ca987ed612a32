/*
 * Finds totems near a point, the spots where travellers arrive and the price of a journey. The
 * tables give places in tiles while callers speak in pixels, so `centro` and TILE stand between
 * the two. `totem_em` and `totem_perto` are one search with different limits, and the price runs
 * from `preco_min` up to `preco_viagem_max`.
 */
#include <algorithm>
#include <cmath>
#include <limits>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/regras/oficios/regras_balcao.h"

namespace {

constexpr double PERTO = 4, ABAIXO = 2;                  // tiles
constexpr double PES_NO_TOTEM = 6, PES_NA_CAPITAL = 40;  // pixels
constexpr double PRECO = 1, TILES_POR_OURO = 50, PRECO_MAX = 150;

Valor regra() { return dados().obter("game")["teleporteRegioes"]; }
Valor vilas() { return dados().obter("world")["net"]["towns"]; }
// Half a tile is added to reach its middle: tile 3 gives 3.5 tiles in pixels.
double centro(const Valor& tile) { return tile.real() * TILE + TILE / 2.0; }

// `menor` comes in as the limit and shrinks to the best distance so far. A totem exactly at the
// limit still counts, and of two equally near the later wins. "" means that none was within it.
std::string mais_perto(const RegrasBalcao::Ponto& p, double menor) {
    std::string melhor;
    const Valor todos = RegrasBalcao::totens();
    for (const auto& [id, tile] : todos.itens()) {
        const double d = std::hypot(centro(tile[0]) - p.x, centro(tile[1]) - p.y);
        if (d <= menor) menor = d, melhor = id;
    }
    return melhor;
}

// This is both the base to which the distance is added and the lower bound of the result.
double preco_min() { return std::max(0.0, JS::round(JS::ou(regra()["preco"], PRECO))); }

}  // namespace

Valor RegrasBalcao::totens() { return dados().obter("cities")["teleportadores"]["pos"]; }

std::string RegrasBalcao::totem_em(const Ponto& p) {
    return mais_perto(p, JS::ou(regra()["pertoTiles"], PERTO) * TILE);
}

std::string RegrasBalcao::totem_perto(const Ponto& p) {
    return mais_perto(p, std::numeric_limits<double>::infinity());
}

RegrasBalcao::Ponto RegrasBalcao::no_totem(std::string_view regiao) {
    const Valor tile = totens()[regiao];
    // One arrives below the totem, not on it. The distance is read with a plain default, so a 0 in
    // the table is kept.
    return {centro(tile[0]), (tile[1].real() + regra()["chegadaTiles"].real(ABAIXO)) * TILE + PES_NO_TOTEM};
}

bool RegrasBalcao::capital(std::string_view regiao) {
    // Being on the list is not enough, the world must also have the town: `na_capital` reads its
    // place without a check, so ask here first.
    return std::ranges::find(CAPITAIS, regiao) != CAPITAIS.end() && !vilas()[regiao].vazio();
}

RegrasBalcao::Ponto RegrasBalcao::na_capital(std::string_view regiao) {
    const Valor tile = vilas()[regiao];
    return {centro(tile[0]), tile[1].real() * TILE + PES_NA_CAPITAL};
}

// Never below the minimum, because `std::clamp` is undefined when its bounds are crossed.
double RegrasBalcao::preco_viagem_max() { return std::max(preco_min(), JS::ou(regra()["max"], PRECO_MAX)); }

double RegrasBalcao::preco_viagem(const Ponto& de, const Ponto& para) {
    // At least one tile per coin, so no setting can divide by zero. By default 1000 tiles cost 1 +
    // 20 = 21, and 7500 would come to 151 and are cut to 150.
    const double passo = std::max(1.0, JS::ou(regra()["tilesPorOuro"], TILES_POR_OURO)),
                 tiles = std::hypot(para.x - de.x, para.y - de.y) / TILE;
    return std::clamp(JS::round(preco_min() + tiles / passo), preco_min(), preco_viagem_max());
}
