// Riding along in a friend's cart, and what makes one's own go faster.
#include <algorithm>
#include <cmath>

#include "cliente/atores/letreiro.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/habilidades/barra.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/tabelas.h"

namespace {

constexpr Vec2 AO_LADO{-30, 6};
constexpr double SOLTAR_S = 3;  // then he gets off, whatever the server says

// Matches the id on the other's card with the members of the hero's party; without a party nobody
// matches.
bool do_grupo(const Outro& o) {
    const Valor& todos = estado().character["party"]["members"];
    return std::ranges::any_of(todos.elementos(), [&](const Valor& m) { return m == o.ficha["id"]; });
}

// Whoever rides along himself takes nobody, even if a vehicle with seats is noted for him.
bool leva_alguem(const Outro& o) {
    return o.carona.empty() && do_grupo(o) && tabelas::veiculo(o.veic)["passageiros"].real() > 0;
}

}  // namespace

// Null unless the hero is on foot in the open world, connected, and somebody of his party with
// seats is within reach, which is 2.5 tiles if the table is silent.
Valor VeiculosCliente::carona_perto() const {
    if (!carona.nulo() || !atual().nulo() || !jogo_.outros || jogo_.barco->dentro ||
        jogo_.cena().tipo != Cena::Tipo::Mundo || !rede().conectado())
        return {};
    const double tiles = dados().obter("game")["veiculoEstacionar"]["entrarTiles"].real(2.5);
    const std::string jid = jogo_.outros->mais_perto(jogo_.jogador->posicao, tiles * TILE, leva_alguem);
    if (jid.empty()) return {};
    const Outro& o = jogo_.outros->jogadores.find(jid)->second;
    return dic({{"id", jid}, {"nome", o.ficha["nome"]}, {"veic", tabelas::veiculo(o.veic)["name"]}});
}

bool VeiculosCliente::leva(std::string_view jid) const {
    const auto o = jogo_.outros->jogadores.find(jid);
    return o != jogo_.outros->jogadores.end() && leva_alguem(o->second);
}

// An empty `jid` means the nearest one. A given one is not measured here; the server has the last
// word.
void VeiculosCliente::carona_entrar(std::string jid) {
    if (!carona.nulo() || pedindo_) return;
    if (!atual().nulo()) return jogo_.dizer("Desça do seu veículo antes (F).");
    if (jid.empty()) jid = carona_perto()["id"].texto();
    if (jid.empty()) return jogo_.negar("Nenhum veículo do seu grupo perto.");
    iniciar(pegar_carona(std::move(jid)));
}

// `jid` comes by value because the coroutine outlives the call that started it. Nothing about the
// hero changes until the server has agreed.
Tarefa<void> VeiculosCliente::pegar_carona(std::string jid) {
    const Valor pedido = dic({{"dono", jid}});
    pedindo_ = true;
    const Valor r = co_await jogo_.net->pedir("veiculo:embarcar", pedido);
    pedindo_ = false;
    if (JS::v(r["erro"])) co_return;
    carona = dic({{"dono", r["dono"]}, {"donoNome", r["donoNome"]}, {"veic", r["veic"]}, {"nome", r["nome"]}});
    jogo_.interromper_coleta("");
    // `sentado_` holds the hero hidden and without a body for as long as it is kept; `descer_aqui`
    // lets go of it.
    sentado_ = jogo_.jogador->prender({.por = "carona", .escondido = true, .sem_corpo = true});
    jogo_.jogador->letreiro().visivel = false;  // over the cart stands who drives it
    jogo_.dizer(frase("Você entrou de passageiro: %s de %s. {F = descer.|Um botão desce.}", r["nome"],
                      r["donoNome"]));
}

void VeiculosCliente::acompanhar_motorista() {
    if (carona.nulo()) return;
    const auto o = jogo_.outros->jogadores.find(carona["dono"].vista());
    const auto la = jogo_.outros->onde(carona["dono"].vista());
    // A driver out of sight keeps his passenger, since his empty `veic` then proves nothing. The
    // ride ends when he is unknown, when he is seen without a vehicle, or when the connection is
    // gone.
    if (o != jogo_.outros->jogadores.end() && rede().conectado() && (!o->second.visto || !o->second.veic.empty())) {
        if (la) jogo_.jogador->posicao = *la;
        return;
    }
    jogo_.dizer("O veículo parou: você desceu.");
    // Sent without waiting for a reply, so the hero is on his feet at once, beside the last place
    // he was carried to.
    rede().mandar("veiculo:descer");
    descer_aqui({});
}

Tarefa<void> VeiculosCliente::carona_descer() {
    if (carona.nulo()) co_return;
    const Valor r = co_await rede().pedir("veiculo:descer", dic(), SOLTAR_S);
    // During the wait `acompanhar_motorista` may already have set him down; without this he would
    // be moved a second time.
    if (carona.nulo()) co_return;  // the notice was faster
    if (JS::v(r["erro"])) jogo_.negar(JS::texto(r["erro"]));
    // Also after an error or no answer in time: a reply without coordinates sets him down where he
    // is.
    descer_aqui(r);
}

// Beside the cart, on the ground that the server knows.
void VeiculosCliente::descer_aqui(const Valor& onde) {
    carona = {};
    // The counterpart of `pegar_carona`: the hold and the hidden name are undone separately.
    sentado_.reset();
    jogo_.jogador->letreiro().visivel = true;
    Vec2 la = jogo_.jogador->posicao;
    // The server's point is that of his centre, `posicao` is not, hence the difference.
    if (onde["x"].eh_numero() && onde["y"].eh_numero()) la = ponto_de(onde) - Jogador::CENTRO;
    // From (400, 300) it looks for land around (370, 306); if there is none near, he stays at the
    // unshifted point.
    jogo_.jogador->posicao = jogo_.mundo->terra_perto(la + AO_LADO, 2).value_or(la);
}

// Announces who is in the new list but not in the old one, and only for the hero's own vehicle. If
// [A] becomes [A, B] with 4 seats, B is announced with (2/4). The old list must therefore be
// replaced last.
void VeiculosCliente::passageiros(const Valor& d) {
    const auto ja = vao_comigo_["l"].elementos();
    if (d["dono"].vista() == jogo_.jid)
        for (const Valor& quem : d["l"].elementos())
            if (std::ranges::none_of(ja, [&](const Valor& v) { return v["id"] == quem["id"]; }))
                jogo_.dizer(frase("%s entrou de passageiro no seu veículo (%d/%s).", JS::ou(quem["nome"], "?"),
                                  d["l"].tamanho(), d["lugares"]));
    vao_comigo_ = d;
}

// --- faster ---

double VeiculosCliente::acelerado() const { return laco().agora() < acelera_ate_ ? 1 + acelera_mult_ : 1; }

// Shares `pedindo_` with boarding, so only one of the two questions is under way at a time.
Tarefa<void> VeiculosCliente::acelerar() {
    if (pedindo_) co_return;
    pedindo_ = true;
    const Valor r = co_await jogo_.net->pedir("veiculo:acelerar");
    pedindo_ = false;
    Hud* h = jogo_.hud();
    // A refusal names the wait `recarga`, a success `recargaMs`; the bar shows either.
    const double espera = JS::v(r["erro"]) ? r["recarga"].real() : r["recargaMs"].real();
    if (h && h->acoes && espera > 0) h->acoes->recarga("VEIC_ACELERAR", espera);
    if (JS::v(r["erro"])) co_return;
    const double segundos = r["segundos"].real(), mais = std::round(r["mult"].real() * 100);
    // The speed runs by the clock of the loop, which `acelerado` compares with; the buff below
    // runs by `JS::agora`. A `mult` of 0.3 gives a factor of 1.3 and the text +30%.
    acelera_ate_ = laco().agora() + static_cast<int64_t>(segundos * 1000);
    acelera_mult_ = r["mult"].real();

    const Valor buffs = lista();
    // Expired buffs and an earlier acceleration are left behind, so a renewed one replaces its
    // entry instead of standing beside it.
    for (const Valor& b : estado().character["buffs"].elementos())
        if (b.eh_dic() && !JS::v(b["veicAcel"]) && b["until"].real() > JS::agora()) buffs.juntar(b);
    buffs.juntar(dic({{"nome", frase("Aceleração (+%d%%)", mais)},
                      {"veicAcel", true},
                      {"icone", dados().obter("game")["veiculoBarra"]["habilidades"]["acelerar"]["icon"]},
                      {"until", JS::agora() + segundos * 1000}}));
    estado().character.por("buffs", buffs);
    jogo_.evento("acelerar");
    jogo_.dizer(frase("Aceleração: +%d%% de velocidade por %s s (%{sobra|sobram} %s %{poção|poções}).", mais,
                      segundos, JS::ou(r["pocoes"], 0.0)));
}
