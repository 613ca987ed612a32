/*
 * Reads facts about ships out of the data tables and a ship's own record, keeping no state between
 * calls. A ship's `type` leads to its item, whose `tipo3` names the kind, and the kind leads to
 * hull size and crew places. Headings are places in RUMOS, an eighth of a turn apart; rumo_de and
 * angulo convert between them and screen angles.
 */
#include "comum/regras/barcos/regras_barcos.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/ponto.h"

namespace {

constexpr double CORPO_W = 40, CORPO_H = 30, LARGURA_DA_VILA = 16;
constexpr double OITAVO = std::numbers::pi / 4;
constexpr int SUL = 4;

}  // namespace

Valor RegrasBarcos::item(const Valor& navio) {
    return dados().obter("items")["ships"][navio["type"].vista()];
}

std::string RegrasBarcos::tipo(const Valor& navio) { return item(navio)["tipo3"].texto(); }

std::string RegrasBarcos::do_tipo(std::string_view tipo) {
    for (const auto& [id, item] : dados().obter("items")["ships"].itens())
        if (item["tipo3"].vista() == tipo) return std::string(id);
    return "";
}

bool RegrasBarcos::inteiro(const Valor& navio) { return navio.eh_dic() && navio["hp"].real(1) > 0; }

int RegrasBarcos::lugares_de_canhao(const Valor& navio) {
    return static_cast<int>(item(navio)["cannonSlots"].inteiro());
}

int RegrasBarcos::canhoes(const Valor& navio) {
    const auto postos = navio["slots"]["canhoes"].elementos();
    // Places beyond what the item allows do not count: of six places on a ship with four slots,
    // the first four are looked at. A negative slot number is raised to 0 first, since the cast to
    // size_t would make it huge.
    const size_t cabem = std::min(postos.size(), static_cast<size_t>(std::max(0, lugares_de_canhao(navio))));
    return static_cast<int>(std::ranges::count_if(postos.first(cabem), JS::v));
}

bool RegrasBarcos::radar(const Valor& navio) {
    return JS::v(item(navio)["radar"]) && JS::v(navio["slots"]["radar"]);
}

int RegrasBarcos::vagas(std::string_view tipo) {
    return std::max(0, static_cast<int>(dados().obter("game")["naval"]["tripulacao"][tipo].inteiro()));
}

std::pair<double, double> RegrasBarcos::casco(std::string_view tipo) {
    const Valor t = dados().obter("game")["barcos3"]["tipos"][tipo];
    const double escala = t["escala"].real(1);
    return {t["corpo"][0].real(CORPO_W) * escala, t["corpo"][1].real(CORPO_H) * escala};
}

bool RegrasBarcos::flutua(Mapa& mapa, std::string_view tipo, double x, double y) {
    const double w = casco(tipo).first / 2, h = casco(tipo).second / 2;
    // Nine points stand for the hull: its middle, the middles of its sides and its corners. The
    // box is not turned with the ship's heading.
    for (const double dy : {0.0, -h, h})
        for (const double dx : {0.0, -w, w})
            if (!mapa.agua_aberta(x + dx, y + dy)) return false;
    return true;
}

std::optional<Vec2> RegrasBarcos::porto(double x, double y) {
    std::optional<Vec2> melhor;
    for (const Valor& vila : Lugares::pesca().elementos()) {
        // The landing point lies two tiles above the middle of the village's top edge: x 100, y 50
        // and no width give tile (108, 48).
        const Vec2 p = (ponto_de(vila) + Vec2(JS::ou(vila["w"], LARGURA_DA_VILA) / 2, -2)) * TILE;
        if (!melhor || p.distancia({x, y}) < melhor->distancia({x, y})) melhor = p;
    }
    return melhor;
}

int RegrasBarcos::rumo(std::string_view dir) {
    const auto achado = std::ranges::find(RUMOS, dir);
    return achado == RUMOS.end() ? SUL : static_cast<int>(achado - RUMOS.begin());
}

std::string_view RegrasBarcos::rumo_de(double angulo) {
    const int oitavos = static_cast<int>(std::lround(angulo / OITAVO));
    // East is at place 2 of RUMOS, hence the 2; the 8 keeps the index from going negative for
    // angles down to -π. Straight up, -π/2, gives -2 + 2 + 8 = 8, and 8 % 8 = 0 is "N".
    return RUMOS[static_cast<size_t>((oitavos + 2 + 8) % 8)];
}

double RegrasBarcos::angulo(std::string_view dir) { return (rumo(dir) - 2) * OITAVO; }

RegrasBarcos::Canhao RegrasBarcos::canhao() {
    const Valor game = dados().obter("game");
    const Valor &c = game["naval"]["cannon"], &arco = game["veiculoBarra"]["canhao"];
    return {.recarga_ms = c["reloadMs"].real(7000),
            .alcance = JS::ou(c["rangeTiles"], 8) * TILE,
            .raio = arco["raioImpactoTiles"].real(2.5) * TILE,
            .meio_arco = arco["anguloGraus"].real(180) / 2 * std::numbers::pi / 180};
}
