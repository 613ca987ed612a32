/*
 * Carries a press on the skill bar through to a cast. `usar` checks whether he may, then the
 * record's kind of target decides: cast at once, walk into reach, wait for a tap on a monster, or
 * put an aim on the ground. Walking goes on in `ao_quadro` and the tap arrives in `ao_evento`;
 * both come back to `usar` or cast from there. Nearly all ways end in `lancar`, which checks
 * again, pays, tells the others and offers the Uso to the kits, with HabilidadesGerais last; a
 * skill aimed at one player is played in `em_jogador` instead. Cooldowns are kept as moments of
 * the local clock.
 */
#include "cliente/jogo/habilidades/habilidades_cliente.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/kit.h"
#include "cliente/jogo/classes/tank/tank.h"
#include "cliente/jogo/classes/ultimates.h"
#include "cliente/jogo/habilidades/barra.h"
#include "cliente/jogo/habilidades/gerais.h"
#include "cliente/jogo/habilidades/mira.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/monstros/revide_visto.h"
#include "cliente/jogo/outros/efeitos_outros.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/listas.h"
#include "comum/medidas.h"
#include "comum/regras/combate/ataque_automatico.h"
#include "comum/regras/habilidades/janelas.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/pvp/regras_pvp.h"
#include "motor/palco/palco.h"

namespace {

Valor combate() { return dados().obter("game")["combat"]; }
double metro(const Valor& sk) { return JS::ou(sk["metroPx"], METRO); }

enum class ParaOnde { Proprio, EmUm, EmLugar, EmDirecao };
// Whatever fits none of the cases is cast at once, skills for allies among them. The talent
// "emArea" takes a single target skill out of EmUm, so it no longer needs a chosen monster.
ParaOnde feitio(const Uso& u) {
    const std::string_view alvo = u.sk["targetType"].vista(), forma = u.sk["areaShape"].vista();
    if (alvo == "direcao") return ParaOnde::EmDirecao;
    if ((forma == "circle" || forma == "area") && (alvo == "enemy" || alvo == "area"))
        return ParaOnde::EmLugar;
    const bool um = forma == "single" && (alvo == "enemy" || alvo == "escolher");
    return um && !u.talento("emArea") ? ParaOnde::EmUm : ParaOnde::Proprio;
}
// What only draws or holds monsters does nothing to a player.
bool fere_jogador(const Valor& sk) {
    return RegrasPvp::da_skill(estado().character, sk, estado().stats()) > 0;
}
// It helps whoever stands there: never aimed at a monster.
bool ajuda(const Valor& sk) {
    const Valor quais = combate()["areaSemDano"];
    const auto e = quais.elementos();
    return std::ranges::find(e, sk["id"]) != e.end();
}

}  // namespace

HabilidadesCliente::HabilidadesCliente(Jogo& jogo) : jogo_(jogo) { nome = "Habilidades"; }

void HabilidadesCliente::ao_entrar() {
    gerais_ = &criar<HabilidadesGerais>(jogo_);
    // Elsewhere nothing of it holds any more.
    jogo_.cena_mudou.ligar(vida(), [this] {
        largar_mira();
        escolhendo_ = -1, caminho_.reset();
    });
    // It counts from the server's clock, also after he has come back.
    rede().aviso("hab:recusa").ligar(vida(), [this](const Valor& d) {
        if (const double ms = d["ms"].real(); ms > 0)
            por_recarga(RegrasHab::skill(estado().character, d["id"].vista()), ms);
    });
}

// --- what he has ---

Valor HabilidadesCliente::skill_da_barra(int i) const {
    const Valor& ch = estado().character;
    const Valor todas = RegrasHab::spec(ch)["skills"];
    if (i < 0) return {};
    if (!ch["barSets"].eh_lista()) return todas[i];
    return com_id(todas, ch["barSets"][ch["barSet"].inteiro()][i]);
}

Uso HabilidadesCliente::uso(const Valor& sk, std::optional<Mira> mira) const {
    return {sk, {}, RegrasHab::efeitos(estado().character, sk), mira};
}

// Every blow of a fight asks for several.
Uso HabilidadesCliente::de(std::string_view perfil, std::string_view bloco) const {
    std::string chave(perfil);
    chave.append("/").append(bloco);
    if (const auto ja = lidas_.find(chave); ja != lidas_.end()) return ja->second;
    Uso u;
    for (const Valor& sk : RegrasHab::spec(estado().character)["skills"].elementos())
        if (sk["combatProfile"].vista() == perfil && liberada(sk))
            u = Uso(sk, bloco, RegrasHab::efeitos(estado().character, sk));
    return lidas_.emplace(std::move(chave), std::move(u)).first->second;
}

bool HabilidadesCliente::liberada(const Valor& sk) { return RegrasHab::aberta(estado().character, sk); }

double HabilidadesCliente::custo_mana(const Valor& sk) const {
    return RegrasHab::custo(estado().character, sk, estado().stats());
}

Mira HabilidadesCliente::faixa(const Valor& sk) const {
    Mira m;
    m.onde = jogo_.jogador->centro();
    m.longe = RegrasHab::alcance(ficha(), sk);
    // `meia` is half the width: 2 tiles at a metroPx of 40 give 40 px to each side. The cone comes
    // in degrees and is kept in radians, so 90 becomes about 1.57.
    m.meia = JS::ou(sk["larguraTiles"], 2.0) * metro(sk) / 2;
    m.cone = JS::ou(sk["coneGraus"], 0.0) * PI / 180;
    return m;
}

double HabilidadesCliente::stage_mult(double nivel) { return RegrasHab::estagio(nivel); }

// --- cooldowns ---

double HabilidadesCliente::falta(const Valor& sk) const {
    const auto p = pronta_.find(sk["id"].vista());
    return p == pronta_.end() ? 0 : std::max(0.0, p->second - JS::agora());
}

// Sets the remaining time outright, longer or shorter than before, and shows it on the bar. A null
// skill is passed over, so callers may hand in the result of a lookup.
void HabilidadesCliente::por_recarga(const Valor& sk, double ms) {
    if (sk.nulo()) return;
    pronta_[sk["id"].texto()] = JS::agora() + ms;
    if (Hud* hud = jogo_.hud(); hud && hud->acoes) hud->acoes->recarga(sk["id"].texto(), ms);
}

void HabilidadesCliente::adiantar(const Valor& sk, double ms) {
    const double f = falta(sk);
    if (f <= 0) return;
    // What still lacks until RECARGA_MENOR_MS has passed since the last use. 8000 ms shortened by
    // 3000 leave 5000, or this rest if it is longer, but never more than the 8000 there were.
    const double cedo = usada_[sk["id"].texto()] + RegrasHab::RECARGA_MENOR_MS - JS::agora();
    por_recarga(sk, std::max({0.0, f - ms, std::min(f, cedo)}));
}

// --- a press ---

bool HabilidadesCliente::pode(const Valor& sk) {
    const Valor& ch = estado().character;
    if (!liberada(sk) || jogo_.vida->morto || jogo_.vida->levantando() ||
        ch["atordAte"].real() > JS::agora() || falta(sk) > 0 || !jogo_.veiculos->modo().nulo())
        return false;
    return tem_mana(sk);
}

bool HabilidadesCliente::tem_mana(const Valor& sk) {
    if (estado().character["mana"].real() >= custo_mana(sk)) return true;
    jogo_.negar(frase("Mana insuficiente para %s.", sk["name"]));
    return false;
}

// Besides a press, the end of a walk and a tap on a monster come through here, so all conditions
// are looked at anew each time.
void HabilidadesCliente::usar(int i) {
    const Valor sk = skill_da_barra(i);
    if (sk.nulo()) return;
    // Whoever is in the fight may take the press for himself, even before the level is asked; the
    // first to do so ends it.
    for (NaLuta* quem : jogo_.na_luta)
        if (quem->antes_de_usar(sk)) return;
    if (!liberada(sk))
        return jogo_.negar(frase("%s: libera no nível %s.", sk["name"], JS::ou(sk["unlockLevel"], 1.0)));
    if (!pode(sk)) return;
    // Another slot calls off the wait for a tap. The same slot keeps it, because `em_um` has to
    // recognise the second press.
    if (escolhendo_ != i) escolhendo_ = -1;

    // A chosen ally out of reach is refused here instead of being walked to. If the chosen player
    // isn't in the group, the press goes on.
    if (sk["targetType"].vista() == "ally" && !jogo_.pvp->alvo.empty())
        for (const Aliado& a : jogo_.apoio->grupo())
            if (a.jid == jogo_.pvp->alvo &&
                a.pos.distancia(jogo_.jogador->centro()) > RegrasHab::alcance(ficha(), sk))
                return jogo_.negar(frase("%s: chegue mais perto do aliado selecionado.", sk["name"]));

    switch (feitio(uso(sk))) {
        case ParaOnde::EmDirecao:
            return em_direcao(sk);
        case ParaOnde::EmLugar:
            return em_lugar(i, sk);
        case ParaOnde::EmUm:
            return em_um(i, sk);
        case ParaOnde::Proprio:
            return lancar(sk);
    }
}

// --- whom ---

Alvo HabilidadesCliente::selecionado() const {
    const Alvo& m = jogo_.monstros->selecionado;
    return m && !m->caido() ? m : Alvo();
}

// His chosen monster comes first if it is within reach plus the slack. Otherwise it is the nearest
// one that is neither fallen nor passive and for which `revida` holds.
Alvo HabilidadesCliente::alvo_auto(double alcance) const {
    if (!combate()["habilidadeAlvoAuto"].logico(true)) return {};
    const Vec2 eu = jogo_.jogador->centro();
    const double ate = alcance + AtaqueAutomatico::agora().folga_do_alvo;
    if (const Alvo m = selecionado(); m && m->pos.distancia(eu) <= ate) return m;
    Alvo melhor;
    double longe = ate;
    for (const Alvo& m : jogo_.monstros->mobs) {
        if (!m || m->caido() || m->passivo()) continue;
        const double d = m->pos.distancia(eu);
        // On a tie the first one found stays, while a monster exactly at the limit still counts as
        // long as none was found. `revida` stands last and is asked only for those who would win
        // by distance.
        if (d > longe || (melhor && d == longe) || !revida(jogo_, m)) continue;
        melhor = m, longe = d;
    }
    return melhor;
}

void HabilidadesCliente::selecionar(const Alvo& m) {
    if (jogo_.monstros->selecionado != m) jogo_.combate->tocar_monstro(m, false);
}

void HabilidadesCliente::so_monstros(const Valor& sk) {
    jogo_.negar(frase("%s: só funciona em monstros.", sk["name"]));
}

// Tries in turn the chosen monster, a friend to leap to, a player, and a monster found by itself.
// Only then does it say why the chosen player won't do, or wait for a tap.
void HabilidadesCliente::em_um(int i, const Valor& sk) {
    const double longe = RegrasHab::alcance(ficha(), sk);
    Alvo m = selecionado();
    if (!m) {
        // Some leap to a friend as well: then the skill is given his place.
        if (uso(sk).talento("puloAliado"))
            if (const auto amigo = jogo_.apoio->alvo_aliado(longe))
                return lancar(sk, Mira{.onde = amigo->pos});
        if (em_jogador(i, sk)) return;
        // A second press on the waiting slot calls the wait off: `escolhia` is then true, no
        // monster is looked for, and the next line but one leaves.
        const bool escolhia = std::exchange(escolhendo_, -1) == i;
        if (!escolhia && (m = alvo_auto(longe))) selecionar(m);
        if (!m && escolhia) return;
        if (!m) {
            caminho_.reset();
            const std::string& ele = jogo_.pvp->alvo;
            if (jogo_.pvp->atacavel(ele) && !fere_jogador(sk)) return so_monstros(sk);
            if (jogo_.pvp->atacavel(ele))  // a friend: only who has begun to fight him strikes him
                return jogo_.negar(frase("%s: esse jogador é do seu grupo. Para duelar, toque nele e dê antes "
                                         "um ataque básico.",
                                         sk["name"]));
            if (jogo_.pvp->caido(ele)) return jogo_.negar(frase("%s: o alvo já caiu.", sk["name"]));
            if (!ele.empty())
                return jogo_.negar(
                    frase("%s: esse jogador não pode ser atacado aqui (zona ou PK desligado).", sk["name"]));
            // Reached only with no player chosen; the next tap on a monster is then taken by
            // `ao_evento`.
            escolhendo_ = i;
            return jogo_.negar(frase("%s: toque no monstro.", sk["name"]));
        }
    }
    escolhendo_ = -1;
    if (m->pos.distancia(jogo_.jogador->centro()) <= longe) return lancar(sk);
    // The monster's place is asked for in each frame, so he follows it as it moves, and the walk
    // ends if it is gone. On arrival the press is repeated from the start.
    ir_ate({.para = [m]() -> std::optional<Vec2> { return m ? std::optional(m->pos) : std::nullopt; },
            .alcance = longe,
            .chegou = [this, i] { usar(i); }});
}

// Is it meant for another player? He is reported to the server, and no kit plays it.
bool HabilidadesCliente::em_jogador(int i, const Valor& sk) {
    if (!fere_jogador(sk)) return false;
    const double longe = RegrasHab::alcance(ficha(), sk);
    const std::string jid = jogo_.pvp->alvo_jogador({}, longe);
    if (const auto la = jogo_.pvp->onde(jid)) {
        // Paid without asking `pode`, because `usar` has just asked it in the same call.
        pagar(sk);
        jogo_.fx_outros->enviar("h", {.jid = jid}, sk);
        mostrar_mao(sk);
        gerais_->golpear(*la);
        Fx::da_habilidade(jogo_, sk, {.where = "target", .onde = *la, .tgt = *la});
        jogo_.pvp->hab_pvp(uso(sk));
        return true;
    }
    // Beyond the reach he walks towards the player, whose place is asked for again in each frame.
    if (!jogo_.pvp->na_mira()) return false;
    ir_ate({.para = [this] { return jogo_.pvp->na_mira(); },
            .alcance = longe,
            .chegou = [this, i] { usar(i); }});
    return true;
}

// --- where ---

void HabilidadesCliente::em_lugar(int i, const Valor& sk) {
    // The same press while its aim lies on the ground puts the aim away.
    if (mira_ && mirando_ == sk["id"].vista()) return void(largar_mira());
    largar_mira();
    const Vec2 eu = jogo_.jogador->centro();
    const double longe = RegrasHab::alcance(ficha(), sk), r = RegrasHab::raio(ficha(), sk);
    const bool em_volta = JS::v(sk["miraEmVoce"]), salta = JS::v(sk["teleporte"]), amiga = ajuda(sk);
    if (em_volta && !salta) return no_lugar(sk, {.onde = eu, .raio = r});

    // Helping skills look for no enemy, neither player nor monster. For the others a player in his
    // sights comes before a monster.
    const auto ele = amiga ? std::nullopt : jogo_.pvp->na_mira();
    if (ele && fere_jogador(sk)) return no_lugar(sk, {.onde = *ele, .raio = r});
    Alvo m = amiga || !combate()["areaNoAlvoSelecionado"].logico(true) ? Alvo() : selecionado();
    // A monster is looked for only by skills meant for enemies, and never for a teleport, which
    // would otherwise carry him to it unasked.
    if (!m && !amiga && !salta && sk["targetType"].vista() == "enemy" && (m = alvo_auto(longe)))
        selecionar(m);
    if (m && m->pos.distancia(eu) <= longe) return no_lugar(sk, {.onde = m->pos, .raio = r});
    if (m)
        return ir_ate(
            {.para = [m]() -> std::optional<Vec2> { return m ? std::optional(m->pos) : std::nullopt; },
             .alcance = longe,
             .chegou = [this, i] { usar(i); }});
    // Help goes to himself if he is chosen, then to the chosen friend of his group. With neither
    // it falls where he stands, save for teleports, the "lagrima" profile, or when the setting is
    // off: those go on to the aim.
    if (amiga) {
        if (jogo_.pvp->em_si()) return no_lugar(sk, {.onde = eu, .raio = r});
        for (const Aliado& a : jogo_.apoio->grupo())
            if (a.jid == jogo_.pvp->alvo) return no_lugar(sk, {.onde = a.pos, .raio = r});
        if (!salta && sk["combatProfile"].vista() != "lagrima" && combate()["areaSemDanoNaHora"].logico(true))
            return no_lugar(sk, {.onde = eu, .raio = r});
    }
    if (ele) return so_monstros(sk);
    mirar(sk, {.onde = {}, .raio = r}, [this, sk](const Mira& onde) { no_lugar(sk, onde); });
}

// Only the angle is taken from a target, so there is no walk: a chosen monster beyond the reach
// still gives the direction, and the skill goes its own length.
void HabilidadesCliente::em_direcao(const Valor& sk) {
    if (mira_ && mirando_ == sk["id"].vista()) return void(largar_mira());
    largar_mira();
    Mira m = faixa(sk);
    const auto soltar = [this, sk](const Mira& para) { lancar(sk, para); };
    if (const auto la = jogo_.pvp->na_mira()) {
        m.ang = (*la - m.onde).angulo();
        return soltar(m);
    }
    Alvo alvo = combate()["areaNoAlvoSelecionado"].logico(true) ? selecionado() : Alvo();
    if (!alvo && (alvo = alvo_auto(m.longe))) selecionar(alvo);
    if (!alvo) return mirar(sk, m, soltar);
    m.ang = (alvo->pos - m.onde).angulo();
    soltar(m);
}

void HabilidadesCliente::mirar(const Valor& sk, std::function<void(const Mira&)> soltar) {
    largar_mira();
    const bool direcao = sk["targetType"].vista() == "direcao";
    mirar(sk, direcao ? faixa(sk) : Mira{.onde = {}, .raio = RegrasHab::raio(ficha(), sk)},
          std::move(soltar));
}

// Whoever calls this must have let go of an earlier aim, since `mira_` is simply overwritten. A
// pending walk or choice ends here, so that it can't cast in the midst of aiming.
void HabilidadesCliente::mirar(const Valor& sk, Mira m, std::function<void(const Mira&)> soltar) {
    escolhendo_ = -1, caminho_.reset();
    mirando_ = sk["id"].texto();
    // Over the night: he must see it.
    mira_ =
        jogo_.cena().nomes->criar<MiraNoChao>(jogo_, m, RegrasHab::alcance(ficha(), sk), std::move(soltar));
}

bool HabilidadesCliente::largar_mira() {
    if (!mira_) return false;
    mira_->liberar();
    mira_ = nullptr;
    return true;
}

bool HabilidadesCliente::soltar_mira() {
    if (!mira_) return false;
    mira_->lancar();
    return true;
}

// Aimed beyond his reach, he walks there first.
void HabilidadesCliente::no_lugar(const Valor& sk, const Mira& m) {
    // The place is fixed, so on arrival this runs again with the same aim, finds it within reach
    // and goes on.
    if (m.onde.distancia(jogo_.jogador->centro()) > RegrasHab::alcance(ficha(), sk))
        return ir_ate({.para = [m] { return std::optional(m.onde); },
                       .alcance = RegrasHab::alcance(ficha(), sk),
                       .chegou = [this, sk, m] { no_lugar(sk, m); }});
    // Asked only after the walk, and only in the open world; in other scenes the map of the world
    // says nothing about the ground.
    if (JS::v(sk["teleporte"]) && jogo_.cena().tipo == Cena::Tipo::Mundo &&
        jogo_.mundo->mapa.agua(m.onde.x, m.onde.y))
        return jogo_.negar(frase("%s: não dá pra cair na água.", sk["name"]));
    lancar(sk, m);
}

// --- walking up to it ---

void HabilidadesCliente::ir_ate(Caminho c) {
    // There is one walk at a time: a new one replaces the old, whose `chegou` is then never
    // called.
    escolhendo_ = -1;
    caminho_ = std::move(c);
}

void HabilidadesCliente::andar() {
    if (!caminho_ || jogo_.vida->morto) return;
    Jogador& eu = *jogo_.jogador;
    // Steering by hand beats the walk and drops the skill with a message. A target that is gone
    // ends the walk without one.
    if (eu.manual) {
        caminho_.reset();
        return jogo_.dizer("Habilidade cancelada (você se mexeu).");
    }
    const auto para = caminho_->para();
    if (!para) return caminho_.reset();
    const Vec2 falta = *para - eu.centro();
    if (falta.comprimento() > caminho_->alcance) {
        eu.seguir = falta.normal();
        return;
    }
    eu.seguir = {};
    // Taken out and the walk cleared before the call, because `chegou` may set off a new walk
    // through `ir_ate`. Clearing afterwards would wipe that one, and calling in place would
    // destroy the function while it runs.
    const auto chegou = std::move(caminho_->chegou);
    caminho_.reset();
    chegou();
}

void HabilidadesCliente::ao_quadro(double) {
    lidas_.clear();
    andar();
}

void HabilidadesCliente::ao_evento(Evento& e) {
    // A click that meets no monster isn't consumed, and the wait goes on.
    if (escolhendo_ < 0 || !e.clicou()) return;
    const Alvo m = jogo_.monstros->no_ponto(palco().para_mundo(e.pos));
    if (!m) return;
    e.consumir();
    const int i = std::exchange(escolhendo_, -1);
    // Touched before `usar`, so that the skill finds this monster as the chosen one.
    jogo_.combate->tocar_monstro(m);
    usar(i);
}

// --- the cast ---

void HabilidadesCliente::pagar(const Valor& sk) {
    const Valor& ch = estado().character;
    const double agora = JS::agora();
    // `adiantar` needs the moment of use to keep a talent from shortening the cooldown too far.
    usada_[sk["id"].texto()] = agora;
    por_recarga(sk, RegrasHab::recarga(ch, sk, estado().stats()));
    anunciar(sk);
    // Each cast leaves its windows of damage with the highest blow expected in them: used at 1000
    // with a dura_ms of 5000, one holds until 6000. Those that have run out go first, so the list
    // doesn't grow without end.
    std::erase_if(janelas_, [agora](const Janela& j) { return j.ate <= agora; });
    for (const JanelaDeDano& j : janelas_de_dano(ch, sk)) janelas_.push_back({agora + j.dura_ms, j.max});
}

void HabilidadesCliente::anunciar(const Valor& sk) {
    const double n = jogo_.vida->pagar(custo_mana(sk));
    rede().mandar("hab:usar", dic({{"id", sk["id"]}, {"n", n}}));
}

// The highest of the basic attack, the ultimate and the windows still open: with 120, 0, an open
// 300 and an expired 900 it is 300. The basic value is worked out anew only after VALE_MS, so a
// change of gear may show a little late.
double HabilidadesCliente::maior_golpe() {
    const double agora = JS::agora();
    if (basico_.ate <= agora) {
        const GolpeComum comum = golpe_comum(estado().character);
        basico_ = {agora + GolpeComum::VALE_MS, std::max(comum.max, comum.carregado)};
    }
    double maior = std::max(basico_.max, jogo_.ultimates ? jogo_.ultimates->maior_golpe() : 0.0);
    for (const Janela& j : janelas_)
        if (j.ate > agora) maior = std::max(maior, j.max);
    return maior;
}

void HabilidadesCliente::lancar(const Valor& sk, std::optional<Mira> m) {
    // He has arrived or casts something else: either way the old walk must not fire later.
    caminho_.reset();
    // An aim takes its time: the mana may be gone, or he himself.
    if (!pode(sk)) return;
    pagar(sk);
    jogo_.interromper_coleta("habilidade");
    const Uso u = uso(sk, m);
    const Alvo alvo = selecionado();
    // The others get an angle only for an aim with a length; a place on the ground has none.
    const auto mira =
        m ? std::optional(MiraDeFx{m->onde, m->longe > 0 ? std::optional(m->ang) : std::nullopt})
          : std::nullopt;
    jogo_.fx_outros->enviar("h", {.sid = alvo ? Valor(alvo->sid) : Valor()}, sk, mira);
    mostrar_mao(sk);
    talentos_de_uso(u);
    // Listeners hear of the use before a kit plays it, and after it has been paid for.
    usou.emitir(u);
    // The first kit that knows the skill takes it and those behind it aren't asked. The general
    // one plays only what all of them declined.
    if (std::ranges::none_of(jogo_.kits, [&](Kit* k) { return k->usar(u); })) gerais_->lancar(u);
    jogo_.pvp->hab_pvp(u);
}

// His casting hand lights up.
void HabilidadesCliente::mostrar_mao(const Valor& sk) {
    if (sk["fxMaoFrames"].vazio()) return;
    // The delay is in seconds here: 120 ms become 0.12. The record is copied into the closure, and
    // the hand is looked for again at each step, so that the light moves with it.
    depois(sk["fxMaoAtrasoMs"].real(120) / 1000, [this, sk] {
        const auto mao = [this, sk] {
            return Efeitos::mao_ou(jogo_, jogo_.jogador->centro() - Vec2(0, 22), sk);
        };
        Fx::tocar(jogo_, sk["fxMaoFrames"], mao(),
                  {.ms = JS::ou(sk["fxMaoMs"], 55.0),
                   .segue = [mao] { return std::optional(mao()); },
                   .escala = JS::ou(sk["fxMaoEscala"], 1.0) * Fx::PIXEL});
    });
}

// --- talents that act with every use ---

void HabilidadesCliente::talentos_de_uso(const Uso& u) {
    const Valor& ch = estado().character;
    const Valor usos = ch.dic_em("skillUses");
    const std::string id = u.sk["id"].texto();
    // The present use is counted in: a talent for each second use acts on the 2nd, 4th and 6th.
    // The count is stored on the character by skill.
    const int64_t n = usos[id].inteiro() + 1;
    usos.por(id, n);
    if (const Efeito serie = jogo_.buffs->passiva_ativa("serieGolpes"); serie && jogo_.tank) {
        const int64_t todas = ch["usosSerie"].inteiro() + 1;
        ch.por("usosSerie", todas);
        // This counter runs over all skills together: with usos 3 the tank gains charge at the
        // 3rd, 6th and 9th use. The lower bound of 1 avoids a division by zero.
        if (todas % std::max<int64_t>(1, static_cast<int64_t>(serie["usos"])) == 0)
            jogo_.tank->ganhar(serie["cargaMs"]);
    }
    for (const Valor& e : u.talentos()) {
        const std::string_view tipo = e["tipo"].vista();
        const auto dar = [&] {
            jogo_.buffs->talent_buff(e["buff"].vista(), e["duracaoMs"].real(6000), e["mult"].real(1));
        };
        if (tipo == "buffAoUsar") dar();
        if (tipo == "buffACada" &&
            n % std::max<int64_t>(1, static_cast<int64_t>(JS::ou(e["usos"], 2.0))) == 0)
            dar();
        // Frees him first and then gives the buff that goes with it.
        if (tipo == "quebrarCorrentes") libertar(), dar();
        if (tipo == "reduzRecarga") adiantar(RegrasHab::skill(ch, e["skill"].vista()), JS::ou(e["ms"], 0.0));
    }
}

void HabilidadesCliente::libertar() {
    const Valor& ch = estado().character;
    const double agora = JS::agora();
    // Read before the effects are taken away, because afterwards it could no longer be told what
    // held him. If nothing did, no text appears.
    const bool preso = ch["rootUntil"].real() > agora, lento = ch["slowUntil"].real() > agora;
    for (const char* que : {"enraizado", "desaceleracao"}) jogo_.buffs->tirar(que);
    if (!preso && !lento) return;
    const char* de_que = preso && lento ? "Enraizamento e Desaceleração"
                         : preso        ? "Enraizamento"
                                        : "Desaceleração";
    const Ator* a = jogo_.jogador->ator;
    TextoFlutuante::mostrar(*jogo_.cena().nomes,
                            jogo_.jogador->posicao - Vec2(0, (a ? a->altura() : 40) + 14),
                            frase("Livre: %s", de_que), "#cfe8ff");
}
