// What a ship carries: packages in `shipHold`, fish in `boatFish`. The server hears of each change as of the bag's.
#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/numeros.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr double PORAO_TILES = 3, PEIXE_TILES = 4;

// Counts what is really there, since these lists may hold empty places.
double ha(std::string_view onde) {
    const auto l = ficha()[onde].elementos();
    return static_cast<double>(std::ranges::count_if(l, [](const Valor& v) { return !v.nulo(); }));
}

// The first free place of the bag for something that fills both arms.
struct VagaNaBolsa {
    bool bracos_cheios = false;
    int lugar = -1;  // none
};
VagaNaBolsa vaga_na_bolsa() {
    const auto bolsa = ficha()["inventory"].elementos();
    const auto livre = std::ranges::find_if(bolsa, &Valor::nulo);
    // The place is the index of the first null: a bag of [A, null, B] gives 1.
    return {std::ranges::any_of(bolsa, RegrasItens::nos_bracos),
            livre == bolsa.end() ? -1 : static_cast<int>(livre - bolsa.begin())};
}

// From one list into a free place of the bag; the others close up.
void mover_para_a_bolsa(const char* de, size_t qual, int para) {
    const Valor resta = lista(), &todos = ficha()[de];
    ficha()["inventory"].por(static_cast<size_t>(para), todos[qual]);
    for (size_t i = 0; i < todos.tamanho(); ++i)
        if (i != qual && !todos[i].nulo()) resta.juntar(todos[i]);
    ficha().por(de, resta);
}

}  // namespace

// `E` is the record of its kind, `ship` the item: fishing reads them.
Valor BarcoCliente::navio() const {
    const Valor& seu = ficha()["ship"];
    const Valor item = RegrasBarcos::item(seu);
    if (!seu.eh_dic() || item.nulo()) return {};
    // A copy, so that the derived fields below do not end up in the character's own record.
    const Valor r = seu.clonar();
    r.fundir(dic({{"E", Navio::dados_de(item["tipo3"].vista())},
                  {"ship", seu["type"]},
                  {"posto", posto_},
                  {"canhoes", RegrasBarcos::canhoes(seu)},
                  {"maxCanhoes", RegrasBarcos::lugares_de_canhao(seu)},
                  {"radarOk", JS::v(item["radar"])}}));
    return r;
}

// Aboard, distance does not matter; otherwise it is measured to the ship's point, with extra()
// widening the reach.
bool BarcoCliente::porao_perto() const {
    return navio_ &&
           (dentro || navio_->posicao.distancia(jogo_.jogador->posicao) < PORAO_TILES * TILE + extra());
}

bool BarcoCliente::peixe_perto() const {
    return navio_ && peixe_cap() > 0 &&
           (dentro || navio_->posicao.distancia(jogo_.jogador->posicao) < PEIXE_TILES * TILE + extra());
}

// Only holds of type "peixe" or "misto" take fish, 6 of them unless the record says otherwise. The
// 0 for all others also makes peixe_perto false, however close the ship is.
double BarcoCliente::peixe_cap() const {
    const Valor porao = Navio::dados_de(RegrasBarcos::tipo(ficha()["ship"]))["porao"];
    const std::string_view tipo = porao["tipo"].vista();
    return tipo == "peixe" || tipo == "misto" ? porao["cap"].real(6) : 0;
}

double BarcoCliente::porao_livre() const { return RegrasItens::vagas_de_carga(ficha(), "shipHold"); }

Tarefa<void> BarcoCliente::enviar() {
    co_await jogo_.net->dono_enviar();
    // The Hud is asked for after the wait, not before, because it may have changed or gone in the
    // meantime.
    if (Hud* hud = jogo_.hud()) hud->janelas->mudou("barco");
}

// Returns the reason for a refusal, or an empty string once the package is stowed; the caller has
// to show it.
std::string BarcoCliente::porao_guardar(int lugar) {
    const Valor it = ficha()["inventory"][lugar];
    if (!RegrasItens::eh_pacote(it["id"].vista())) return "só pacotes vão pro porão";
    if (porao_livre() < 1) {
        // In a mixed hold fish and packages share the room, so a full hold may contain no package
        // at all, and the message says so.
        const bool misto = Navio::dados_de(RegrasBarcos::tipo(ficha()["ship"]))["porao"]["tipo"].vista() == "misto";
        return misto && ha("boatFish") > 0 ? "o espaço do Bote já está com um peixe"
                                           : frase("porão cheio (%s)", ficha()["ship"]["packages"]);
    }
    // Both lists are changed here first and then sent, so the bag and the hold go out in
    // agreement.
    ficha().lista_em("shipHold").juntar(it);
    ficha()["inventory"].por(static_cast<size_t>(lugar), {});
    iniciar(enviar());
    return "";
}

std::string BarcoCliente::porao_pegar(int lugar) {
    const auto j = static_cast<size_t>(lugar);
    // The sign is tested on `lugar` itself, since a negative number turns into a huge one in `j`.
    if (lugar < 0 || j >= ficha()["shipHold"].tamanho() || ficha()["shipHold"][j].nulo()) return "vazio";
    if (!porao_perto()) return "chegue perto do barco";
    const VagaNaBolsa v = vaga_na_bolsa();
    // Full arms are reported before a full bag: a free place would not help somebody who already
    // carries a package or a fish.
    if (v.bracos_cheios) return "você já leva 1 pacote ou peixe no inventário (guarde-o na carga do transporte)";
    if (v.lugar < 0) return "inventário cheio";
    mover_para_a_bolsa("shipHold", j, v.lugar);
    iniciar(enviar());
    return "";
}

// Unlike porao_guardar this tells the player itself, and returns the refusal as well. An empty
// string means stowed, but also that the item was no fish and nothing happened.
std::string BarcoCliente::peixe_guardar(int lugar) {
    const Valor it = ficha()["inventory"][lugar];
    if (!RegrasItens::eh_peixe(it["id"].vista())) return "";
    const double cabem = peixe_cap();
    std::string nao;
    // Nearness comes first because it also fails for ships that take no fish, and its message
    // covers both cases. Past it, a lack of room with fish still below the limit and a package
    // aboard means that the package is in the way.
    if (!peixe_perto())
        nao = "Só dá para guardar peixe com o seu barco por perto (e só o Bote e o Barco de Pesca guardam peixe).";
    else if (RegrasItens::vagas_de_carga(ficha(), "boatFish") < 1)
        nao = ha("shipHold") > 0 && ha("boatFish") < cabem
                  ? "O espaço do Bote já está com um pacote."
                  : frase("Barco cheio (%s/%s). Volte ao porto e venda ao Peixeiro.", fmt(cabem), fmt(cabem));
    if (!nao.empty()) return jogo_.negar(nao), nao;
    ficha().lista_em("boatFish").juntar(it);
    ficha()["inventory"].por(static_cast<size_t>(lugar), {});
    iniciar(enviar());
    // Counted after the move, so the number includes the fish just stowed.
    jogo_.dizer(frase("Peixe guardado no barco (%s/%s).", fmt(ha("boatFish")), fmt(cabem)));
    jogo_.evento("peixeBarco");
    return "";
}

void BarcoCliente::peixe_pegar(int lugar) {
    const size_t quantos = ficha()["boatFish"].tamanho();
    if (quantos == 0) return jogo_.dizer("O porão está vazio.");
    if (!peixe_perto()) return jogo_.negar("Chegue perto do seu barco.");
    const VagaNaBolsa v = vaga_na_bolsa();
    if (v.bracos_cheios)
        return jogo_.negar("Você já carrega 1 pacote ou peixe. Guarde no transporte, venda no cais (Peixeiro) ou "
                           "guarde no porão.");
    if (v.lugar < 0) return jogo_.negar("Mochila cheia.");
    // An index outside the list, such as -1, takes the last entry: with 4 entries that is number
    // 3.
    const size_t j = lugar >= 0 && static_cast<size_t>(lugar) < quantos ? static_cast<size_t>(lugar) : quantos - 1;
    // The name is read before the move, after which `j` points at another fish or past the end.
    const std::string nome = RegrasItens::nome(ficha()["boatFish"][j]["id"].vista());
    mover_para_a_bolsa("boatFish", j, v.lugar);
    iniciar(enviar());
    jogo_.dizer(frase("Pegou %s do porão (%s/%s ficaram). Com peixe você anda mais devagar.", nome,
                      fmt(ha("boatFish")), fmt(peixe_cap())));
    jogo_.evento("peixeTirar");
}

// An empty string means that the request is on its way, not that the hull is mended; usar_kit
// reports that when the answer comes.
std::string BarcoCliente::reparar(const std::string& item) {
    const Valor& navio = ficha()["ship"];
    if (!navio.eh_dic()) return "Você não tem navio.";
    if (navio["hp"].real() >= navio["maxHp"].real()) return "Casco já está cheio.";
    iniciar(usar_kit(item));
    return "";
}

// The item is taken by value because the coroutine goes on after reparar has returned, when a
// reference to the caller's string might be dead.
Tarefa<void> BarcoCliente::usar_kit(std::string item) {
    const Valor pedido = dic({{"item", item}});
    const Valor r = co_await jogo_.net->pedir("navio:reparar", pedido, {.dono = true});
    // On an error the ship's record stays as it was. Otherwise the server's version replaces it
    // whole, and the hit points shown are the server's.
    if (r.tem("erro")) co_return;
    ficha().por("ship", r["ship"]);
    som().efeito("heal");
    jogo_.dizer(frase("Casco reparado: %s/%s.", fmt(r["ship"]["hp"].real()), fmt(r["ship"]["maxHp"].real())));
    if (Hud* hud = jogo_.hud()) hud->janelas->mudou("barco");
}
