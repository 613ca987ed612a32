/*
 * Keeps life and mana of the players on the server. `golpe` only lays a hit aside in `pend`;
 * `relatorio` settles it when the player's game answers, and `tick` takes it in full when no
 * answer comes. Both go through `tirar`, which ends in `morrer` when no life is left. `vida_de` is
 * the way to the state: it starts it from the record and notices a new level. Changes set `mudou`,
 * and `mandar` then tells the player and copies the values into his record and his `Presenca`.
 */
#include "servidor/jogo/vida/vida_servidor.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "comum/ajustes.h"
#include "comum/dados.h"
#include "comum/inteiros.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/ponto.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/oficios/regras_pacotes.h"
#include "motor/tempo/laco.h"
#include "servidor/ficha/ausencia.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/ficha/status_vivo.h"
#include "servidor/jogo/barcos/naval_servidor.h"
#include "servidor/jogo/chao/chao_servidor.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/justica/cadeia.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/monstros/regras_monstros.h"
#include "servidor/jogo/pvp/pvp_servidor.h"
#include "servidor/jogo/teleporte/tele_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr double RELATO_MAX = 1e7;
constexpr double REGENERA_MS = 500;  // a step: nobody sees a finer one, and all players take part
constexpr double DESCANSO_MS = 1000;
constexpr double CAMA_MS = 15000;  // in so long a bed makes whole once: nobody fights on from a doorstep
constexpr double REGEN_ITENS_MAX = 0.02, REGEN_MANA = 0.03, REPETIR_MORTE_MS = 1500;

constexpr const char* SEU_JOGO = "aparelho";  // what the player's own game tells, and nobody is named

// Who struck him last: a fall that his game tells is mostly that one's work.
struct Ferido {
    static constexpr bool DO_PERSONAGEM = true;
    static constexpr double LEMBRA_MS = 10000;
    std::string por;
    double em = 0;

    std::optional<std::string> ha_pouco() const {
        return !por.empty() && JS::agora() - em < LEMBRA_MS ? std::optional(por) : std::nullopt;
    }
};

struct Regras {
    bool ativo = true, regen_em_combate = false;
    double reducao_max = 0.8, mana_seg = 0.2, mana_rajada = 1;
    double espera_ms = 2500, renascer_ms = 2000, folga = 1.35, envio_ms = 250, tick_ms = 250,
           protege_ms = 5000;

    void campos(auto&& f) {
        f("ativo", ativo), f("regenItensEmCombate", regen_em_combate), f("reducaoMax", reducao_max);
        f("manaMaxPctSeg", mana_seg), f("manaRajadaPct", mana_rajada);
        f("golpeEsperaMs", espera_ms), f("renascerMs", renascer_ms), f("maxFolga", folga);
        f("envioMs", envio_ms), f("tickMs", tick_ms), f("protecaoRenascerMs", protege_ms);
    }

    // Of other tables.
    double regen_apos_ms = 5000, regen_seg = 0.02;
    double pvp_ms = 30000;
};

Regras ler() {
    Regras r;
    const Valor game = dados().obter("game");
    de_valor(r, game["vidaServidor"]);
    r.regen_apos_ms = game["combat"]["regenDelayMs"].real(r.regen_apos_ms);
    r.regen_seg = game["combat"]["regenPctPerSec"].real(r.regen_seg);
    // The table has seconds, the field milliseconds, hence the way there and back for the default.
    r.pvp_ms = game["pvp"]["combatExitSeconds"].real(r.pvp_ms / 1000) * 1000;
    return r;
}
const Regras& regras() {
    static thread_local Derivado<Regras> r(ler);
    return r();
}

// Every number that a player's game tells passes here. Below 0 or not finite becomes 0, since a
// negative loss would otherwise heal.
double relatado(const Valor& v) {
    const double n = v.real();
    return std::isfinite(n) ? std::clamp(n, 0.0, RELATO_MAX) : 0;
}

}  // namespace

VidaServidor::VidaServidor(Servidor& s) : s_(s) {
    s.ausencia->morrer = [this](const Conexao::Ref& cx, const std::string& por) {
        // This death is announced again until he rises, but counts neither as a fall in PvP nor
        // for his progress.
        morrer(cx, por, {.avisar = true, .sem_contar = true});
    };
    s.mundo->ao_afogar = [this](const Conexao::Ref& cx) {
        s_.pvp->desistiu(cx);
        morrer(cx, "afogamento (não dá para andar sobre a água sem barco)");
    };
    laco().cada(vida_, regras().tick_ms / 1000, [this] { tick(); });
}

// --- the life itself ---

// The shared rule of defence costs too much for each question: it is asked again when something that it reads
// has changed. A record that has changed at all is another one.
struct VidaServidor::Guardados {
    // `maximos` compares with `ficha` and `vida_de` with `vista`: each has its own mark, so one of
    // them having seen a change does not hide it from the other.
    Maximos m;
    Valor status, buffs, passivas, barras;
    Valor ficha;  // of which `m` was told
    Valor vista;  // in which nothing new was found
};

// Asks in two steps. The same record and status need no work at all; a new record whose status,
// buffs, passives and bars are the same ones keeps the old result. Only then is the defence worked
// out again.
const VidaServidor::Maximos& VidaServidor::maximos(const Conexao::Ref& cx) {
    auto& g = cx->estado<Guardados>();
    const Valor& st = status_vivo(cx);
    if (g.ficha.mesmo(cx->ch) && g.status.mesmo(st)) return g.m;
    g.ficha = cx->ch;
    const Valor &buffs = cx->ch["buffs"], &passivas = cx->ch["passBar"], &barras = cx->ch["barSets"];
    const auto mesma = [](const Valor& a, const Valor& b) { return a.mesmo(b) || (a.nulo() && b.nulo()); };
    // Without a stored status nothing has been worked out yet, and `m` must not be handed out.
    if (!g.status.nulo() && mesma(g.status, st) && mesma(g.buffs, buffs) && mesma(g.passivas, passivas) &&
        mesma(g.barras, barras))
        return g.m;
    g.status = st, g.buffs = buffs, g.passivas = passivas, g.barras = barras;
    const Valor d = RegrasCombate::defesa(cx->ch);
    const Valor& com = d.nulo() ? st : d;
    const double antes = std::exchange(g.m.vida, std::max(1.0, com["maxHp"].real(100)));
    // What a piece had given him goes with it.
    if (EstadoVida& v = cx->estado<EstadoVida>(); g.m.vida < antes && v.hp > g.m.vida) {
        // When the maximum falls from 500 to 400, a life of 480 becomes 400 and one of 550 becomes
        // 450: what he had above the maximum stays. A life of 350 is left alone.
        v.hp = std::max(g.m.vida, v.hp - (antes - g.m.vida));
        cx->estado<Vital>().mudou = true;
    }
    g.m.mana = std::max(1.0, com["maxMana"].real(50));
    // The ceiling above the plain maximum: 400 at 1.35 gives 540. Regeneration stops at the plain
    // maximum, some skills and reports may go up to this one.
    g.m.max = std::max(1.0, JS::round(g.m.vida * regras().folga));
    g.m.max_mana = std::max(1.0, JS::round(g.m.mana * regras().folga));
    g.m.regen = std::min(REGEN_ITENS_MAX, com["regenVida"].real());
    return g.m;
}

EstadoVida& VidaServidor::vida_de(const Conexao::Ref& cx) {
    auto& v = cx->estado<EstadoVida>();
    Valor& vista = cx->estado<Guardados>().vista;
    if (vista.mesmo(cx->ch)) return v;
    vista = cx->ch;
    auto& vital = cx->estado<Vital>();
    // Without a loaded record the state is not begun, so that the start below happens when one
    // arrives.
    if (!cx->ch.eh_dic()) return v;
    if (vital.comecou) {
        crescer(cx, v, vital);
        return v;
    }
    vital.comecou = true;
    const double agora = JS::agora();
    const Maximos& m = maximos(cx);
    const Valor &hp = cx->ch["hp"], &mana = cx->ch["mana"];
    // A record without a number for life starts whole, while a stored 0 means that he left the
    // game dead.
    v.hp = JS::finito(hp) ? hp.real() : m.vida;
    v.mana = std::clamp(JS::finito(mana) ? mana.real() : m.mana, 0.0, m.max_mana);
    // The allowance for mana starts full, so that his first rest in bed is not cut short.
    vital.mana = {m.mana * regras().mana_rajada, agora};
    vital.regen_em = agora;
    vital.nivel = Personagem::nivel(cx->ch);
    vital.mudou = true;
    if (v.hp > 0) {
        v.hp = std::clamp(v.hp, 1.0, m.max);
    } else {
        v.hp = 0;
        // He has to hear of his death again, which `tick` sees to. Setting the moment 5 s back
        // spares him the wait before he may rise, which is 2 s by default.
        v.morto = vital.avisar_morte = true;
        vital.morte_em = agora - 5000;
        v.por_quem = cx->ch["mortoPor"].texto();
    }
    return v;
}

// A higher level makes him whole. His game shows that with the very kill: nobody may ask before it is so.
void VidaServidor::crescer(const Conexao::Ref& cx, EstadoVida& v, Vital& vital) {
    // The new level is noted even when he is dead or it has fallen; only a rise of a living player
    // heals.
    const double nivel = Personagem::nivel(cx->ch), antes = std::exchange(vital.nivel, nivel);
    if (nivel <= antes || v.morto) return;
    const Maximos& m = maximos(cx);
    // Raised to the maximum but never lowered to it, as he may have more than that just now.
    v.hp = std::max(v.hp, m.vida), v.mana = std::max(v.mana, m.mana);
    vital.mudou = true;
}

bool VidaServidor::morto(const Conexao::Ref& cx) { return cx->ch.eh_dic() && vida_de(cx).morto; }
bool VidaServidor::protegido(const Conexao::Ref& cx, double agora) {
    return cx->estado<Vital>().protegido_ate > agora;
}
bool VidaServidor::cheia(const Conexao::Ref& cx, std::string_view qual) {
    const EstadoVida& v = vida_de(cx);
    // Measured against the plain maximum, not the ceiling above it. A dead player is never full.
    return !v.morto && (qual == "mana" ? v.mana >= maximos(cx).mana : v.hp >= maximos(cx).vida);
}

// The share of life he lacks, with the hits still waiting counted as taken. At 300 of 400 and a
// waiting hit of 100 it is 0.5; more waiting than he has life gives 1.
double VidaServidor::falta(const Conexao::Ref& cx) {
    const EstadoVida& v = vida_de(cx);
    double vem = 0;
    for (const auto& [_, golpe] : v.pend.itens()) vem += golpe["dano"].real();
    return std::clamp(1 - (v.hp - vem) / maximos(cx).vida, 0.0, 1.0);
}

// --- hits ---

Valor VidaServidor::golpe(const Conexao::Ref& cx, const Valor& rolagem, const std::string& por) {
    // Null means that there was no hit: he dodged, is dead or protected, or the rules are off.
    // Otherwise the id comes back, by which his game reports on it.
    if (!cx->ch.eh_dic() || !regras().ativo || !rolagem.eh_dic() || JS::v(rolagem["esquivou"])) return {};
    EstadoVida& v = vida_de(cx);
    if (v.morto || protegido(cx)) return {};
    if (JS::v(rolagem["bloqueou"])) HabilidadesServidor::bloqueou(cx);
    const std::string id = "g" + em_base_36(++ultimo_golpe_);
    v.pend.por(id, dic({{"dano", std::max(0.0, JS::round(rolagem["dano"].real()))},
                        {"t", JS::agora()},
                        {"fonte", por},
                        {"real", JS::v(rolagem["verdadeiro"])}}));
    // A resting player is skipped by `tick`, so a hit that waits has to wake him.
    cx->estado<Vital>().acordar(JS::agora());
    return id;
}

// What a hit takes, when the player's game says that `relato.final` was left of it.
double VidaServidor::acertar(const Conexao::Ref& cx, const Valor& golpe, const Valor& relato) {
    const double inteiro = golpe["dano"].real(), final = relatado(relato["final"]);
    // Nothing left of a hit is believed outright only when he is immune. Otherwise the lower
    // number has to be accounted for below.
    if (final == 0 && s_.habs->imune(cx)) return 0;
    // A hit marked as real is taken whole, whatever his game makes of it.
    if (golpe["real"].logico()) return inteiro;
    const double resta = inteiro - std::min(inteiro, s_.habs->desviado(cx, inteiro));
    // Skills take their share off each blow, shields hold off the rest.
    const double a_menos = std::max(0.0, resta - JS::round(final)),
                 tira = s_.habs->apara(cx, resta, a_menos, regras().reducao_max),
                 escudo = s_.habs->ampara(cx, a_menos - tira, "seguranca:escudo");
    return resta - tira - escudo;
}

// The one place where life is lost. `piso` is the lowest that this loss may leave him: with 1 it
// cannot kill.
void VidaServidor::tirar(const Conexao::Ref& cx, double quanto, const std::string& por, double piso) {
    EstadoVida& v = vida_de(cx);
    auto& vital = cx->estado<Vital>();
    if (v.morto || !(quanto > 0) || vital.invencivel || protegido(cx)) return;
    const double tinha = v.hp;
    v.hp = std::max(s_.habs->nao_morre(cx) ? 1.0 : piso, v.hp - quanto);
    v.ult_dano = JS::agora();
    if (por == SEU_JOGO) {
        // What is counted is the life really lost: a blow of 100 on someone with 30 counts as 30.
        s_.pvp->perdeu_sozinho(cx, tinha - v.hp);
    } else {
        s_.pvp->perdeu(cx, tinha - v.hp, por);
        // Only a foreign source is remembered, so that `morrer` can name it when his own game
        // reports the final loss shortly afterwards.
        cx->estado<Ferido>() = {por, v.ult_dano};
    }
    vital.mudou = true;
    if (v.hp <= 0) morrer(cx, por);
}

void VidaServidor::morrer(const Conexao::Ref& cx, const std::string& dito, ComoMorrer como) {
    if (!cx->ch.eh_dic()) return;
    EstadoVida& v = vida_de(cx);
    // Whoever is dead already does not die again, so no fall is told or counted twice.
    if (v.morto) return;
    const std::string por = dito == SEU_JOGO ? cx->estado<Ferido>().ha_pouco().value_or(dito) : dito;
    auto& vital = cx->estado<Vital>();
    // Waiting hits are dropped with him, or they would strike after he has risen.
    v.morto = true, v.hp = 0, v.pend = dic(), v.por_quem = por;
    vital.morte_em = JS::agora();
    vital.avisar_morte = como.avisar;
    // Stored before the notice goes out, because the notice reads it from the record. It also
    // names the cause when he comes back dead.
    cx->sinais().por("mortoPor", por.empty() ? Valor() : Valor(por));
    s_.rede.avisar(cx, "jog:morte", dic({{"por", cx->ch["mortoPor"]}}));
    mandar(cx, true);
    s_.naval->soltar(cx, "Você caiu.");  // else what carries him would take him back from the town
    if (!como.sem_contar) {
        s_.pvp->caiu(cx);
        s_.progresso->contar(cx, dic({{"t", "morrer"}, {"por", por}}), "queda");
    }
    s_.banco.registrar(cx, "jog:morte", cx->pers->nome + ": " + (por.empty() ? "morreu" : por));
}

Valor VidaServidor::renascer(const Conexao::Ref& cx, bool forcado) {
    if (!cx->pers || !cx->ch.eh_dic()) return recusa("Sem personagem.");
    EstadoVida& v = vida_de(cx);
    auto& vital = cx->estado<Vital>();
    // Asking while alive is no error: he just hears his life, without being healed or protected.
    if (!v.morto) return feito({{"hp", JS::round(v.hp)}});
    const double ha = JS::agora() - vital.morte_em;
    // A negative time means that the clock was set back, and that must not keep him down.
    if (!forcado && ha >= 0 && ha < regras().renascer_ms) return recusa("Ainda não dá para renascer.");
    const Maximos& m = maximos(cx);
    v.morto = vital.avisar_morte = false;
    v.hp = m.vida, v.mana = m.mana, v.pend = dic();
    // `golpe` and `tirar` both ask for this protection, so in that time no new hit is laid aside
    // and none that waits takes life.
    vital.protegido_ate = JS::agora() + regras().protege_ms;
    mandar(cx, true);
    return feito({{"hp", JS::round(v.hp)}});
}

// He wakes in a town. His game, which takes him there, finds a free place beside this one.
Valor VidaServidor::pedir_renascer(const Conexao::Ref& cx, const Valor&) {
    // Has to be read before `renascer` clears it. Otherwise someone alive could ask for this and
    // be carried to a town.
    const bool caiu = morto(cx);
    const Valor r = renascer(cx);
    const auto& pos = cx->estado<Presenca>().pos;
    const auto& salva = cx->estado<PosicaoSalva>();
    if (!caiu || r.tem("erro") || !pos || salva.em_evento) return r;
    s_.chao->deixar_carga(cx);
    Vec2 aqui = *pos;
    if (!pos->no_mundo()) {  // who fell behind a door wakes as if it had been before it
        // Prisoners and those in court rise where they are, and so does anyone whose place in the
        // open world is unknown.
        if (!salva.mundo || Personagem::preso(cx->ch) || Cadeia::no_tribunal(pos->mapa)) return r;
        aqui = *salva.mundo;
    }
    const Valor onde = RegrasPacotes::vila_para_acordar(cx->ch, aqui);
    if (onde.nulo()) return r;
    // The table gives the town in tiles, `levar` wants pixels.
    const Vec2 vila = ponto_de(onde) * TILE;
    s_.tele->levar(cx, vila.x, vila.y);
    return r;
}

// --- heals and mana ---

double VidaServidor::fator_pvp(const Conexao::Ref& cx) {
    const auto& vital = cx->estado<Vital>();
    const double agora = JS::agora();
    if (vital.pvp_em == 0 || agora - vital.pvp_em >= regras().pvp_ms) return 1;
    const Valor b = dados().obter("game")["pvp"]["balanco"];
    const Valor& da_classe = b["curaEmPvpPorClasse"][cx->ch["classId"].vista()];
    // The value of his class goes first, then the general one, then 1, which changes nothing.
    const double fator = std::max(0.0, JS::nz(da_classe, JS::nz(b["curaEmPvp"], 1)).real(1));
    if (!b["amortecerDepoisS"].eh_numero()) return fator;
    const double alem = (agora - vital.pvp_desde) / 1000 - b["amortecerDepoisS"].real();
    // Heals grow weaker as the fight drags on. With damping after 10 s at 0.02 a second and a
    // minimum of 0.4, a fight of 30 s leaves 1 - 20 * 0.02 = 0.6 of `fator`.
    return fator *
           std::clamp(1 - b["amortecerPorS"].real() * std::max(0.0, alem), b["amortecerMin"].real(), 1.0);
}

void VidaServidor::marcar_pvp(const Conexao::Ref& cx) {
    auto& vital = cx->estado<Vital>();
    const double agora = JS::agora();
    // The start moves only after a pause as long as the PvP time, 30 s by default. With shorter
    // pauses it stays one long fight, and the damping in `fator_pvp` goes on growing.
    if (agora - vital.pvp_em >= regras().pvp_ms) vital.pvp_desde = agora;
    vital.pvp_em = agora;
}

void VidaServidor::curar(const Conexao::Ref& cx, double n) {
    EstadoVida& v = vida_de(cx);
    if (v.morto || !(n > 0)) return;
    // Heals up to the maximum but takes nothing from someone above it: 450 of 400 stays 450.
    v.hp = std::min(std::max(v.hp, maximos(cx).vida), v.hp + n * fator_pvp(cx));
    mandar(cx, true);
}

void VidaServidor::dar_mana(const Conexao::Ref& cx, double n) {
    EstadoVida& v = vida_de(cx);
    if (v.morto || !(n > 0)) return;
    v.mana = std::min(maximos(cx).max_mana, v.mana + n);
    mandar(cx, true);
}

// `minimo` decides whether he may, `custo` what he pays. With 30 mana, a minimum of 20 and a cost
// of 50 he may, and is left with 0.
bool VidaServidor::gastar_mana(const Conexao::Ref& cx, double custo, double minimo) {
    EstadoVida& v = vida_de(cx);
    if (v.mana < minimo) return false;
    v.mana = std::max(0.0, v.mana - custo);
    cx->estado<Vital>().mudou = true;
    return true;
}

double VidaServidor::mana_por_dano(const Conexao::Ref& cx, double dano) {
    EstadoVida& v = vida_de(cx);
    if (v.morto || !(dano > 0)) return 0;
    const Valor& st = status_vivo(cx);
    const double quer = RegrasCombate::mana_por_dano(st["manaPorDano"], dano),
                 ganho = std::min(quer, std::max(0.0, st["maxMana"].real(50) - v.mana));
    if (!(ganho > 0)) return 0;
    auto& vital = cx->estado<Vital>();
    v.mana += ganho;
    // Summed up here and told once by the next `mandar`.
    vital.mana_do_dano += ganho;
    vital.mudou = true;
    return ganho;
}

// --- what the player's game reports ---

double VidaServidor::na_cama(const Conexao::Ref& cx, double mana) {
    const double cheia = maximos(cx).mana, agora = JS::agora();
    Balde& b = cx->estado<Vital>().mana;
    b.v = std::min(cheia * regras().mana_rajada,
                   b.v + std::max(0.0, agora - b.t) / 1000 * cheia * regras().mana_seg);
    b.t = agora;
    const double vale = std::min(mana, b.v);
    b.v -= vale;
    return vale;
}

// Behind a door stands a bed, and whoever lies down in it is whole at once.
bool VidaServidor::em_casa(const Conexao::Ref& cx) {
    const auto& pos = cx->estado<Presenca>().pos;
    return pos && pos->mapa.starts_with("int:");
}

void VidaServidor::curar_relatada(const Conexao::Ref& cx, double quanto) {
    EstadoVida& v = vida_de(cx);
    if (v.morto || !(quanto > 0)) return;
    const Maximos& m = maximos(cx);
    if (em_casa(cx)) {
        Balde& cama = cx->estado<Vital>().cama;
        const double agora = JS::agora();
        // The bed has an allowance of its own: a maximum of 300 refills by 20 a second and is full
        // after 15 s.
        cama.v = std::min(m.vida, cama.v + std::max(0.0, agora - cama.t) / CAMA_MS * m.vida), cama.t = agora;
        const double vale = std::min(quanto, cama.v);
        cama.v -= vale, quanto -= vale;
        v.hp = std::min(std::max(v.hp, m.vida), v.hp + vale);
        // What the bed did not cover goes on below, where a skill has to account for it.
        if (v.hp >= m.vida || !(quanto > 0)) return;
    }
    // The higher ceiling is open only to someone whom a skill has made bigger; who has more
    // already keeps it.
    const double cheia = std::max(v.hp, s_.habs->cresceu(cx) ? m.max : m.vida);
    v.hp = std::min(cheia, v.hp + s_.habs->ampara(cx, quanto, "seguranca:cura"));
}

// All other mana the server gives itself.
void VidaServidor::ganhar_mana(const Conexao::Ref& cx, double quanto) {
    EstadoVida& v = vida_de(cx);
    if (v.morto || !(quanto > 0)) return;
    const double vale = em_casa(cx) ? na_cama(cx, quanto) : HabilidadesServidor::ganha_mana(cx, quanto);
    v.mana = std::min(std::max(v.mana, maximos(cx).max_mana), v.mana + vale);
    // A difference of up to 1 comes from rounding and is not worth a line in the log.
    if (vale < quanto - 1)
        s_.banco.registrar(cx, "seguranca:mana",
                           cx->pers->nome + ": ganhou " + texto_de_numero(JS::round(quanto)) + " (aceito " +
                               texto_de_numero(JS::round(vale)) + ")");
}

void VidaServidor::ouvir(const Conexao::Ref& cx, const Valor& m) {
    if (!JS::finito(m["n"])) return;
    // `mandar` sends this number back with the life, so his game can tell which of its reports the
    // answer already includes.
    cx->estado<Ouvido>().n = m["n"].real();
    cx->estado<Vital>().mudou = true;
}

void VidaServidor::relatorio(const Conexao::Ref& cx, const Valor& m) {
    if (!cx->ch.eh_dic()) return;
    ouvir(cx, m);
    EstadoVida& v = vida_de(cx);
    auto& vital = cx->estado<Vital>();
    // Only an admin can set this, and each report sets it anew: one without `inv` ends it.
    if (cx->admin()) vital.invencivel = JS::v(m["inv"]);

    // He names what saved him from death: when that is his and ready, nothing here kills him.
    double salvo = 0;
    if (!v.morto)
        for (const Valor& licenca : m["s"].elementos())
            salvo = std::max(salvo, s_.habs->salva(cx, licenca.texto()));
    const double piso = salvo > 0 ? 1 : 0;

    int64_t lidos = 0;
    for (const Valor& relato : m["g"].elementos()) {
        // Hits beyond the limit are not lost: they stay in `pend` until a later report or `tick`
        // settles them.
        if (++lidos > RegrasCombate::GOLPES_POR_RELATO) break;
        const std::string id = JS::texto(relato["id"]);
        const Valor golpe = v.pend[id];
        if (!golpe.eh_dic()) continue;
        // Taken out before it is applied, so an id that is repeated in the report finds nothing.
        v.pend.tirar(id);
        tirar(cx, acertar(cx, golpe, relato), golpe["fonte"].texto(), piso);
    }
    s_.habs->perdeu(cx, relatado(m["d"]));
    tirar(cx, relatado(m["d"]), SEU_JOGO, piso);
    // Comes after all losses: the floor of 1 kept him alive through them, and now he gets what the
    // skill promises, up to the ceiling.
    if (salvo > 0) v.hp = std::max(v.hp, std::min(salvo, maximos(cx).max));

    const bool em_pvp = vital.pvp_em > 0 && JS::agora() - vital.pvp_em < regras().pvp_ms;
    const double classe =
        em_pvp ? RegrasCombate::f_classe(cx->ch["classId"].vista(), Personagem::nivel(cx->ch)).vida : 1;
    // Heals follow the losses, so none of them can undo a death from the same report. In PvP the
    // factor of his class weakens or strengthens them as well.
    curar_relatada(cx, relatado(m["c"]) * fator_pvp(cx) * classe);
    // Spending goes before gaining. With a ceiling of 135 and 130 mana, spending 30 and gaining 20
    // leaves 120; the other way round the ceiling would cut the gain and leave 105.
    v.mana = std::max(0.0, v.mana - relatado(m["gm"]));
    ganhar_mana(cx, relatado(m["cm"]));
    mandar(cx, true);
}

// --- telling, and the time that passes ---

void VidaServidor::mandar(const Conexao::Ref& cx, bool ja) {
    auto& vital = cx->estado<Vital>();
    const double agora = JS::agora(), ha = agora - vital.enviado_em;
    // Unless it is urgent, nothing goes out without a change or too soon after the last message.
    // `mudou` stays set then, so a later `tick` sends it. A clock that was set back does not hold
    // it up.
    if (!ja && (!vital.mudou || (ha >= 0 && ha < regras().envio_ms))) return;
    vital.enviado_em = agora;
    vital.mudou = false;
    vital.acordar(agora);
    const EstadoVida& v = vida_de(cx);
    const Maximos& m = maximos(cx);
    cx->sinais().por("hp", JS::round(v.hp)), cx->sinais().por("mana", JS::round(v.mana));
    auto& p = cx->estado<Presenca>();
    p.vida_pct = v.morto ? 0 : std::clamp(v.hp / m.vida * 100, 0.0, 100.0);
    p.mana_pct = std::clamp(v.mana / m.mana * 100, 0.0, 100.0);
    const Valor aviso = dic({{"hp", JS::round(v.hp)},
                             {"mana", JS::round(v.mana)},
                             {"morto", v.morto},
                             {"n", cx->estado<Ouvido>().n}});
    // Read and cleared in one step, so the same gain is not shown twice.
    if (const double md = JS::round(std::exchange(vital.mana_do_dano, 0)); md > 0) aviso.por("md", md);
    s_.rede.avisar(cx, "jog:vida", aviso);
}

void VidaServidor::Vital::acordar(double agora) {
    // Rest must not count as time in which he regenerated. Hurt after 900 ms of rest, he gets at
    // most one step of 500 ms for it. For someone who does not rest this changes nothing.
    if (std::exchange(descansa_ate, 0) > 0)
        regen_em = std::max(regen_em, agora - REGENERA_MS);  // whole till now
}

// Thousands are asked four times a second, and most are whole.
bool VidaServidor::descansa(const Conexao::Ref& cx, double agora) {
    auto& vital = cx->estado<Vital>();
    // Rest holds only while nothing has changed, the record is the very same one and the end lies
    // at most one second ahead.
    const double falta = vital.descansa_ate - agora;  // a clock that was set back counts too
    if (!vital.mudou && falta > 0 && falta <= DESCANSO_MS && cx->estado<Inteiro>().com.mesmo(cx->ch))
        return true;
    vital.acordar(agora);
    return false;
}

void VidaServidor::regenerar(const Conexao::Ref& cx, double agora) {
    const Regras& r = regras();
    EstadoVida& v = vida_de(cx);
    auto& vital = cx->estado<Vital>();
    const double ha = agora - vital.regen_em;
    if (ha >= 0 && ha < REGENERA_MS) return;
    // After a clock that was set back this is 0: he gains nothing now, and the time is counted
    // from here on.
    const double s = std::max(0.0, ha) / 1000;
    vital.regen_em = agora;
    const Maximos& m = maximos(cx);
    if (v.morto || s <= 0) return;
    if (v.hp >= m.vida && v.mana >= m.mana) {
        // Only someone whole and without waiting hits may rest, since `tick` settles those hits
        // and passes over whoever rests.
        if (v.pend.vazio()) cx->estado<Inteiro>().com = cx->ch, vital.descansa_ate = agora + DESCANSO_MS;
        return;
    }
    const bool em_paz = !em_luta::agitado(cx, r.regen_apos_ms);
    double mais = 0;
    // What items give is weakened by PvP and stops in a fight unless the settings allow it. The
    // natural part needs peace but is not weakened: of 400 life at 0.02, half a second brings 4.
    if (em_paz || r.regen_em_combate) mais += m.vida * m.regen * s * fator_pvp(cx);
    if (em_paz) mais += m.vida * r.regen_seg * s;
    if (mais > 0 && v.hp < m.vida) v.hp = std::min(m.vida, v.hp + mais), vital.mudou = true;
    if (em_paz && v.mana < m.mana)
        v.mana = std::min(m.mana, v.mana + m.mana * REGEN_MANA * s), vital.mudou = true;
}

void VidaServidor::tick() {
    if (!regras().ativo) return;
    const double agora = JS::agora();
    const std::vector<Conexao::Ref> todos = s_.presentes.todos();
    for (const Conexao::Ref& cx : todos) {
        if (!cx->ch.eh_dic() || descansa(cx, agora)) continue;
        EstadoVida& v = vida_de(cx);
        if (!v.pend.vazio()) {
            // Collected first and applied afterwards: `tirar` can end in `morrer`, which replaces
            // `pend` in the middle of the loop.
            const Valor velhos = dic();
            for (const auto& [id, g] : v.pend.itens())
                if (const double ha = agora - g["t"].real(); ha > regras().espera_ms || ha < 0)
                    velhos.por(id, g);
            for (const auto& [id, g] : velhos.itens()) {
                v.pend.tirar(id);
                // Without a report nothing is deducted for skills or shields, so keeping silent
                // gains him nothing.
                tirar(cx, g["dano"].real(), g["fonte"].texto());
            }
        }
        // With a floor of 1 this loss can bring him low but not kill him.
        tirar(cx, HabilidadesServidor::devido(cx), SEU_JOGO, 1);
        auto& vital = cx->estado<Vital>();
        // The notice is repeated until `renascer` clears the mark, in case he missed it. `mandar`
        // sets `enviado_em`, which spaces the repeats.
        if (v.morto && vital.avisar_morte && agora - vital.enviado_em > REPETIR_MORTE_MS) {
            s_.rede.avisar(cx, "jog:morte", dic({{"por", v.por_quem.empty() ? Valor() : Valor(v.por_quem)}}));
            mandar(cx, true);
        }
        // Before `mandar`, so that what he regains now goes out in the same round.
        regenerar(cx, agora);
        mandar(cx);
    }
}
