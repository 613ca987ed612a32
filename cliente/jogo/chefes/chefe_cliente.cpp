/*
 * Keeps one boss, c_, in step with the server. chamar sets up its figure and asks how things
 * stand; position messages then wake it, change its phase or let it give up, and deeds are passed
 * to golpes_. That node works on *c_, so it must be released before c_ goes. The bar and the stun
 * effect are made from the frame loop while the fight lasts. News of a death is handled even when
 * no boss is here.
 */
#include "cliente/jogo/chefes/chefe_cliente.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/chefes/barra_do_chefe.h"
#include "cliente/jogo/chefes/golpes_do_chefe.h"
#include "cliente/jogo/chefes/queda.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/numeros.h"
#include "comum/ponto.h"
#include "comum/regras/chefes/regras_chefes.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/texto.h"
#include "motor/palco/palco.h"
#include "motor/palco/transicao.h"

namespace {

constexpr double NASCE_S = 0.5, CORPO_S = 2.5, TONTO_MS = 400;
// The first two serve only where the table names no recharge or duration for lucid vision.
constexpr double RECARGA_MS = 8000, REVELA_MS = 2500, LARGO_PX = 50, TITULO_S = 5.2;

// Why there is nothing for him.
std::string sem_saque(std::string_view motivo) {
    if (motivo == "tarde")
        return "Você só começou a atacar o chefe depois de ele perder metade da vida: sem saque.";
    if (motivo == "ja") return "Você já levou o prêmio desta masmorra: ele volta quando ela abrir de novo.";
    if (motivo == "pouco") return "Você quase não feriu o chefe nem curou ninguém na luta: sem saque.";
    // Every other reason ends here too.
    return frase("Você ficou mais de %s sem atacar o chefe: sem saque.",
                 duracao::por_extenso(RegrasChefes::pausa_ms()));
}

}  // namespace

ChefeCliente::ChefeCliente(Jogo& jogo) : jogo_(jogo) { nome = "Chefe"; }
// Stands here because the header only declares the bar and the blows, and their full types are
// known in this file.
ChefeCliente::~ChefeCliente() = default;

void ChefeCliente::ao_entrar() {
    // The filter lets the three handlers use c_ without asking: a message about another boss, or
    // with none here, never reaches them.
    const auto ouvir = [this](const char* tipo, void (ChefeCliente::*f)(const Valor&)) {
        rede().aviso(tipo).ligar(vida(), [this, f](const Valor& d) {
            if (dele(d)) (this->*f)(d);
        });
    };
    ouvir("chefe:pos", &ChefeCliente::seguir);
    ouvir("chefe:vida", &ChefeCliente::vida_dele);
    ouvir("chefe:acao", &ChefeCliente::agir);
    // Not filtered, because a hero who is elsewhere by now must hear of it too.
    rede().aviso("chefe:morte").ligar(vida(), [this](const Valor& d) { caiu(d); });
    jogo_.cena_mudou.ligar(vida(), [this] {
        if (jogo_.cena().tipo != Cena::Tipo::Masmorra) sumir();
    });
}

bool ChefeCliente::dele(const Valor& d) const { return c_ && d["chefe"].vista() == c_->id; }
bool ChefeCliente::lutando() const { return c_ && c_->lutando; }

// --- it is there ---

void ChefeCliente::chamar(const std::string& id, Vec2 ponto, const Ret& arena) {
    const Valor todos = dados().obter("bosses"), def = todos["chefes"][id];
    if (!def.eh_dic()) return;
    // Comes after the check of the record, so an unknown id leaves the present boss alone, while a
    // known one starts afresh even if it is the same.
    sumir();
    c_ = std::make_unique<Chefe>(Chefe{jogo_, id, def, todos["geral"], arena});
    c_->onde = ponto;
    // Puts the boss's record into the field names that monsters use, so it can be made and fought
    // like one of them.
    const Valor t = dic({{"name", def["nome"]},
                         {"titulo", def["titulo"]},
                         {"cor", def["cor"]},
                         {"level", def["nivel"]},
                         {"hp", def["vida"]},
                         {"atq", def["ataque"]},
                         {"def", def["defesa"]},
                         {"xp", def["xp"]},
                         {"eva", 0.03},
                         {"category", "chefe"},
                         {"familia", "CHEFE"}});
    c_->m = jogo_.monstros->criar(t, ponto, false, def["sprite"].vista());
    c_->m->boss = true;
    jogo_.monstros->conhecer(c_->m, "ch:" + id, dic({{"ch", id}}));
    visao_em_ = 0;
    Ator& a = *c_->m->a;
    // The full scale is read first, since it need not be 1; the figure then grows from a tenth of
    // it.
    const Vec2 cheia = a.escala;
    a.escala = cheia / 10;
    transicao(a).ate(a.escala, cheia, NASCE_S, curva::volta_sai);
    // Sent last: an answer is dropped by dele unless c_ is already set.
    rede().mandar("chefe:nasceu", dic({{"chefe", id}}));  // who comes late hears how it stands
}

// Ends the fight but keeps the boss and its figure, as desistir needs. The music is stopped before
// lutando is cleared, or the question would already answer no. The phase goes back to 1 so that a
// new fight can announce the second again.
void ChefeCliente::largar() {
    if (golpes_) golpes_->liberar();
    if (barra_) barra_->liberar();
    if (tonto_) tonto_->liberar();
    if (lutando()) som().chefe(false);
    if (c_) c_->lutando = false, c_->fase = 1;
}

// With no boss here it does nothing, so it may be called twice.
void ChefeCliente::sumir() {
    if (!c_) return;
    largar();
    jogo_.monstros->remover(c_->m);
    c_.reset();
}

// --- what the server tells of it ---

void ChefeCliente::seguir(const Valor& d) {
    // A message without this field counts as alive. After sumir c_ is null, so nothing below may
    // run.
    if (!d["vivo"].logico(true)) {
        sumir();
        return jogo_.masmorras->chefe_fim(false);
    }
    c_->onde = ponto_de(d);
    // Only the goal moves; the figure glides there.
    c_->m->alvo_pos = c_->onde;
    c_->tonto = JS::v(d["stun"]);
    // Each message renews the stun for 400 ms, so it runs out by itself soon after they stop
    // telling of it.
    if (c_->tonto) c_->m->estados.por(Estado::Atordoamento, TONTO_MS);
    // Without a target in the message the last one stays.
    if (JS::v(d["alvo"])) c_->alvo = d["alvo"].texto();
    if (JS::v(d["lan"])) {
        c_->prepara = d["lan"].texto();
        // Holds the name for 300 ms past the latest message, and never shortens an end that lies
        // later.
        c_->prepara_ate = std::max(c_->prepara_ate, JS::agora() + 300);
    }
    const bool acordado = JS::v(d["agg"]);
    // Returns at once, so a phase in the same message is not announced for a fight that is over.
    if (c_->lutando && !acordado) return desistir();
    if (!c_->lutando && acordado) acordar(d);
    // Comes after waking: who arrives late, with phase 2 in his first message, gets the fight and
    // the phase together. The next message compares 2 with 2 and stays quiet.
    if (d["fase"].inteiro(1) > c_->fase) segunda_fase();
}

void ChefeCliente::acordar(const Valor& d) {
    c_->lutando = true;
    // From here on deeds are played; agir drops those that come before.
    golpes_ = criar<GolpesDoChefe>(*c_);
    som().chefe(true);
    som().efeito("SFX_CHEFE_ALERTA");
    c_->tremer(0.2, 3);
    const bool eu = d["alvo"].vista() == jogo_.jid;
    jogo_.dizer(frase("♛ %s, %s, %s!", c_->def["nome"], c_->def["titulo"], eu ? "notou você" : "acordou"));
}

void ChefeCliente::segunda_fase() {
    const std::string texto = c_->def["fase2"]["texto"].texto();
    c_->fase = 2;
    c_->m->a->tocar("hurt", true);
    c_->tremer(0.3, 6);
    c_->escrever(c_->cabeca() - Vec2(0, 30), "FASE 2!", "#ff6b5a");
    jogo_.dizer("⚠ FASE 2! " + texto);
    c_->avisar("FASE 2 — " + texto, 2200);
}

void ChefeCliente::desistir() {
    largar();
    // Both the life shown and the server's are filled, and the figure is set on its place without
    // gliding.
    c_->m->hp = c_->m->hp_srv = c_->m->max_hp;
    c_->m->pos = c_->onde;
    jogo_.dizer(frase("%s voltou ao seu lugar e recuperou as forças.", c_->def["nome"]));
}

void ChefeCliente::vida_dele(const Valor& d) {
    Mob& m = *c_->m;
    if (const double nivel = d["nivel"].real(); nivel > 0 && nivel != c_->def["nivel"].real()) {
        // Cloned first, as the record comes from the shared table. Writing the new level into it
        // also makes the test fail next time, or every message would scale the monster again.
        c_->def = c_->def.clonar(), c_->def.por("nivel", nivel);  // a quest asks for another than it has elsewhere
        m.t = RegrasCombate::escalar_para(m.t, nivel);
    }
    m.max_hp = d["max"].real(1);
    m.hp_srv = d["hp"].real();
    // While a death is awaited the life shown is left alone, and only the server's number is
    // noted.
    if (m.aguardando_morte <= 0) m.hp = m.hp_srv;
}

void ChefeCliente::agir(const Valor& d) {
    if (!golpes_ || c_->m->caido()) return;
    c_->onde = {d["bx"].real(), d["by"].real()};
    c_->m->alvo_pos = c_->onde;
    // The point told is the body's centre; taking CENTRO away gives the feet, which mira answers
    // with. All this must be set before usar, since the blows read it from *c_.
    c_->alvo = d["alvo"].texto(), c_->alvo_onde = Vec2(d["ax"].real(), d["ay"].real()) - Jogador::CENTRO;
    golpes_->usar(d);
}

// --- it has fallen ---

// Whoever fell before it did hears in the village what his part in the fight has brought him.
void ChefeCliente::caiu(const Valor& d) {
    // Read from the table and not from c_, which may be null or another boss.
    const Valor id = d["chefe"], def = dados().obter("bosses")["chefes"][id.vista()], motivo = d["motivo"];
    // Asked before desabar, which empties c_.
    const bool aqui = dele(d), saque = !JS::v(d["semSaque"]);
    std::vector<std::string> coisas = nomes_do_saque(d);
    if (aqui)
        desabar(d);
    else if (saque)
        coisas.push_back(frase("%s ouro, %s XP", fmt(d["bronze"].real()), fmt(d["xp"].real())));
    if (saque) {
        jogo_.evento("chefe", dic({{"alvo", id}, {"nome", def["nome"]}, {"missao", d["missao"]}}));
    } else if (JS::v(motivo)) {
        jogo_.dizer(sem_saque(motivo.vista()));
    }
    jogo_.dizer(frase("♛ Caiu: %s, %s!", def["nome"], def["titulo"]) +
                (coisas.empty() ? "" : " Saque: " + texto::juntos(coisas) + "."));
    // What rises out of it has the middle of the screen first.
    depois(aqui && !coisas.empty() ? TITULO_S : 0, [this, tres = texto::juntos(coisas, " · ", 3)] {
        // The HUD is looked up only when the delay is over, as it may have changed or gone
        // meanwhile. The wait is 5.2 s if the boss fell here and left something, otherwise none.
        if (Hud* hud = jogo_.hud()) hud->toast_mostrar("Chefe derrotado!", tres);
    });
    if (aqui) jogo_.masmorras->chefe_fim();
}

void ChefeCliente::desabar(const Valor& d) {
    // With c_ emptied, later messages about this boss are dropped and the frame loop rests, while
    // the local keeps it alive until the blows are released and the spoils placed. largar would
    // not do here: it asks c_ whether the music plays.
    const std::unique_ptr<Chefe> c = std::move(c_);
    if (golpes_) golpes_->liberar();
    if (barra_) barra_->liberar();
    if (tonto_) tonto_->liberar();
    som().chefe(false);
    som().efeito("SFX_VITORIA_CHEFE");
    c->tremer(0.4, 8);
    jogo_.monstros->matar(c->m);
    // The body stays for 2.5 s.
    jogo_.monstros->remover(c->m, CORPO_S);
    saque_ = mostrar_queda(jogo_, c->m->pos, c->m->altura(), d);
}

// Outside a fight there are no minions to ask, and the answer is false.
bool ChefeCliente::morte_especial(const Alvo& m) { return golpes_ && golpes_->lacaios.caiu(m); }

// --- lucid eyes ---

bool ChefeCliente::visao_lucida() {
    if (!golpes_ || !JS::v(c_->def["visaoLucida"])) return false;
    const Valor& v = c_->geral["visaoLucida"];
    const double agora = JS::agora();
    if (agora < visao_em_) return jogo_.dizer("Visão Lúcida recarregando…"), true;
    visao_em_ = agora + v["recarga"].real(RECARGA_MS);
    golpes_->lacaios.revelar(v["dura"].real(REVELA_MS));
    jogo_.dizer(golpes_->lacaios.copias() ? "Visão Lúcida: ✔ é a verdadeira, ✖ são ilusões."
                                          : "Visão Lúcida: nenhuma ilusão agora.");
    return true;
}

// --- every frame ---

void ChefeCliente::ao_quadro(double) {
    if (!lutando()) return;
    mostrar_barra();
    // It is so large that who stands behind it would not find himself.
    const Vec2 atras = c_->m->pos - c_->heroi();
    // Both points are feet. With the boss at y 400 and 120 high, a hero at y 330 is 70 behind it
    // and hidden, if he is less than 50 px to the side.
    if (atras.y > 0 && atras.y < c_->m->altura() && std::abs(atras.x) < LARGO_PX)
        jogo_.jogador->encoberto = 1;
    // Made once for each stun: the effect runs for as long as enquanto holds.
    if (c_->tonto && !tonto_)
        tonto_ = c_->fx("tonto", c_->cabeca(),
                        {.enquanto = [this] { return lutando() && c_->tonto; },
                         .segue = [this]() -> std::optional<Vec2> {
                             // The effect can outlast c_, so it asks anew every time.
                             return c_ ? std::optional(c_->m->cabeca() - Vec2(0, 6)) : std::nullopt;
                         },
                         .camada = CamadaDeFx::FRENTE,
                         .escala = 1.6 * Fx::PIXEL});
}

void ChefeCliente::mostrar_barra() {
    // Made here and not on waking, because the HUD may not be there yet; it is tried again every
    // frame.
    if (!barra_ && jogo_.hud()) {
        barra_ = jogo_.hud()->pendurar<BarraDoChefe>(Canto::Topo, 1, c_->def);
        barra_->quer_ver.ligar(No::vida(), [this] { visao_lucida(); });
    }
    if (!barra_) return;
    const double agora = JS::agora();
    // Life is rounded and kept from falling below 0. A recharge with 3400 ms left is given as 3.4
    // s, and -1 hides the vision's label.
    barra_->mostrar(
        {.vida = std::max(0.0, JS::round(c_->m->hp)),
         .maximo = c_->m->max_hp,
         .fase = c_->fase,
         .atordoado = c_->tonto,
         .lancando = agora < c_->prepara_ate ? c_->prepara : "",
         .visao_s = JS::v(c_->def["visaoLucida"]) ? std::max(0.0, visao_em_ - agora) / 1000 : -1});
    // On a phone that stands the party lies below it.
    const Hud& hud = *jogo_.hud();
    const Controle* ultimo = &*barra_;
    if (hud.cantos->so_a_luta() && hud.social->mostrado()) ultimo = hud.social;
    // From the stage's units to pixels of the screen: a lower edge at 90 with a scale of 2 gives
    // 180.
    c_->barra = ultimo->para_global({0, ultimo->tamanho().y}).y * palco().escala();
}
