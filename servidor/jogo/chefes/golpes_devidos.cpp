#include "servidor/jogo/chefes/golpes_devidos.h"

#include <algorithm>
#include <cmath>

#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/chefes/regras_chefes.h"

namespace {

constexpr double ATE_BATER_MS = 350;
constexpr double LINHA_LENTA_MS = 1000;  // so late may his game see it come down
constexpr double CONTAR_MS = 1500;       // … and tell of it
constexpr double LINHA_PAROU_MS = 10000;  // so late what it tells may still arrive
constexpr double BEIRA_PX = 24, PARADO_PX = 2, NA_MIRA_PX = 6;

using Dentro = std::function<bool(Vec2, Vec2)>;

Dentro parado(Vec2 ele, double px) {
    return [=](Vec2 p, Vec2) { return p.distancia(ele) <= px; };
}
using Feito = GolpesDevidos::Feito;

// A bolt at somebody who stands still, or a fist beside it; how long it is on its way.
std::pair<Dentro, double> do_basico(const Feito& f, Vec2 ele) {
    const Valor& b = f.chefe["basico"];
    const double d = f.onde.distancia(ele);
    if (b["tipo"].vista() == "projetil")
        return d > RegrasChefes::TIRO_TILES * TILE
                   ? std::pair{Dentro(), 0.0}
                   : std::pair{parado(ele, NA_MIRA_PX), d / (JS::ou(b["velocidade"], 8.0) * TILE) * 1000};
    const double perto = JS::ou(f.chefe["alcance"], 2.0) * TILE;
    return {[=](Vec2 p, Vec2 chefe) { return p.distancia(chefe) <= perto; }, ATE_BATER_MS};
}

// Nothing for dangers that are here and there, or that one may outrun.
Dentro da_habilidade(const Feito& f, Vec2 ele, bool nele) {
    const std::string_view tipo = f.h["tipo"].vista();
    if (tipo == "terremoto") return parado(ele, PARADO_PX);
    std::vector<Mira> areas = RegrasChefes::areas_do_golpe(f.h, f.semente, f.onde, f.la);
    if (areas.empty() || f.h["depois"].eh_dic()) return {};
    if (tipo == "marcas") areas.resize(1);
    if (tipo == "investida") {
        // So narrow that only he stands in its middle for certain whom it is aimed at.
        areas[0].longe -= BEIRA_PX;
        return nele && areas[0].contem(ele) ? parado(ele, NA_MIRA_PX) : Dentro();
    }
    return [areas](Vec2 p, Vec2) {
        return std::ranges::any_of(areas, [&](const Mira& m) { return m.contem(p, BEIRA_PX); });
    };
}

}  // namespace

void GolpesDevidos::anunciar(const Feito& f, int64_t quem, Vec2 ele, bool nele, double agora) {
    const bool basico = f.h.nulo();
    if (basico && !nele) return;
    const Valor& como = basico ? f.chefe["basico"] : f.h;
    const auto [dentro, ms] =
        basico ? do_basico(f, ele) : std::pair{da_habilidade(f, ele, nele), como["aviso"].real()};
    if (!dentro || !dentro(ele, f.onde) || !(como["dano"].real() > 0)) return;
    const std::string_view tipo = como["tipo"].vista();
    todos_.push_back({.quem = quem,
                      .mult = como["dano"].real(),
                      .magico = JS::v(como["magico"]) || tipo == "nova" || tipo == "cruz",
                      .habilidade = como["id"].texto(),
                      .cai = agora + ms,
                      .caiu = agora + ms,
                      .dentro = dentro});
}

bool GolpesDevidos::contou(int64_t quem, double mult, double agora) {
    const auto tirar = [&](std::vector<Golpe>& de) {
        const auto g = std::ranges::find_if(
            de, [&](const Golpe& g) { return g.quem == quem && std::abs(g.mult - mult) < 1e-6; });
        if (g == de.end()) return false;
        de.erase(g);
        return true;
    };
    std::erase_if(dados_, [&](const Golpe& g) { return agora > g.cai + LINHA_PAROU_MS; });
    return tirar(todos_) || !tirar(dados_);
}

std::vector<GolpesDevidos::Golpe> GolpesDevidos::vencidos(
    Vec2 chefe, const std::function<std::optional<Alvo>(int64_t)>& alvo, double agora) {
    std::vector<Golpe> r;
    std::erase_if(todos_, [&](Golpe& g) {
        const auto ele = alvo(g.quem);
        if (!ele) return true;
        // His line hangs: where he has gone meanwhile is still on its way.
        const bool parou = agora > g.cai && ele->calado_ms > agora - g.cai;
        if (parou && agora <= g.caiu + LINHA_PAROU_MS) g.cai = agora;
        if (agora <= g.cai + LINHA_LENTA_MS) return !g.dentro(ele->onde, chefe);
        if (agora <= g.cai + LINHA_LENTA_MS + CONTAR_MS) return false;
        dados_.push_back(g);
        r.push_back(std::move(g));
        return true;
    });
    return r;
}
