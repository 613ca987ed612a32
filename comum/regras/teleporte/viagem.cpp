/*
 * Finds the region whose totem stands nearest to a point, gives the pixel of arrival at a totem or
 * in a capital, and prices a journey by its length. The tables hold tiles while the points handed
 * in and out are pixels, so TILE converts at each crossing.
 */
#include <algorithm>
#include <cmath>
#include <limits>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/oficios/regras_balcao.h"

namespace {

constexpr double PERTO = 4, ABAIXO = 2;                  // tiles
constexpr double PES_NO_TOTEM = 6, PES_NA_CAPITAL = 40;  // pixels
constexpr double PRECO = 1, TILES_POR_OURO = 50, PRECO_MAX = 150;

Valor regra() { return dados().obter("game")["teleporteRegioes"]; }
Valor vilas() { return dados().obter("world")["net"]["towns"]; }
Vec2 centro(const Valor& tile) { return (ponto_de(tile) + Vec2(0.5, 0.5)) * TILE; }

std::string mais_perto(Vec2 p, double menor) {
    std::string melhor;
    const Valor todos = RegrasBalcao::totens();
    for (const auto& [id, tile] : todos.itens()) {
        const double d = centro(tile).distancia(p);
        // The limit shrinks to the best distance so far. A totem exactly at the limit still
        // counts, and with none in reach the name stays empty.
        if (d <= menor) menor = d, melhor = id;
    }
    return melhor;
}

double preco_min() { return std::max(0.0, JS::round(JS::ou(regra()["preco"], PRECO))); }

}  // namespace

Valor RegrasBalcao::totens() { return dados().obter("cities")["teleportadores"]["pos"]; }

std::string RegrasBalcao::totem_em(Vec2 p) {
    return mais_perto(p, JS::ou(regra()["pertoTiles"], PERTO) * TILE);
}

std::string RegrasBalcao::totem_perto(Vec2 p) {
    return mais_perto(p, std::numeric_limits<double>::infinity());
}

Vec2 RegrasBalcao::no_totem(std::string_view regiao) {
    const Valor tile = totens()[regiao];
    return {centro(tile).x, (tile[1].real() + regra()["chegadaTiles"].real(ABAIXO)) * TILE + PES_NO_TOTEM};
}

bool RegrasBalcao::capital(std::string_view regiao) {
    return std::ranges::find(CAPITAIS, regiao) != CAPITAIS.end() && !vilas()[regiao].vazio();
}

Vec2 RegrasBalcao::na_capital(std::string_view regiao) {
    const Valor tile = vilas()[regiao];
    return {centro(tile).x, tile[1].real() * TILE + PES_NA_CAPITAL};
}

// The maximum is lifted to the minimum if the table sets it lower, because std::clamp needs its
// bounds in order.
double RegrasBalcao::preco_viagem_max() { return std::max(preco_min(), JS::ou(regra()["max"], PRECO_MAX)); }

double RegrasBalcao::preco_viagem(Vec2 de, Vec2 para) {
    const double passo = std::max(1.0, JS::ou(regra()["tilesPorOuro"], TILES_POR_OURO)),
                 tiles = de.distancia(para) / TILE;
    // By the default numbers 200 tiles cost 1 + 200 / 50 = 5, and 10000 tiles would cost 201 but
    // stop at 150.
    return std::clamp(JS::round(preco_min() + tiles / passo), preco_min(), preco_viagem_max());
}
