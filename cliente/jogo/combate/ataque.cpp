// The basic attack: whom, how often, and how it looks.
#include <algorithm>
#include <array>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/direcao.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/combate/na_luta.h"
#include "cliente/jogo/combate/tiro.h"
#include "cliente/jogo/efeitos.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/monstros/revide_visto.h"
#include "cliente/jogo/outros/efeitos_outros.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/combate/ataque_automatico.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/habilidades/rendimento.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/tabelas.h"

namespace {

// Only a gain of more than CHEGA_PX over the best distance so far counts as coming nearer: with
// 100 px as the best, 93 changes nothing, while 91 becomes the new best and starts the DESISTE_MS
// clock again.
constexpr double CHEGA_PX = 8, DESISTE_MS = 3000;  // who comes no nearer gives up
// ATE_BATER_MS is the wait from swing to blow at normal picture speed. GRANDE_PX widens both
// alcance_auto() and de_perto(), so that a big monster that counts as reached can also be hit.
constexpr double ATE_BATER_MS = 160, GRANDE_PX = 10;
constexpr double UM_PASSO_PX = 1.5 * TILE;  // so near he goes by himself
constexpr const char* NINGUEM = "Nenhum inimigo no alcance.";
// What a skin may change of an attack's looks.
constexpr const char* SO_APARENCIA[] = {"fxForma", "fxVoo",   "fxRastro",  "fxEstouro",
                                        "gira",    "frameMs", "estouroMs", "voOrigemX"};

// What hurries his hands, and what numbs them.
double pressa(BuffsJogo& buffs, bool com_ultra) {
    // The factors multiply, and cold halves the result: with the default values, both buffs give
    // 1.2 * 2 = 2.4, and 1.2 while frozen.
    double v = 1;
    if (!buffs.tem_buff("impulso").nulo()) v *= 1 + tabelas::buff("impulso")["velAtaque"].real(0.2);
    // The recharge in atacar() passes false and leaves this buff out; vel_mult() and the cadence
    // of shots count it.
    if (com_ultra && !buffs.tem_buff("ultravelocidade").nulo())
        v *= 1 + tabelas::buff("ultravelocidade")["velAtaque"].real(1);
    return buffs.sofre("congelamento") ? v / 2 : v;
}
const AtaqueAutomatico& automatico() { return AtaqueAutomatico::agora(); }

// Any type not named here, an empty one too, is struck at close quarters by de_perto().
bool atira(const Valor& ap) {
    const std::string_view t = ap["tipo"].vista();
    return t == "bolha" || t == "semente" || t == "svVirote";
}

// A zero vector has no direction, so he keeps the one he had. Both copies must change together:
// de_perto() gets its direction from `facing`, the attack pictures are looked up by the actor's
// `dir`.
void olhar(Jogador& j, Vec2 rumo) {
    if (rumo.nulo()) return;
    j.facing = direcao_de(rumo);
    if (j.ator) j.ator->dir = j.facing;
}

}  // namespace

// A skin counts only if its figure exists; otherwise the hero keeps the attack of his class in
// full. A skin may replace the whole attack, and then its `ataqueFx` may still change the keys in
// SO_APARENCIA, so range, cadence and type can't be altered that way.
Valor CombateCliente::AP() const {
    const Valor& ch = estado().character;
    const Valor skin = RegrasItens::def(ch["equipment"]["skin"].vista())["skin"];
    const bool vestida = Ator::existe(skin["char"].vista());
    Valor ap =
        vestida && skin["ataquePadrao"].eh_dic() ? skin["ataquePadrao"] : RegrasHab::spec(ch)["ataquePadrao"];
    if (!vestida || !skin["ataqueFx"].eh_dic() || !ap.eh_dic()) return ap;
    // The looks go into a fresh dictionary, to keep them out of the definition that `ap` was read
    // from.
    const Valor copia = dic();
    copia.fundir(ap);
    for (const char* k : SO_APARENCIA)
        if (skin["ataqueFx"].tem(k)) copia.por(k, skin["ataqueFx"][k]);
    return copia;
}

double CombateCliente::alcance_perto() const { return automatico().de_perto(); }

// Distance in pixels at which he stops and strikes. A range of 5 metres at 32 px each with a
// folga_longe of 0.9 would give 144. Claws, and attacks without `alcanceM`, use the close reach.
// `m` may be empty, as it is when the target is a player.
double CombateCliente::alcance_auto(const Alvo& m) const {
    const Valor ap = AP();
    if (JS::v(ap["alcanceM"]) && ap["tipo"].vista() != "garra")
        return ap["alcanceM"].real() * JS::ou(ap["metroPx"], METRO) * automatico().folga_longe;
    return alcance_perto() + (m && m->grande ? GRANDE_PX : 0);
}

// --- whom ---

void CombateCliente::tocar_monstro(const Alvo& m, bool seguir) {
    // An empty press leaves the old target alone; limpar_alvo() is what clears it.
    if (!m) return;
    // Both are set together because ao_quadro() drops auto_alvo as soon as it differs from the
    // selected monster.
    jogo_.monstros->selecionado = auto_alvo = m;
    sem_seguir_ = !seguir || !automatico().segue;
}

void CombateCliente::limpar_alvo() { jogo_.monstros->selecionado = auto_alvo = {}; }

// Players come first if pvp takes the press, then monsters within reach plus a little slack, then
// the nearest player, and last a monster no more than UM_PASSO_PX beyond reach. Only that last one
// may be walked up to.
void CombateCliente::atacar_mais_proximo() {
    if (jogo_.vida->morto || jogo_.pvp->atacar()) return;
    const Vec2 eu = jogo_.jogador->centro();
    const auto ate = [&](double folga) {
        std::vector<Alvo> perto;
        for (const Alvo& m : jogo_.monstros->mobs)
            if (m && !m->caido() && m->pos.distancia(eu) <= alcance_auto(m) + folga && revida(jogo_, m))
                perto.push_back(m);
        // Stable, so that monsters equally far away keep their order in `mobs` and the choice
        // doesn't flicker between presses.
        std::ranges::stable_sort(perto, {}, [eu](const Alvo& m) { return m->pos.distancia(eu); });
        return perto;
    };
    const std::vector<Alvo> perto = ate(automatico().folga_do_alvo);
    if (perto.empty()) {
        if (jogo_.pvp->atacar_mais_perto()) return;
        const std::vector<Alvo> quase = ate(UM_PASSO_PX);
        return quase.empty() ? jogo_.negar(NINGUEM) : tocar_monstro(quase.front());
    }
    // Takes the nearest that isn't the current one: with A nearer than B, three presses give A, B,
    // A. If the current one stands alone, it is chosen again.
    const Alvo atual = auto_alvo ? auto_alvo : jogo_.monstros->selecionado;
    const auto outro = std::ranges::find_if(perto, [&](const Alvo& m) { return m != atual; });
    jogo_.monstros->selecionado = auto_alvo = outro == perto.end() ? perto.front() : *outro;
    // It was picked for being within reach, so he doesn't run after it if it leaves.
    sem_seguir_ = true;
}

// --- how often ---

double CombateCliente::velocidade(bool com_ultra) const {
    // Bonuses from stats and from `na_luta` are added up before the buffs multiply: 1 + 0.3 + 0.1
    // with an impulse of 0.2 gives 1.4 * 1.2 = 1.68.
    double v = 1 + estado().stats()["velAtaque"].real();
    for (NaLuta* quem : jogo_.na_luta) v += quem->mult_vel();
    return v * pressa(*jogo_.buffs, com_ultra);
}

double CombateCliente::vel_mult() const { return std::clamp(velocidade(true), 1.0, 4.0); }

bool CombateCliente::golpeando() const {
    const Ator* a = jogo_.jogador->ator;
    return auto_alvo && a && a->tocando("attack");
}

// As fast as the hands are.
void CombateCliente::animar_ataque(double recarga_ms) {
    Ator* a = jogo_.jogador->ator;
    if (!a) return;
    const auto quadros = Ator::frames_de(a->cid());
    double dura = 0;
    // Without pictures for this direction `dura` stays 0 and the speed falls back to 1.
    if (quadros)
        if (const auto s = quadros->find("attack:" + a->dir); s != quadros->end())
            dura =
                static_cast<double>(s->second.quadros.size()) / std::max(0.1, s->second.por_segundo) * 1000;
    a->vel_atq = dura > 0 && recarga_ms > 0 ? std::clamp(dura / recarga_ms, 1.0, 4.0) : 1;
    a->tocar("attack", true);
}

// Safe to call each frame, since it returns until pronto_em_ has passed. Ranged attacks have a
// second clock, tiro_em_, which de_longe() starts only when there is someone to shoot at.
void CombateCliente::atacar() {
    const double agora = JS::agora();
    if (jogo_.vida->morto || agora < pronto_em_) return;
    const Valor ap = AP();
    // This must come before pronto_em_ is set. With a recharge of 1000 and a cadence of 1500, the
    // tries from 1000 on change nothing and the shot leaves at 1500; had they moved pronto_em_, it
    // would wait until 2000.
    if (atira(ap) && agora < tiro_em_) return;  // hands that are ready sooner must not lose a shot
    const double recarga =
        cadencia_ms(estado().character["classId"].vista()) / std::max(0.1, velocidade(false));
    // Spent even if nobody turns out to be in reach.
    pronto_em_ = agora + recarga;
    const double dano = JS::ou(estado().stats()["power"], 1.0) * jogo_.buffs->forca_mult();
    if (atira(ap)) return de_longe(ap, dano);

    animar_ataque(recarga);
    // Read after animar_ataque(), which sets the speed of the swing. At double speed the blow
    // lands after 80 ms instead of 160.
    const SpriteAnimado* figura = jogo_.jogador->ator ? jogo_.jogador->ator->sprite() : nullptr;
    const double s = std::max(1.0, figura ? figura->velocidade : 1);
    som().efeito("attack_melee");
    // Others are told when the swing begins, before it is known whether it hits.
    if (const Alvo m = jogo_.monstros->selecionado)
        jogo_.fx_outros->enviar("m", {.sid = m->sid});
    else if (const std::string jid = jogo_.pvp->atacando(); !jid.empty())
        jogo_.fx_outros->enviar("m", {.jid = jid});
    // Position, direction and damage are fixed now; whom it hits is decided only when it lands, so
    // a monster may step in or out meanwhile.
    depois(ATE_BATER_MS / s / 1000,
           [this, de = jogo_.jogador->centro(), rumo = seta_de(jogo_.jogador->facing), dano] {
               de_perto(de, rumo, dano);
           });
}

void CombateCliente::acertou_auto(const Alvo& m, double dano) const {
    // A blow that did nothing must neither take back the notice nor set off what `na_luta` does on
    // a hit.
    if (dano <= 0) return;
    if (Hud* hud = jogo_.hud()) hud->avisos->desdizer(NINGUEM);
    for (NaLuta* quem : jogo_.na_luta) quem->ao_acertar_auto(m, dano);
}

// The selected monster is hit if in reach, whichever way he faces. Otherwise it is the nearest one
// in front, where a negative scalar product means behind; within 0.7 metres the direction no
// longer matters.
void CombateCliente::de_perto(Vec2 de, Vec2 rumo, double dano) {
    const auto alcanca = [&](const Alvo& m) {
        return m && !m->caido() && m->pos.distancia(de) <= 1.9 * TILE + 6 + (m->grande ? GRANDE_PX : 0);
    };
    Alvo alvo = jogo_.monstros->selecionado;
    if (!alcanca(alvo)) {
        alvo = {};
        for (const Alvo& m : jogo_.monstros->mobs) {
            const Vec2 la = m->pos - de;
            if (!alcanca(m) || (la.comprimento() > 0.7 * METRO && la.escalar(rumo) < 0)) continue;
            if (!alvo || la.comprimento() < alvo->pos.distancia(de)) alvo = m;
        }
    }
    // A player found here takes the blow in place of the monster.
    if (const std::string jid = jogo_.pvp->alvo_jogador(alvo); !jid.empty())
        return jogo_.pvp->golpe_jogador(jid, dano);
    if (!alvo) return;
    const double feito = hit_mob(alvo, dano);
    if (feito > 0) jogo_.fx_outros->meu_golpe({alvo->pos, alvo->altura()});
    acertou_auto(alvo, feito);
}

// Picks the target, starts the shot clock, turns him, and then lets the shot fly. The selected
// monster may be a passive one; the search for another leaves those out.
void CombateCliente::de_longe(const Valor& ap, double dano) {
    const double agora = JS::agora();
    double metros = JS::ou(ap["alcanceM"], 5.0);
    // Each one gets the range as the one before left it, so their order in `na_luta` can matter.
    for (NaLuta* quem : jogo_.na_luta) metros = quem->alcance_longe(metros);
    const double alcance = metros * JS::ou(ap["metroPx"], METRO);
    const Vec2 eu = jogo_.jogador->centro();
    const auto alcanca = [&](const Alvo& m) { return m && !m->caido() && m->pos.distancia(eu) <= alcance; };
    Alvo alvo = jogo_.monstros->selecionado;
    if (!alcanca(alvo)) {
        alvo = {};
        for (const Alvo& m : jogo_.monstros->mobs)
            if (alcanca(m) && !m->passivo() && (!alvo || m->pos.distancia(eu) < alvo->pos.distancia(eu)))
                alvo = m;
    }
    const std::string jid = jogo_.pvp->alvo_jogador(alvo, alcance);
    // Leaving before tiro_em_ is set keeps the shot for the moment when a target comes into range.
    if (!alvo && jid.empty()) return;

    double vel = pressa(*jogo_.buffs, true);
    // The gain from resonance is capped by `max`: 20 at 0.01 each gives 1.2, and a cadence of 1500
    // becomes 1250 ms.
    if (const Efeito p = jogo_.buffs->passiva_ativa("composto"))
        vel *= 1 + std::min(p["max"], estado().stats()["ressonancia"].real() * p["porRessonancia"]);
    const double cadencia = JS::ou(ap["cadenciaMs"], 1500.0) / vel;
    tiro_em_ = agora + cadencia;
    // If the player's place is unknown, `eu` stands in for it, the difference is zero and olhar()
    // does nothing.
    olhar(*jogo_.jogador, (jid.empty() ? alvo->pos : jogo_.pvp->onde(jid).value_or(eu)) - eu);
    // The first that answers true has taken over the attack: pictures, sound and shot below are
    // skipped, but the cadence is already spent.
    if (jid.empty())
        for (NaLuta* quem : jogo_.na_luta)
            if (quem->ataque_longe(ap, alvo, dano)) return jogo_.fx_outros->enviar("a", {.sid = alvo->sid});
    animar_ataque(cadencia);
    som().efeito(ap["tipo"].vista() == "svVirote" ? "attack_bow" : "attack_magic");
    if (!jid.empty()) return atirar_em_jogador(ap, jid, dano);

    const Efeito presa = jogo_.buffs->passiva_ativa("presaFacil");
    const bool carregado = presa && !jogo_.buffs->tem_buff("coragemCacador").nulo();
    // The charge goes when the shot leaves, so one that misses through blindness uses it up too.
    if (carregado) jogo_.buffs->tirar_buff("coragemCacador");
    bolha(ap, alvo, [this, alvo, dano, carregado, presa, magico = ap["tipo"].vista() == "semente"] {
        if (jogo_.buffs->cego_erra(alvo->cabeca())) return;
        const double feito = hit_mob(alvo, carregado ? dano * presa["mult"] : dano, {.magico = magico});
        if (carregado && alvo) jogo_.buffs->aplicar(alvo, Estado::Desaceleracao, presa["lentoMs"]);
        acertou_auto(alvo, feito);
    });
}

void CombateCliente::atirar_em_jogador(const Valor& ap, const std::string& jid, double dano) {
    jogo_.fx_outros->enviar("a", {.jid = jid});
    if (ap["tipo"].vista() == "semente")
        dano = estado().stats()["mag"].real() * ap["fatorMag"].real(0.55) * jogo_.buffs->forca_mult();
    const auto mao = [this] { return Efeitos::mao_ou(jogo_, jogo_.jogador->centro() - Vec2(0, 22)); };
    // Asked anew for the target's place, so the shot can follow him; empty once he or his actor is
    // gone.
    const auto nele = [this, jid]() -> std::optional<Vec2> {
        const auto la = jogo_.pvp->onde(jid);
        const Ator* a = jogo_.outros->ator(jid);
        return la && a ? std::optional(*la - Vec2(0, a->altura() / 2)) : std::nullopt;
    };
    Tiro::atirar(jogo_, ap, mao, nele, [this, jid, nele, dano] {
        if (!jogo_.buffs->cego_erra(nele().value_or(Vec2()))) jogo_.pvp->golpe_jogador(jid, dano);
    });
}

// `m` must not be empty here, as its id is sent at once. Without a `mao` the shot starts from the
// hero's own hand.
void CombateCliente::bolha(const Valor& ap, const Alvo& m, std::function<void()> ao_acertar,
                           std::function<Vec2()> mao) {
    jogo_.fx_outros->enviar("a", {.sid = m->sid});
    if (!mao) mao = [this] { return Efeitos::mao_ou(jogo_, jogo_.jogador->centro() - Vec2(0, 22)); };
    const auto alvo = [m] { return m ? std::optional(m->meio()) : std::nullopt; };
    Tiro::atirar(jogo_, ap, std::move(mao), alvo, std::move(ao_acertar));
}

// --- by himself ---

void CombateCliente::parada_golpe(Vec2 rumo) {
    // Without this check his legs would be held again on each frame, and he could not walk between
    // two blows.
    if (JS::agora() < pronto_em_) return;
    jogo_.jogador->passos.segurar_por(automatico().parada_ms);
    // He turns first because atacar() takes the direction of a close blow from where he faces.
    olhar(*jogo_.jogador, rumo);
    atacar();
}

// Round what stands in the way, always on the same side.
Vec2 CombateCliente::desviar(Vec2 rumo) {
    const Jogador& eu = *jogo_.jogador;
    const auto livre = [&](Vec2 para) {
        return std::ranges::all_of(std::array{10.0, 20.0}, [&](double px) {
            const Vec2 onde = eu.posicao + para * px;
            return !jogo_.mundo->bloqueado(onde) && !Muro::bloqueia(eu.caixa.movido(onde), eu.bate_em);
        });
    };
    for (const double volta : {0.0, 0.6, 1.2, 1.8})
        for (const double lado : {perseguindo_.lado, -perseguindo_.lado})
            if (const Vec2 para = rumo.girado(volta * lado); livre(para)) {
                // The side that worked is tried first next time, or he would swing to and fro
                // before an obstacle. A free straight way says nothing about sides.
                if (volta > 0) perseguindo_.lado = lado;
                return para;
            }
    return rumo;
}

// Each frame decides anew: strike if in reach, else follow, else give up. `seguir` is emptied
// first, so that each early return also stops the walking.
void CombateCliente::ao_quadro(double) {
    Jogador& eu = *jogo_.jogador;
    eu.seguir = {};
    const bool ativo = automatico().ativo;
    if (!auto_alvo || auto_alvo->caido() || auto_alvo != jogo_.monstros->selecionado || !ativo)
        auto_alvo = {};
    // Another player is fought like a monster.
    const std::string jid = auto_alvo || !ativo ? "" : jogo_.pvp->atacando();
    // alcance_auto() below gets an empty target when it is a player who is fought.
    const auto la = auto_alvo ? std::optional(auto_alvo->pos) : jogo_.pvp->onde(jid);
    if (!la || jogo_.vida->morto) return;
    const Vec2 falta = *la - eu.centro();
    const double d = falta.comprimento(), alcance = alcance_auto(auto_alvo);
    const bool perto = d <= alcance && (!auto_alvo || revida(jogo_, auto_alvo));
    if (perto || eu.manual) perseguindo_ = {};  // whoever gets away after that is followed anew
    if (perto) {
        if (eu.manual) return parada_golpe(falta);
        olhar(eu, falta);
        return atacar();
    }
    // Who steers by hand is never pulled along. For monsters the press decided whether to follow,
    // for players the general setting does.
    if (eu.manual || (jid.empty() ? sem_seguir_ : !automatico().segue)) return;
    const auto largar = [&](const char* porque) {
        perseguindo_ = {};  // asked once more, he tries once more
        limpar_alvo();
        jogo_.pvp->parar();
        jogo_.negar(porque);
    };
    if (d <= automatico().segue_tiles * TILE) {
        // A new target or a new best distance starts the record again, and with it the time he has
        // left.
        if (perseguindo_.quem != auto_alvo || perseguindo_.jogador != jid ||
            d < perseguindo_.menor - CHEGA_PX)
            perseguindo_ = {auto_alvo, jid, d, laco().agora()};
        if (laco().agora() - perseguindo_.desde < DESISTE_MS) {
            eu.seguir = desviar(falta.normal());
            return;
        }
        return largar("Não há caminho até o alvo.");
    }
    // Clearing the target in `largar` also keeps this notice from coming back on each frame.
    largar("Alvo longe demais.");
}
