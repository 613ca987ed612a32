/*
 * Looks about for what can be done here and hands it to the hints, and turns a chosen person into
 * a door, a counter or a conversation. ao_quadro() sets the pace and makes the row of hints at the
 * first look, once there is a HUD. npcs_perto() tells who is in reach, best first; falar_com()
 * goes through doors itself and passes everybody else, with the region filled in, to conversar().
 */
#include "cliente/jogo/interacao/interacao.h"

#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/cliques.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/interacao/dicas.h"
#include "cliente/jogo/interacao/pessoas.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"

namespace {

constexpr double OLHAR_A_CADA_S = 0.15;
constexpr double ALCANCE = 3 * TILE;
constexpr double ANTES_DE_TODOS = 1000;  // of distance: who has a quest for him

// Asked only for counters. What is neither post, bank nor kitchen is called a machine; in a
// kitchen the shop tells cauldron from fire.
const char* chegue_mais_perto(const Valor& n) {
    const std::string oficio = Pessoas::oficio(n);
    if (oficio == "correio") return "Chegue mais perto da caixa de correio.";
    if (oficio == "banco") return "Chegue mais perto do baú do Banco.";
    if (oficio != "cozinha") return "Chegue mais perto da máquina.";
    return n["shop"].vista() == "caldeirao" ? "Chegue mais perto do caldeirão."
                                            : "Chegue mais perto da fogueira.";
}

}  // namespace

void Interacao::ao_entrar() { criar<Cliques>(jogo_); }

void Interacao::ao_quadro(double dt) {
    if (!jogo_.guia || !jogo_.hud()) return;
    // Walking in a room is followed every frame; only the looking about waits for its 0.15 s.
    if (sala) andar_na_sala();
    desde_ += dt;
    if (desde_ < OLHAR_A_CADA_S) return;
    desde_ = 0;
    if (!dicas_) dicas_ = jogo_.hud()->pendurar<Dicas>(Canto::Dicas, 1, *jogo_.hud());
    dicas_->por(ofertas(jogo_));
}

std::vector<NpcRef> Interacao::npcs_perto() const {
    std::vector<std::pair<double, NpcRef>> perto;
    if (sala) return {};
    const Vec2 eu = jogo_.jogador->posicao;
    for (const NpcRef& n : jogo_.mundo->npcs) {
        const double d = eu.distancia(ponto_de(n->dados));
        if (d >= ALCANCE || !n->dados.eh_dic() || Pessoas::so_enfeita(n->dados)) continue;
        // A quest outweighs nearness: 90 away with a quest counts as -910 and comes before 10 away
        // without one.
        perto.push_back({Pessoas::tem_missao(jogo_, n->dados) ? d - ANTES_DE_TODOS : d, n});
    }
    std::ranges::stable_sort(perto, {}, &std::pair<double, NpcRef>::first);
    std::vector<NpcRef> r;
    for (auto& [d, n] : perto) r.push_back(std::move(n));
    return r;
}

std::string Interacao::regiao() const {
    const Vec2 onde = jogo_.no_mundo();
    return jogo_.mundo->mapa.regiao_em(onde.x, onde.y);
}

void Interacao::falar_com(const NpcMapa& n) {
    if (JS::v(n.dados["door"])) return void(entrar(n.dados));
    // A copy, so that the region written into it does not stay on the map's own record.
    const Valor quem = n.dados.clonar();
    if (!JS::v(quem["region"])) quem.por("region", regiao());
    // Who has no figure in the world never counts as far away.
    conversar(quem, n.ator && n.ator->posicao.distancia(jogo_.jogador->posicao) > ALCANCE);
}

void Interacao::conversar(const Valor& n, bool longe) {
    Hud* hud = jogo_.hud();
    const std::string loja = JS::texto(n["shop"]), quest = JS::texto(n["quest"]),
                      onde = JS::texto(n["region"]);
    if (!hud || (JS::v(n["decor"]) && loja.empty() && quest.empty())) return;
    const Valor ficha = dados().obter("items")["shops"][loja];
    // A quest goes before the counter: only without one does the shop open with no words said.
    if (quest.empty() && Pessoas::eh_balcao(n)) {
        if (longe) return jogo_.dizer(chegue_mais_perto(n));
        som().efeito("ui_open");
        return abrir_loja(*hud->janelas, loja, onde);
    }
    if (longe) return jogo_.negar("Chegue mais perto.");
    hud->conversa->falar({.cid = JS::texto(n["cid"]),
                          .quest = quest,
                          .loja = ficha.nulo() ? "" : loja,
                          .nome = Pessoas::nome(n),
                          .regiao = onde,
                          .forcar = Pessoas::tem_missao(jogo_, n)});
}
