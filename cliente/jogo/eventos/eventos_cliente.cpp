/*
 * Keeps the record of the event he is playing in and shows it. estado and fim change ev_, and
 * mostrar then brings the panel, rings, arrow and fixed hour into line with it. ir moves the hero
 * to the field and back and remembers across both trips whether he came by boat. The result panel
 * is separate from the running one and frees itself.
 */
#include "cliente/jogo/eventos/eventos_cliente.h"

#include <algorithm>
#include <utility>

#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/eventos/aneis_da_arena.h"
#include "cliente/jogo/eventos/painel_da_arena.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/seta.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/clima.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/numeros.h"
#include "comum/ponto.h"

namespace {
constexpr double RESULTADO_S = 8, MEIO_DIA = 12;
}

void EventosCliente::ao_entrar() {
    rede().aviso("evento:estado").ligar(vida(), [this](const Valor& d) { estado(d); });
    rede().aviso("evento:ir").ligar(vida(), [this](const Valor& d) { iniciar(ir(d)); });
    rede().aviso("evento:fim").ligar(vida(), [this](const Valor& d) { fim(d); });
}

// With no game under way ev_ is empty, so nobody is an enemy.
bool EventosCliente::inimigo(std::string_view jid) const {
    return std::ranges::any_of(ev_["eu"]["inimigos"].elementos(),
                               [&](const Valor& i) { return i.vista() == jid; });
}

void EventosCliente::estado(const Valor& d) {
    // Kept only while the game runs and he takes part in it. Any other record clears ev_ only if
    // it is of the same type, so news of the day's other event does not take down the one he is
    // in.
    if (d["fase"].vista() == "jogando" && d["eu"].eh_dic())
        ev_ = d;
    else if (ev_["tipo"] == d["tipo"])
        ev_ = {};
    mostrar();
}

// The record is taken by value, because a reference might not last across the wait.
Tarefa<void> EventosCliente::ir(Valor d) {
    // Read before the hero is let go and moved, and kept until the trip back.
    if (JS::v(d["inicio"])) de_barco_ = jogo_.barco->dele();
    co_await jogo_.soltar_heroi();
    if (de_barco_) jogo_.barco->esperar();
    jogo_.vida->levantar();
    const Vec2 la = ponto_de(d);
    jogo_.levar_heroi(la);
    // The exchange clears the mark, so it serves one return only. On open water he gets back
    // aboard; anywhere else the boat is let go.
    if (JS::v(d["fim"]) && std::exchange(de_barco_, false))
        jogo_.mundo->mapa.agua_aberta(la.x, la.y) ? jogo_.barco->voltar_a(la) : jogo_.barco->largar();
    if (Hud* hud = JS::v(d["inicio"]) ? jogo_.hud() : nullptr) hud->janelas->dar_lugar();
    if (JS::v(d["inicio"])) jogo_.dizer("O evento começou! Você está no campo da Arena.");
    if (JS::v(d["fim"])) jogo_.dizer("Você voltou para onde estava antes do evento.");
}

void EventosCliente::fim(const Valor& d) {
    const std::string_view r = d["resultado"].vista();
    const char* como = r == "vencedor" ? "Você venceu" : r == "empate" ? "Empate" : "Fim do evento";
    const Valor &premio = d["premio"], &placar = d["placar"];
    // An empty prize means he did not fight, so neither result nor score is told.
    if (premio.vazio()) {
        jogo_.dizer(frase("%s: acabou. Você não entrou na luta: sem prêmio.", JS::ou(d["nome"], "Evento")));
    } else {
        const double ouro = premio["ouro"].real(), xp = premio["xp"].real();
        // Names only what he won: 0 gold and 50 XP gives "50 XP". With neither, the first case
        // applies and tells 0 gold.
        const std::string ganhou = !(xp > 0)     ? frase("%s ouro", fmt(ouro))
                                   : !(ouro > 0) ? frase("%s XP", fmt(xp))
                                                 : frase("%s ouro e %s XP", fmt(ouro), fmt(xp));
        jogo_.dizer(frase(
            "%s: %s! Prêmio: %s%s.", JS::ou(d["nome"], "Evento"), como, ganhou,
            placar.eh_dic() ? frase(" (Vermelho %s × %s Azul)", placar["vermelho"], placar["azul"]) : ""));
    }
    // Cleared and shown first, so the running panel is gone before the result takes the same place
    // on the HUD.
    ev_ = {};
    mostrar();
    som().efeito(r == "vencedor" ? "level_up" : "ui_click");
    Hud* hud = jogo_.hud();
    if (!hud) return;
    auto& painel = hud->pendurar<PainelDaArena>(Canto::Topo, 2);
    painel.acabou(d, como);
    painel.depois(RESULTADO_S, [&painel] { painel.liberar(); });
}

// May be called at any time: it creates only what is absent and updates the rest, and off the
// field it frees everything.
void EventosCliente::mostrar() {
    Hud* hud = jogo_.hud();
    jogo_.clima->hora_fixa = no_campo() ? MEIO_DIA : -1;  // at any hour one sees against whom he fights
    if (!no_campo()) {
        if (painel_) painel_->liberar();
        if (aneis_) aneis_->liberar();
        if (seta_) seta_->liberar();
        return;
    }
    if (!painel_ && hud) painel_ = hud->pendurar<PainelDaArena>(Canto::Topo, 2);
    if (painel_) painel_->andamento(ev_);
    if (!aneis_) aneis_ = jogo_.mundo->criar<AneisDaArena>(jogo_);
    aneis_->mostrar(ev_["eu"]);
    const Valor& papel = ev_["eu"]["papel"];
    // Only games with roles have an arrow. Its colour is chosen once, when it is made, and stays
    // until the game ends.
    if (!papel.eh_texto() || seta_) return;
    // Forgets the last place of an earlier target, which the new arrow would otherwise point to at
    // first.
    par_.reset();
    seta_ = jogo_.criar<SetaDoHeroi>(jogo_, papel.vista() == "cacador" ? "#ff5b4a" : "#6fd0ff", [this] {
        // Reads ev_ at each call, so a new target needs no new arrow. While the target cannot be
        // located, the last known place is returned.
        if (const auto la = jogo_.outros->onde(ev_["eu"]["alvo"].vista())) par_ = la;
        return par_;
    });
}
