/*
 * Keeps the hero's ship in two forms: the records `ship` and `barcoEstacionado` in ficha(), and
 * the floating object navio_, which may be empty while `ship` exists. Server requests put a ship
 * out or send it home, and their answers change the records; criar_em then puts the object on the
 * water. subir and desprender enclose the time aboard, and estacionar copies place and `dentro`
 * back into the record. While he is aboard, each frame steers the ship and carries the hero along.
 * restaurar rebuilds the object from the records, so their order of writing matters.
 */
#include "cliente/jogo/barcos/barco_cliente.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/trabalho.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/efeitos.h"
#include "cliente/jogo/habilidades/mira.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/bolinha.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/numeros.h"
#include "comum/ponto.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "comum/regras/monstros/regras_colisao.h"
#include "comum/regras/obras/regras_obras.h"
#include "motor/palco/pintor.h"

namespace {

// All three reaches are widened by extra(). Boarding reaches a little farther than perto(), 3
// tiles against 2.8, so entrar does not refuse for distance where perto() holds.
constexpr double SUBIR_TILES = 3, CONVIDAR_TILES = 2.8, VER_TILES = 6;
constexpr double GRAVAR_S = 0.5, RANGER_S = 6, VOLTAR_S = 1.5;
// How many rings of tiles agua_perto searches around the hero: 6 when he calls the ship, 12 when
// restaurar needs a place for a loaded one.
constexpr int NA_BEIRA = 6, COM_CARGA = 12;
constexpr double VER_PORTAL_TILES = 16;
constexpr double ACIMA_DOS_MASTROS = 6;
constexpr const char* OCUPADO = "Termine o que está fazendo antes de chamar o barco.";

Valor game(std::string_view chave) { return dados().obter("game")[chave]; }
Valor item_de(const std::string& item) { return RegrasBarcos::item(dic({{"type", item}})); }

// Counts occupied places, not what is in them; an empty place is a null in the list.
int64_t quantos(const char* onde) {
    return std::ranges::count_if(ficha()[onde].elementos(), [](const Valor& l) { return !l.nulo(); });
}

// "3 pacotes e 1 peixe: eles se perdem."
std::string o_que_se_perde() {
    // Needs at least one parcel or fish, or nothing stands before the colon; retirar asks
    // carregado() first. One parcel alone gives "1 pacote: ele se perde."
    const int64_t pacotes = quantos("shipHold"), peixes = quantos("boatFish");
    return frase("%s%s%s: %s.", pacotes ? frase("%s %{pacote|pacotes}", pacotes) : "",
                 pacotes && peixes ? " e " : "", peixes ? frase("%s %{peixe|peixes}", peixes) : "",
                 pacotes + peixes > 1 ? "eles se perdem" : "ele se perde");
}

// The figure has four sides, so every diagonal turns into a sideways one: "N" gives up, but "NE"
// gives right through its last letter. Whatever fits no test ends as left.
const char* de_lado(std::string_view dir) {
    return dir == "N" ? "up" : dir == "S" ? "down" : dir.find('L') != dir.npos || dir.ends_with("E") ? "right" : "left";
}

}  // namespace

// Reads the records and not navio_, so it also answers for a ship that is not afloat.
bool BarcoCliente::carregado() { return quantos("shipHold") + quantos("boatFish") > 0; }

// The filling is 52 px wide at most, inside a 54 px frame: `cheio` 0.5 paints 26 px. From 0.3 down
// it turns red. `cheio` must lie between 0 and 1; navegar clamps it.
void BarcoCliente::Casco::desenhar(Pintor& p) {
    p.ret({-27, -4, 54, 8}, Cor(0.03, 0.04, 0.06, 0.85));
    p.ret({-26, -3, 52 * cheio, 6}, cheio > 0.3 ? Cor("#d99a2b") : Cor("#d84b5c"));
    p.ret({-26, -3, 52 * cheio, 2}, Cor(1, 1, 1, 0.3));
}

void BarcoCliente::ao_entrar() {
    rede().aviso("navio:dano").ligar(vida(), [this](const Valor& d) { dano(d); });
    rede().aviso("navio:tiro").ligar(vida(), [this](const Valor& d) { ver_tiro(d); });
    rede().aviso("navio:afundouPerto").ligar(vida(), [this](const Valor& d) { afundou_outro(d); });
}

// --- where it is ---

std::optional<Vec2> BarcoCliente::onde() const {
    return navio_ ? std::optional(navio_->posicao) : std::nullopt;
}

// The larger side counts, whichever way the ship points. Where the data lack sizes and scale it is
// max(40, 30) * 1 = 40 px.
double BarcoCliente::extra() const {
    if (!navio_) return 0;
    const Valor t = Navio::dados_de(navio_->tipo);
    return std::max(t["corpo"][0].real(40), t["corpo"][1].real(30)) * t["escala"].real(1);
}

bool BarcoCliente::perto() const {
    return navio_ && !dentro && jogo_.cena().tipo == Cena::Tipo::Mundo &&
           navio_->posicao.distancia(jogo_.jogador->posicao) < CONVIDAR_TILES * TILE + extra();
}

// Room enough to turn in: a ship comes only where there is water all around it.
std::optional<Vec2> BarcoCliente::agua_perto(Vec2 ponto, std::string_view tipo, int tiles) const {
    const Vec2 meio = (ponto / TILE).piso();
    // Searches ring by ring, so the first hit lies in the nearest ring that has room. The rows j =
    // -k and j = k are walked whole; between them the step 2k leaves just the two ends. Ring 1
    // thus has 3 + 2 + 3 = 8 tiles.
    for (int k = 0; k <= tiles; ++k)
        for (int j = -k; j <= k; ++j)
            for (int i = -k; i <= k; i += k == std::abs(j) ? 1 : std::max(1, 2 * k)) {
                const Vec2 la = (meio + Vec2(i + 0.5, j + 0.5)) * TILE;
                if (std::ranges::all_of(RegrasObras::casco(jogo_.mundo->mapa, tipo, la.x, la.y),
                                        &RegrasObras::Tile::livre))
                    return la;
            }
    return {};
}

// Replaces the ship that floats, if there is one. An item of unknown kind makes no new one, so
// callers test navio_ before they board.
void BarcoCliente::criar_em(Vec2 ponto, const std::string& item) {
    if (navio_) navio_->liberar();
    const std::string tipo = item_de(item)["tipo3"].texto();
    if (Navio::dados_de(tipo).nulo()) return;
    navio_ = jogo_.mundo->objetos.criar<Navio>(tipo);
    navio_->posicao = ponto;
    dir_ = "S", anda_ = false;
}

// `s` is "n" under way and "p" at rest. entre_os_navios reads the kind of other players' ships
// from the same key `t`.
Valor BarcoCliente::estado_pos() const {
    if (!dentro || !navio_) return {};
    return dic({{"t", navio_->tipo}, {"d", dir_}, {"s", anda_ ? "n" : "p"}});
}

// --- aboard and ashore ---

void BarcoCliente::entrar() {
    if (!navio_ || dentro) return;
    if (navio_->posicao.distancia(jogo_.jogador->posicao) >= SUBIR_TILES * TILE + extra())
        return jogo_.negar("Chegue mais perto do barco.");
    // A ship with a destroyed hull may still float there, but nobody boards it until it is
    // repaired.
    if (!RegrasBarcos::inteiro(ficha()["ship"]))
        return jogo_.negar(
            "Casco destruído: use um Kit de Reparo ou repare no Construtor Naval antes de navegar.");
    subir();
}

// Needs navio_. `dentro` is set before estacionar, which copies it into the record. With `de_novo`
// he merely returns to where he was: no sound, event or message. amarra_ keeps him hidden and
// without a body until desprender lets go of it.
void BarcoCliente::subir(bool de_novo) {
    const Valor navio = ficha()["ship"];
    dentro = true, posto_ = "leme";
    jogo_.jogador->seguir = {};
    amarra_ = jogo_.jogador->prender({.por = "barco", .escondido = true, .sem_corpo = true});
    jogo_.jogador->posicao = navio_->posicao;
    estacionar();
    avisar_garagem();
    if (de_novo) return;
    som().efeito("SFX_BARCO");
    jogo_.evento("embarcar", dic({{"alvo", navio["type"]}}));
    jogo_.dizer(
        frase("Você está navegando (casco %s/%s). Encoste na terra ou no cais e "
              "{aperte F|toque no botão} para desembarcar.",
              fmt(navio["hp"].real()), fmt(navio["maxHp"].real())));
}

// Leaves record and ship alone. Callers choose by order what is recorded: estacionar after it
// writes a plain berth, estacionar before it keeps `dentro`.
void BarcoCliente::desprender() {
    dentro = anda_ = false;
    posto_ = "leme";
    amarra_.reset();
    largar_mira();
    if (casco_) casco_->liberar();
    jogo_.jogador->rotulo_sobe = 0;
}

// Writes the whole record anew, so an old `dentro` vanishes once he is ashore, and `desde`, from
// which restaurar counts how long the ship lay forgotten, starts again. With no ship afloat the
// old record stays.
void BarcoCliente::estacionar() {
    if (!navio_) return;
    const Vec2 la = navio_->posicao.arredondado();
    const Valor aqui = dic({{"x", la.x}, {"y", la.y}, {"desde", JS::agora()}});
    if (dentro) aqui.por("dentro", true);
    ficha().por("barcoEstacionado", aqui);
}

bool BarcoCliente::sair() {
    if (!dentro || !navio_) return false;
    // The reach grows with the hull: one that extends 1.5 tiles gives 2 + 2 = 4. Ground is sought
    // before anything is undone, so a refusal leaves him aboard.
    const auto terra = jogo_.mundo->terra_perto(navio_->posicao, 2 + std::ceil(extra() / TILE));
    if (!terra) return jogo_.dizer("Encoste na terra ou no cais para desembarcar."), false;
    desprender();
    jogo_.jogador->posicao = *terra;
    estacionar();
    avisar_garagem();
    iniciar(jogo_.net->salvar());
    return true;
}

void BarcoCliente::largar() {
    if (!dentro && !na_porta()) return;
    desprender();
    estacionar();
    avisar_garagem();
}

// Here estacionar comes first, while `dentro` still holds. The record goes on saying that he is
// aboard, and na_porta() becomes true.
void BarcoCliente::deixar_esperando() {
    estacionar();
    desprender();
    avisar_garagem();
}

// Marks the present record without touching its place or time, so it needs no floating ship.
void BarcoCliente::esperar() {
    if (const Valor aqui = ficha()["barcoEstacionado"]; aqui.eh_dic()) aqui.por("dentro", true);
}

// The record carries `dentro` during sailing too; just the difference between it and the member
// means that the ship waits.
bool BarcoCliente::na_porta() const { return !dentro && JS::v(ficha()["barcoEstacionado"]["dentro"]); }

void BarcoCliente::avisar_garagem() {
    if (Hud* hud = jogo_.hud()) hud->janelas->mudou("veiculos");
}

void BarcoCliente::estrear(Vec2 ponto, const std::string& item) {
    criar_em(ponto, item);
    if (navio_) subir();
}

void BarcoCliente::voltar_a(Vec2 ponto) {
    if (!navio_) criar_em(ponto, ficha()["ship"]["type"].texto());
    if (!navio_) return;
    navio_->posicao = ponto;
    subir(true);
}

// --- sailing ---

void BarcoCliente::ao_quadro(double dt) {
    // dica comes before the test for navio_, as it must also hide the button once the ship is
    // gone.
    if (!jogo_.jogador) return;
    dica();
    if (!navio_) return;
    if (dentro) navegar(dt);
    navio_->mostrar(dir_, dentro && anda_, RegrasBarcos::item(ficha()["ship"])["speed"].real(190));
}

void BarcoCliente::navegar(double dt) {
    Jogador& eu = *jogo_.jogador;
    // Away from the helm the course comes from leme_remoto(); if there is none, the ship gets no
    // course.
    Vec2 v = posto_ == "leme" ? eu.direcao() : jogo_.naval->leme_remoto().value_or(Vec2());
    v = eu.preso_por("morte") ? Vec2() : v.limitado(1);
    // Up to 0.1 the ship still turns and moves, but counts as resting for its picture, the
    // presence and the creaking.
    anda_ = v.comprimento() > 0.1;
    if (!v.nulo()) {
        if (jogo_.pesca->pescando()) jogo_.pesca->fim();
        dir_ = RegrasBarcos::rumo_de(v.angulo());
        eu.facing = de_lado(dir_);
    }
    const Valor navio = ficha()["ship"];
    // Sails give half of the speed: at 100 it is whole, at 50 it is 0.75, so 190 becomes 142.5,
    // and at 0 it is 0.5. Missing `velas` count as 100.
    const double rapidez = RegrasBarcos::item(navio)["speed"].real(190) *
                           (0.5 + 0.5 * navio["velas"].real(100) / 100) * jogo_.veiculos->acelerado();
    // Tried in turn are the whole step, its x part and its y part. The first that floats is taken;
    // if none does, the ship stays.
    const Vec2 passo = entre_os_navios(v * rapidez, rapidez) * dt;
    // Along a coast it slides on.
    for (const Vec2 p : {passo, Vec2(passo.x, 0), Vec2(0, passo.y)})
        if (!p.nulo() && flutua(navio_->posicao + p)) {
            navio_->posicao += p;
            break;
        }
    eu.posicao = navio_->posicao;
    // Lifts his name above the masts. The actor's own height is taken off: a ship of 100 px and an
    // actor of 40 give 100 + 6 - 40 = 66.
    eu.rotulo_sobe = navio_->altura() + ACIMA_DOS_MASTROS - (eu.ator ? eu.ator->altura() : 40);

    if (!casco_) casco_ = jogo_.mundo->nomes.criar<Casco>();
    casco_->posicao = navio_->posicao - Vec2(0, navio_->altura());
    // The lower bound of 1 avoids a division by zero where `maxHp` is missing. 30 of 120 gives
    // 0.25, a red bar.
    casco_->cheio = std::clamp(navio["hp"].real() / std::max(1.0, navio["maxHp"].real()), 0.0, 1.0);
    if ((gravar_em_ -= dt) <= 0) gravar_em_ = GRAVAR_S, estacionar();
    // The countdown runs while he moves and halts at rest, so the creak comes after 6 s of
    // sailing, not of time.
    if (anda_ && (ranger_em_ -= dt) <= 0) ranger_em_ = RANGER_S, som().efeito("SFX_BARCO");
}

// The whole hull stays over open water. One that does not, since the ground there has changed, may leave.
bool BarcoCliente::flutua(Vec2 ponto) const {
    Mapa& mapa = jogo_.mundo->mapa;
    const Vec2 aqui = navio_->posicao;
    // The way out asks for open water at one point, not under the whole hull, and applies just
    // while the present place fails the full test. Once the hull floats again, the strict rule is
    // back.
    return RegrasBarcos::flutua(mapa, navio_->tipo, ponto.x, ponto.y) ||
           (mapa.agua_aberta(ponto.x, ponto.y) && !RegrasBarcos::flutua(mapa, navio_->tipo, aqui.x, aqui.y));
}

Vec2 BarcoCliente::entre_os_navios(Vec2 vel, double rapidez) const {
    if (!RegrasColisao::agora().jogadores) return vel;
    std::vector<Circulo> navios;
    // Each client pushes its own ship alone. Comparing the ids gives the two clients of a pair
    // opposite signs: "a" sees "b" with -1, "b" sees "a" with 1.
    for (const auto& [jid, o] : jogo_.outros->jogadores)
        if (o.barco.eh_dic())
            if (const auto la = jogo_.outros->onde(jid))
                navios.push_back({*la, RegrasColisao::agora().barco(o.barco["t"].vista()),
                                  jogo_.jid < jid ? -1 : 1, false});
    if (navios.empty()) return vel;
    const Vec2 empurrao =
        ColisaoMacia::empurrao(navio_->posicao, RegrasColisao::agora().barco(navio_->tipo), navios, false);
    return ColisaoMacia::aplicar(vel, empurrao, rapidez);
}

// Under fingers a button floats over it, as over everything that can be touched.
void BarcoCliente::dica() {
    Hud* hud = jogo_.hud();
    // The button shows from 6 tiles, twice the boarding reach, so its menu can open where entrar
    // still asks him to come closer.
    const bool mostra = hud && hud->toque && navio_ && !dentro && jogo_.cena().tipo == Cena::Tipo::Mundo &&
                        navio_->posicao.distancia(jogo_.jogador->posicao) < VER_TILES * TILE + extra();
    if (!mostra) {
        if (bolinha_) bolinha_->mostrar(false);
        return;
    }
    if (!bolinha_)
        bolinha_ = jogo_.mundo->nomes.criar<Bolinha>(
            "",
            [this, hud] {
                hud->popups->menu(bolinha_->para_global({}), Navio::dados_de(navio_->tipo)["nome"].texto("Barco"), "",
                                  {{"Entrar no barco", [this] { entrar(); }},
                                   {"Inventário do barco", [hud] { hud->janelas->alternar("barco"); }},
                                   {"Retirar (volta para a janela)", [this] { retirar(); }}});
            },
            JS::ou(game("coletaDica")["raioPx"], 17));
    // The button is kept and reused, so icon and place are set again in each frame; a new ship may
    // be of another kind.
    bolinha_->por_icone(ficha()["ship"]["type"].texto());
    bolinha_->pendurar(navio_->posicao - Vec2(0, navio_->altura()));
    bolinha_->mostrar(true);
}

// --- coming and going ---

void BarcoCliente::invocar(std::string item) {
    if (item_de(item).nulo() || evocando_) return;
    if (ficha()["ship"].eh_dic())
        return jogo_.negar("Você já tem um barco fora: retire ele antes (janela de Veículos).");
    // Water and other work are checked before the request. Otherwise the server would put the ship
    // out and chamar would then stop without setting it afloat.
    if (!agua_perto(jogo_.jogador->posicao, item_de(item)["tipo3"].vista(), NA_BEIRA))
        return jogo_.negar("Barco só pode ser invocado na beira da água (com espaço para ele).");
    if (jogo_.jogador->trabalho->fazendo()) return jogo_.negar(OCUPADO);
    iniciar(fazer_invocar(std::move(item)));
}

Tarefa<void> BarcoCliente::fazer_invocar(std::string item) {
    const Valor pedido = dic({{"item", item}});
    const Valor r = co_await jogo_.net->pedir("barco:usar", pedido, {.dono = true});
    if (r.tem("erro")) co_return;
    ficha().por("ship", r["ship"]);
    // A record with no x and y means a ship that is out but lies nowhere yet. If the call breaks
    // off, restaurar finds it so and sends it home when its hold is empty.
    ficha().por("barcoEstacionado", dic({{"desde", JS::agora()}}));
    iniciar(jogo_.net->salvar());
    avisar_garagem();
    evocar();
}

void BarcoCliente::evocar() {
    if (item_de(ficha()["ship"]["type"].texto()).nulo())
        return jogo_.negar("Você não tem barco pronto. Construa um com o pergaminho de barco.");
    if (navio_) return jogo_.negar("Seu barco já está na água.");
    if (evocando_) return;
    if (jogo_.jogador->trabalho->fazendo()) return jogo_.negar(OCUPADO);
    iniciar(chamar());
}

Tarefa<void> BarcoCliente::chamar() {
    const std::string item = ficha()["ship"]["type"].texto();
    const double segundos = game("construcao")["evocarSeg"].real(5);
    // The place is chosen before the wait and used after it, although he may walk meanwhile.
    const auto la = agua_perto(jogo_.jogador->posicao, item_de(item)["tipo3"].vista(), NA_BEIRA);
    if (!la) {
        jogo_.dizer("Fique na beira da água (com espaço para o barco) para chamar o barco.");
        co_return;
    }
    evocando_ = true;
    jogo_.dizer(frase("Chamando o barco… (%s s)", segundos));
    const Trabalho::Feitio espera_{.por = "barco", .ms = segundos * 1000, .pode_andar = true};
    const auto fim = co_await jogo_.jogador->trabalho->fazer(espera_);
    // Cleared before the outcome is judged, or a call that was broken off would block all later
    // ones.
    evocando_ = false;
    // Much can change during the wait: the work may fail, a ship may have appeared, or the record
    // may name another kind.
    if (fim != Trabalho::Fim::Feito || navio_ || ficha()["ship"]["type"].vista() != item) co_return;
    criar_em(*la, item);
    if (!navio_) co_return;
    som().efeito("SFX_BARCO");
    Efeitos::chegar(jogo_, *navio_, game("construcao")["portalEscala"].real(1.6));
    estacionar();
    avisar_garagem();
    iniciar(jogo_.net->salvar(true));  // before goods go in
    jogo_.dizer("O barco saiu do portal. {Aperte F perto dele|Toque nele} para entrar.");
}

void BarcoCliente::retirar() {
    if (!ficha()["ship"].eh_dic()) return;
    if (na_porta()) return jogo_.negar("O barco espera por você onde você o deixou: volte a ele antes.");
    if (carregado()) {
        // Cargo within reach has to be taken out by hand. Out of reach he may give it up, and that
        // confirmed way alone sends `perder` as true.
        if (porao_perto() || peixe_perto())
            return jogo_.negar("Tire os peixes e os pacotes do porão antes de retirar o barco.");
        return jogo_.hud()->confirmar(frase("O porão leva %s Retirar assim mesmo?", o_que_se_perde()),
                                      [this] { iniciar(fazer_retirar(false, true)); });
    }
    if (dentro && (!navio_ || !jogo_.mundo->terra_perto(navio_->posicao, 2 + std::ceil(extra() / TILE))))
        return jogo_.negar("No meio do mar não dá: encoste na terra ou no cais.");
    // Aboard he goes ashore first; if sair fails, nothing is asked of the server.
    if (!dentro || sair()) iniciar(fazer_retirar(false));
}

Tarefa<void> BarcoCliente::fazer_retirar(bool calado, bool perder) {
    const Valor pedido = dic({{"perder", perder}});
    const Valor r = co_await jogo_.net->pedir("barco:remover", pedido, {.dono = true, .calado = calado});
    // On an error ship and records stay as they were. `calado` is for a return he did not ask for:
    // no effect, event or closing message.
    if (r.tem("erro")) co_return;
    if (navio_) {
        const bool vista = navio_->posicao.distancia(jogo_.jogador->posicao) < VER_PORTAL_TILES * TILE;
        if (vista && !calado)
            Efeitos::partir(jogo_, *navio_, game("construcao")["portalEscala"].real(1.6),
                            game("construcao")["guardarSeg"].real(1.5));
        else
            navio_->liberar();
        navio_ = {};
    }
    ficha().por("ship", {}), ficha().por("barcoEstacionado", {});
    if (!calado) jogo_.evento("guardarVeiculo", dic({{"alvo", "barco"}}));
    iniciar(jogo_.net->salvar());
    if (Hud* hud = jogo_.hud()) hud->janelas->mudou("veiculos"), hud->janelas->mudou("barco");
    if (!calado) jogo_.dizer("Barco retirado: voltou para a janela de Veículos.");
}

// Aboard he was and is; what floated at a shore follows a moment later, or has gone home by itself.
void BarcoCliente::restaurar() {
    const Valor navio = ficha()["ship"], la = ficha()["barcoEstacionado"];
    if (!navio.eh_dic() || navio_) return;
    const std::string item = navio["type"].texto();
    Vec2 ponto = ponto_de(la);
    // Aboard an intact ship he is back at once. If the hull is destroyed, the place is dropped,
    // and the ship is treated below as one that lies nowhere.
    if (JS::v(la["dentro"]) && RegrasBarcos::inteiro(navio)) {
        criar_em(ponto, item);
        if (navio_) return subir(true);
    } else if (JS::v(la["dentro"])) {  // he left while it went down
        ponto = {};
        ficha().por("barcoEstacionado", dic({{"desde", JS::agora()}}));
    }
    depois(VOLTAR_S, [this, item, ponto] {
        const Valor estacionado = ficha()["barcoEstacionado"], janela = game("veiculosJanela");
        // The state is read again after the delay, since by then another ship may float or the
        // record may have changed.
        if (navio_ || ficha()["ship"]["type"].vista() != item) return;
        // The default of 30 minutes is 1 800 000 ms. A limit of 0 or less, `voltaSozinho` off or a
        // missing `desde` means that it does not count as forgotten.
        const double limite = janela["esquecidoMin"].real(30) * MINUTO_MS;
        const bool esquecido = limite > 0 && janela["voltaSozinho"].logico(true) && JS::v(estacionado["desde"]) &&
                               JS::agora() - estacionado["desde"].real() >= limite;
        // x == 0 stands for "no place". An unknown item goes home in any case; a known one goes if
        // its hold is empty and it has no place or was forgotten.
        if (item_de(item).nulo() || (!carregado() && (ponto.x == 0 || esquecido)))
            return iniciar(fazer_retirar(true));
        // Without a place just a loaded ship gets this far; it is set on water near the hero, or
        // he is told to call it himself.
        const auto onde = ponto.x != 0 ? std::optional(ponto)
                                       : agua_perto(jogo_.jogador->posicao, item_de(item)["tipo3"].vista(), COM_CARGA);
        if (!onde)
            return jogo_.dizer("Seu barco está com carga: chegue na beira da água e use \"Chamar\" na janela de "
                               "Veículos.");
        criar_em(*onde, item);
    });
}
