/*
 * Joins the dungeon doors to the visit that lies behind them. A door found near the hero becomes a
 * VisitaMasmorra, and news of the gate, the boss's end and the wish to leave are handed on to that
 * visit if there is one. `dentro` marks that he is inside: it is filled here on entry and emptied
 * by VisitaMasmorra::terminar. The doors themselves are made in ao_entrar, so questions about them
 * need that to have run.
 */
#include "cliente/jogo/masmorras/masmorras_cliente.h"

#include "cliente/base/estado.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/visita_masmorra.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/rede/rede.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/masmorras/regras_masmorras.h"

void MasmorrasCliente::ao_entrar() {
    entradas_ = criar<Entradas>(jogo_);
    rede().aviso("masm:portao").ligar(vida(), [this](const Valor& d) {
        if (visita_) visita_->portao(d);
    });
}

std::string MasmorrasCliente::perto() const {
    const auto p = entradas_->perto();
    return p ? p->id : "";
}

void MasmorrasCliente::entrar_perto() {
    const auto por = entradas_->perto();
    if (!por || !dentro.nulo()) return;
    if (RegrasItens::leva_pacote(estado().character))
        return jogo_.negar("Não dá para entrar na masmorra carregando um pacote.");
    if (!jogo_.veiculos->atual().nulo())
        return jogo_.negar("Desça do veículo/montaria para entrar na masmorra.");
    jogo_.interromper_coleta("");
    entrar(*por);
}

void MasmorrasCliente::entrar(const Entradas::Qual& por) {
    visita_ = criar<VisitaMasmorra>(jogo_, por);
    // The map's name needs just the door and the player's id, so it can be asked before comecar
    // builds the room. `dentro` is thus already set when comecar changes the scene and saves.
    dentro = dic({{"id", por.id}, {"mapa", visita_->mapa()}});
    visita_->comecar();
}

bool MasmorrasCliente::saida_perto() const { return visita_ && visita_->na_saida(); }

void MasmorrasCliente::sair(bool calada) {
    if (visita_) visita_->terminar(calada);
}

void MasmorrasCliente::chefe_fim(bool venceu) {
    if (visita_) visita_->chefe_fim(venceu);
}

std::vector<MarcaDeMapa> MasmorrasCliente::marcas() const { return entradas_->marcas(); }

std::vector<Vec2> MasmorrasCliente::faltam() const {
    return visita_ ? visita_->faltam() : std::vector<Vec2>();
}
