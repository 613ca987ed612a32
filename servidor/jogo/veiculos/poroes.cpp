/*
 * Decides by distance whether a player may board his ship or reach what lies in his ship or cart.
 * Both checks answer yes when `SoDePerto` is switched off. For a ship they measure from the
 * anchor; `alcanca` sets one itself when it accepts the place where the ship is said to be parked.
 */
#include "servidor/jogo/veiculos/poroes.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "comum/regras/oficios/regras_balcao.h"
#include "servidor/mundo/presenca.h"

namespace {

constexpr double BRACO = 4;  // tiles: as far as his game lets him reach

// Both coordinates must be finite numbers. A missing place is no place at all, rather than the
// corner of the map at 0, 0.
std::optional<Vec2> lugar(const Valor& estacionado) {
    if (!JS::finito(estacionado["x"]) || !JS::finito(estacionado["y"])) return {};
    return ponto_de(estacionado);
}

double braco() { return (BRACO + SoDePerto::agora().margem_tiles) * TILE; }
// The ship's place is a single point, so the longer side of its hull is added to his reach: a hull
// of 80 by 30 at scale 2 adds 160 px.
double ate_o_navio(const Valor& ch) {
    const Valor t = dados().obter("game")["barcos3"]["tipos"][RegrasBarcos::tipo(ch["ship"])];
    return braco() + std::max(t["corpo"][0].real(), t["corpo"][1].real()) * t["escala"].real(1);
}

}  // namespace

bool poroes::vazio(const Valor& ch) {
    const auto nada = [&](const char* onde) {
        // Slots that hold null count as empty, and so does a hold without slots.
        return std::ranges::all_of(ch[onde].elementos(), &Valor::nulo);
    };
    return nada("shipHold") && nada("boatFish");
}

void poroes::ancorar(const Conexao::Ref& cx, Vec2 onde) {
    cx->sinais().por("ancora", dic({{"x", onde.x}, {"y", onde.y}}));
}

// An empty one may be wherever he says: where it was called to is told later than he is aboard.
bool poroes::embarca(const Conexao::Ref& cx, Vec2 onde) {
    const Valor& ch = cx->ch;
    if (!SoDePerto::agora().ativo || vazio(ch)) return true;
    // Who has not been aboard since there are anchors has none.
    const auto la = lugar(JS::v(ch["ancora"]) ? ch["ancora"] : ch["barcoEstacionado"]);
    // With no place known at all he may board, or he could never get his first anchor by going
    // aboard.
    return !la || la->distancia(onde) <= ate_o_navio(ch);
}

bool poroes::alcanca(const Conexao::Ref& cx, std::string_view onde, Mapa& mapa) {
    if (!SoDePerto::agora().ativo) return true;
    const auto& eu = cx->estado<Presenca>().pos;
    if (!eu || !eu->no_mundo()) return false;
    const auto perto = [&](const std::optional<Vec2>& p, double ate) {
        return p && p->distancia(*eu) <= ate;
    };
    // A vehicle under him is always in reach; a parked one is measured from where it was left.
    if (onde == "vehicleCargo")
        return JS::v(cx->ch["vehicle"]) || perto(lugar(cx->ch["veicEstacionado"]), braco());

    const auto ancora = lugar(cx->ch["ancora"]);
    const double ate = ate_o_navio(cx->ch);
    if (!eu->barco.nulo() || perto(ancora, ate)) return true;
    // For a ship with goods in it the anchor is the last word. An empty one, or one without an
    // anchor, may still be where he says.
    if (ancora && !vazio(cx->ch)) return false;
    const auto dito = lugar(cx->ch["barcoEstacionado"]);
    // The place he names must be near him and in open water. It then becomes the anchor, so that
    // once something lies in the ship, naming another place no longer helps.
    if (!perto(dito, ate) || !mapa.agua_aberta(dito->x, dito->y)) return false;
    ancorar(cx, *dito);
    return true;
}
