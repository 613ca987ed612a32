// At his post: stations on the own ship, the cannon's aim and fire, and what a ball does to a hull. The server
// decides each shot; here it flies, and is heard from all decks.
#include <algorithm>
#include <cmath>

#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/chao/chao_cliente.h"
#include "cliente/jogo/habilidades/barra.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/habilidades/mira.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/numeros.h"
#include "comum/ponto.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "motor/palco/pintor.h"

namespace {

// VER_AFUNDAR_S is the wait in afundar() between the ship going down and the rescue, both in
// seconds.
constexpr double VER_AFUNDAR_S = 2, BALA_S = 0.45;  // the ball that sinks another's is in the air so long
// ALVO_FOLGA_PX widens the search for a target beyond the ball's own radius. CONVES_PX lifts the
// muzzle and the damage text above the ship's position.
constexpr double ALVO_FOLGA_PX = 40, RAIO_DA_BALA = 4, CONVES_PX = 20;
constexpr Cor DO_CASCO = "#ffb37a";

// So long a ball is in the air. What it does is seen once it has come down.
double voo_s(Vec2 de, Vec2 ate) { return 0.26 + 0.0011 * de.distancia(ate); }

// Falls through to the deck's sentence for whatever is neither cannon nor radar, so the helm must
// be handled before the call, as ir_ao_posto does.
const char* frase_do_posto(std::string_view qual) {
    return qual == "canhao" ? "Você está num canhão: o botão da Bala de canhão abre a mira (180° à frente)."
           : qual == "radar" ? "Você está no radar: os barcos por perto aparecem no círculo."
                             : "Você está no convés (o lugar ficou livre para outro tripulante).";
}

}  // namespace

// --- his station ---

void BarcoCliente::por_posto(std::string qual) {
    // Sets the station without asking the server. ir_ao_posto comes here with the answer, and
    // NavalCliente::tripulacao with news of his own ship. An aim left open would outlive the
    // cannon it belongs to, so any other station drops it.
    posto_ = std::move(qual);
    if (posto_ != "canhao") largar_mira();
}

// Refuses on the spot what the ship's record already rules out, and asks the server for the rest.
// The helm and the deck have no condition here.
void BarcoCliente::posto(std::string qual) {
    const Valor seu = navio();
    if (seu.nulo()) return;
    // The refusal depends on whether the ship could bear a cannon at all: with maxCanhoes above
    // zero he is told to mount one, otherwise that there is no place for it.
    if (qual == "canhao" && seu["canhoes"].real() < 1)
        return jogo_.negar(seu["maxCanhoes"].real() > 0
                               ? "Instale um Canhão Naval na janela do barco (cada canhão é 1 lugar)."
                               : "Este barco não tem canhões.");
    if (qual == "radar" && !RegrasBarcos::radar(seu))
        return jogo_.negar(JS::v(seu["radarOk"]) ? "Instale o Radar Naval na janela do barco."
                                                 : "Este barco não leva radar.");
    iniciar(ir_ao_posto(std::move(qual)));
}

// Nothing changes until the answer is in: on an error he keeps his old station, and por_posto is
// not reached.
Tarefa<void> BarcoCliente::ir_ao_posto(std::string qual) {
    const Valor pedido = dic({{"posto", qual}});
    const Valor r = co_await jogo_.net->pedir("navio:posto", pedido);
    if (r.tem("erro")) co_return;
    // The station in the answer wins over the one asked for, which serves just when the answer
    // names none. The message below reads posto_ for the same reason.
    por_posto(JS::ou(r["posto"], std::string_view(qual)));
    jogo_.dizer(posto_ == "leme" ? "Você voltou ao leme: o navio anda (quem está no leme não atira)."
                                 : frase("%s O navio fica parado enquanto ninguém estiver no leme.",
                                         frase_do_posto(posto_)));
    jogo_.hud()->janelas->mudou("barco");
}

// Names the buttons of the bar for his station on his own ship, and is null when he is not in it.
// Cannon, radar and deck have fixed lists; the helm's list is built from the data below.
Valor BarcoCliente::modo() const {
    if (!dentro) return {};
    const auto com = [](const char* modo, const Valor& lista) {
        return dic({{"modo", modo}, {"barco", true}, {"lista", lista}});
    };
    if (posto_ == "canhao") return com("canhao", lista({"canhao", "lugares"}));
    if (posto_ == "radar") return com("radar", lista({"lugares", "radar"}));
    if (posto_ == "conves") return com("passageiro", lista({"lugares", "passageiro"}));
    const Valor barra = dados().obter("game")["veiculoBarra"], l = lista();
    const std::string tipo = RegrasBarcos::tipo(ficha()["ship"]);
    // True when this ship's type stands in the given list. The lists name exceptions, so a type
    // found there loses the button.
    const auto fora = [&](const Valor& quais) { return contem(quais, tipo); };
    if (!fora(barra["aceleracao"]["semBarcos"])) l.juntar("acelerar");
    for (const char* qual : {"sair", "guardar", "lugares"}) l.juntar(qual);
    if (!fora(barra["semComando"])) l.juntar("comando");
    return com("comando", l);
}

// --- the cannon ---

std::optional<BarcoCliente::Centro> BarcoCliente::centro() const {
    // The ship he is crew of comes before his own. Aim and shot both start from here, so they work
    // alike on either ship; without a ship there is no centre.
    if (const auto outro = jogo_.naval->centro()) return Centro{outro->onde, outro->frente};
    if (!dentro || !navio_) return {};
    return Centro{navio_->posicao, RegrasBarcos::angulo(dir_)};
}

// Tells whether there was an aim to drop. mirar() uses that to make the same button open and
// cancel.
bool BarcoCliente::largar_mira() {
    if (!mira_) return false;
    mira_->liberar();
    mira_ = {};
    return true;
}

void BarcoCliente::mirar() {
    if (largar_mira()) return jogo_.dizer("Bala de canhão: cancelado.");
    // In milliseconds, and zero or less once the cannon is ready. The message rounds up, so 2300
    // ms reads as 3 s. While a shot still waits for its answer falta may be negative, and the
    // lower bound of 1 keeps the text sensible.
    const int64_t falta = canhao_pronto_ - laco().agora();
    if (atirando_ || falta > 0)
        return jogo_.negar(
            frase("Canhão recarregando (%d s).", std::max(1.0, std::ceil(static_cast<double>(falta) / 1000))));
    if (!centro()) return;
    const auto c = RegrasBarcos::canhao();
    // Asks centro() anew at each call, so the sector goes along with a ship that moves or turns
    // while he aims. Should the ship be gone by then, an empty centre stands in.
    const auto setor = [this, c] {
        const Centro aqui = centro().value_or(Centro{});
        return Mira{.onde = aqui.onde, .ang = aqui.frente, .longe = c.alcance, .cone = c.meio_arco};
    };
    // mira_ is cleared before the shot starts; otherwise the next press would be taken for a
    // cancel instead of meeting the recharge test.
    const auto soltar = [this](const Mira& m) {
        mira_ = {};
        iniciar(disparar(m.onde.arredondado()));
    };
    mira_ = jogo_.cena().nomes->criar<MiraNoChao>(jogo_, Mira{.raio = c.raio}, c.alcance, soltar, setor);
    jogo_.dizer(
        "Bala de canhão: escolha onde ela cai, à frente do navio. O botão de novo{, ou Esc,|} cancela.");
}

// Whoever floats or swims nearest to where the ball shall fall is meant.
Tarefa<void> BarcoCliente::disparar(Vec2 ponto) {
    // Taken before the server is asked, and used again after the answer: the ball leaves from
    // where the ship stood when he fired.
    const auto aqui = centro();
    if (!aqui) co_return;
    const double perto = RegrasBarcos::canhao().raio + ALVO_FOLGA_PX;
    // The server is told which kind of place he fires from: his own station, or "tripulante" on
    // another's ship.
    const Valor pedido = dic({{"ponto", dic({{"x", ponto.x}, {"y", ponto.y}})},
                              {"posto", jogo_.naval->a_bordo.nulo() ? posto_ : "tripulante"}});
    Alvo monstro;
    // Keeps the nearest standing monster within reach that servidor() admits. The strict
    // comparison leaves the first one in place when two are equally far.
    for (const Alvo& m : jogo_.monstros->mobs)
        if (m && !m->caido() && m->servidor() && m->pos.distancia(ponto) <= perto &&
            (!monstro || m->pos.distancia(ponto) < monstro->pos.distancia(ponto)))
            monstro = m;
    // The owner of the ship he stands on is left out, or a point chosen close by could pick his
    // own captain as the target.
    const std::string dono = jogo_.naval->a_bordo["dono"].texto(),
                      jid = jogo_.outros->mais_perto(ponto, perto, [&](const Outro& o) {
                          return o.barco.eh_dic() && o.ficha["id"].vista() != dono;
                      });
    // The ball is drawn to the target rather than to the chosen point, so it comes down on what it
    // hits.
    Vec2 ate = ponto;
    // A monster goes before a ship, even when the ship lies nearer to the point. The request
    // carries one of the two at most.
    if (monstro) {
        pedido.por("alvo", dic({{"id", monstro->sid},
                                {"d", monstro->srv},
                                {"x", std::round(monstro->pos.x)},
                                {"y", std::round(monstro->pos.y)}}));
        ate = monstro->pos;
    } else if (!jid.empty()) {
        pedido.por("jogador", jid);
        // If the player's place is not known, the ball falls on the chosen point.
        ate = jogo_.outros->onde(jid).value_or(ponto);
    }

    // Holds mirar() shut while the answer is awaited, since canhao_pronto_ is not known before it.
    // It is lowered ahead of the error test, so a refused shot does not leave the cannon locked.
    atirando_ = true;
    const Valor r = co_await rede().pedir("navio:disparo", pedido);
    atirando_ = false;
    // Milliseconds: first the answer's "recarga", then its "recargaMs", and at last the value from
    // the rules.
    const double recarga = r["recarga"].real(JS::ou(r["recargaMs"], RegrasBarcos::canhao().recarga_ms));
    if (r.tem("erro")) {
        jogo_.negar(r["erro"].texto());
        // A refusal moves the recharge time just when the server names one. Any other refusal
        // leaves the cannon as ready as it was.
        if (r.tem("recarga")) canhao_pronto_ = laco().agora() + static_cast<int64_t>(recarga);
        co_return;
    }
    canhao_pronto_ = laco().agora() + static_cast<int64_t>(recarga);
    if (Hud* hud = jogo_.hud()) hud->acoes->recarga("VEIC_CANHAO", recarga);
    if (dentro && navio_) navio_->atirar();
    const bool agua = JS::v(r["agua"]);
    voar(aqui->onde, ate, agua);
    // The same formula times the drawing in voar(), so the number shows as the ball lands. Over
    // 400 px that is 0.26 + 0.44 = 0.70 s.
    co_await espera(voo_s(aqui->onde, ate));
    const std::string municao = fmt(r["municao"].real()), dano = fmt(r["dano"].real());
    if (agua) {
        jogo_.dizer(frase("A bala caiu na água. Munição: %s.", municao));
        co_return;
    }
    TextoFlutuante::mostrar(*jogo_.cena().nomes, ate - Vec2(0, 30), "-" + dano + (monstro ? "" : " casco"),
                            DO_CASCO);
    jogo_.dizer(frase("Canhão: %s de dano. Munição: %s.", dano, municao));
}

// A ball in an arc, the smoke that it leaves behind, and what it throws up.
void BarcoCliente::voar(Vec2 de, Vec2 ate, bool agua) {
    // Pure show, with no effect on any hull: the shooter's own shot and the shots reported to
    // ver_tiro both come through here.
    som().efeito("SFX_CANHAO");
    // The top of the arc grows with the distance: 200 px gives 20 + 24 = 44 px. From about 333 px
    // on it stays at 60.
    const double alto = std::min(60.0, 20 + 0.12 * de.distancia(ate));
    const Vec2 boca = de - Vec2(0, CONVES_PX), rumo = (ate - de).normal();
    OpcoesDeFx fim{.camada = CamadaDeFx::FRENTE};
    // Runs when the flight is over, long after voar() has returned, so it holds copies of ate and
    // agua. Without a picture sheet the sound is still heard.
    fim.fim = [this, ate, agua] {
        const Valor fx = dados().obter("game")["barcos3"]["fx"];
        if (const auto folha = Efeitos::folha(fx[agua ? "agua" : "impacto"].vista()))
            Fx::tocar(*jogo_.cena().nomes, folha->begin()->second.quadros, ate,
                      {.ms = 80, .escala = Fx::PIXEL, .ancora = Vec2(0.5, agua ? 0.85 : 0.65)});
        som().efeito(agua ? "SFX_PESCA_AGUA" : "SFX_QUEBRAR");
    };
    // The drawing is placed at the muzzle, so the points inside are relative to boca. The duration
    // is in milliseconds, while voo_s counts seconds. u runs from 0 to 1 over the flight.
    Fx::desenho(jogo_, boca, 1000 * voo_s(de, ate),
                [=](Pintor& p, double u) {
                    for (int i = 0; i < 5; ++i) {  // smoke at the muzzle, which drifts away
                        // i % 3 - 1 spreads the five puffs sideways by -7, 0, 7, -7 and 0 px, and
                        // each starts 5 px further along the course than the one before.
                        const Vec2 d = rumo * (14 + 20 * u + 5 * i) + rumo.ao_lado() * ((i % 3 - 1) * 7.0);
                        p.disco(d.arredondado(), 5 + 6 * u - i * 0.6, Cor("#e8e4da").com_alfa(0.6 * (1 - u)));
                    }
                    if (u < 0.12) p.disco(rumo * 14, 9, Cor("#ffe08a"));
                    // The sine is zero at both ends, so the ball starts at the muzzle and comes
                    // down on ate exactly, highest at half way. The shadow below takes the same
                    // path without the height.
                    const Vec2 onde = (ate - boca) * u - Vec2(0, std::sin(u * PI) * alto);
                    p.elipse((ate - boca) * u, {4, 2}, Cor(0, 0, 0, 0.25));
                    p.disco(onde.arredondado(), RAIO_DA_BALA, "#15161c");
                    p.ret({std::round(onde.x) - 2, std::round(onde.y) - 2, 2, 2}, "#6b6d85");
                },
                fim);
}

// Shows a shot that the server reports. It leaves from his own ship if his crew fired, else from
// where the shooter is seen; a shooter whose place is unknown gives no ball.
void BarcoCliente::ver_tiro(const Valor& d) {
    const std::string de = d["de"].texto();
    const Vec2 ate = ponto_de(d);
    if (de == jogo_.jid && navio_) {  // his crew fired
        navio_->atirar();
        return voar(navio_->posicao, ate, JS::v(d["agua"]));
    }
    if (const auto la = jogo_.outros->onde(de)) voar(*la, ate, JS::v(d["agua"]));
}

// --- the hull ---

void BarcoCliente::dano(const Valor& d) {
    const Valor seu = ficha()["ship"];
    if (!dentro || !navio_ || !seu.eh_dic()) return;
    const double tira = d["dano"].real();
    // The server's hull value counts if it sent one. Otherwise the damage is taken off here and
    // stops at zero: 30 less 45 leaves 0.
    const double resta = d["hp"].eh_numero() ? d["hp"].real() : std::max(0.0, seu["hp"].real() - tira);
    seu.por("hp", resta);
    // The record has the new hull already; text, window and sinking wait until the ball has come
    // down.
    depois(voo_s(ponto_de(d), navio_->posicao), [this, nome = JS::ou(d["nome"], "?"), tira] {
        // The ship may have gone while the ball flew. With two balls in the air, the first to sink
        // it clears navio_, and the second stops here instead of sinking it again.
        if (!navio_) return;
        TextoFlutuante::mostrar(*jogo_.cena().nomes, navio_->posicao - Vec2(0, CONVES_PX),
                                frase("-%s casco", fmt(tira)), DO_CASCO);
        jogo_.dizer(frase("%s acertou o seu navio com o canhão (−%s de casco).", nome, fmt(tira)));
        if (Hud* hud = jogo_.hud()) hud->janelas->mudou("barco");
        if (dentro && !RegrasBarcos::inteiro(ficha()["ship"])) iniciar(afundar());
    });
}

// The cargo floats where it went down, and he sees it go; then he is carried ashore.
Tarefa<void> BarcoCliente::afundar() {
    if (!navio_) co_return;
    som().efeito("SFX_MADEIRA_QUEBRA");
    // Copied, since navio_ is let go a few lines on, while the place is still needed for the cargo
    // and for finding the port.
    const Vec2 la = navio_->posicao;
    largar_mira();
    navio_->afundar();
    // Cleared before the first wait, so whatever runs meanwhile finds no ship to hit, steer or
    // fire from.
    navio_ = {};
    if (casco_) casco_->liberar();
    co_await jogo_.chao->soltar_carregado(la, true);
    co_await espera(VER_AFUNDAR_S);
    co_await jogo_.soltar_heroi();
    ficha().por("barcoEstacionado", dic({{"desde", JS::agora()}}));
    // The port is sought from where the ship sank. If there is none, he wakes at his usual
    // starting point.
    const auto porto = RegrasBarcos::porto(la.x, la.y);
    jogo_.levar_heroi(porto ? *porto : jogo_.vida->ponto_renascer());
    jogo_.dizer(frase("O navio afundou! Você foi resgatado %s. Ele está na janela de Veículos e quer reparo: um Kit "
                      "de Reparo ou o Construtor Naval.",
                      porto ? "no porto mais próximo" : "no ponto de partida"));
    if (Hud* hud = jogo_.hud()) hud->janelas->mudou("veiculos"), hud->janelas->fechar("barco");
    // Saved last, when the parked ship is on record and he has been moved ashore.
    co_await jogo_.net->salvar(true);
}

void BarcoCliente::afundou_outro(const Valor& d) {
    const std::string tipo = d["tipo"].texto();
    // A type without data cannot be drawn, so nothing is shown and the other player's ship is left
    // alone.
    if (Navio::dados_de(tipo).nulo()) return;
    jogo_.outros->naufragou(d["jid"].vista());
    // A ship made just for the sinking takes over from the one that outros has been told is
    // wrecked.
    auto& n = jogo_.mundo->objetos.criar<Navio>(tipo);
    n.posicao = ponto_de(d);
    n.mostrar(d["d"].texto("S"), false);
    // It floats whole for BALA_S first. No firing place is used here, so the wait is fixed instead
    // of coming from voo_s.
    n.depois(BALA_S, [&n] {
        n.afundar();
        som().efeito("SFX_MADEIRA_QUEBRA");
    });
}
