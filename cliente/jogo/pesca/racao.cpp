// Feed: whoever throws it opens a shoal for everybody.
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/jogo/pesca/cardumes.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/pesca/regras_pesca.h"

namespace {

// In tiles. The reach stands in when the server's table names none.
constexpr double ALCANCE = 12, MANCHA = 2;

Valor ciclo() { return dados().obter("fishing")["ciclo"]; }
bool aberto(const Valor& spot) { return spot["fase"].vista() == "aberto"; }

}  // namespace

// Empty when the tables switch the key off, when the bag has no feed, or when no closed spot is in
// reach; otherwise the id of the feed. Without an entry the key is on.
std::string PescaCliente::racao_no_spot() const {
    const std::string item = JS::ou(ciclo()["racao"], "ITM_RACAO_PEIXE_v01");
    if (!ciclo()["racaoNoF"].logico(true) || RegrasItens::contar(estado().character["inventory"], item) < 1)
        return {};
    return spot_em(jogo_.jogador->posicao, "fechado").nulo() ? "" : item;
}

Tarefa<void> PescaCliente::jogar_racao() {
    // Any phase will do here, so that an open spot gets its own answer instead of "come closer".
    const Valor spot = spot_em(jogo_.jogador->posicao);
    if (spot.nulo()) {
        jogo_.negar("Chegue perto de um spot de pesca fechado no mar e use a ração.");
        co_return;
    }
    if (aberto(spot)) {
        // Minutes are rounded up: 90 seconds left read as 2 min, and a time already past reads as
        // 0. No closing time at all means a lake or river.
        const double ate = spot["ate"].real();
        jogo_.dizer(ate > 0 ? frase("Este spot já está aberto (fecha em %d min).",
                                    std::ceil(std::max(0.0, ate - JS::agora()) / MINUTO_MS))
                            : "Spot de lago/rio não precisa de ração.");
        co_return;
    }
    if (spot["env"].vista() == "Mar" && !jogo_.barco->dentro) {
        jogo_.dizer(
            "No mar só se pesca de barco: suba no barco e jogue a ração de lá (a pé, pesque nos lagos e "
            "rios).");
        co_return;
    }
    const ComoPedir com_a_mochila{.dono = true};
    const Valor pedido = dic({{"spot", spot["id"]}});
    const Valor r = co_await jogo_.net->pedir("spot:racao", pedido, com_a_mochila);
    // Nothing is opened here after a success either: the new phase reaches lista_ with the next
    // state from the server.
    if (r.tem("erro")) co_return;
    jogo_.dizer(frase("Ração jogada! O cardume de %s subiu: qualquer um pesca aqui por %s min.", spot["name"],
                      JS::ou(ciclo()["abertoMin"], 30.0)));
}

// From aboard, aimed at the shoal.
void PescaCliente::racao_posicionar(std::string /*item*/) {
    // The id of the item is not used, as the request names only the spot.
    if (!jogo_.barco->dentro)
        return jogo_.dizer(
            "No mar só se pesca de barco: suba no barco, chegue perto do ponto de pesca e use a ração de "
            "lá.");
    iniciar(mirar_racao());
}

Tarefa<void> PescaCliente::mirar_racao() {
    const double alcance = dados().obter("servidor")["spots"]["racaoDistanciaTiles"].real(ALCANCE) * TILE;
    ObrasCliente::Posicionar modo;
    modo.nome = "Ração";
    // The shoal is searched again from the boat's place at each call, so the verdict follows the
    // boat while he aims. The first reason that fits is shown, and no reason means that the tile
    // will do.
    modo.olhar = [this, alcance](int i, int j) {
        // The middle of the tile counts: tile 10, 20 is measured from 10.5, 20.5.
        const Vec2 barco = jogo_.jogador->posicao, aqui = Vec2(i + 0.5, j + 0.5) * TILE;
        const Valor spot = spot_em(barco);
        const double raio = RegrasPesca::raio(spot) * TILE;
        ObrasCliente::Exame e;
        if (spot.nulo())
            e.motivo = "Chegue perto do ponto de pesca com o barco";
        else if (aberto(spot))
            e.motivo = "Este ponto já está aberto: {aperte F|toque no botão} para pescar";
        else if (aqui.distancia(Cardumes::meio(spot)) > raio + TILE)
            e.motivo = "Jogue dentro do círculo do ponto de pesca";
        else if (aqui.distancia(barco) > alcance)
            e.motivo = "Longe demais do barco";
        e.ok = e.motivo.empty();
        // With 2 tiles on each side the outline is 5 by 5: around tile 10 it covers 8 to 12.
        e.contorno =
            Ret((i - MANCHA) * TILE, (j - MANCHA) * TILE, (2 * MANCHA + 1) * TILE, (2 * MANCHA + 1) * TILE);
        e.circulos.push_back({.centro = aqui, .raio = MANCHA * TILE, .livre = e.ok, .cheia = true});
        if (!spot.nulo())
            e.circulos.push_back({.centro = Cardumes::meio(spot), .raio = raio, .livre = !aberto(spot)});
        return e;
    };
    // Aiming starts on the shoal itself, if one is in reach.
    if (const Valor spot = spot_em(jogo_.jogador->posicao); !spot.nulo())
        modo.inicio =
            ObrasCliente::Casa{static_cast<int>(spot["x"].real()), static_cast<int>(spot["y"].real())};
    const auto casa = co_await jogo_.obras->posicionar(modo);
    // The chosen tile only confirms and is not sent. jogar_racao() looks for the spot and checks
    // it anew, since it may have opened or the boat may have moved during the aiming.
    if (casa) co_await jogar_racao();
}
