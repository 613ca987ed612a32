/*
 * Keeps the packages and fish that lie about near the player, shows a sprite for each and moves
 * them between the ground and what he carries. The server's messages fill coisas_ by id, and
 * desenhar then brings the sprites into line with it. Taking starts in passing from ao_quadro or
 * on request from pegar; both go through tentar, which has destino find room before pedir asks the
 * server. Neither taking nor dropping touches coisas_ itself: the change shows when the server's
 * message about it arrives.
 */
#include "cliente/jogo/chao/chao_cliente.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/efeitos.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr double OLHAR_S = 0.2, RELATADO_S = 0.3, FOLGA_PX = 12;
constexpr double DE_PASSAGEM_TILES = 0.9;  // so near he takes it without being asked; from a boat twice as far
constexpr int64_t CALADO_MS = 3500;

bool eh_peixe(const Valor& item) { return item["kind"].vista() == "peixe"; }

}  // namespace

// --- what lies there ---

void ChaoCliente::ao_entrar() {
    rede().mensagem.ligar(vida(), [this](const std::string& t, const Valor& d) { receber(t, d); });
    // The server answers for the place that it heard of last: that report must be on its way first.
    jogo_.cena_mudou.ligar(vida(), [this] {
        // With the list empty, desenhar frees the sprites at once, and nothing of the old place
        // can be picked up during the wait.
        coisas_.clear(), desenhar();
        depois(RELATADO_S, [this] { iniciar(buscar()); });
    });
    iniciar(buscar());
}

Tarefa<void> ChaoCliente::buscar() {
    const Valor r = co_await rede().pedir("chao:lista");
    // An answer without a list, such as an error, leaves what is known untouched.
    if (r["l"].eh_lista()) receber("chao:lista", r);
}

void ChaoCliente::receber(const std::string& tipo, const Valor& d) {
    // A full list replaces everything, while an addition only joins in. An id that is already
    // known has its data replaced, not doubled.
    if (tipo == "chao:lista") coisas_.clear();
    if (tipo == "chao:del") coisas_.erase(d["id"].inteiro());
    if (tipo == "chao:lista" || tipo == "chao:add")
        for (const Valor& item : d["l"].elementos()) coisas_.insert_or_assign(item["id"].inteiro(), item);
    if (tipo.starts_with("chao:")) desenhar();
}

void ChaoCliente::desenhar() {
    if (!jogo_.mundo) return;
    // Two kinds of entry go: those whose thing is no longer there, and those whose sprite has
    // already been freed elsewhere. The latter are made anew by the loop below.
    std::erase_if(desenhos_, [this](auto& d) {
        if (coisas_.contains(d.first) && d.second) return false;
        if (d.second) d.second->liberar();
        return true;
    });
    const Valor fx = dados().obter("game")["barcos3"]["fx"];
    for (const auto& [id, item] : coisas_) {
        if (desenhos_.contains(id)) continue;
        const auto quadros = Efeitos::folha(fx[eh_peixe(item) ? "pacotePeixe" : "pacoteCarga"].vista());
        // Nothing is noted for a thing whose pictures are missing, so the next call tries it
        // again.
        if (!quadros || quadros->empty()) continue;
        auto& s = jogo_.cena().objetos->criar<SpriteAnimado>(quadros);
        s.tocar(quadros->begin()->first);
        s.ancora = {0.5, 0.66};
        s.posicao = ponto_de(item);
        s.firme = true;
        desenhos_.emplace(id, s);
    }
}

std::vector<Valor> ChaoCliente::a_menos_de(double px) const {
    std::vector<Valor> r;
    const Vec2 eu = jogo_.jogador->posicao;
    for (const auto& [id, item] : coisas_)
        if (ponto_de(item).distancia(eu) <= px) r.push_back(item);
    // Nearest first: perto relies on it when it cuts the list down to maximo.
    std::ranges::sort(r, {}, [eu](const Valor& i) { return ponto_de(i).distancia(eu); });
    return r;
}

// Nobody fishes his own cargo out while his ship goes down.
bool ChaoCliente::livre() const {
    return jogo_.veiculos->carona.nulo() && !jogo_.vida->morto && !jogo_.barco->afunda();
}

std::vector<Valor> ChaoCliente::perto(int maximo) const {
    if (coisas_.empty() || !livre()) return {};
    const double alcance = dados().obter("servidor")["chao"]["pegarDistanciaPx"].real(72);
    // Asks from a little nearer than the limit, as the server may place him slightly elsewhere.
    // With 72 that is 60 px on foot and 132 from a boat, where the reach is doubled before the 12
    // are taken off.
    auto r = a_menos_de(alcance * (jogo_.barco->dentro ? 2 : 1) - FOLGA_PX);
    if (std::ssize(r) > maximo) r.resize(static_cast<size_t>(maximo));
    return r;
}

void ChaoCliente::ao_quadro(double dt) {
    // While nothing lies there the clock does not run either.
    if (coisas_.empty() || (relogio_ += dt) < OLHAR_S) return;
    relogio_ = 0;
    // What has run out disappears here by its own time, without a message from the server.
    if (std::erase_if(coisas_, [](const auto& c) { return c.second["until"].real() <= JS::agora(); })) desenhar();
    if (!livre()) return;
    for (const Valor& item : a_menos_de(DE_PASSAGEM_TILES * TILE * (jogo_.barco->dentro ? 2 : 1)))
        tentar(item, false);
}

// --- taking ---

std::string ChaoCliente::destino(const Valor& item) const {
    // Picks the list that the thing goes into; an empty text means that there is no room. His own
    // inventory comes first, but only if he carries nothing of the kind yet and has an empty
    // place. Then it is the boat's hold for fish or for cargo, and the vehicle counts only outside
    // a boat.
    const Valor& ch = estado().character;
    const bool peixe = eh_peixe(item);
    const auto bolsa = ch["inventory"].elementos();
    if (VeiculosCliente::leva_inv() == 0 &&
        std::ranges::any_of(bolsa, [](const Valor& l) { return l.nulo(); }))
        return "inventory";
    if (jogo_.barco->dentro) {
        const std::string porao = peixe ? "boatFish" : "shipHold";
        return RegrasItens::vagas_de_carga(ch, porao) >= 1 ? porao : "";
    }
    const bool cabe = !jogo_.veiculos->atual().nulo() && RegrasItens::vagas_de_carga(ch, "vehicleCargo") >= 1;
    return cabe ? "vehicleCargo" : "";
}

void ChaoCliente::pegar(const Valor& item) {
    // The thing may have been taken or have run out since it was offered; the nearest one in reach
    // is then tried instead.
    if (coisas_.contains(item["id"].inteiro())) return tentar(item, true);
    if (const auto outro = perto(1); !outro.empty()) tentar(outro[0], true);
}

void ChaoCliente::tentar(const Valor& item, bool pediu) {
    if (pedindo_) return;  // there may be no room for the next
    if (std::string onde = destino(item); !onde.empty()) return iniciar(pedir(item, std::move(onde)));
    const Monotonico agora = laco().agora();
    // A refusal in passing is told at most once in 3.5 seconds, or standing beside a package would
    // repeat it five times a second. Who asked is always told, and that starts the silence again.
    if (!pediu && agora < calado_ate_) return;
    calado_ate_ = agora + CALADO_MS;
    jogo_.negar(eh_peixe(item) ? "Você já leva 1 pacote ou peixe: guarde-o na carga do seu transporte (ou no Barco de "
                                 "Pesca, que guarda 6)."
                               : "Você já leva 1 pacote ou peixe: guarde-o na carga do seu transporte (ou no porão do "
                                 "navio).");
}

Tarefa<void> ChaoCliente::pedir(Valor item, std::string onde) {
    const Valor pedido = dic({{"id", item["id"]}, {"onde", onde}});
    // Set before the wait, so that tentar turns away everything else until the answer is there,
    // whether it is good or bad.
    pedindo_ = true;
    const Valor r = co_await rede().pedir("chao:pegar", pedido);
    pedindo_ = false;
    if (JS::v(r["erro"])) {
        // Who walks on is not told that he did.
        if (r["erro"].vista() != "Chegue mais perto.") jogo_.negar(JS::texto(r["erro"]));
        co_return;
    }
    som().efeito("SFX_ITEM_PEGAR");
    jogo_.dizer(frase("Pegou %s → %s.",
                      eh_peixe(item) ? RegrasItens::nome(item["slot"]["id"].vista()) : std::string("um pacote"),
                      onde == "inventory"      ? "seu inventário"
                      : onde == "vehicleCargo" ? "a carga do transporte"
                                               : "porão do barco"));
}

// --- losing ---

Tarefa<int> ChaoCliente::soltar_carregado(Vec2 onde, bool com_barco) {
    const Valor& ch = estado().character;
    const Valor itens = lista();
    // Notes the list and index of each thing carried in the arms; other goods stay where they are.
    const auto tudo = [&](const char* de) {
        for (size_t i = 0; i < ch[de].tamanho(); ++i)
            if (RegrasItens::nos_bracos(ch[de][i]))
                itens.juntar(dic({{"lugar", de}, {"idx", static_cast<int64_t>(i)}}));
    };
    // A lost boat takes the contents of both its holds with it. Without one the vehicle's cargo
    // falls instead, and the inventory is searched in either case.
    if (com_barco) tudo("boatFish"), tudo("shipHold");
    tudo("inventory");
    if (!com_barco && !jogo_.veiculos->atual().nulo()) tudo("vehicleCargo");
    if (itens.vazio()) co_return 0;

    // The server counts places of its own lists: they must be the same.
    co_await jogo_.net->dono_enviar();
    const Vec2 p = onde.arredondado();
    const Valor pedido = dic({{"itens", itens}, {"x", p.x}, {"y", p.y}, {"agua", com_barco}});
    const Valor r = co_await rede().pedir("chao:soltar", pedido);
    if (JS::v(r["erro"])) {
        jogo_.negar(frase("Os pacotes: %s", r["erro"]));
        co_return 0;
    }
    // Counts what the server put down, which need not be as many as were asked for.
    const auto n = static_cast<int>(r["l"].tamanho());
    jogo_.dizer(frase("%d %{pacote ficou|pacotes ficaram} %s onde caiu — some em %s min.", n,
                      com_barco ? "boiando" : "no chão",
                      JS::ou(dados().obter("game")["barcos3"]["pacoteMinutos"], 15.0)));
    co_return n;
}
