// Packages of trade and fish: one in the hand, the others ride.
#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/tabelas.h"

namespace {

// Called after the lists have been changed here; the cargo window hears of it once the sending is
// over.
Tarefa<void> enviar(Jogo& jogo) {
    co_await jogo.net->dono_enviar();
    jogo.hud()->janelas->mudou("carga");
}

}  // namespace

// How many places of the inventory hold something that is carried in the arms; `pegar` wants none.
int VeiculosCliente::leva_inv() {
    return static_cast<int>(
        std::ranges::count_if(estado().character["inventory"].elementos(), RegrasItens::nos_bracos));
}

// What he rides comes before what he has parked, and the parked one counts only while he is near
// it.
Valor VeiculosCliente::carga_veic() const {
    if (const Valor v = atual(); !v.nulo()) return v;
    return perto() ? tabelas::veiculo(estado().character["veicEstacionado"]["vid"].vista()) : Valor();
}

void VeiculosCliente::abrir_carga() {
    if (carga_veic().nulo()) return jogo_.negar("Chegue perto do veículo para mexer na carga.");
    jogo_.hud()->abrir_janela.emitir("carga");
}

// Returns why it cannot be done, or an empty text when it is done. All refusals come before the
// first change, so a refused item stays where it was.
std::string VeiculosCliente::guardar(int lugar) {
    const Valor &ch = estado().character, bolsa = ch.lista_em("inventory"), carga = ch.lista_em("vehicleCargo");
    const Valor it = bolsa[lugar], v = carga_veic();
    if (!RegrasItens::nos_bracos(it)) return "só pacotes e peixes vão na carga";
    if (v.nulo()) return "chegue perto do seu veículo (ou entre nele) para guardar";
    const double cabem = JS::ou(v["packages"], 0.0);
    // A vehicle without `packages` holds 0 and is full at once; one with 3 refuses the fourth.
    if (static_cast<double>(carga.tamanho()) >= cabem)
        return frase("carga cheia: %s leva %d", v["name"], cabem);
    carga.juntar(it);
    // The place is emptied and not taken out, so the other items keep their numbers.
    bolsa.por(static_cast<size_t>(lugar), Valor());
    iniciar(enviar(jogo_));
    return "";
}

// Answers like `guardar`. The capacity is not asked here, so cargo beyond it can still be taken
// out.
std::string VeiculosCliente::pegar(int lugar) {
    const Valor &ch = estado().character, bolsa = ch.lista_em("inventory"), carga = ch.lista_em("vehicleCargo");
    if (lugar < 0 || static_cast<size_t>(lugar) >= carga.tamanho()) return "vazio";
    if (carga_veic().nulo()) return "chegue perto do seu veículo para pegar";
    if (leva_inv() > 0) return "você já leva 1 pacote ou peixe no inventário";
    const auto lugares = bolsa.elementos();
    const auto livre = std::ranges::find_if(lugares, [](const Valor& l) { return l.nulo(); });
    if (livre == lugares.end()) return "inventário cheio";
    const auto onde = static_cast<size_t>(livre - lugares.begin());
    bolsa.por(onde, carga[lugar]);
    // Last, because the number means another item afterwards: taking 1 from [a, b, c] leaves [a,
    // c].
    carga.tirar_em(static_cast<size_t>(lugar));
    iniciar(enviar(jogo_));
    return "";
}
