/*
 * Keeps the one vehicle a player may have out, from summoning to sending home. The truth lies in
 * his record: "vehicle" names the one he rides, "veicEstacionado" the parked one with its place
 * and time, and ships are handed on to the boat's own class. An action changes these fields first,
 * then brings the parked figure into line, starts a save and tells the windows. The frame step
 * draws from the same fields: the mount and its speed, the waiting figure, the touch button and
 * the blue arrow. Whatever changes the fields must therefore come before whatever reads them.
 */
#include "cliente/jogo/veiculos/veiculos_cliente.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/direcao.h"
#include "cliente/atores/letreiro.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/efeitos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/bolinha.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/seta.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/veiculos/montaria.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/medidas.h"
#include "comum/numeros.h"
#include "comum/ponto.h"
#include "comum/regras/itens/carga.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/tabelas.h"
#include "comum/texto.h"

namespace {

constexpr Vec2 AO_LADO{30, 6};       // where he stands who has got off
constexpr double CHEGOU_TILES = 3;   // tracked down
constexpr double PARTIR_TILES = 12;  // so near its portal is seen
// embalo_ never starts below this while he rides, so he sets off at once and gathers the rest.
constexpr double PARADA = 0.4;       // of its speed, when it sets off
constexpr double OLHAR_S = 0.5;
constexpr double SOBRE_A_CABECA = 3, NOME_ENCOSTA = 8;
constexpr Cor AZUL = "#5fd3ff";

// Mind the units: a_frente is in pixels, entrar_tiles in tiles, and portal is the size of the
// effect.
struct Estacionar {
    double a_frente = 48, portal = 1.1, entrar_tiles = 2.5;
    void campos(auto&& f) {
        f("aFrentePx", a_frente), f("portalEscala", portal), f("entrarTiles", entrar_tiles);
    }
};
const Estacionar& regras() { return ajustes<Estacionar>("game", "veiculoEstacionar"); }

// Reads the same settings as the window's Volta. The defaults here must match those there, or the
// window tells another time than esquecer keeps.
struct Esquecer {
    bool volta_sozinho = true;
    double min = 30;
    void campos(auto&& f) { f("voltaSozinho", volta_sozinho), f("esquecidoMin", min); }
};

// The place is put on whole pixels, so 100.4 becomes 100. desde is now, so parking again starts
// the forgetting anew.
Valor estacionado(std::string_view id, Vec2 onde) {
    const Vec2 p = onde.arredondado();
    return dic({{"vid", id}, {"x", p.x}, {"y", p.y}, {"desde", JS::agora()}});
}

std::string nome_de(std::string_view id) { return JS::ou(tabelas::veiculo(id)["name"], "Veículo"); }

}  // namespace

VeiculosCliente::VeiculosCliente(Jogo& jogo) : jogo_(jogo) { nome = "Veiculos"; }
VeiculosCliente::~VeiculosCliente() = default;

// The rest of the class takes null for being on foot.
Valor VeiculosCliente::atual() const { return tabelas::veiculo(ficha()["vehicle"].vista()); }

// Riding wins: should both fields be set, the parked one is not seen.
std::optional<Vec2> VeiculosCliente::parado() const {
    const Valor& p = ficha()["veicEstacionado"];
    if (!p.eh_dic() || !atual().nulo()) return {};
    return ponto_de(p);
}

// One shape for all three cases, so callers need not know the fields of the record. A ship goes
// before a ridden vehicle, and that before a parked one. Null means nothing is out; a ridden one
// carries no desde, since its time does not run.
Valor VeiculosCliente::fora() const {
    const Valor &ch = ficha(), &parada = ch["veicEstacionado"];
    if (const std::string barco = ch["ship"]["type"].texto(); !barco.empty())
        return dic({{"agua", true},
                    {"id", barco},
                    {"name", RegrasItens::nome(barco)},
                    {"dentro", jogo_.barco->dentro},
                    {"desde", ch["barcoEstacionado"]["desde"]}});
    if (const Valor v = atual(); !v.nulo())
        return dic({{"agua", false}, {"id", v["id"]}, {"name", v["name"]}, {"dentro", true}});
    if (!parada.eh_dic()) return {};
    return dic({{"agua", false},
                {"id", parada["vid"]},
                {"name", nome_de(parada["vid"].vista())},
                {"dentro", false},
                {"desde", parada["desde"]}});
}

// The one that is out counts as his even if neither list has it; otherwise the window would offer
// no way to send it home.
bool VeiculosCliente::liberado(std::string_view id) const {
    return contem(ficha()["veiculos"], id) || contem(ficha()["barcosFeitos"], id) ||
           fora()["id"].vista() == id;
}

// Only for a land vehicle that waits, and only in the open world, since the distance is measured
// to his place in the current scene. He must be neither aboard a boat nor in a carona.
bool VeiculosCliente::perto() const {
    const auto la = parado();
    return la && carona.nulo() && !jogo_.barco->dentro && jogo_.cena().tipo == Cena::Tipo::Mundo &&
           la->distancia(jogo_.jogador->posicao) <= regras().entrar_tiles * TILE;
}

// --- coming, riding, parking, going ---

void VeiculosCliente::ler(std::string item) { iniciar(aprender(std::move(item))); }

// The item comes by value, because the coroutine goes on after the caller's string may be gone. An
// item that teaches no known vehicle ends it without a word.
Tarefa<void> VeiculosCliente::aprender(std::string item) {
    const Valor v = tabelas::veiculo(RegrasItens::def(item)["vehicle"].vista());
    if (v.nulo()) co_return;
    const Valor pedido = dic({{"item", item}});
    const Valor r = co_await jogo_.net->pedir("veiculo:aprender", pedido, {.dono = true});
    if (JS::v(r["erro"])) co_return;
    // Added here too, so that the window shows it at once. The test keeps out a double when the
    // answer says he had it already.
    if (!contem(ficha()["veiculos"], v["id"].vista())) ficha().lista_em("veiculos").juntar(v["id"]);
    jogo_.dizer(
        JS::v(r["ja"])
            ? frase("%s já está na sua janela de Veículos: {aperte V|abra o menu}.", v["name"])
            : frase("Você acabou de obter: %s! Para invocar, {aperte V (Veículos)|abra Veículos no menu}.",
                    v["name"]));
    mudou();
}

void VeiculosCliente::invocar(std::string id) {
    const Valor ja = fora();
    // Must stand before the refusal below: a ship that is out but has no place on the map is
    // called again, not turned down as a second vehicle.
    if (JS::v(ja["agua"]) && ja["id"].vista() == id && !jogo_.barco->onde()) return jogo_.barco->evocar();
    if (!ja.nulo()) return jogo_.negar("Você já tem um veículo fora: retire ele antes (janela de Veículos).");
    if (!liberado(id)) return jogo_.negar("Esse veículo ainda não foi liberado.");
    if (jogo_.barco->dentro || !carona.nulo()) return jogo_.dizer("Desça antes.");
    // Ships part here, so the tests of level, scene and ground below hold for land vehicles alone.
    if (dados().obter("items")["ships"].tem(id)) return jogo_.barco->invocar(id);
    const Valor v = tabelas::veiculo(id);
    if (v.nulo()) return;
    if (const double nivel = JS::ou(v["level"], 1.0); estado().nivel() < nivel)
        return jogo_.negar(frase("%s exige nível %s.", v["name"], nivel));
    if (jogo_.cena().tipo != Cena::Tipo::Mundo) return jogo_.negar("Veículo de terra só aparece na terra.");

    const Jogador& eu = *jogo_.jogador;
    Mundo& mundo = *jogo_.mundo;
    // Fit to stand on: neither blocked nor water.
    const auto firme = [&](Vec2 p) { return !mundo.bloqueado(p) && !mundo.mapa.agua(p.x, p.y); };
    // First choice is straight ahead, 48 pixels by default.
    std::optional<Vec2> la = eu.posicao + seta_de(eu.facing) * regras().a_frente;
    if (!firme(*la)) la.reset();
    // If that fails, rings of one, two and three tiles are tried, eight points on each, 45 degrees
    // apart. The first firm one ends both loops, so the nearest ring wins; after 24 misses he is
    // refused.
    for (int anel = 1; anel <= 3 && !la; ++anel)
        for (int k = 0; k < 8 && !la; ++k)
            if (const Vec2 p = eu.posicao + Vec2::do_angulo(k * PI / 4, anel * TILE); firme(p)) la = p;
    if (!la) return jogo_.negar("Veículo de terra só aparece na terra.");

    // Written before mostrar_parado, which makes the figure from the record. It makes none when
    // the vehicle's sprite does not exist, hence the test before the effect.
    ficha().por("veicEstacionado", estacionado(id, *la));
    mostrar_parado();
    if (parado_) Efeitos::chegar(jogo_, *parado_, regras().portal);
    // Started and not waited for; the message and the redraw do not hang on the server.
    iniciar(gravar());
    jogo_.dizer(frase("%s saiu do portal: {aperte F (ou toque nele)|toque nele} para entrar.", v["name"]));
    mudou();
}

void VeiculosCliente::entrar() {
    const auto la = parado();
    if (!la) return;
    // Taken out as a string of its own, since the field is cleared further down.
    const std::string id = ficha()["veicEstacionado"]["vid"].texto();
    const Valor v = tabelas::veiculo(id);
    if (v.nulo()) return;
    if (!perto()) return jogo_.negar(frase("Chegue mais perto: %s.", v["name"]));
    jogo_.interromper_coleta("");
    // He goes to the vehicle, not it to him, so it does not jump when he gets in.
    jogo_.jogador->posicao = *la;
    // Both fields change together. From here parado() is empty, so mostrar_parado takes the
    // waiting figure away and montar draws the ridden one on its next call.
    ficha().por("vehicle", id), ficha().por("veicEstacionado", Valor());
    mostrar_parado();
    jogo_.evento("montaria", dic({{"alvo", id}}));
    iniciar(gravar());
    jogo_.dizer(frase("%s: leva %s %{pacote|pacotes} na carga, velocidade ×%s. {F = descer.|Um botão desce.}",
                      v["name"], JS::ou(v["packages"], 0.0), fmt_curto(JS::ou(v["speedMult"], 1.0))));
    // Overloaded he may still get in; montar then holds him to walking speed.
    if (carga::demais(ficha(), v))
        jogo_.dizer(frase("Carga demais: %s leva %s e há %d, por isso vai a passo. Tire alguma coisa da carga.",
                          v["name"], JS::ou(v["packages"], 0.0), ficha()["vehicleCargo"].tamanho()));
    mudou();
}

// Only ends the riding; what becomes of the vehicle is up to the caller. ao_lado scales the step
// aside, and 0 would leave him where he is. With no ground found near, he keeps his place.
void VeiculosCliente::apear(double ao_lado) {
    ficha().por("vehicle", Valor());
    if (jogo_.cena().tipo == Cena::Tipo::Mundo)
        if (const auto chao = jogo_.mundo->terra_perto(jogo_.jogador->posicao + AO_LADO * ao_lado, 1))
            jogo_.jogador->posicao = *chao;
    // At once and not with the next frame, so that collision box, speed and name are those of a
    // walker again.
    montar(0);
}

void VeiculosCliente::sair() {
    const Valor v = atual();
    if (v.nulo()) return;
    // Before apear, which moves him aside: the vehicle is to stay where he rode it.
    ficha().por("veicEstacionado", estacionado(v["id"].vista(), jogo_.no_mundo()));
    apear(1);
    mostrar_parado();
    iniciar(gravar());
    jogo_.dizer(
        frase("Desceu: %s. Ele fica parado aqui: {F (ou toque)|toque nele} para entrar de novo; "
              "Retirar (na barra dele ou na janela de Veículos) faz ele voltar para a janela.",
              v["name"]));
    mudou();
}

void VeiculosCliente::retirar() {
    // Taken before the fields are cleared, because the message at the end still needs the name.
    const Valor ele = fora();
    if (ele.nulo()) return jogo_.negar("Nenhum veículo fora.");
    if (JS::v(ele["agua"])) return jogo_.barco->retirar();
    if (JS::v(ele["dentro"])) {
        // No parked place is written here, unlike in sair, so the vehicle is gone once he is off.
        apear(1);
    } else if (parado_ && parado()->distancia(jogo_.no_mundo()) <= PARTIR_TILES * TILE) {
        Efeitos::partir(jogo_, *parado_, regras().portal);
        // Let go before mostrar_parado, which would otherwise free the figure just handed to the
        // effect.
        parado_ = {};
    }
    ficha().por("veicEstacionado", Valor());
    mostrar_parado();
    iniciar(gravar());
    jogo_.dizer(frase("%s %s: voltou para a janela de Veículos.", ele["name"],
                      texto::concorda("retirado", ele["name"].vista())));
    mudou();
}

Tarefa<void> VeiculosCliente::gravar() {
    // A count and not a flag, since a second save may start before the first is done. Above zero,
    // montar allows no more than walking speed.
    ++gravando_;
    co_await jogo_.net->salvar(true);
    --gravando_;
}

void VeiculosCliente::mudou() {
    Hud* h = jogo_.hud();
    // The record may change while there is no HUD to tell.
    if (!h || !h->janelas) return;
    h->janelas->mudou("veiculos"), h->janelas->mudou("carga");
}

// --- finding it again ---

std::optional<Vec2> VeiculosCliente::a_achar() const {
    // A land vehicle goes before the ship. A ship he is aboard needs no finding.
    if (const auto la = parado()) return la;
    return jogo_.barco->dentro ? std::nullopt : jogo_.barco->onde();
}

void VeiculosCliente::rastrear() {
    const auto la = a_achar();
    if (!la) return jogo_.negar("Nenhum barco ou veículo parado no mapa para rastrear.");
    rastreia_ = !rastreia_;
    // Told only when switched on. One tile is spoken of as one metre.
    if (rastreia_)
        jogo_.dizer(frase("Seu veículo está a %d m — siga a seta azul.",
                          std::round(la->distancia(jogo_.no_mundo()) / TILE)));
    mudou();
}

// The map counts in tiles and the record in pixels, hence the division.
std::optional<MarcaDeMapa> VeiculosCliente::marca() const {
    const auto la = a_achar();
    if (!rastreia_ || !la) return {};
    return MarcaDeMapa{.tile = *la / TILE, .nome = fora()["name"].texto(), .glifo = "V"};
}

// --- every frame ---

void VeiculosCliente::ao_entrar() {
    rede().mensagem.ligar(vida(), [this](const std::string& t, const Valor& d) {
        if (t == "veiculo:passageiros") passageiros(d);
        // Being put out concerns only somebody in a carona; for others the message is ignored.
        if (t != "veiculo:fora" || carona.nulo()) return;
        jogo_.dizer(JS::ou(d["motivo"], "Você desceu do veículo."));
        descer_aqui(d);
    });
    // Through a door one goes on foot, and what was drawn belongs to the old scene.
    jogo_.cena_mudou.ligar(vida(), [this] {
        // Outside the world apear does not touch his position, so he stays where the door has put
        // him.
        if (jogo_.cena().tipo != Cena::Tipo::Mundo && !atual().nulo()) sair();
    });
}

void VeiculosCliente::ao_quadro(double dt) {
    if (!jogo_.jogador || !jogo_.mundo) return;
    acompanhar_motorista();
    // Before montar, so that the dead are already drawn on foot in this frame.
    if (jogo_.vida->morto && !atual().nulo()) sair();
    montar(dt);
    // What need not follow each frame is looked at twice a second.
    if ((relogio_ += dt) >= OLHAR_S) {
        relogio_ = 0;
        jogo_.jogador->carrega = atual().nulo() && leva_inv() > 0;
        mostrar_parado();
        esquecer();
    }
    mostrar_bolinha();

    const auto la = a_achar();
    if (rastreia_ && la && jogo_.no_mundo().distancia(*la) <= CHEGOU_TILES * TILE) {
        rastreia_ = false;
        jogo_.dizer("Você chegou no seu veículo.");
    }
    // Tracking ends by itself when the target is gone, as after retirar, and the arrow goes with
    // it below.
    rastreia_ = rastreia_ && la;
    // The arrow asks a_achar itself rather than getting a fixed point, so it follows when the
    // target changes.
    if (rastreia_ && !seta_) seta_ = jogo_.criar<SetaDoHeroi>(jogo_, AZUL, [this] { return a_achar(); });
    if (!rastreia_ && seta_) seta_->liberar(), seta_ = {};
}

void VeiculosCliente::montar(double dt) {
    Jogador& eu = *jogo_.jogador;
    const Valor v = atual();
    eu.em_veic = !v.nulo();
    // Undoes everything that riding sets: mount, plate, raised name, speed and collision box.
    // Whatever riding changes in the future must be put back here too.
    if (v.nulo() || !eu.ator) {
        montaria_.reset();
        if (placa_) placa_->liberar(), placa_ = {};
        eu.rotulo_sobe = 0, eu.veic_mult = 1, embalo_ = 0;
        eu.caixa = Jogador::CORPO, atrelado_ = {};
        return;
    }
    const std::string id = v["id"].texto();
    if (!montaria_ || !montaria_->serve(eu.ator, id)) {
        // Plain assignment would build the new one first and destroy the old one after, and the
        // old one's destructor would clear the rider's place and material that the new one has
        // just set.
        montaria_.reset();  // the old one gets up first
        montaria_ = std::make_unique<Montaria>(jogo_, *eu.ator, id);
    }
    const double px_por_s = eu.velocity.comprimento();
    montaria_->acompanhar(eu.facing, px_por_s);
    // After acompanhar, because a_frente() depends on the direction set there.
    dar_lugar(dt);

    const Valor &gasto = ficha()["vehicleWear"], regra = dados().obter("game")["vehicleWear"];
    // With the default of 600 ms, going from 0.4 to 1 takes 0.6 of it, 360 ms. The floor of 1
    // keeps a zero setting from dividing by zero.
    const double sobe = dt * 1000 / std::max(1.0, regra["accelMs"].real(600));
    // Standing still drops it back to PARADA, so each start gathers speed anew.
    embalo_ = px_por_s > 5 || eu.manual ? std::min(1.0, std::max(PARADA, embalo_) + sobe) : PARADA;
    const double inteiro = v["speedMult"].real(1) * gasto.real(1) * acelerado();
    const bool a_passo = gravando_ > 0 || carga::demais(ficha(), v);
    // Walking speed is a ceiling and not a fixed value: 1.6 is cut to 1, while 0.8 stays 0.8. The
    // gathering of speed applies on top of either.
    eu.veic_mult = embalo_ * (a_passo ? std::min(1.0, inteiro) : inteiro);

    if (!placa_) placa_ = eu.criar<Letreiro>(), placa_->ordem = 55;
    placa_->linha(0,
                  frase("%s %d/%s", v["name"], ficha()["vehicleCargo"].tamanho(), JS::ou(v["packages"], 0.0)),
                  Fontes::letra_do_mundo(12));
    const double alto = montaria_->altura();
    placa_->posicao = {0, -alto - SOBRE_A_CABECA};
    // Lifts his name over the plate by what the mount adds to his own height. With 70 for the
    // whole, 50 for him and a plate of 12, that is 70 - 50 + 12 - 8 = 24.
    eu.rotulo_sobe = alto - eu.ator->altura() + placa_->altura() - NOME_ENCOSTA;
}

// Whoever pulls his cart stands before him and goes through no wall either: who turns towards one backs up.
void VeiculosCliente::dar_lugar(double dt) {
    constexpr double RECUA_PX_S = 160;
    Jogador& eu = *jogo_.jogador;
    // A turn starts from his bare body, and the room ahead is won anew in the new direction.
    if (atrelado_.para != eu.facing) atrelado_ = {eu.facing, 0};
    const Vec2 frente = seta_de(eu.facing);
    // His box joined with the same box moved ahead, so the space between is covered as well.
    const auto corpo = [&](double px) { return Jogador::CORPO.uniao(Jogador::CORPO.movido(frente * px)); };
    // Grows by at most 160 pixels a second: at 0.016 s a frame that is 2.56, so a reach of 30
    // takes 12 frames. If the reach shrinks, falta is negative and the box gives way at once.
    const double falta = montaria_->a_frente() - atrelado_.px, passo = std::min(falta, RECUA_PX_S * dt);
    if (passo > 0 && Muro::bloqueia(corpo(atrelado_.px + passo).movido(eu.posicao_global()), eu.bate_em))
        eu.mover(-frente * passo);
    // Asked again, since he may have been unable to back up. Then the box stays as it was and the
    // next frame tries once more.
    if (!Muro::bloqueia(corpo(atrelado_.px + passo).movido(eu.posicao_global()), eu.bate_em))
        atrelado_.px += passo;
    eu.caixa = corpo(atrelado_.px);
}

// The one that waits stands in the open world.
void VeiculosCliente::mostrar_parado() {
    const auto la = parado();
    // Empty when nothing is parked, which differs from the cid of a standing figure and so has it
    // freed below.
    const std::string figura =
        la ? tabelas::veiculo(ficha()["veicEstacionado"]["vid"].vista())["sprite"].texto() : "";
    if (parado_ && parado_->cid() != figura) parado_->liberar(), parado_ = {};
    if (!la || !jogo_.mundo || !Ator::existe(figura)) return;
    if (!parado_) {
        parado_ = jogo_.mundo->objetos.criar<Ator>(figura);
        // It is set side-on, and only his looking left turns it left.
        parado_->dir = jogo_.jogador->facing == "left" ? "left" : "right";
        parado_->tocar("idle", true);
    }
    parado_->posicao = *la;
}

// Under fingers it is a button, which opens a menu.
void VeiculosCliente::mostrar_bolinha() {
    Hud* h = jogo_.hud();
    const bool mostra = h && h->toque && parado_ && perto();
    // Hidden before the return below, or it would stay on screen after he has walked off.
    if (bolinha_) bolinha_->mostrar(mostra);
    if (!mostra) return;
    if (!bolinha_) {
        const double raio = JS::ou(dados().obter("game")["coletaDica"]["raioPx"], 17.0);
        // Made once and kept, so the menu reads the record at the touch, and icon and place are
        // set anew on each call: another vehicle may be waiting by then.
        bolinha_ = jogo_.mundo->nomes.criar<Bolinha>(
            "",
            [this, h] {
                const Valor v = tabelas::veiculo(ficha()["veicEstacionado"]["vid"].vista());
                if (v.nulo()) return;
                h->popups->menu(
                    bolinha_->para_global({}), v["name"].texto(), "",
                    {{frase("Entrar: %s", v["name"]), [this] { entrar(); }},
                     {frase("Carga (%d/%s)", ficha()["vehicleCargo"].tamanho(), JS::ou(v["packages"], 0.0)),
                      [this] { abrir_carga(); }},
                     {"Retirar (volta para a janela)", [this] { retirar(); }}});
            },
            raio);
    }
    bolinha_->por_icone(JS::texto(tabelas::veiculo(ficha()["veicEstacionado"]["vid"].vista())["item"]));
    bolinha_->pendurar(parado_->posicao - Vec2(0, parado_->altura() + 4));
}

void VeiculosCliente::esquecer() {
    const auto& r = ajustes<Esquecer>("game", "veiculosJanela");
    const Valor& p = ficha()["veicEstacionado"];
    // Covers land vehicles alone, since parado() does not know ships.
    if (!parado() || !r.volta_sozinho || r.min <= 0) return;
    // A record without a time is given one now, so its waiting starts here rather than ending at
    // once.
    if (!JS::v(p["desde"])) return void(p.por("desde", JS::agora()));
    if (JS::agora() - p["desde"].real() < r.min * MINUTO_MS) return;
    // Goes without the portal effect; mostrar_parado simply takes the figure away.
    ficha().por("veicEstacionado", Valor());
    mostrar_parado();
    iniciar(gravar());
    jogo_.dizer(frase(
        "Seu veículo ficou parado mais de %s %{minuto|minutos} e voltou para a janela de Veículos.", r.min));
    mudou();
}
