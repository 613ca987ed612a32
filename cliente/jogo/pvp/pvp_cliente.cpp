/*
 * Keeps which player the hero has chosen, decides whom he may strike, and carries blows both ways.
 * The choice is `alvo`, with so_ajuda_ and atacando_ telling help from fight, or em_si_ for
 * himself; a chosen monster goes before a player. atacavel is the ground rule, and fere and
 * inimigo narrow it. golpe_jogador and hab_pvp reckon a request which golpear sends, showing the
 * damage that comes back, while others' blows arrive through pvp:dano in apanhar. ao_quadro drops
 * choices that no longer hold and moves the ring.
 */
#include "cliente/jogo/pvp/pvp_cliente.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/direcao.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/classes/furtividade.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/eventos/eventos_cliente.h"
#include "cliente/jogo/habilidades/apoio_grupo.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/painel_regiao.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/marcas_do_mob.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/pvp/regras_pvp.h"

namespace {

constexpr double MAOS_PX = 1.9 * TILE + 6;  // as far as they reach a monster
constexpr double JUNTO_M = 0.7, DE_LADO = 0.3;
constexpr double SEM_ESCOLHER_PX = 12 * TILE;  // so near an enemy needs not be chosen first
constexpr size_t NO_MAXIMO = 8;
constexpr double REPETIR_MS = 4000, EFEITO_MS = 2000, SOBRE_O_NOME = 36;
constexpr Cor GOLPE = "#ff9ad9", AMIGO = "#7dff9a";

}  // namespace

PvpCliente::PvpCliente(Jogo& jogo) : jogo_(jogo) { nome = "Pvp"; }

void PvpCliente::ao_entrar() {
    rede().aviso("pvp:dano").ligar(vida(), [this](const Valor& d) { apanhar(d); });
    rede().aviso("pvp:pk").ligar(vida(), [this](const Valor& d) {
        if (jogo_.jogador) jogo_.jogador->cor_pvp = d["cor"].texto();
    });
}

// --- whom ---

bool PvpCliente::pk() const {
    const Hud* hud = jogo_.hud();
    return hud && hud->regiao && hud->regiao->pk();
}

void PvpCliente::selecionar(const std::string& jid, bool atacar) {
    // While a monster is chosen na_mira yields nobody and ao_quadro ends the attack, so that
    // choice has to go first.
    jogo_.combate->limpar_alvo();
    em_si_ = false;
    alvo = jid;
    // Remembered for atacar, which refuses to fight one who was chosen for help.
    so_ajuda_ = !atacar && do_grupo(jid);
    // Choosing never opens a fight with a friend, even with atacar set; that takes a call of
    // atacar() afterwards.
    atacando_ = atacar && atacavel(jid) && !do_grupo(jid);
    som().efeito("ui_click");
}

void PvpCliente::membro(const std::string& jid) {
    // Choosing the same ally again lets go of him.
    if (alvo == jid) return limpar();
    if (!onde(jid)) return jogo_.negar("Esse aliado está longe demais: chegue perto para selecionar.");
    selecionar(jid, false);
}

void PvpCliente::limpar() {
    if (!alvo.empty() || em_si_) som().efeito("ui_click");
    alvo.clear();
    em_si_ = atacando_ = false;
}

void PvpCliente::alternar_eu() {
    // limpar resets em_si_, so its old value has to be kept for the switch.
    const bool era = em_si_;
    jogo_.combate->limpar_alvo();
    limpar();
    em_si_ = !era;
}

// In the arena they may stand on the other side.
bool PvpCliente::do_grupo(std::string_view jid) const {
    return !jogo_.eventos->no_campo() &&
           std::ranges::any_of(jogo_.apoio->grupo(), [&](const Aliado& a) { return a.jid == jid; });
}

// A friend is chosen to be helped: he is struck only by who has begun to fight him.
bool PvpCliente::fere(std::string_view jid) const {
    return atacavel(jid) && (!do_grupo(jid) || (jid == alvo && atacando_));
}

std::optional<Vec2> PvpCliente::onde(std::string_view jid) const {
    // Outros gives the feet; distances here are measured between centres, hence the shift. Empty
    // when his place is not known.
    const auto pe = jogo_.outros->onde(jid);
    return pe ? std::optional(*pe + Jogador::CENTRO) : std::nullopt;
}

bool PvpCliente::caido(std::string_view jid) const {
    const auto o = jogo_.outros->jogadores.find(jid);
    // Someone unknown is not down either, so this alone does not prove that he is there.
    return o != jogo_.outros->jogadores.end() && o->second.vida <= 0;
}

bool PvpCliente::atacavel(std::string_view jid) const {
    const auto o = jogo_.outros->jogadores.find(jid);
    // Without a connection or outside the world scene nobody can be struck.
    if (o == jogo_.outros->jogadores.end() || caido(jid) || !rede().conectado() ||
        jogo_.cena().tipo != Cena::Tipo::Mundo)
        return false;
    // On the event's field the event alone decides. Elsewhere he must be an enemy already, or PK
    // must be switched on and the area not be green.
    if (jogo_.eventos->no_campo()) return jogo_.eventos->inimigo(jid);
    return jogo_.outros->inimigo(o->second) || (pk() && !JS::v(rede().ultimo("pvp:area")["verde"]));
}

// Somebody whom nobody has to choose first.
bool PvpCliente::inimigo(std::string_view jid) const {
    // The iterator is used only after atacavel has shown that the player exists; the order of the
    // conditions matters.
    const auto o = jogo_.outros->jogadores.find(jid);
    return atacavel(jid) && !do_grupo(jid) &&
           (jogo_.eventos->no_campo() || jogo_.outros->inimigo(o->second) ||
            !o->second.ficha["cor"].vista().empty());
}

std::optional<Vec2> PvpCliente::na_mira() const {
    // Says nothing of distance: whoever calls it must compare the reach.
    return !jogo_.monstros->selecionado && fere(alvo) ? onde(alvo) : std::nullopt;
}

std::string PvpCliente::alvo_jogador(const Alvo& m, double alcance) const {
    const Vec2 eu = jogo_.jogador->centro();
    // A reach of 0 or less means bare hands: a fixed distance, and below also a look at where he
    // faces.
    const bool maos = alcance <= 0;
    double ate = maos ? MAOS_PX : alcance;
    // The chosen player goes before everything else in reach, even before a nearer monster. An
    // empty answer leaves the blow to the monster.
    if (const auto la = na_mira(); la && la->distancia(eu) <= ate) return alvo;
    if (m && m == jogo_.monstros->selecionado) return {};  // that is whom he means
    // A player takes the blow from a monster only if he is no further away: with the monster at 50
    // px, one at 60 px is passed over.
    if (m) ate = std::min(ate, m->pos.distancia(eu));
    const Vec2 rumo = seta_de(jogo_.jogador->facing);
    std::string quem;
    for (const auto& [jid, o] : jogo_.outros->jogadores) {
        const auto la = onde(jid);
        if (!la || la->distancia(eu) > ate || !inimigo(jid)) continue;
        const Vec2 para = *la - eu;
        // Hands strike forwards: the cosine must be 0.3 or more, about 72 degrees to either side.
        // Within 0.7 m the direction does not matter, as it says little so close.
        if (maos && para.comprimento() > JUNTO_M * METRO && para.normal().escalar(rumo) < DE_LADO) continue;
        // The limit shrinks to each one found, so the last to pass is the nearest.
        quem = jid, ate = para.comprimento();
    }
    return quem;
}

bool PvpCliente::atacar_mais_perto() {
    const bool na_arena = jogo_.eventos->no_campo();  // there all are known
    const auto contra = [&](const Outro& o) {
        const std::string_view jid = o.ficha["id"].vista();
        return na_arena ? atacavel(jid) : inimigo(jid);
    };
    // The choice by distance comes before any change, so finding nobody leaves the present target
    // alone.
    const std::string jid = jogo_.outros->mais_perto(jogo_.jogador->posicao, SEM_ESCOLHER_PX, contra);
    if (!jid.empty()) selecionar(jid);
    return !jid.empty();
}

bool PvpCliente::atacar() {
    // In the arena a missing or fallen target is replaced by the nearest one; elsewhere he has to
    // choose for himself.
    if (jogo_.eventos->no_campo() && !atacavel(alvo)) atacar_mais_perto();
    atacando_ = !so_ajuda_ && atacavel(alvo);
    return atacando_;
}

// --- his blows ---

void PvpCliente::golpe_jogador(const std::string& jid, double dano) {
    const std::string tipo = jogo_.combate->AP()["tipo"].texto();
    // Above 1 for a critical blow: it multiplies the damage, and golpear shows it by another kind
    // of text. After rounding at least 1 is left.
    const double critico = RegrasPvp::critico(estado().stats(), sorte());
    const Valor pedido =
        dic({{"alvo", jid}, {"d", std::max(1.0, JS::round(RegrasPvp::do_golpe(dano) * critico))}});
    if (!tipo.empty() && tipo != "garra") pedido.por("auto", 1);
    if (tipo == "semente") pedido.por("magico", true);
    som().efeito("hit");
    iniciar(golpear(jid, pedido, critico > 1));
}

// The chosen one first, then who stands nearest. Friends are spared.
std::vector<std::string> PvpCliente::atingidos(const Uso& u) const {
    const Vec2 eu = jogo_.jogador->centro();
    // An aimed skill strikes by its area, even if its shape is "single".
    const bool um = !u.mira && (u.sk["areaShape"].vista() == "single" || JS::v(u.sk["ult"]));
    const double alcance = u.alcance();
    if (um) {
        // With a monster chosen, that one has had its blow.
        const std::string jid = u.sk["targetType"].vista() == "self" || jogo_.monstros->selecionado
                                    ? ""
                                    : alvo_jogador({}, alcance);
        return jid.empty() ? std::vector<std::string>() : std::vector{jid};
    }
    const bool proprio = u.sk["targetType"].vista() == "self";
    // Without an aim it is a circle round the hero: the skill's own radius if it is cast on
    // himself, its reach otherwise.
    const Mira mira = u.mira.value_or(Mira{.onde = eu, .raio = proprio ? u.raio() : alcance});
    std::vector<std::pair<double, std::string>> perto;
    for (const auto& [jid, o] : jogo_.outros->jogadores)
        if (const auto la = onde(jid); la && mira.contem(*la) && fere(jid))
            perto.emplace_back(jid == alvo ? -1 : la->distancia(mira.onde), jid);
    // The chosen one was entered with -1, below any distance, so he comes first and survives the
    // cut to eight. Equal distances are ordered by jid.
    std::ranges::sort(perto);
    if (perto.size() > NO_MAXIMO) perto.resize(NO_MAXIMO);
    std::vector<std::string> r;
    for (auto& [d, jid] : perto) r.push_back(std::move(jid));
    return r;
}

bool PvpCliente::acerta(const Uso& u) const {
    // Written as a negation so that NaN is refused as well as 0 and less.
    if (!(RegrasPvp::da_skill(estado().character, u.sk, estado().stats()) > 0)) return false;
    // A chosen player counts even out of reach; atingidos, by contrast, holds only those whom the
    // skill would touch from here.
    const bool vai_ate_ele = !u.mira && u.sk["targetType"].vista() != "self" && na_mira();
    return vai_ate_ele || !atingidos(u).empty();
}

void PvpCliente::hab_pvp(const Uso& u) {
    const Valor st = estado().stats();
    const double cru = RegrasPvp::da_skill(estado().character, u.sk, st) * jogo_.buffs->forca_mult();
    if (!(cru > 0)) return;
    for (const std::string& jid : atingidos(u)) {
        // Drawn anew for each one struck, so one cast may be critical for some and not for others.
        const double critico = RegrasPvp::critico(st, sorte());
        iniciar(golpear(jid,
                        dic({{"alvo", jid},
                             {"d", std::max(1.0, JS::round(cru * critico))},
                             {"hab", u.sk["id"]},
                             {"magico", u.sk["damageType"].vista() == "magico"}}),
                        critico > 1));
    }
}

// Takes its arguments by value: it sleeps at co_await, and by then the caller's strings and loop
// variables may be gone.
Tarefa<void> PvpCliente::golpear(std::string jid, Valor pedido, bool critico) {
    // He may leave while the answer is on its way; the number then rises where he last stood.
    const auto antes = onde(jid);
    jogo_.furtividade->revelar("atacou");
    const Valor r = co_await rede().pedir("pvp:golpe", pedido);
    if (r["erro"].eh_texto()) {
        // Only a plain blow reports its refusal. A skill sends one request for each one struck and
        // would repeat it.
        if (!pedido.tem("hab")) recusado(jid, r["erro"].texto());
        co_return;
    }
    const auto la = onde(jid) ? onde(jid) : antes;
    if (!la || !jogo_.cena().nomes) co_return;
    const Ator* a = jogo_.outros->ator(jid);
    const Vec2 cabeca = *la - Vec2(0, (a ? a->altura() : 40) + SOBRE_O_NOME);
    const std::string n = JS::texto(r["dano"]);
    if (JS::v(r["esquivou"]))
        TextoFlutuante::mostrar(*jogo_.cena().nomes, cabeca, "Esquivou", "#cfe8ff");
    else if (critico)
        TextoFlutuante::critico(*jogo_.cena().nomes, cabeca, n);
    else
        TextoFlutuante::mostrar(*jogo_.cena().nomes, cabeca, n, GOLPE);
}

void PvpCliente::recusado(const std::string& jid, const std::string& porque) {
    // Stops the attack even when the message is held back, so that he does not go on striking in
    // vain.
    if (jid == alvo) atacando_ = false;
    const double agora = JS::agora();
    // The same reason is silent for 4 s after it was shown; a different one speaks at once.
    if (porque == recusa_ && agora - recusa_em_ < REPETIR_MS) return;
    recusa_ = porque, recusa_em_ = agora;
    jogo_.negar(porque);
}

// --- others' blows ---

void PvpCliente::apanhar(const Valor& d) {
    if (jogo_.vida->morto) return;
    jogo_.furtividade->revelar("levou dano");
    const Ator* a = jogo_.jogador->ator;
    if (JS::v(d["refletido"]))
        TextoFlutuante::mostrar(*jogo_.cena().nomes,
                                jogo_.jogador->posicao - Vec2(0, (a ? a->altura() : 40) + 28), "Refletido",
                                "#ffb0a0");
    // Fields are added below, so this is done on a copy and the notice stays as it came.
    const Valor golpe = d["srv"].clonar();
    golpe.por("id", golpe["golpeId"]);
    golpe.por("nome", JS::ou(d["nome"], "um jogador"));
    jogo_.vida->golpe(golpe);
    const Valor& ef = d["ef"];
    // Asked again because the blow just dealt may have killed him, and the fallen get no effect.
    if (!ef.eh_dic() || jogo_.vida->morto) return;
    jogo_.buffs->aplicar_no_heroi(ef["tipo"].vista(), ef["ms"].real(EFEITO_MS), 1, JS::ou(ef["dano"], 10.0),
                                  true);
}

// --- redemption ---

void PvpCliente::redimir(std::string item) { iniciar(pedir_redencao(std::move(item))); }

Tarefa<void> PvpCliente::pedir_redencao(std::string item) {
    const Valor pedido = dic({{"id", item}});
    const Valor r = co_await rede().pedir("pvp:redencao", pedido);
    if (r["erro"].eh_texto())
        jogo_.negar(r["erro"].texto());
    else
        jogo_.dizer(frase("Redenção: sua contagem de PK agora é %s.", JS::ou(r["pk"]["mortes"], 0.0)));
}

// --- every frame ---

void PvpCliente::ao_quadro(double) {
    // Who has left the list of players cannot stay chosen. This goes first, so that what follows
    // judges the target that remains.
    if (!alvo.empty() && !jogo_.outros->jogadores.contains(alvo)) alvo.clear();
    if (jogo_.monstros->selecionado) em_si_ = atacando_ = false;
    if (jogo_.vida->morto || !atacavel(alvo)) atacando_ = false;
    marcar_chao();
}

// The same ring as under a chosen monster; a green one for whom he would help.
void PvpCliente::marcar_chao() {
    const Ator* a = em_si_ ? jogo_.jogador->ator : jogo_.outros->ator(alvo);
    const bool ha = a && !jogo_.monstros->selecionado &&
                    (em_si_ || (a->visivel && jogo_.outros->jogadores[alvo].vida > 0));
    // Made when first needed, afterwards only hidden and shown again. Hidden, too, while a monster
    // is chosen or the target has no life left.
    if (ha && !anel_) {
        anel_ = jogo_.cena().objetos->criar<AnelDeAlvo>();
        anel_->adianta = -40;
    }
    if (!anel_) return;
    if (ha)
        anel_->por(em_si_ ? jogo_.jogador->posicao : a->posicao, a->altura(),
                   em_si_ || !atacavel(alvo) ? std::optional(AMIGO) : std::nullopt);
    else
        anel_->visivel = false;
}
