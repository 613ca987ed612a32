/*
 * Turns presses into the world into actions. A left press is remembered with its place and time:
 * lifted near that place it is a tap, and held for long enough it is passed on as a right click,
 * as a real right press is at once. Either way the point goes through one ordered list of rules,
 * and the first that returns true ends the search. A rule that returns false leaves the press to
 * those behind it, so their order decides whenever things overlap.
 */
#include "cliente/jogo/hud/cliques.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/jogo/chao/chao_cliente.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/interacao/pessoas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/mundo/mundo.h"
#include "comum/ponto.h"
#include "motor/palco/palco.h"

namespace {

constexpr double COISA_PX = 20;
constexpr double NOME_PX = 32;               // above his head: his name, and the guild's over it
constexpr Ret ESPANTALHO{-24, -60, 48, 64};  // around its foot

// Where several boxes hold the point, the player whose feet are nearest wins; empty means nobody.
// A body 60 high gives a box 24 to each side that ends 92 above the feet, while one of 30 gets 16
// to each side instead of 12, so that small ones can still be hit.
std::string jogador_no_ponto(const Jogo& j, Vec2 p) {
    std::string quem;
    double menor = 1e9;
    for (const auto& [jid, o] : j.outros->jogadores) {
        const Ator* a = j.outros->ator(jid);
        if (!a || !a->visivel) continue;
        const double h = a->altura(), meia = std::max(16.0, 0.4 * h), d = a->posicao.distancia(p);
        const Ret corpo(a->posicao.x - meia, a->posicao.y - h - NOME_PX, 2 * meia, h + NOME_PX);
        if (corpo.contem(p) && d < menor) menor = d, quem = jid;
    }
    return quem;
}

bool jogador(Jogo& j, const Clique& c) {
    const std::string jid = jogador_no_ponto(j, c.mundo);
    if (jid.empty()) return false;
    if (c.direito) return j.hud()->social->jogador_menu(jid, c.tela), true;
    // Friends who stand in the fight are not in its way.
    if (!j.pvp->atacavel(jid) && j.monstros->no_ponto(c.mundo)) return false;
    return j.pvp->selecionar(jid), true;
}

bool do_chao(Jogo& j, const Clique& c) {
    if (c.direito) return false;
    for (const Valor& item : j.chao->perto())
        if (c.mundo.distancia(ponto_de(item)) <= COISA_PX) return j.chao->pegar(item), true;
    return false;
}

bool monstro(Jogo& j, const Clique& c) {
    if (c.direito) return false;
    Alvo m = j.monstros->no_ponto(c.mundo);
    // The second try looks 32 lower, so that a press on the name over a monster's head finds the
    // body beneath it.
    if (!m) m = j.monstros->no_ponto(c.mundo + Vec2(0, NOME_PX));
    return m && (j.combate->tocar_monstro(m), true);
}

bool fazenda(Jogo& j, const Clique& c) { return !c.direito && j.fazendas->tocar(c.mundo, c.tela); }

bool espantalho(Jogo& j, const Clique& c) {
    if (!c.direito || j.cena().tipo != Cena::Tipo::Mundo) return false;
    // The box reaches from 60 above the foot to 4 below it and 24 to each side.
    for (const Valor& h : j.fazendas->todas())
        if (const auto onde = j.fazendas->espantalho_pos(h); onde && ESPANTALHO.movido(*onde).contem(c.mundo))
            return j.fazendas->janela(h["id"].texto()), true;
    return false;
}

bool toca(const NpcMapa& n, Vec2 onde) {
    if (!n.ator) return false;
    const Vec2 pe = n.ator->posicao;
    const double h = n.ator->altura(), meia = std::max(16.0, 0.4 * h);
    return Ret(pe.x - meia, pe.y - h - NOME_PX, 2 * meia, h + NOME_PX).contem(onde);
}

// Somebody within reach is spoken to; whoever stands further away does not hear it.
bool pessoa(Jogo& j, const Clique& c) {
    if (c.direito) return false;
    for (const NpcRef& n : j.interacao->npcs_perto())
        if (toca(*n, c.mundo)) return j.interacao->falar_com(*n), true;
    if (j.cena().tipo != Cena::Tipo::Mundo) return false;
    // Those in reach were tried above, so a hit here is somebody too far away. Mere decoration is
    // left out, and the press goes on to the rules behind.
    const bool longe = std::ranges::any_of(
        j.mundo->npcs, [&](const NpcRef& n) { return !Pessoas::so_enfeita(n->dados) && toca(*n, c.mundo); });
    return longe && (j.negar("Chegue mais perto."), true);
}

// A tree, a rock, a herb: what it asks.
bool no(Jogo& j, const Clique& c) { return !c.direito && j.coleta->mostrar_nivel(c.mundo); }

using Regra = bool(Jogo&, const Clique&);
constexpr Regra* CLIQUES[] = {jogador, do_chao, monstro, pessoa, fazenda, espantalho, no};

}  // namespace

bool Cliques::fazer(Vec2 tela, bool direito) {
    const Clique c{tela, palco().para_mundo(tela), direito};
    return std::ranges::any_of(CLIQUES, [&](Regra* r) { return r(jogo_, c); });
}

void Cliques::ao_evento(Evento& e) {
    if (!jogo_.guia || !jogo_.hud()) return;
    if (e.clicou(Mouse::Direito) && fazer(e.pos, true)) return e.consumir();
    if (e.clicou()) aperto_ = {e.pos, laco().agora()};
    if (!e.soltou() || !aperto_) return;
    const bool toque = e.pos.distancia(aperto_->tela) <= TREME_PX;
    // Forgotten even when the finger has slipped, so the next release needs a press of its own.
    aperto_.reset();
    if (toque && fazer(e.pos, false)) e.consumir();
}

void Cliques::ao_quadro(double) {
    if (!aperto_ || laco().agora() - aperto_->quando < TOQUE_MS) return;
    const Aperto a = *aperto_;
    // Cleared before anything is done, so the hold fires once and the later release finds no press
    // to turn into a tap.
    aperto_.reset();
    if (palco().ponteiro().distancia(a.tela) <= TREME_PX) fazer(a.tela, true);
}
