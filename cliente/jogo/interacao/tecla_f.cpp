// F does the first of these that applies, whatever comes of it. Hints stand in another order (ofertas.cpp).
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/chao/chao_cliente.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/eventos/esgoto_cliente.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/interacao/ofertas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/escuridao_cliente.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"

namespace {

// Does nothing but say yes, which uses up the key: the dead can do none of what follows.
bool morto(Jogo& j) { return j.vida->morto; }

// An open conversation takes the key and goes on. Without a HUD there is none, and the next step
// is asked.
bool ouvindo(Jogo& j) { return j.hud() && j.hud()->conversa->seguir(); }

// Nothing else is tried in a building.
bool na_sala(Jogo& j) {
    if (!j.interacao->sala) return false;
    // The answer is yes even with nothing in reach, so no step for the open world runs indoors.
    if (const auto o = j.interacao->na_sala()) o->acao();
    return true;
}

bool posicionando(Jogo& j) { return j.obras->posicionando(); }
// The comma drops what the action returns: once it has been called, the key counts as used. Many
// steps below are written so.
bool pescando(Jogo& j) { return j.pesca->pescando() && (j.pesca->puxar(), true); }
bool colhendo(Jogo& j) { return j.coleta->ocupada() && (j.coleta->parar(), true); }
bool esgoto(Jogo& j) { return j.esgoto->perto() && (j.esgoto->entrar(), true); }

bool masmorra(Jogo& j) {
    // With `dentro` null he is outside and only an entrance counts. Inside, the way out goes
    // before the vendor when both are near.
    if (j.masmorras->dentro.nulo())
        return !j.masmorras->perto().empty() && (j.masmorras->entrar_perto(), true);
    if (j.masmorras->saida_perto()) return j.masmorras->sair(), true;
    return j.escuridao->vendedor_perto() && (j.escuridao->loja(), true);
}

bool tripulando(Jogo& j) {
    // The landing is only started here; the key does not wait for its end.
    return !j.naval->a_bordo.nulo() && (j.naval->iniciar(j.naval->desembarcar()), true);
}

bool navegando(Jogo& j) {
    if (!j.barco->dentro) return false;
    if (!j.pesca->aqui().empty()) return j.pesca->lancar_aqui(), true;
    const auto boiando = j.chao->perto(1);
    // Afloat, a shoal goes first. Things in the water are picked up only away from land; where
    // there is ground to step on, F leaves the boat even with something floating beside it.
    const bool ao_largo = !terra_do_barco(j);
    if (!boiando.empty() && ao_largo) return j.chao->pegar(boiando[0]), true;
    // Away from land `sem_vara` is asked first, and its yes ends the matter. In all other cases he
    // leaves the boat, so on board this step always uses the key.
    return (ao_largo && j.pesca->sem_vara()) || (j.barco->sair(), true);
}

bool veiculo(Jogo& j) {
    VeiculosCliente& v = *j.veiculos;
    // What he already rides goes before what stands near: first a lift is left, then his own
    // vehicle, and only on foot does he get in.
    if (!v.carona.nulo()) return v.iniciar(v.carona_descer()), true;
    if (!v.atual().nulo()) return v.sair(), true;
    if (v.perto()) return v.entrar(), true;
    const Valor outro = v.carona_perto();
    return !outro.nulo() && (v.carona_entrar(outro["id"].texto()), true);
}

bool barco(Jogo& j) { return j.barco->perto() && (j.barco->entrar(), true); }

bool navio(Jogo& j) {
    const Valor n = j.naval->perto();
    return !n.nulo() && (j.naval->lugares(n["id"].texto()), true);
}

bool corpo(Jogo& j) {
    const auto corpos = j.coleta->corpos_perto();
    return !corpos.empty() && (j.coleta->esfolar(corpos[0]), true);
}

bool fazenda(Jogo& j) {
    const auto a = j.fazendas->acao();
    // Who stands at the well wants to be spoken to, and who stands before a shoal came to fish.
    if (!a || (a->tipo == "agua" && (!j.interacao->npcs_perto().empty() || !j.pesca->aqui().empty())))
        return false;
    return j.fazendas->fazer(*a), true;
}

bool obra(Jogo& j) {
    const Valor o = j.obras->obra_perto();
    return !o.nulo() && (j.obras->abrir_obra(o), true);
}

bool pessoa(Jogo& j) {
    const auto perto = j.interacao->npcs_perto();
    return !perto.empty() && (j.interacao->falar_com(*perto[0]), true);
}

bool pesca(Jogo& j) { return !j.pesca->aqui().empty() && (j.pesca->lancar_aqui(), true); }

bool espantalho(Jogo& j) {
    const Valor h = j.fazendas->espantalho_perto();
    return !h.nulo() && (j.fazendas->janela(h["id"].texto()), true);
}

bool raio(Jogo& j) { return j.coleta->raio_perto() && (j.coleta->pegar_raio(), true); }
// This one call both looks and acts, and its answer tells whether there was anything.
bool colher(Jogo& j) { return j.coleta->colher_perto(); }

bool chao(Jogo& j) {
    const auto perto = j.chao->perto(1);
    return !perto.empty() && (j.chao->pegar(perto[0]), true);
}

using Passo = bool(Jogo&);
// The order is the rule here. States that hold the hero come first, then places and vehicles, then
// what lies about, with things on the ground last. A step moved up takes the key from all those it
// passes: with `chao` before `pessoa`, a dropped item at somebody's feet would keep him from being
// spoken to.
constexpr Passo* PASSOS[] = {morto,      ouvindo,  na_sala,    posicionando, pescando, colhendo,
                             esgoto,     masmorra, tripulando, navegando,    veiculo,  barco,
                             navio,      corpo,    fazenda,    obra,         pessoa,   pesca,
                             espantalho, raio,     colher,     chao};

}  // namespace

// A step must say yes only if the key is used up, for the first yes ends the round; a no must
// leave things to the later ones.
void Interacao::interagir() {
    for (Passo* p : PASSOS)
        if (p(jogo_)) return;
}
