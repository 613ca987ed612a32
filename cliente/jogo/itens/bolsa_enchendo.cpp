/*
 * Looks at the hero's bag every half second and puts up a card when few places are free. `disse_`
 * remembers that it was said, and is cleared when there is room again or when a fight takes the
 * card away. An open shop window or enough room removes the card.
 */
#include "cliente/jogo/itens/bolsa_enchendo.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr double OLHAR_A_CADA_S = 0.5, MOSTRAR_S = 15;
// The gap keeps the card from coming back with each thing that moves. Of 20 places, 2 free (0.10)
// bring it, 3 (0.15) take it away, and 5 (0.25) allow it anew.
constexpr double POUCO = 0.14, DE_NOVO = 0.25;  // of its places are free

}  // namespace

void BolsaEnchendo::ao_entrar() {
    // The object comes as a parameter, not as a capture: the lambda is gone while its coroutine
    // still runs.
    const auto vigiar = [](BolsaEnchendo& eu) -> Tarefa<void> {
        for (;;) co_await espera(OLHAR_A_CADA_S), eu.olhar();
    };
    iniciar(vigiar(*this));
}

void BolsaEnchendo::olhar() {
    const Valor bolsa = estado().character["inventory"];
    const auto livres =
        std::ranges::count_if(bolsa.elementos(), [](const Valor& lugar) { return lugar.nulo(); });
    // A bag without places is divided by 1, not by 0.
    const double parte =
        static_cast<double>(livres) / static_cast<double>(std::max<size_t>(bolsa.tamanho(), 1));
    if (parte >= DE_NOVO) disse_ = false;
    // He has made room, or is at it.
    if (parte > POUCO || hud_.janelas->aberta("shop")) return void(hud_.avisos->tirar_cartao("bolsa"));
    // In a fight it would hide hero and monsters: then he reads it afterwards.
    if (hud_.jogo.em_batalha()) {
        if (hud_.avisos->tirar_cartao("bolsa")) disse_ = false;
        return;
    }
    if (disse_ || bolsa.vazio()) return;
    disse_ = true;
    const auto lugares = static_cast<double>(RegrasItens::espacos_base(estado().character));
    const bool cresce = RegrasItens::espaco_custo("mochila", lugares).erro.empty();
    hud_.avisos->cartao(
        {.chave = "bolsa",
         .titulo = livres ? "Mochila quase cheia" : "Mochila cheia",
         .texto = kit::marcado(
             "Lugares livres: %s. Quase todo mundo nas vilas compra o que você não quer mais: fale com "
             "alguém e escolha VENDER. %s",
             livres,
             cresce ? "O “+” no fim da mochila compra mais um lugar."
                    : "A mochila já está no tamanho máximo."),
         .respostas = {{"Entendi"}},
         .segundos = MOSTRAR_S});
}
