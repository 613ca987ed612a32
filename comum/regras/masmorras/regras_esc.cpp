/*
 * Measures light as circles: how wide a hero's is, whether a point lies in one, and how much of it
 * is taken at a distance. No state is kept here; what was taken must be handed to raio_luz by the
 * caller. Figures missing from the data fall back to the constants below.
 */
#include "comum/regras/masmorras/regras_esc.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"

namespace {

constexpr double RAIO = 150, CORPO_DO_CHEFE = 14;
constexpr double ALCANCE_TILES = 6, SOBRA = 0.35, PRECO_DA_TOCHA = 15;

}  // namespace

double RegrasEsc::raio_luz(const Valor& buffs, double agora, double consumido) {
    const Valor game = dados().obter("game"), &clima = game["clima"];
    const double raio = clima["luzHeroi"]["raio"].real(clima["noite"]["luzHeroi"]["raio"].real(RAIO));
    const bool tocha = std::ranges::any_of(buffs.elementos(), [&](const Valor& b) {
        return b["perg"].vista() == "tocha" && b["until"].real() > agora;
    });
    const double mais = tocha ? game["pergaminhosBuff"]["tocha"]["luzMais"].real(1) : 0;
    // The torch widens the light before what was eaten is taken off, and the radius stops at 0.
    return std::max(0.0, raio * (1 + mais) - consumido);
}

bool RegrasEsc::iluminado(const std::vector<Luz>& luzes, double x, double y, bool chefe) {
    return std::ranges::any_of(luzes, [&](const Luz& l) {
        return std::hypot(l.x - x, l.y - y) < l.r + (chefe ? CORPO_DO_CHEFE : 0);
    });
}

double RegrasEsc::fome_de_luz(double raio, double distancia, const Valor& fome) {
    const double alcance = fome["alcanceTiles"].real(ALCANCE_TILES) * TILE;
    if (distancia >= alcance) return 0;
    // Taken from a radius of 150: 75 at half the reach, and at most 97.5 close by, since 0.35 of
    // it is spared by default.
    return raio * (1 - std::max(fome["minimo"].real(SOBRA), distancia / alcance));
}

Valor RegrasEsc::ofertas(const Valor& escuridao) {
    if (!escuridao["loja"].vazio()) return escuridao["loja"];
    return lista(
        {dic({{"item", escuridao["tocha"]}, {"preco", JS::ou(escuridao["precoTocha"], PRECO_DA_TOCHA)}})});
}
