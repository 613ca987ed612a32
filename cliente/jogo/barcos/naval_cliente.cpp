/*
 * Carries the hero as crew on another player's ship: boarding, changing stations, rowing from the
 * helm and getting ashore. It all turns on a_bordo, which fazer_embarcar fills from the server's
 * answer, and which sair and largar empty together with amarra_. While it is set, ao_quadro keeps
 * him where the owner's ship is seen and sends his strokes if he has the helm. The server's news
 * enters through ao_entrar and stays in remado_ and trip_. The radar is run from here as well, for
 * crew and captain alike.
 */
#include "cliente/jogo/barcos/naval_cliente.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "cliente/atores/letreiro.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/barcos/radar.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/medidas.h"
#include "comum/regras/barcos/regras_barcos.h"

namespace {

constexpr double DESCER_TILES = 4, CAIR_TILES = 5, REMAR_S = 0.25, RADAR_S = 0.25, LARGAR_S = 3;
// How long a received stroke counts. remar() repeats them every 0.25 s, so a single lost message
// leaves no gap at the helm.
constexpr int64_t REMO_MS = 700;
constexpr double FOLGA = 1.5;           // on the reach: the ship rocks, and the window is open already
constexpr double PASSO_DA_VOLTA = 2.4;  // radians: whose numbers follow each other stand apart
constexpr int ANTES_DA_CAMERA = -1;  // and after the others, whose ship it is

Valor game(std::string_view chave) { return dados().obter("game")[chave]; }

// How the radar calls them.
std::string apelido(const std::string& tipo) {
    // A type that is not listed here is shown under its own key.
    for (const auto& [t, diz] : {std::pair{"bote", "Inicial"}, std::pair{"pesqueiro", "Pesca"},
                                 std::pair{"exploracao", "Explorador"}, std::pair{"mercante", "Mercante"},
                                 std::pair{"galeao", "Galeão"}})
        if (tipo == t) return diz;
    return tipo;
}

}  // namespace

NavalCliente::NavalCliente(Jogo& jogo) : jogo_(jogo) {
    nome = "Naval";
    por_prioridade(ANTES_DA_CAMERA);
}

void NavalCliente::ao_entrar() {
    rede().aviso("navio:remo").ligar(vida(), [this](const Valor& d) {
        remado_ = {d["ix"].real(), d["iy"].real()};
        // The time is kept with the stroke, so that leme_remoto can tell when it has grown old.
        remo_em_ = laco().agora();
    });
    rede().aviso("navio:tripulacao").ligar(vida(), [this](const Valor& d) { tripulacao(d); });
    rede().aviso("navio:fora").ligar(vida(), [this](const Valor& d) {
        // The news may come when he has already left by himself; then there is nothing to undo and
        // nothing to say.
        if (a_bordo.nulo()) return;
        jogo_.dizer(JS::ou(d["motivo"], "Você saiu do navio."));
        sair();
    });
}

void NavalCliente::tripulacao(const Valor& d) {
    const std::string_view dono = d["dono"].vista();
    // News of the ship he is on updates its cannons, and his station if it names one. News of his
    // own ship goes to BarcoCliente::por_posto, which takes it over without a new request.
    if (!a_bordo.nulo() && a_bordo["dono"].vista() == dono) {
        a_bordo.por("canhoes", d["canhoes"]);
        if (JS::v(d["meu"])) a_bordo.por("posto", d["meu"]);
    } else if (jogo_.barco->dentro && dono == jogo_.jid && JS::v(d["meu"])) {
        jogo_.barco->por_posto(d["meu"].texto());
    }
    // Kept whichever ship it is about, so readers must compare trip_["dono"] where that matters,
    // as olhar_no_radar does for the captain.
    trip_ = d;
    jogo_.hud()->janelas->mudou("lugares");
}

std::optional<Vec2> NavalCliente::leme_remoto() const {
    // Zero in remo_em_ means that no stroke has come yet. Without that test the unset mark would
    // pass for a fresh stroke while the clock itself is still under 700 ms.
    return laco().agora() - remo_em_ < REMO_MS && remo_em_.ms > 0 ? std::optional(remado_) : std::nullopt;
}

// --- boarding ---

Valor NavalCliente::perto() const {
    // Finds the nearest ship he could board, and is null if there is none. Whoever is on a ship
    // already, or outside the open world, is offered nothing.
    if (jogo_.barco->dentro || !a_bordo.nulo() || jogo_.cena().tipo != Cena::Tipo::Mundo) return {};
    const double tiles = game("naval")["embarcarTiles"].real(5);
    const std::string quem =
        jogo_.outros->mais_perto(jogo_.jogador->posicao, tiles * TILE, [](const Outro& o) {
            // Left out are players without a ship of their own under them, those with `bordo` set,
            // and ships whose type has no room for crew.
            return o.barco.eh_dic() && o.bordo.empty() && RegrasBarcos::vagas(o.barco["t"].vista()) > 0;
        });
    if (quem.empty()) return {};
    const Outro& dono = jogo_.outros->jogadores[quem];
    return dic({{"id", quem},
                {"nome", dono.ficha["nome"]},
                {"item", RegrasBarcos::do_tipo(dono.barco["t"].vista())}});
}

void NavalCliente::lugares(std::string dono) {
    // An empty owner means the nearest ship. If perto() finds none either, the text stays empty
    // and he is refused.
    if (dono.empty()) dono = perto()["id"].texto();
    if (dono.empty()) return jogo_.negar("Nenhum navio perto para embarcar.");
    // Set before the window opens, because win_lugares asks the server about this owner.
    lugares_dono = std::move(dono);
    jogo_.hud()->janelas->abrir("lugares");
}

// Nobody boards a ship that has left.
void NavalCliente::fechar_lugares() {
    if (!jogo_.hud()) return;
    JanelasHud& janelas = *jogo_.hud()->janelas;
    // The window stays while he is aboard a ship, and for a captain who looks at the places on his
    // own.
    if (!janelas.aberta("lugares") || !a_bordo.nulo() || (lugares_dono == jogo_.jid && jogo_.barco->dentro))
        return;
    const auto o = jogo_.outros->jogadores.find(lugares_dono);
    const bool conhece = o != jogo_.outros->jogadores.end();
    // With the default of 5 tiles it closes from 7.5 on, so it does not shut at the very edge
    // where it could be opened.
    const double tiles = game("naval")["embarcarTiles"].real(5) * FOLGA;
    if (conhece && o->second.visto && o->second.barco.eh_dic() &&
        o->second.pos.distancia(jogo_.jogador->posicao) < tiles * TILE)
        return;
    janelas.fechar("lugares");
    // The name comes from the player's entry; if that is gone, the window closes without a word.
    if (conhece) jogo_.dizer(frase("O navio de %s já não está ao seu alcance.", o->second.ficha["nome"]));
}

void NavalCliente::embarcar(std::string dono, std::string posto, int canhao) {
    iniciar(fazer_embarcar(std::move(dono), std::move(posto), canhao));
}

Tarefa<void> NavalCliente::fazer_embarcar(std::string dono, std::string posto, int canhao) {
    const Valor pedido = dic({{"dono", dono}});
    // Place and cannon are sent when they were chosen. Left out, the choice is the server's.
    if (!posto.empty()) pedido.por("posto", posto);
    if (canhao >= 0) pedido.por("k", canhao);
    const Valor r = co_await jogo_.net->pedir("navio:embarcar", pedido);
    if (r.tem("erro")) co_return;
    // Written from the answer, as the place he got may differ from the one he asked for. Without a
    // place named he is on deck.
    a_bordo = dic({{"dono", r["dono"]},
                   {"donoNome", r["donoNome"]},
                   {"tipo", r["tipo"]},
                   {"canhoes", r["canhoes"]},
                   {"posto", JS::ou(r["posto"], "conves")}});
    // Gives trip_ its first content right away, so the radar need not wait for the next news of
    // the crew.
    if (r["postos"].eh_dic()) trip_ = dic({{"dono", r["dono"]}, {"postos", r["postos"]}, {"meu", r["posto"]}});
    jogo_.jogador->seguir = {};
    // Binds him, hidden and without a body, until amarra_ is reset. sair() and largar() both do
    // that, and both show his name again.
    amarra_ = jogo_.jogador->prender({.por = "tripulacao", .escondido = true, .sem_corpo = true});
    jogo_.jogador->letreiro().visivel = false;  // the ship bears its owner's name
    jogo_.evento("embarcar", dic({{"alvo", "tripulante"}}));
    const std::string onde = a_bordo["posto"].texto();
    jogo_.dizer(
        frase("%sVocê embarcou no navio de %s: %s. O botão \"Lugares do navio\" troca de lugar; "
              "{F perto da terra|perto da terra um botão} desembarca.",
              JS::v(r["aviso"]) ? r["aviso"].texto() + " " : "", r["donoNome"],
              onde == "leme"     ? "no leme (você pilota)"
              : onde == "canhao" ? "num canhão (o botão da Bala de canhão atira)"
              : onde == "radar"  ? "no radar (luneta)"
                                 : "no convés (tripulante)"));
}

void NavalCliente::posto(std::string qual, int canhao) {
    if (!a_bordo.nulo()) iniciar(ir_ao_posto(std::move(qual), canhao));
}

Tarefa<void> NavalCliente::ir_ao_posto(std::string qual, int canhao) {
    const Valor pedido = dic({{"posto", qual}});
    if (canhao >= 0) pedido.por("k", canhao);
    const Valor r = co_await jogo_.net->pedir("navio:posto", pedido);
    // He may have left the ship while the answer was on its way, and a_bordo would then be null.
    if (r.tem("erro") || a_bordo.nulo()) co_return;
    const std::string agora = JS::ou(r["posto"], std::string_view(qual));
    a_bordo.por("posto", agora);
    // The aim belongs to BarcoCliente even on another's ship, so it has to be dropped there when
    // he leaves the cannon.
    if (agora != "canhao") jogo_.barco->largar_mira();
    jogo_.dizer(agora == "leme" ? "Você está no leme: você pilota o navio."
                : agora == "canhao"
                    ? "Você está num canhão: o botão da Bala de canhão abre a mira (180° à frente)."
                : agora == "radar" ? "Você está no radar: os barcos por perto aparecem no círculo."
                                   : "Você está no convés (o lugar ficou livre para outro tripulante).");
}

// --- ashore ---

std::optional<Vec2> NavalCliente::terra() const {
    return jogo_.mundo->terra_perto(jogo_.jogador->posicao, DESCER_TILES);
}

Tarefa<void> NavalCliente::desembarcar() {
    if (a_bordo.nulo()) co_return;
    // Sought before the request, while he is still where the ship lies; by the time of the answer
    // he may have been moved.
    const auto la = terra();
    if (!la) {
        jogo_.negar("Espere o navio encostar na terra ou no cais para desembarcar.");
        co_return;
    }
    co_await rede().pedir("navio:desembarcar", dic(), LARGAR_S);
    sair(la);
}

// Leaves the ship without setting him down anywhere. The state is cleared before the request, so a
// "navio:fora" that comes back finds nobody aboard, and sair() does not move him.
Tarefa<void> NavalCliente::largar() {
    if (a_bordo.nulo()) co_return;
    a_bordo = {};
    amarra_.reset();
    jogo_.barco->largar_mira();
    jogo_.jogador->letreiro().visivel = true;
    co_await rede().pedir("navio:desembarcar", dic(), LARGAR_S);
}

// The server lands him before it answers: both ways end here, and the second finds nothing to do.
void NavalCliente::sair(std::optional<Vec2> terra) {
    if (a_bordo.nulo()) return;
    // Cleared ahead of everything else, so that a second call stops at the test above.
    a_bordo = {};
    amarra_.reset();
    jogo_.barco->largar_mira();
    Jogador& eu = *jogo_.jogador;
    eu.letreiro().visivel = true;
    if (Hud* hud = jogo_.hud()) hud->janelas->fechar("lugares");
    if (jogo_.vida->morto) return;  // he lies where he fell, and wakes in the town that is nearest to it
    // Land found by desembarcar is used as it is. If he was put off in some other way, it is
    // sought here, and one tile further out.
    if (!terra) terra = jogo_.mundo->terra_perto(eu.posicao, CAIR_TILES);
    if (terra) {
        // Beside the captain and the others, not on top of them.
        const double volta = PASSO_DA_VOLTA * static_cast<double>(std::atoll(jogo_.jid.c_str() + 1) % 100);
        // The number after the first character of his id sets the angle: 7 gives 16.8 radians and
        // 8 gives 19.2, about 137 degrees further round. He stands a tile from the landing place
        // in that direction, or on the place itself if there is no land there.
        eu.posicao = jogo_.mundo->terra_perto(*terra + Vec2::do_angulo(volta, TILE), 1).value_or(*terra);
        return;
    }
    // No land within reach: he is taken to a port, and if none is found he stays where he is.
    if (const auto porto = RegrasBarcos::porto(eu.posicao.x, eu.posicao.y)) jogo_.levar_heroi(*porto);
}

// --- carried along ---

void NavalCliente::ao_quadro(double dt) {
    if (!jogo_.jogador) return;
    // Comes before the test of a_bordo, because the captain's radar and the window of places need
    // looking after when he is nobody's crew. Four times a second is enough for both.
    if ((radar_em_ -= dt) <= 0) radar_em_ = RADAR_S, olhar_no_radar(), fechar_lugares();
    if (a_bordo.nulo()) return;
    const auto navio = jogo_.outros->onde(a_bordo["dono"].vista());
    // Without the owner's ship in sight or a connection there is nothing to carry him, so he is
    // set ashore near the last place he was seen.
    if (!navio || !rede().conectado()) {
        jogo_.dizer("O navio sumiu de vista: você desembarcou.");
        return sair();
    }
    jogo_.jogador->posicao = *navio;
    if (a_bordo["posto"].vista() == "leme") remar(dt);
}

void NavalCliente::remar(double dt) {
    // Rounded to hundredths, so a slight tremble of the stick is not a new stroke: 0.704 and 0.698
    // both become 0.70.
    const Vec2 v = (jogo_.jogador->direcao().limitado(1) * 100).arredondado() / 100;
    remar_em_ -= dt;
    // A change goes out at once; the same stroke again after REMAR_S, standing still included, so
    // that the far side does not let it lapse.
    if (v == remo_ && remar_em_ > 0) return;
    remo_ = v, remar_em_ = REMAR_S;
    rede().mandar("navio:remo", dic({{"ix", v.x}, {"iy", v.y}}));
}

// Place and heading of the ship he is crew of. Both the owner's entry and his place must be known,
// else there is no centre to aim from.
std::optional<NavalCliente::Centro> NavalCliente::centro() const {
    if (a_bordo.nulo()) return {};
    const auto o = jogo_.outros->jogadores.find(a_bordo["dono"].vista());
    const auto onde = jogo_.outros->onde(a_bordo["dono"].vista());
    if (o == jogo_.outros->jogadores.end() || !onde) return {};
    return Centro{*onde, RegrasBarcos::angulo(o->second.barco["d"].vista())};
}

// The counterpart of BarcoCliente::modo for a guest, marked by "bordo". Even at the helm he gets
// no buttons for stowing or leaving as a captain would.
Valor NavalCliente::modo() const {
    if (a_bordo.nulo()) return {};
    const std::string_view posto = a_bordo["posto"].vista();
    const auto com = [](const char* modo, const Valor& lista) {
        return dic({{"modo", modo}, {"bordo", true}, {"barco", true}, {"lista", lista}});
    };
    if (posto == "canhao") return com("canhao", lista({"canhao", "lugares"}));
    if (posto == "radar") return com("radar", lista({"lugares", "radar"}));
    if (posto == "leme") return com("leme", lista({"lugares", "comando"}));
    return com("passageiro", lista({"lugares", "passageiro"}));
}

// --- the radar ---

// Whoever mans it sees it; the captain at the helm too, while nobody does.
void NavalCliente::olhar_no_radar() {
    // Where the radar looks from; empty means that he sees none. `menos` is the ship he stands on,
    // which is not shown as a contact.
    std::optional<Vec2> de;
    std::string menos = jogo_.jid;
    const Valor& postos = trip_["postos"];
    if (!a_bordo.nulo()) {
        menos = a_bordo["dono"].texto();
        if (a_bordo["posto"].vista() == "radar" && JS::v(postos["temRadar"])) de = jogo_.jogador->posicao;
    } else if (jogo_.barco->dentro && RegrasBarcos::radar(estado().character["ship"])) {
        const std::string posto = jogo_.barco->navio()["posto"].texto();
        // trip_ may be about another ship and then says nothing of his own, so his radar counts as
        // unmanned.
        const bool livre = trip_["dono"].vista() != jogo_.jid || !JS::v(postos["radar"]);
        if (posto == "radar" ||
            (posto == "leme" && livre && game("naval")["postos"]["radarNoLemeSemNinguem"].logico(true)))
            de = jogo_.barco->onde();
    }
    Hud* hud = jogo_.hud();
    // Made the first time it is needed, and from then on just shown or hidden.
    if (!hud || (!de && !radar_)) return;
    if (!radar_) radar_ = hud->pendurar<Radar>(Canto::Lado, 1);
    radar_->mostrar(de.has_value());
    if (!de) return;
    const double alcance = game("radarNaval")["raioTiles"].real(40) * TILE;
    std::vector<Radar::Contato> todos;
    for (const auto& [jid, o] : jogo_.outros->jogadores) {
        // Measured in reaches, so 1 is the rim of the circle: with 40 tiles, a ship 20 tiles to
        // the east lies at (0.5, 0). Anything longer than 1 is out of range.
        const Vec2 d = (o.pos - *de) / alcance;
        if (!o.visto || !o.barco.eh_dic() || jid == menos || d.comprimento() > 1) continue;
        // The last value tells whether the owner is in his party.
        todos.push_back({apelido(o.barco["t"].texto()), d, contem(estado().character["party"]["members"], jid)});
    }
    radar_->mostrar_contatos(std::move(todos));
}
