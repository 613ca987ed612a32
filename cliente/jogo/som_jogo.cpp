/*
 * Two timers run here, one for the next footstep and one for a look around every half second. The
 * look sorts the hero's place into house, dungeon or open world and gives Som one description of
 * it, which replaces working out the music here. Only in the open world are bells considered. The
 * village test serves both the bells and the description, and it reads the town that Som holds at
 * that moment, so the order of the calls matters.
 */
#include "cliente/jogo/som_jogo.h"

#include <cmath>

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/mundo/clima.h"
#include "cliente/mundo/mundo.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/ponto.h"

namespace {

constexpr double ANDANDO_PX_S = 20, PASSO_MS = 340, PASSO_CORRENDO_MS = 260;
constexpr double OLHAR_S = 0.5;
constexpr double SINO_TILES = 7.5, FOLGA_DA_VILA = 1.5;
constexpr double AO_SAIR = 5;  // whoever walks along a village's edge does not leave it with every step

// The village is a square of half side `area` joined with a circle of radius `r`. The town where
// Som already has the hero gets 5 tiles more: with the default of 20, somebody 23 tiles east is
// not yet in when he arrives, but still in when he leaves.
std::string vila_em(Vec2 tile) {
    const Valor vilas = Lugares::vilas();
    for (const auto& [id, v] : vilas.itens()) {
        const Vec2 d = tile - ponto_de(v);
        const double area = JS::ou(v["area"], 20.0) + (id == som().lugar_atual.cidade ? AO_SAIR : 0),
                     r = JS::ou(v["r"], 7.0);
        if ((std::abs(d.x) < area && std::abs(d.y) < area) || d.comprimento() < r + FOLGA_DA_VILA)
            return std::string(id);
    }
    return "";
}

}  // namespace

void SomJogo::ao_quadro(double dt) {
    if (!jogo_.jogador || !jogo_.mundo) return;
    passos(dt * 1000);
    proximo_olhar_s_ -= dt;
    if (proximo_olhar_s_ > 0) return;
    proximo_olhar_s_ = OLHAR_S;
    olhar_em_volta();
}

// The timer also runs while he stands, so it is at or below zero when he sets off and the first
// step sounds at once.
void SomJogo::passos(double dt_ms) {
    const Jogador& j = *jogo_.jogador;
    proximo_passo_ms_ -= dt_ms;
    if (proximo_passo_ms_ > 0 || j.em_veic || j.velocity.comprimento() <= ANDANDO_PX_S) return;
    // Indoors a runner keeps the walking beat of 340 ms.
    proximo_passo_ms_ = j.correndo && !em_casa() ? PASSO_CORRENDO_MS : PASSO_MS;
    const std::string chao = em_casa()       ? "interior"
                             : em_masmorra() ? "masmorra"
                                             : jogo_.mundo->mapa.pack_em(j.posicao.x, j.posicao.y);
    som().passo(chao.empty() ? "campo" : chao);
}

bool SomJogo::em_casa() const { return jogo_.cena().tipo == Cena::Tipo::Predio; }
bool SomJogo::em_masmorra() const { return jogo_.cena().tipo == Cena::Tipo::Masmorra; }

void SomJogo::olhar_em_volta() {
    if (em_casa()) return som().clima(""), som().lugar({.cena = "interior"});
    if (em_masmorra())
        return som().clima(""),
               som().lugar({.cena = "masmorra", .masmorra = jogo_.masmorras->dentro["id"].texto()});
    const Vec2 onde = jogo_.jogador->posicao, tile = (onde / TILE).piso();
    Mapa& mapa = jogo_.mundo->mapa;
    // Only rain and sandstorm have a sound here; other weather silences them.
    if (const Clima* c = jogo_.clima) som().clima(c->atual == "chuva" || c->atual == "areia" ? c->atual : "");
    // Before `lugar`, so that the bells and `.cidade` below both measure with the town of the
    // previous look.
    sinos(tile);
    som().lugar({.regiao = mapa.regiao_em(onde.x, onde.y),
                 .bioma = mapa.pack_em(onde.x, onde.y),
                 .cidade = vila_em(tile),
                 .mar = jogo_.barco->dentro,
                 .fazenda = !jogo_.fazendas->fazenda_em(tile).nulo(),
                 .escuro = jogo_.clima ? jogo_.clima->escuro : 0});
}

void SomJogo::sinos(Vec2 tile) {
    std::string aqui;
    for (const auto& [id, t] : dados().obter("world")["net"]["towns"].itens())
        if (aqui.empty() && tile.distancia(ponto_de(t)) < SINO_TILES) aqui = id;
    // Who walks about in the village has not left it yet.
    if (aqui == vila_ || (aqui.empty() && !vila_em(tile).empty())) return;
    // Forgetting the town on leaving lets its bells ring again at the next visit; going straight
    // from one town to another rings too.
    vila_ = aqui;
    if (aqui.empty()) return;
    som().efeito("zone_enter");
    som().efeito("SFX_SINO");
}
