#include "servidor/jogo/chefes/golpes_devidos.h"

#include <algorithm>
#include <cmath>

#include "comum/js.h"
#include "comum/medidas.h"

namespace {

constexpr double ATE_BATER_MS = 350;
constexpr double LINHA_LENTA_MS = 1000;  // so late may his game see it come down
constexpr double CONTAR_MS = 1500;       // … and tell of it
constexpr double BEIRA_PX = 24, PARADO_PX = 2, NA_MIRA_PX = 6, TIRO_TILES = 14;

using Dentro = std::function<bool(PontoDeMob, PontoDeMob)>;

Dentro parado(PontoDeMob ele, double px) {
    return [=](PontoDeMob p, PontoDeMob) { return p.distancia(ele) <= px; };
}
Dentro no_anel(PontoDeMob meio, double de, double ate) {
    return [=](PontoDeMob p, PontoDeMob) {
        const double d = p.distancia(meio);
        return d >= (de > 0 ? de + BEIRA_PX : 0) && d <= ate - BEIRA_PX;
    };
}
Dentro no_cone(PontoDeMob de, PontoDeMob la, double meia, double longe) {
    const double rumo = std::atan2(la.y - de.y, la.x - de.x);
    return [=](PontoDeMob p, PontoDeMob) {
        const double d = p.distancia(de), lado = std::atan2(p.y - de.y, p.x - de.x) - rumo;
        return d > BEIRA_PX && d <= longe - BEIRA_PX &&
               std::abs(std::remainder(lado, 2 * 3.14159265358979)) * d <= meia * d - BEIRA_PX;
    };
}

}  // namespace

void GolpesDevidos::anunciar(const Valor& chefe, const Valor& h, PontoDeMob onde, PontoDeMob la, bool nele,
                             const Conexao::Ref& quem, PontoDeMob ele, double agora) {
    const Valor& como = h.nulo() ? chefe["basico"] : h;
    const std::string_view tipo = como["tipo"].vista();
    const auto tiles = [&](const char* k) { return como[k].real() * TILE; };
    Golpe g{.quem = quem,
            .mult = como["dano"].real(),
            .magico = JS::v(como["magico"]),
            .habilidade = como["id"].texto(),
            .cai = agora + como["aviso"].real(),
            .dentro = {}};
    if (h.nulo()) {
        if (!nele) return;
        const double d = onde.distancia(ele);
        if (tipo == "projetil") {
            if (d > TIRO_TILES * TILE) return;
            g.cai = agora + d / (JS::ou(como["velocidade"], 8.0) * TILE) * 1000;
            g.dentro = parado(ele, NA_MIRA_PX);
        } else {
            g.cai = agora + ATE_BATER_MS;
            g.dentro = [perto = JS::ou(chefe["alcance"], 2.0) * TILE](PontoDeMob p, PontoDeMob c) {
                return p.distancia(c) <= perto;
            };
        }
    } else if (tipo == "terremoto") {
        g.dentro = parado(ele, PARADO_PX);
    } else if (tipo == "nova") {
        g.magico = true;
        g.dentro = no_anel(onde, tiles("interno"), tiles("raio"));
    } else if (tipo == "cone") {
        g.dentro = no_cone(onde, la, como["meia"].real(), tiles("comprimento"));
    } else if (tipo == "marcas" && !como["depois"].eh_dic()) {
        g.dentro = no_anel(la, 0, tiles("raio"));
    }
    if (g.mult > 0 && g.dentro && g.dentro(ele, onde)) todos_.push_back(std::move(g));
}

void GolpesDevidos::contou(const Conexao::Ref& quem, double mult) {
    const auto g = std::ranges::find_if(
        todos_, [&](const Golpe& g) { return g.quem == quem && std::abs(g.mult - mult) < 1e-6; });
    if (g != todos_.end()) todos_.erase(g);
}

std::vector<GolpesDevidos::Golpe> GolpesDevidos::vencidos(
    PontoDeMob chefe, const std::function<std::optional<PontoDeMob>(const Conexao::Ref&)>& onde,
    double agora) {
    std::vector<Golpe> r;
    std::erase_if(todos_, [&](Golpe& g) {
        const auto ele = onde(g.quem);
        if (!ele) return true;
        if (agora <= g.cai + LINHA_LENTA_MS) return !g.dentro(*ele, chefe);
        if (agora <= g.cai + LINHA_LENTA_MS + CONTAR_MS) return false;
        r.push_back(std::move(g));
        return true;
    });
    return r;
}
