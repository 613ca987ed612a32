// "Carga do transporte": packages and fish on what he rides, or on what waits beside him.
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/veiculos/figura.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

namespace {

// A package goes by the name in its own `meta`; without one it is called as the item table says,
// like the fish.
std::string nome_de(const Valor& it) {
    const Valor& meta = it["meta"];
    if (RegrasItens::eh_pacote(it["id"].vista()) && JS::v(meta["name"])) return frase("Pacote %s", meta["name"]);
    return RegrasItens::nome(it["id"].vista());
}

// Origin and weight appear only if the item has them, as in "Pacote X (de Y) — 3 kg — toque para
// pegar".
std::string dica(const Valor& it) {
    const Valor& meta = it["meta"];
    std::string r = nome_de(it);
    if (JS::v(meta["originName"])) r += frase(" (de %s)", meta["originName"]);
    if (JS::v(meta["kg"])) r += frase(" — %s kg", meta["kg"]);
    return r + " — toque para pegar";
}

// Takes the answer of `guardar` or `pegar`, where an empty `nao` means success. Both windows are
// drawn again because their buttons remember places in lists that have just changed; the inventory
// only if it is open.
void feito(JanelasHud& janelas, const std::string& nao, const std::string& sim) {
    nao.empty() ? janelas.hud.jogo.dizer(sim) : janelas.hud.jogo.negar(frase("Carga: %s.", nao));
    janelas.render("carga");
    if (janelas.aberta("inventory")) janelas.render("inventory");
}

// One row for an item that he carries, with the button that stows it. `lugar` is its place in the
// inventory and `cabem` the capacity shown in the message.
void na_bolsa(JanelasHud& janelas, Coluna& corpo, int lugar, const Valor& it, double cabem) {
    const double lento = dados().obter("game")["player"]["lentidaoCarga"].real(0.3);
    auto& f = ficha(corpo);
    slot_item(f.figura, it, 48).canto.clear();
    rot(f.texto, nome_de(it), 14, TEXTO, 800);
    rot(f.texto,
        frase("a pé, com pacote ou peixe no inventário você anda %d%% mais devagar", std::round(lento * 100)), 12,
        APAGADO, 600)
        .quebrar();
    botao(
        f.valor, "Guardar na carga",
        [&janelas, lugar, cabem] {
            // Stowing comes first, in a statement of its own, because the text below counts the
            // cargo afterwards: with 1 of 3 places taken it says 2/3. As an argument of the same
            // call it might run after the count.
            const std::string nao = janelas.hud.jogo.veiculos->guardar(lugar);
            feito(janelas, nao,
                  frase("Guardado na carga (%d/%d).", estado().character["vehicleCargo"].tamanho(), cabem));
        },
        Tom::Principal);
}

}  // namespace

// Shows the vehicle with its load, then the cargo places, then what he has in his arms. Without a
// vehicle at hand only the hint remains, since there is no capacity to show.
void win_carga(JanelasHud& janelas, Coluna& corpo) {
    VeiculosCliente& v = *janelas.hud.jogo.veiculos;
    const Valor dele = v.carga_veic();
    if (dele.nulo())
        return void(vazio(corpo, "Monte num transporte (burro, cavalo, carroça, carro de boi, carroção) para usar a "
                                 "carga. No inventário cabe só 1 pacote ou 1 peixe."));
    const Valor carga = estado().character["vehicleCargo"], bolsa = estado().character["inventory"];
    const auto cabem = static_cast<size_t>(JS::ou(dele["packages"], 0.0));

    auto& topo = corpo.criar<Linha>(14);
    topo.criar<FiguraDeVeiculo>(dele["id"].vista());
    auto& c = topo.criar<Coluna>(2, Alinhar::Centro);
    c.crescer();
    rot(c, dele["name"].texto(), 19, TITULO, 900);
    auto& n = c.criar<Linha>(8);
    rot(n, "carga", 13, APAGADO).encaixar(Encaixe::Inicio, Encaixe::Centro);
    rot(n, frase("%d/%d", carga.tamanho(), cabem), 20, TEXTO, 900);

    // What came from a larger cart is still to be had from a smaller one.
    auto& g = corpo.criar<Fluxo>(8, 8);
    // With 2 places and 3 items there are 3 slots; with 3 places and 1 item the last two come out
    // as empty ones.
    for (size_t i = 0; i < std::max(cabem, carga.tamanho()); ++i) {
        const Valor& it = carga[i];
        if (it.nulo()) {
            slot_item(g, {}, em_toque() ? 64 : 72).por_dica("Espaço vazio");
            continue;
        }
        // The slot remembers its number and not the item; `pegar` checks that number again when it
        // is touched.
        slot_item(g, it, em_toque() ? 64 : 72, [&janelas, i] {
            feito(janelas, janelas.hud.jogo.veiculos->pegar(static_cast<int>(i)),
                  "Pegou da carga para o inventário.");
        }).por_dica(dica(it));
    }
    nota(corpo, "Toque num item da carga para pegar (no inventário cabe 1 pacote ou 1 peixe).");

    bool titulo = false;
    for (size_t i = 0; i < bolsa.tamanho(); ++i) {
        if (!RegrasItens::nos_bracos(bolsa[i])) continue;
        // `exchange` gives the old value, so the heading appears once, before the first such item,
        // and not at all if he carries none.
        if (!std::exchange(titulo, true)) h4(corpo, "NO INVENTÁRIO");
        // `i` counts all places of the inventory, also those skipped above, because `guardar`
        // wants the real place: a fish in place 5 is passed as 5 even if it is the only row.
        na_bolsa(janelas, corpo, static_cast<int>(i), bolsa[i], static_cast<double>(cabem));
    }
    nota(corpo,
         "Pegue um pacote na Máquina de Pacotes, guarde aqui e pegue o próximo. Na Guilda de Transportes dá "
         "para entregar direto da carga (montado).");
}
