/*
 * Keeps the hero's life and mana on his own screen in step with the server's. Other code changes
 * them freely; `medir` finds the difference since its last look and adds it up, and `relatar`
 * sends the sums under a number. When the server's word comes, `acertar` adds to it whatever the
 * server cannot have counted yet. Changes that it knows of, or hears of in another way, are booked
 * in `ign` and `ignM`, so that `medir` leaves them out. Hits run through `ferir`; a fall goes from
 * `morrer` over `acordar` to `levantar`.
 */
#include "cliente/jogo/vida/vida_cliente.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/chao/chao_cliente.h"
#include "cliente/jogo/classes/ultimates.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/combate/na_luta.h"
#include "cliente/jogo/eventos/eventos_cliente.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/oficios/regras_pacotes.h"
#include "comum/texto.h"
#include "motor/palco/transicao.h"

namespace {

// `PROTEGE_MS` is used only when the game data gives no time. `PEDINDO_MS` is how long one request
// to rise keeps off word of his death.
constexpr double RELATAR_MS = 250, PROTEGE_MS = 5000, PEDINDO_MS = 4000, MANA_MS = 900;
constexpr double ACORDA_S = 2.5, TENTAR_S = 0.8;
constexpr int TENTATIVAS = 8, VOLTAS = 6;
constexpr double CLARAO = 1.7;  // dark clothes would only turn black
constexpr const char* ALGUEM = "um inimigo";

// Holds `golpes`, the hits still to be reported, and `ign` and `ignM`, the part of the next
// difference that `medir` must not count.
Valor vs() { return estado().vs; }
void somar(const Valor& d, const char* k, double n) { d.por(k, d[k].real() + n); }

// Of a fall that his own game told, the server knows nobody to name.
std::string por_quem(const Valor& por) { return por.vista() == "aparelho" ? ALGUEM : por.texto(ALGUEM); }

}  // namespace

VidaCliente::VidaCliente(Jogo& jogo) : jogo_(jogo) { nome = "Vida"; }

void VidaCliente::ao_entrar() {
    // What another hero had not told yet, before this one came.
    vs().por("golpes", lista());
    for (const char* k : {"ign", "ignM"}) vs().por(k, 0.0);
    rede().aviso("jog:vida").ligar(vida(), [this](const Valor& d) { vida_do_servidor(d); });
    rede().aviso("jog:golpe").ligar(vida(), [this](const Valor& d) { golpe(d); });
    // While he is getting up, such a word is about the fall that he is just leaving.
    rede().aviso("jog:morte").ligar(vida(), [this](const Valor& d) {
        if (!morto && JS::agora() > renascendo_ate_) morrer(por_quem(d["por"]));
    });
    rede().aviso("hab:recusa").ligar(vida(), [this](const Valor& d) { recusa(d); });
}

// `acima` keeps the texts of one hit apart: "Aparou" at 28 stands over the damage at 0.
void VidaCliente::texto(double acima, std::string_view t, Cor cor) const {
    const Ator* a = jogo_.jogador->ator;
    const double alto = a && a->altura() > 0 ? a->altura() : 40;
    TextoFlutuante::mostrar(*jogo_.cena().nomes, jogo_.jogador->posicao - Vec2(0, alto + acima), t, cor);
}

bool VidaCliente::levantando() const { return JS::agora() < renascendo_ate_; }

// Counts from the later of the last hit he took and the last he gave. Hurt at 10000 and striking
// at 12000, he is at peace for 3000 ms from 15000 on.
bool VidaCliente::em_paz(double ms) const {
    return JS::agora() - std::max(ultimo_dano, jogo_.combate->ultimo_golpe) >= ms;
}

// --- a hit ---

void VidaCliente::ferir(const Ferida& f) {
    const Valor& ch = estado().character;
    const double agora = JS::agora();
    // Leaves before `tirou_` is set, so `golpe` reports such a hit with a final damage of 0.
    if (morto || JS::v(ch["settingsDev"]["invencivel"]) || agora < protegido_ate_) return;
    // Stands before the dodge, so a hit that he dodged also ends his peace.
    ultimo_dano = agora;
    if (f.esquivou) {
        texto(0, "Esquivou", "#cfe8ff");
        for (NaLuta* quem : jogo_.na_luta) quem->ao_esquivar(f);
        return;
    }
    for (NaLuta* quem : jogo_.na_luta) quem->antes_do_golpe(f);
    double dano = std::max(1.0, JS::round(f.dano));
    if (f.aparou) texto(28, "Aparou", "#d9e6ff");
    if (f.bloqueou) {
        texto(14, "Bloqueou", "#ffe9a8");
        for (NaLuta* quem : jogo_.na_luta) quem->ao_bloquear();
    }
    if (!f.dot)
        for (NaLuta* quem : jogo_.na_luta) quem->ao_apanhar();
    atacante = f.de;

    // Immunity is asked for here because true damage passes by both `reduzir` and the shield.
    if (f.verdadeiro && jogo_.ultimates && jogo_.ultimates->imune()) return;
    if (!f.verdadeiro) {
        // Each one gets what the one before has left. At 0 the hit ends here, and neither shield
        // nor life is touched.
        for (NaLuta* quem : jogo_.na_luta) {
            dano = quem->reduzir(dano, f);
            if (dano <= 0) return mudou.emitir();
        }
        jogo_.interromper_coleta("dano");
        // A hit of 50 on a shield of 30 leaves 20 for his life, and 30 goes into `absorvido_` for
        // the report.
        const double escudo = std::min(dano, JS::round(ch["shield"].real()));
        if (escudo > 0) {
            ch.por("shield", ch["shield"].real() - escudo);
            dano -= escudo, absorvido_ += escudo;
            texto(14, "-" + texto_de_numero(escudo) + " escudo", "#cdd8ff");
            for (NaLuta* quem : jogo_.na_luta) quem->ao_absorver(escudo);
            if (dano <= 0) return mudou.emitir();
        }
    }
    dano = JS::round(dano);
    // A hit with an id is reported by itself, so `medir` must not add it to `dano_` as well. With
    // 40 life and a hit of 60, `ign` falls by 40, which is what his life really loses, while
    // `tirou_` is 60.
    if (!f.id.empty()) somar(vs(), "ign", -std::min(ch["hp"].real(), dano)), tirou_ = dano;
    ch.por("hp", std::max(0.0, ch["hp"].real() - dano));
    som().efeito("player_hurt");
    // The last chance to lift his life above 0, as `salvar` does; that is why it is looked at
    // again below.
    if (ch["hp"].real() <= 0)
        for (NaLuta* quem : jogo_.na_luta) quem->antes_de_morrer();
    texto(0, "-" + texto_de_numero(dano), "#ff6b5a");
    mudou.emitir();
    if (ch["hp"].real() <= 0)
        return morrer(!f.nome.empty() ? f.nome : f.de.existe() ? f.de->t["name"].texto(ALGUEM) : ALGUEM);
    for (NaLuta* quem : jogo_.na_luta) quem->depois_do_golpe();
    doer();
}

// He flinches, or, while he strikes or walks, only turns red.
void VidaCliente::doer() {
    Ator* a = jogo_.jogador->ator;
    if (!a) return;
    const Valor v = dados().obter("game")["combat"]["danoVisual"];
    const double agora = JS::agora();
    // A speed above 5 counts as walking. The "hurt" animation would cut off what he is doing.
    const bool ocupado = a->tocando("attack") || jogo_.jogador->velocity.comprimento() > 5;
    if (!ocupado && agora - doeu_em_ >= v["intervaloMs"].real(1500)) {
        doeu_em_ = agora;
        return a->tocar("hurt", true);
    }
    if (!a->sprite()) return;
    a->sprite()->cor = Cor::rgb(v["cor"].inteiro(0xff7a7a)).vezes(CLARAO);
    // The sprite is asked for again at the end, as it may be gone by then.
    transicao(*a).espera(v["piscaMs"].real(120) / 1000).chamar([a] {
        if (a->sprite()) a->sprite()->cor = BRANCO;
    });
}

void VidaCliente::golpe(const Valor& d) {
    const Valor& ch = estado().character;
    if (morto || ch.vazio()) return;
    // `ferir` has several early ways out; without this the report would carry the numbers of the
    // hit before.
    absorvido_ = tirou_ = 0;
    Ferida f;
    f.dano = d["dano"].real();
    f.esquivou = JS::v(d["esquivou"]), f.bloqueou = JS::v(d["bloqueou"]), f.aparou = JS::v(d["aparou"]);
    f.verdadeiro = JS::v(d["verdadeiro"]);
    f.de = jogo_.monstros->do_id(d["de"].vista());
    f.nome = d["nome"].texto();
    f.id = d["id"].texto();
    ferir(f);
    // Without an id nothing is reported singly: the loss reaches the server in the sum that
    // `medir` makes.
    if (f.id.empty()) return;
    const Valor relato = dic({{"id", f.id}, {"final", tirou_}});
    if (absorvido_ > 0) relato.por("e", absorvido_);
    vs()["golpes"].juntar(relato);
}

// --- heals and prices ---

double VidaCliente::curar(double quanto, bool quieto) {
    // The test `!(quanto > 0)` turns away NaN too. The gain is not booked in `ign`, so `medir`
    // counts it and adds `curaRecebida`.
    const Valor& ch = estado().character;
    if (morto || !(quanto > 0)) return 0;
    const double cheia = estado().stats()["maxHp"].real(100), antes = ch["hp"].real();
    // Life above the maximum is not cut down. With 100 as full, 90 and a heal of 30 give 100 and a
    // gain of 10; 120 stays 120.
    const double depois = std::min(std::max(antes, cheia), antes + quanto);
    ch.por("hp", depois);
    const double ganho = depois - antes;
    if (ganho >= 1 && !quieto) mostrar_cura(ganho);
    if (ganho > 0) mudou.emitir();
    return ganho;
}

void VidaCliente::mostrar_cura(double quanto) const {
    texto(10, "+" + texto_de_numero(JS::round(quanto)), "#7dff9a");
}

void VidaCliente::gastar_vida(double quanto, double piso) {
    const Valor& ch = estado().character;
    // Does not go below `piso`, nor lift him to it: with a floor of 20, paying 40 takes 50 to 20,
    // while 15 stays 15.
    const double antes = ch["hp"].real(), depois = std::max(std::min(antes, piso), antes - quanto);
    ch.por("hp", depois);
    mudou.emitir();
}

double VidaCliente::pagar(double mana) {
    // Earlier changes are counted first, since `do_servidor` books this price as known.
    medir();
    if (mana_ganha_ >= 1) relatar();  // it may be this very mana that he pays with
    const Valor& ch = estado().character;
    do_servidor(ch["hp"].real(), std::max(0.0, ch["mana"].real() - mana));
    // The price waits in `a_caminho_` until the server's word reaches this number. Until then
    // `acertar` takes it off, or the mana would jump back.
    return numerar(0, -mana);
}

void VidaCliente::salvar(std::string_view licenca, double vida) {
    const Valor& ch = estado().character;
    // Works only between the blow that took his life to 0 and `morrer`; after that it is too late.
    if (morto || ch["hp"].real() > 0) return;
    const double hp = std::max(1.0, JS::round(vida));
    ch.por("hp", hp);
    somar(vs(), "ign", hp);  // the server gives it him for that licence
    salvo_por_.emplace_back(licenca);
}

void VidaCliente::do_servidor(double hp, double mana) {
    const Valor& ch = estado().character;
    // Booked before the values are written, as it needs the old ones. From 70 to 85 life `ign`
    // grows by 15, and `medir` then finds 0.
    somar(vs(), "ign", hp - ch["hp"].real());
    somar(vs(), "ignM", mana - ch["mana"].real());
    ch.por("hp", hp), ch.por("mana", mana);
    mudou.emitir();
}

// --- the server's word ---

double VidaCliente::numerar(double hp, double mana) {
    // Numbers only rise. An entry stays until the server names this number or a later one.
    a_caminho_.push_back({++ditos_, hp, mana});
    return ditos_;
}

void VidaCliente::vida_do_servidor(const Valor& d) {
    const Valor& ch = estado().character;
    if (ch.vazio()) return;
    // What changed since the last frame must be in the sums before `acertar` uses them, or it
    // would be lost.
    medir();
    // The server's values already hold these; kept, they would be added twice.
    std::erase_if(a_caminho_, [&](const Dito& um) { return um.n <= d["n"].real(); });
    const double agora = JS::agora();
    const bool diz_morto = JS::v(d["morto"]) || d["hp"].real() <= 0;
    // It may not have heard yet that he is up again.
    if (!morto && diz_morto && (agora < renascendo_ate_ || agora < protegido_ate_)) return;
    if (!morto && !diz_morto) acertar({d["hp"].real(), d["mana"].real()});
    // `md` feeds only the text, gathered so that many small gains show as one number.
    if (const double md = d["md"].real(); md > 0 && !diz_morto) {
        mana_do_dano_ += md;
        if (agora - mostrou_mana_em_ >= MANA_MS) {
            mostrou_mana_em_ = agora;
            texto(4, "+" + texto_de_numero(std::exchange(mana_do_dano_, 0)) + " mana", "#6cb4ff");
        }
    }
    if (diz_morto && !morto) morrer(ALGUEM);
}

void VidaCliente::acertar(const Medida& diz) {
    const Valor& ch = estado().character;
    const Medida era{ch["hp"].real(), ch["mana"].real()};
    // Changes not sent yet, then hits not reported, then reports on their way. The server says
    // 100; with 10 healed, a hit of 25 waiting and -15 on its way he has 70.
    Medida e{diz.hp + cura_ - dano_, diz.mana + mana_ganha_ - mana_gasta_};
    for (const Valor& golpe : vs()["golpes"].elementos()) e.hp -= golpe["final"].real();
    for (const Dito& um : a_caminho_) e.hp += um.hp, e.mana += um.mana;
    // Heals on their way may meet a life that is full by now; and as long as he stands, he lives.
    e.hp = std::clamp(e.hp, 1.0, std::max({1.0, diz.hp, era.hp}));
    e.mana = std::clamp(e.mana, 0.0, std::max({0.0, diz.mana, era.mana}));
    // No change, no signal to the listeners.
    if (e.hp == era.hp && e.mana == era.mana) return;
    do_servidor(e.hp, e.mana);
}

// The mana that he did not pay after all comes back with the server's next word.
void VidaCliente::recusa(const Valor& d) {
    const Valor& ch = estado().character;
    if (ch.vazio()) return;
    const Valor sk = RegrasHab::skill(ch, d["id"].vista());
    jogo_.negar(JS::ou(sk["name"], "Habilidade") + ": " + JS::ou(d["motivo"], "não deu") + ".");
}

// --- every frame: what has changed? ---

void VidaCliente::ao_quadro(double) {
    medir();
    // The second test is for a clock that was set back; else no report would go out until it had
    // caught up.
    if (JS::agora() - relatado_em_ >= RELATAR_MS || JS::agora() < relatado_em_) relatar();
}

void VidaCliente::medir() {
    const Valor& ch = estado().character;
    if (ch.vazio()) return;
    const Medida agora{ch["hp"].real(), ch["mana"].real()};
    // The first look has nothing to compare with. A hero who comes in with no life falls at once.
    if (!antes_) {
        antes_ = agora;
        if (agora.hp <= 0) morrer(por_quem(ch["mortoPor"]));
        return;
    }
    // From 100 to 60 with -30 in `ign` leaves -10, which goes to `dano_`.
    double vida = agora.hp - antes_->hp - vs()["ign"].real();
    const double mana = agora.mana - antes_->mana - vs()["ignM"].real();
    vs().por("ign", 0.0), vs().por("ignM", 0.0);
    antes_ = agora;
    if (vida > 0 && !morto) {
        const Valor st = estado().stats();
        // A heal of 20 with 0.25 gets 5 more. Only heals that are not booked in `ign` come here.
        const double extra = JS::round(vida * st["curaRecebida"].real());
        if (extra != 0) {
            const double depois =
                std::clamp(agora.hp + extra, 1.0, std::max(agora.hp, st["maxHp"].real(100)));
            vida += depois - agora.hp;
            ch.por("hp", depois);
            // Without this the extra would be found again next time, as a new heal.
            antes_->hp = depois;
            mudou.emitir();
        }
    }
    (vida < 0 ? dano_ : cura_) += std::abs(vida);
    (mana < 0 ? mana_gasta_ : mana_ganha_) += std::abs(mana);
}

void VidaCliente::relatar() {
    const Valor golpes = vs()["golpes"];
    // Less than 1 of everything is kept and grows until it is worth a report.
    const bool ha =
        !golpes.vazio() || !salvo_por_.empty() || std::max({dano_, cura_, mana_gasta_, mana_ganha_}) >= 1;
    if (!ha) return;
    relatado_em_ = JS::agora();
    if (cura_ >= 1) jogo_.monstros->relatar_golpes();  // some of them healed him
    const Valor g = lista(), resto = lista(), s = lista();
    double vida = cura_ - dano_;
    for (const Valor& x : golpes.elementos()) {
        // Hits over the limit wait for the next report. They are left out of `vida` too, because
        // `acertar` takes them from `golpes` as long as they wait there.
        const bool vai = static_cast<int64_t>(g.tamanho()) < RegrasCombate::GOLPES_POR_RELATO;
        (vai ? g : resto).juntar(x);
        if (vai) vida -= x["final"].real();
    }
    for (const std::string& licenca : std::exchange(salvo_por_, {})) s.juntar(licenca);
    vs().por("golpes", resto);
    // `n` must stay first: the entries are evaluated in order, and those below set the sums to 0.
    const Valor d = dic({{"n", numerar(vida, mana_ganha_ - mana_gasta_)},
                         {"g", g},
                         {"d", JS::round(std::exchange(dano_, 0))},
                         {"c", JS::round(std::exchange(cura_, 0))},
                         {"gm", JS::round(std::exchange(mana_gasta_, 0))},
                         {"cm", JS::round(std::exchange(mana_ganha_, 0))}});
    if (!s.vazio()) d.por("s", s);
    rede().mandar("jog:vida", d);
}

// --- death and waking ---

void VidaCliente::tirar_ruins() {
    const Valor &ch = estado().character, tabela = dados().obter("game")["buffsTalento"];
    const Valor ficam = lista();
    // Keeps each buff that the table does not call negative, also one that it does not know.
    for (const Valor& b : ch["buffs"].elementos())
        if (!JS::v(tabela[b["talentBuff"].vista()]["negativo"])) ficam.juntar(b);
    ch.por("buffs", ficam);
    for (const char* k : {"slowUntil", "rootUntil", "atordAte"}) ch.por(k, 0.0);
}

void VidaCliente::morrer(const std::string& causa) {
    if (morto) return;
    const Valor& ch = estado().character;
    morto = true;
    // The life that he still had is booked, so the fall is not reported as damage.
    somar(vs(), "ign", -ch["hp"].real());
    ch.por("hp", 0.0);
    const bool na_arena = jogo_.eventos->no_campo();
    if (!na_arena)
        iniciar(
            [](Jogo& j) -> Tarefa<void> { co_await j.chao->soltar_carregado(j.jogador->posicao); }(jogo_));
    tirar_ruins();
    jogo_.combate->limpar_alvo();
    // Holds him in place until `levantar` lets go of `caido_`.
    caido_ = jogo_.jogador->prender({.por = "morte"});
    if (jogo_.jogador->ator) jogo_.jogador->ator->tocar("death", true);
    jogo_.interromper_coleta("dano");
    jogo_.habilidades->largar_mira();
    jogo_.evento("morrer", dic({{"por", causa}}));
    // `eu` is a parameter and not a capture: the lambda is gone when the task goes on after its
    // first wait.
    iniciar([](VidaCliente& eu) -> Tarefa<void> {
        // `golpe` adds the deadly hit to the list only after `ferir` has returned, so the report
        // has to wait a frame.
        co_await proximo_quadro();
        eu.relatar();  // the server hears of the blow before it hears that he fell
        const Valor r = co_await rede().pedir("jogador:morri");
        Jogo& j = eu.jogo_;
        if (JS::v(r["julgamento"])) j.dizer("Você estava marcado: vai a julgamento.");
        if (JS::v(r["pk"]))
            j.dizer(
                "Foi crime: o seu sangue fica meia hora onde você caiu, e quem passar por lá pode denunciar.");
    }(*this));
    const bool com_artigo = causa.starts_with("O ") || causa.starts_with("A ");
    const std::string por = com_artigo ? texto::com_artigo("por", causa) : "por " + causa;
    jogo_.anotar("Você foi derrotado " + por +
                 (na_arena ? ". Já, já você volta para a luta." : ". Já, já você acorda numa vila."));
    // A phone's chat is folded: he must see why he will stand somewhere else.
    if (Hud* hud = jogo_.hud()) hud->toast_mostrar("Você foi derrotado", por);
    depois(ACORDA_S, [this] { renascer(); });
}

void VidaCliente::renascer() { iniciar(acordar()); }

Tarefa<void> VidaCliente::acordar() {
    // He looks again every 2.5 s until he is up or off the field.
    if (morto && jogo_.eventos->no_campo()) {  // there the server says when, and where
        depois(ACORDA_S, [this] { renascer(); });
        co_return;
    }
    if (morto) co_await jogo_.soltar_heroi();  // else what carries him would pull him back
    // He may have been raised while this waited.
    if (!morto) co_return;
    // Set before he stands, so that a late word of his death does not fell him again. He rises at
    // once, without waiting for the answer.
    renascendo_ate_ = JS::agora() + PEDINDO_MS;
    iniciar(pedir_renascer());
    levantar();
    jogo_.levar_heroi(ponto_renascer());
}

void VidaCliente::levantar() {
    if (!morto) return;
    const Valor st = estado().stats();
    // Full life and mana are booked as known, or `medir` would report them as a huge heal.
    do_servidor(st["maxHp"].real(100), st["maxMana"].real(50));
    protegido_ate_ =
        JS::agora() + dados().obter("game")["vidaServidor"]["protecaoRenascerMs"].real(PROTEGE_MS);
    morto = false;
    tirar_ruins();
    caido_.reset();
    if (jogo_.jogador->ator) jogo_.jogador->ator->tocar("idle", true);
    mudou.emitir();
}

Tarefa<void> VidaCliente::pedir_renascer() {
    // Nine requests at most, 0.8 s apart, each renewing the 4 s. It stops at the first answer
    // without an error, or when the connection is gone.
    for (int i = 0; i <= TENTATIVAS; ++i) {
        const Valor r = co_await rede().pedir("jog:renascer");
        if (!JS::v(r["erro"]) || !rede().conectado()) break;
        renascendo_ate_ = JS::agora() + PEDINDO_MS;
        co_await espera(TENTAR_S);
    }
    // From here on `levantando` is false.
    renascendo_ate_ = 0;
}

Vec2 VidaCliente::ponto_renascer() const {
    const Vec2 eu = jogo_.no_mundo();
    const Valor perto = RegrasPacotes::vila_para_acordar(estado().character, eu);
    // With no village to go to, he wakes where he lies.
    if (!perto.eh_lista()) return eu;
    const Vec2 vila(perto[0].real() * TILE, perto[1].real() * TILE + 5);
    for (int r = 0; r <= VOLTAS; ++r)
        for (int j = -r; j <= r; ++j)
            for (int i = -r; i <= r; ++i) {
                // Only the rim of each square is tried, as the inside was done before: 1 tile,
                // then 8, then 16, so a near place wins over a far one.
                if (std::max(std::abs(i), std::abs(j)) != r) continue;
                const Vec2 p = vila + Vec2(i, j) * TILE;
                if (!jogo_.mundo->bloqueado(p) && !jogo_.mundo->mapa.agua(p.x, p.y)) return p;
            }
    // Nothing free and dry within six tiles: the village point itself must do.
    return vila;
}
