/*
 * Keeps a character in the world for a time when its line closes in a fight, and takes it out when
 * that time is over. An `Estado` on the connection marks it as absent: ao_desligar sets it, tick
 * prolongs it while the fight goes on, and acabar removes it, then stores the character and lets
 * it go. A death in between travels in the record as a signal, which entrou takes off at the next
 * entry.
 */
#include "servidor/ficha/ausencia.h"

#include <algorithm>
#include <optional>

#include "comum/dados.h"
#include "comum/js.h"
#include "servidor/banco/banco.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/ficha/entrada.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/rede/presentes.h"

namespace {

constexpr const char* MORREU = "morreuAusente";

double ajuste_ms(const char* chave, double padrao_s) {
    return dados().obter("servidor")["combate"][chave].real(padrao_s) * 1000;
}

}  // namespace

bool Ausencia::ausente(const Conexao::Ref& cx) { return cx->estado_ou_nada<Estado>() != nullptr; }

void Ausencia::ao_desligar(const Conexao::Ref& cx) {
    const double fica = ajuste_ms("ficarAoSairS", 30);
    if (!presentes_.tem(cx) || !em_luta::apanhou(cx) || fica <= 0) return entrada_.sair(cx);
    const double agora = JS::agora();
    cx->estado<Estado>() = {agora, agora + fica};
    banco_.registrar("jog:sair-em-combate", cx->conta_id(), {},
                     cx->pers->nome + ": fica " + JS::texto(fica / 1000) + " s no mundo");
}

void Ausencia::entrou(const Conexao::Ref& cx) {
    if (!cx->ch.tem(MORREU) || !morrer) return;
    const std::string por_quem = JS::texto(cx->ch[MORREU]);
    cx->sinais().tirar(MORREU);
    morrer(cx, por_quem);
}

void Ausencia::tick() {
    const double agora = JS::agora(), maximo = ajuste_ms("ficarAoSairMaxS", 120);
    // A copy, because acabar takes characters out of the world during the loop.
    for (const Conexao::Ref& cx : std::vector(presentes_.todos())) {
        auto* estado = cx->estado_ou_nada<Estado>();
        if (!estado || (agora >= estado->desde && agora < estado->ate)) continue;
        // With a maximum of 120 s, one that left 110 s ago and still fights gets 10 s more, not
        // 15.
        const double resto = maximo - (agora - estado->desde);
        if (resto > 0 && em_luta::apanhou(cx))
            estado->ate = agora + std::min(resto, ajuste_ms("emCombateS", 15));
        else
            acabar(cx);
    }
}

void Ausencia::acabar(const Conexao::Ref& cx) {
    if (!ausente(cx)) return;
    cx->largar_estado<Estado>();
    // Must come before the storing below, or the next entry would know nothing of the death.
    if (const auto* vida = cx->estado_ou_nada<EstadoVida>(); vida && vida->morto && cx->ch.eh_dic())
        cx->sinais().por(MORREU, vida->por_quem.empty() ? "um inimigo" : vida->por_quem);
    pers_.gravar(cx);
    entrada_.sair(cx);
}

void Ausencia::acabar_todas() {
    for (const Conexao::Ref& cx : std::vector(presentes_.todos())) acabar(cx);
}
