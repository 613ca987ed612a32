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

struct Ancora {
    std::optional<Vec2> onde;
};

std::optional<Vec2> lugar(const Valor& estacionado) {
    if (!JS::finito(estacionado["x"]) || !JS::finito(estacionado["y"])) return {};
    return ponto_de(estacionado);
}

bool vazio(const Valor& ch) {
    const auto nada = [&](const char* onde) {
        return std::ranges::all_of(ch[onde].elementos(), &Valor::nulo);
    };
    return nada("shipHold") && nada("boatFish");
}

double casco(const Valor& ch) {
    const Valor t = dados().obter("game")["barcos3"]["tipos"][RegrasBarcos::tipo(ch["ship"])];
    return std::max(t["corpo"][0].real(), t["corpo"][1].real()) * t["escala"].real(1);
}

}  // namespace

void poroes::visto_a_bordo(const Conexao::Ref& cx) {
    cx->estado<Ancora>().onde = *cx->estado<Presenca>().pos;
}

bool poroes::alcanca(const Conexao::Ref& cx, std::string_view onde, Mapa& mapa) {
    const SoDePerto& regra = SoDePerto::agora();
    if (!regra.ativo) return true;
    const auto& eu = cx->estado<Presenca>().pos;
    if (!eu || !eu->no_mundo()) return false;
    const double braco = (BRACO + regra.margem_tiles) * TILE;
    const auto perto = [&](const std::optional<Vec2>& p, double ate) {
        return p && p->distancia(*eu) <= ate;
    };
    if (onde == "vehicleCargo")
        return JS::v(cx->ch["vehicle"]) || perto(lugar(cx->ch["veicEstacionado"]), braco);

    auto& ancora = cx->estado<Ancora>().onde;
    const double ate = braco + casco(cx->ch);
    if (!eu->barco.nulo() || perto(ancora, ate)) return true;
    if (ancora && !vazio(cx->ch)) return false;
    const auto dito = lugar(cx->ch["barcoEstacionado"]);
    if (!perto(dito, ate) || !mapa.agua_aberta(dito->x, dito->y)) return false;
    ancora = dito;
    return true;
}
