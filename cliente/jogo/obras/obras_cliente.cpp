/*
 * Keeps the building sites in the world in step with the hero's own works and those the server
 * reports, and carries a work from its start through deliveries to the finished farm or boat.
 * Twice a second `ao_quadro` asks for the sites of others if that is due, then redraws if
 * something differs; a reply that comes later is picked up by a later look. Own works come from
 * the record, the rest from `dos_outros_`. New works and deliveries go through requests that send
 * the bag first, and the replies decide what the player is told.
 */
#include "cliente/jogo/obras/obras_cliente.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/obras/canteiro.h"
#include "cliente/jogo/obras/janela_obra.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/obras/regras_obras.h"
#include "motor/palco/sprite.h"
#include "motor/valores/json.h"

namespace {

// `OLHAR_S` is the pause between two looks in seconds; `EM_VOLTA` and `FOLGA_TILES` are distances
// in tiles.
constexpr double OLHAR_S = 0.5, EM_VOLTA = 2, FOLGA_TILES = 5;
constexpr double VER_S = 30, ANDOU = 25 * TILE, A_VISTA = 60 * TILE;  // the building sites of others

Valor obras() { return estado().character["obras"]; }
Valor tipo_de_barco(std::string_view tipo) { return dados().obter("game")["barcos3"]["tipos"][tipo]; }

// Tells whether the hero, in pixels, is close enough to deliver. A plot is a rectangle in tiles,
// widened by 2 and then turned into pixels. A boat is a circle around its point: the slack in
// tiles plus the longer side of the hull, so a 60 by 20 body at scale 1 adds 60 pixels. A type
// without a body adds one tile.
bool junto(Vec2 heroi, const Valor& obra) {
    if (!RegrasObras::barco(obra)) {
        const Ret em_volta = ret_de(obra).crescido(EM_VOLTA) * TILE;
        return heroi.x > em_volta.x && heroi.x < em_volta.direita() && heroi.y > em_volta.y &&
               heroi.y < em_volta.baixo();
    }
    const Valor t = tipo_de_barco(obra["tipo"].vista());
    const double casco = t["corpo"].eh_lista()
                             ? std::max(t["corpo"][0].real(), t["corpo"][1].real()) * t["escala"].real(1)
                             : TILE;
    return heroi.distancia(ponto_de(obra)) <
           dados().obter("game")["obras"]["folgaBarcoTiles"].real(FOLGA_TILES) * TILE + casco;
}

}  // namespace

ObrasCliente::ObrasCliente(Jogo& jogo) : jogo_(jogo) {
    // A farm stands where somebody built.
    rede().aviso("fazenda:mudou").ligar(vida(), [this](const Valor& d) {
        // The list is rebuilt without the site at the farm's coordinates, so it goes at the next
        // look instead of staying until the next query.
        const Valor ficam = lista();
        for (const Valor& o : dos_outros_.elementos())
            if (o["x"] != d["f"]["x"] || o["y"] != d["f"]["y"]) ficam.juntar(o);
        dos_outros_ = ficam;
    });
}
// Defined here, where Canteiro is a complete type; the header only declares it, and the
// `unique_ptr`s need the whole class to destroy it.
ObrasCliente::~ObrasCliente() = default;

std::string ObrasCliente::nome(const Valor& obra) {
    if (RegrasObras::barco(obra)) return JS::ou(tipo_de_barco(obra["tipo"].vista())["nome"], "Barco");
    return JS::ou(dados().obter("farm")["plots"][obra["plot"].vista()]["name"], "Fazenda");
}

Valor ObrasCliente::achar(std::string_view obra) const { return com_id(obras(), obra); }

// When he stands at several works, the first in the record wins.
Valor ObrasCliente::obra_perto() const {
    const Valor todas = obras();
    for (const Valor& o : todas.elementos())
        if (junto(jogo_.jogador->posicao, o)) return o;
    return {};
}

// --- what stands in the world ---

void ObrasCliente::ao_quadro(double dt) {
    if ((olhar_em_ -= dt) > 0) return;
    olhar_em_ = OLHAR_S;
    olhar_em_volta();
    desenhar_obras();
}

void ObrasCliente::olhar_em_volta() {
    const Vec2 eu = jogo_.no_mundo();
    // The countdown is on the left of the `&&`, so it runs at each look, wherever the hero is. It
    // takes off `OLHAR_S` because this is called once per look. A new question is due after 30
    // seconds, or sooner once he is 25 tiles from where he last asked.
    if ((perguntar_em_ -= OLHAR_S) > 0 && eu.distancia(vistos_de_) < ANDOU) return;
    // Both are set before the answer arrives, or the next look would ask again while this question
    // is still open.
    perguntar_em_ = VER_S, vistos_de_ = eu;
    iniciar(ver_canteiros());
}

Tarefa<void> ObrasCliente::ver_canteiros() {
    const Valor r = co_await rede().pedir("obra:canteiros");
    // On an error the sites known so far stay.
    if (r.tem("erro")) co_return;
    dos_outros_ = r["l"];
}

// Each rectangle is widened by the fence, so a new plot tested against these keeps clear of the
// fences too.
std::vector<Ret> ObrasCliente::ocupados() const {
    std::vector<Ret> r;
    for (const Valor& f : jogo_.fazendas->todas()) r.push_back(ret_de(f).crescido(RegrasObras::cerca()));
    for (const Ret& o : canteiros()) r.push_back(o.crescido(RegrasObras::cerca()));
    return r;
}

// The server tells of all that are near; his own he knows at once.
std::vector<Ret> ObrasCliente::canteiros() const {
    std::vector<Ret> r;
    const Valor minhas = obras();
    for (const Valor& o : dos_outros_.elementos()) r.push_back(ret_de(o));
    // Boats are left out, since their place is in pixels and not a plot in tiles. An own farm may
    // appear twice, here and in the server's list, which does no harm to a list of occupied
    // ground.
    for (const Valor& o : minhas.elementos())
        if (!RegrasObras::barco(o)) r.push_back(ret_de(o));
    return r;
}

void ObrasCliente::desenhar_obras() {
    const Valor todas = lista(), minhas = obras();
    for (const Valor& o : minhas.elementos()) todas.juntar(o);
    // Own works are in the list already, so the server's copy of them is skipped. Distance is
    // measured from where the last question was asked, not from where he stands now.
    for (const Valor& o : dos_outros_.elementos())
        if (achar(o["id"].vista()).nulo() && vistos_de_.distancia(ponto_de(o) * TILE) < A_VISTA) todas.juntar(o);
    std::string agora;
    // The string holds just what changes the look of a site. A delivery that completes no phase
    // leaves it equal, and the sprites are kept.
    for (const Valor& o : todas.elementos())
        agora += frase("%s/%s/%s,%s;", o["id"], o["fase"], o["x"], o["y"]);
    if (agora == desenhadas_) return;
    desenhadas_ = agora;
    canteiros_.clear();
    for (const Valor& o : todas.elementos()) canteiros_.push_back(std::make_unique<Canteiro>(jogo_, o));
}

// --- materials ---

void ObrasCliente::abrir_obra(const Valor& obra) {
    // The id goes in before the window opens, because `win_obra` reads it while filling the
    // window.
    jogo_.hud()->janelas->estado<ObraNaJanela>().id = obra["id"].texto();
    jogo_.hud()->janelas->abrir("obra");
}

void ObrasCliente::entregar(const std::string& id) {
    const Valor obra = achar(id);
    if (obra.nulo()) return;
    if (!junto(jogo_.jogador->posicao, obra))
        return jogo_.negar("Chegue perto da construção para entregar os materiais.");
    // The bag is sent first, so the server counts what he carries now. The copy of the work keeps
    // the old phase for `entregue`, which compares it with the reply.
    jogo_.hud()->janelas->pedir("obra", "obra:entregar", dic({{"id", id}}),
                                [this, antes = obra.clonar()](const Valor& r) { entregue(antes, r); },
                                {.dono = true});
}

// The record itself is already as the server has it, or will be in a moment.
void ObrasCliente::entregue(const Valor& antes, const Valor& r) {
    const double era = JS::ou(antes["fase"], 1);
    som().efeito("SFX_OBRA");
    // While the work is unfinished, a higher phase in the reply means that one was completed: from
    // 1 to 2 he hears that phase 1 is done and 2 begins. With an equal phase he hears what was
    // taken.
    if (!JS::v(r["pronto"]))
        return jogo_.dizer(r["fase"].real() > era
                               ? frase("%s: fase %s concluída! Agora a fase %s.", nome(antes), era, r["fase"])
                               : frase("Materiais entregues (%s). Ainda falta para concluir a fase %s.",
                                       r["deu"], r["fase"]));
    jogo_.hud()->janelas->fechar("obra");
    if (RegrasObras::barco(antes)) return lancar(antes, r);
    jogo_.dizer(
        frase("%s: tudo pronto, já com cerca e terra arada! {Plante com F|Toque numa marca verde e plante}.",
              nome(antes)));
    jogo_.evento("terreno", dic({{"alvo", antes["plot"]}}));
}

void ObrasCliente::lancar(const Valor& obra, const Valor& r) {
    const std::string barco = obra["ship"].texto();
    jogo_.evento("barco", dic({{"alvo", barco}}));
    // Without a ship in the reply the hero is not put aboard; the new boat waits in the vehicles
    // window.
    if (!r["ship"].eh_dic())
        return jogo_.dizer(frase("%s pronto! Ele espera na sua janela de Veículos: o outro está fora, com carga.",
                                 nome(obra)));
    // The record gets the ship before `estrear` is called with the site's place, where the hull
    // was being built.
    estado().character.por("ship", r["ship"]);
    jogo_.barco->estrear(ponto_de(obra), barco);
    jogo_.dizer(frase("%s pronto! Você já está nele — e ele entrou na sua janela de Veículos.", nome(obra)));
}

// --- new works ---

Tarefa<void> ObrasCliente::iniciar_obra(Valor pedido, std::string comecou) {
    const ComoPedir com_a_mochila{.dono = true};
    const Valor r = co_await jogo_.net->pedir("obra:iniciar", pedido, com_a_mochila);
    if (r.tem("erro")) co_return;
    // The server's own update of the record may arrive before this reply, so the work is added
    // only if its id is not there yet.
    if (achar(r["obra"]["id"].vista()).nulo()) estado().character.lista_em("obras").juntar(r["obra"]);
    som().efeito("SFX_OBRA");
    // Draws at once instead of waiting for the next look.
    desenhar_obras();
    jogo_.dizer(comecou);
}

// Turns down a boat he already has or sails, then one begun while aboard, then a second boat under
// construction. An item without a `tipo3` starts nothing.
void ObrasCliente::barco_colocar(std::string item) {
    const Valor todas = obras();
    if (contem(estado().character["barcosFeitos"], item) ||
        estado().character["ship"]["type"].vista() == item) {
        jogo_.dizer("Esse barco já está na sua janela de Veículos: toque em Invocar perto da água.");
        return jogo_.hud()->janelas->abrir("veiculos");
    }
    if (jogo_.barco->dentro) return jogo_.negar("Desembarque antes de começar a construção.");
    if (std::ranges::any_of(todas.elementos(), RegrasObras::barco))
        return jogo_.negar("Você já tem um barco em construção. Termine ele primeiro.");
    if (!dados().obter("items")["ships"][item]["tipo3"].nulo()) iniciar(escolher_agua(std::move(item)));
}

Tarefa<void> ObrasCliente::escolher_agua(std::string item) {
    const std::string qual = dados().obter("items")["ships"][item]["tipo3"].texto();
    const Valor tipo = tipo_de_barco(qual);
    const std::string chamado = JS::ou(tipo["nome"], "Barco");
    // The first phase's hull follows the chosen tile as a preview. It belongs to the world and may
    // go with it, hence the checks of the reference before each use.
    const Ref<Sprite> sombra = jogo_.mundo->objetos.criar<Sprite>(Canteiro::barco(tipo, qual, 1));
    sombra->opacidade = 0.7;
    sombra->escala = Vec2(1, 1) * tipo["pixel"].real(1);
    sombra->ancora = {tipo["origem"][0].real(0.5), tipo["origem"][1].real(0.5)};

    Posicionar p;
    p.nome = chamado;
    p.olhar = [this, sombra, qual](int i, int j) {
        const Vec2 meio = Vec2(i + 0.5, j + 0.5) * TILE;
        if (sombra) sombra->posicao = meio;
        Exame e;
        e.ok = true;
        for (const auto& t : RegrasObras::casco(jogo_.mundo->mapa, qual, meio.x, meio.y)) {
            e.casas.push_back({t.i, t.j, t.livre});
            e.ok = e.ok && t.livre;
        }
        // The outline runs from the first tile to the last, so `casco` has to list at least one,
        // beginning at the top left corner and ending at the bottom right.
        const Casa &a = e.casas.front(), &b = e.casas.back();
        e.contorno = Ret(a.i * TILE, a.j * TILE, (b.i - a.i + 1) * TILE, (b.j - a.j + 1) * TILE);
        if (!e.ok) e.motivo = "O barco só pode ficar em água livre (o vermelho bate em algo)";
        return e;
    };
    const auto casa = co_await posicionar(std::move(p));
    // The preview goes whether he chose a place or gave up.
    if (sombra) sombra->liberar();
    if (!casa) co_return;
    // The request carries the middle of the tile in pixels, the same point at which the preview
    // was shown and examined.
    const Valor pedido = dic(
        {{"kind", "barco"}, {"item", item}, {"x", (casa->i + 0.5) * TILE}, {"y", (casa->j + 0.5) * TILE}});
    co_await iniciar_obra(
        pedido, frase("Construção do %s começou! Chegue perto e {aperte F|toque no botão} para entregar os "
                      "materiais da fase 1.",
                      chamado));
}
