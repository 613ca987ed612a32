// What holds or carries the hero, in the order in which it lets go of him. Each room answers for itself.
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/jogo/teleporte/tele_universal.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"

Tarefa<void> Jogo::soltar_heroi() {
    obras->fim_posicionar();
    if (Hud* h = hud()) {
        h->conversa->fechar();
        h->popups->fechar();
    }
    interromper_coleta("");
    tele->cancelar();
    co_await veiculos->carona_descer();
    co_await naval->largar();
    barco->largar();
    veiculos->sair();
    masmorras->sair(true);
    interacao->sair(true);
}
