/*
 * Carries a player's blow on another from the claim to the harm. golpe asks whether he may strike,
 * limits what he claims, marks the fight and rolls the result; acertar then books it and tells the
 * target's game. An effect that harms over time goes into a shared list of wounds, which passo
 * works through on a timer. A skill that hits may come back from the target's blades through
 * devolver, which uses acertar with the roles exchanged.
 */
#include "servidor/jogo/pvp/golpes.h"

#include <algorithm>
#include <cmath>

#include "comum/acaso.h"
#include "comum/ajustes.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/pvp/regras_pvp.h"
#include "motor/tempo/laco.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/jogo/combate/combate_servidor.h"
#include "servidor/jogo/eventos/eventos_servidor.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/pvp/pvp_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"
#include "servidor/teste/modo_teste.h"

namespace {

// The wounds are looked at each 50 ms. The distance of 99 stands for players who are not on the
// same map.
constexpr double PASSO_S = 0.05, OUTRO_MAPA_M = 99;
constexpr double TIRO_MAIS = 1.6, TIRO_FOLGA_TILES = 2;  // a shot flies while both run
// How long the blades stand when their skill does not say, and how much later a hit is still
// thrown back.
constexpr double BARREIRA_MS = 7000, BARREIRA_FOLGA_MS = 400;

// What softens each harm that goes on; a control has none.
constexpr std::pair<std::string_view, const char*> DANOS[] = {{"sangramento", "sangramentoHeroi"},
                                                              {"veneno", "veneno"},
                                                              {"queimadura", "queimadura"},
                                                              {"queimaduraFrio", "queimaduraFrio"}};
// Gives the name under which the rules soften that harm, or nullptr for an effect that does no
// harm over time. ferir uses the nullptr to leave such effects out of the list.
const char* dano_de(std::string_view efeito) {
    const auto* d = std::ranges::find(DANOS, efeito, &std::pair<std::string_view, const char*>::first);
    return d == std::end(DANOS) ? nullptr : d->second;
}

// Settings for wounds: whether they are counted, the harm when the effect names none, and the time
// between two ticks.
struct ManaPorDano {
    bool ativo = true;
    double dano = 10, cada_ms = 1000;
    void campos(auto&& f) { f("ativo", ativo), f("dotPvpDano", dano), f("dotPvpTickMs", cada_ms); }
};
const ManaPorDano& mana_por_dano() { return ajustes<ManaPorDano>("game", "combat", "manaPorDano"); }

// Unlike the distance in the attack check, this one stays finite on different maps, since it goes
// into the roll as a number.
double metros(const Conexao::Ref& a, const Conexao::Ref& b) {
    const auto &eu = a->estado<Presenca>().pos, &ele = b->estado<Presenca>().pos;
    return eu && ele && eu->mapa == ele->mapa ? eu->distancia(*ele) / METRO : OUTRO_MAPA_M;
}

}  // namespace

Golpes::Golpes(Servidor& s) : s_(s) {
    laco().cada(vida_, PASSO_S, [this] { passo(); });
}

double Golpes::alcance(const Conexao::Ref& cx, const std::string& hab, bool de_longe) {
    const double perto = PvpServidor::alcance();
    if (!hab.empty()) return std::max(perto, s_.habs->alcance_px(cx, hab));
    const Valor ataque = RegrasHab::spec(cx->ch)["ataquePadrao"];
    if (!de_longe || ataque["tipo"].vista() == "garra") return perto;
    return std::max(perto, (ataque["alcanceM"].real() * TIRO_MAIS + TIRO_FOLGA_TILES) * TILE);
}

// How much of it he can have dealt; 0: it does not count at all.
double Golpes::conta(const Conexao::Ref& cx, const Conexao::Ref& alvo, double dano, double maximo) {
    const bool livre = modo_teste().isento(cx->admin());
    // Too large a claim is refused and logged, not cut down to the limit. Those exempt in a test
    // are spared the limit only: their harm must still be a finite number above 0.
    if (!std::isfinite(dano) || !(dano > 0) || (dano > maximo && !livre)) {
        s_.banco.registrar(cx, "seguranca:pvp",
                           frase("%s: golpe de %s em jogador (máximo %s)", cx->pers->nome, dano, maximo));
        return 0;
    }
    if (livre) return dano;
    // On players his blows are weaker by a share, and what his class is worth comes later.
    const auto classe = RegrasCombate::f_classe(cx->ch["classId"].vista(), Personagem::nivel(cx->ch));
    // The target's place is used without a test. That holds because golpe asks pode_atacar first,
    // which refuses when either of the two has no place.
    const auto& la = alvo->estado<Presenca>().pos;
    // `mais` is a bonus on top of 1, so the wanted factor is divided by the class factors and
    // lowered by 1. With a player share of 0.6 and class factors 1.2 and 1, it is 0.6 / 1.2 - 1 =
    // -0.5.
    return JS::round(
        s_.combate->conta(cx,
                          {.id = MundoServidor::jid(*alvo),
                           .x = la->x,
                           .y = la->y,
                           .t = {},
                           .mais = RegrasPvp::do_golpe(1) / (classe.dano * classe.dano_monstro) - 1,
                           .jogador = true},
                          dano));
}

// Handles the whole blow. Nothing is marked or sent until permission, skill and claimed harm have
// all passed.
Valor Golpes::golpe(const Conexao::Ref& cx, const Valor& m) {
    const Conexao::Ref alvo = s_.presentes.do_jid(m["alvo"].vista());
    const std::string hab = m["hab"].texto();
    if (s_.vida->morto(cx)) return recusa("Você está caído.");
    // An empty answer means he may. It also proves that there is a target, since pode_atacar
    // refuses a null one, so `alvo` can be used freely from here on.
    if (const std::string nao = s_.pvp->pode_atacar(cx, alvo, alcance(cx, hab, JS::v(m["auto"])));
        !nao.empty())
        return recusa(nao);
    double maximo = s_.combate->max_de(cx);
    Valor efeito;
    // A skill brings its own limit and perhaps an effect. It is asked only after permission, so a
    // forbidden blow does not reach it.
    if (!hab.empty()) {
        const Valor r = s_.habs->pvp_hab(cx, hab, MundoServidor::jid(*alvo));
        if (r.tem("erro")) return r;
        maximo = r["max"].real(), efeito = r["ef"];
    }
    const double dano = conta(cx, alvo, JS::round(JS::num(m["d"])), maximo);
    if (!(dano > 0)) return recusa("Golpe recusado.");

    // Must come before the harm is sent: it opens the attacker's entry on the target, and life
    // lost later is added to that entry.
    s_.pvp->marcar_golpe(cx, alvo);
    s_.eventos->agiu(cx);
    em_luta::bateu(cx);
    // A blow ends hiding for both, the one who strikes and the one who is struck.
    for (const Conexao::Ref& um : {cx, alvo}) {
        um->estado<Presenca>().furtivo_ate = 0;
        s_.vida->marcar_pvp(um);
    }
    // Which armour answers is not for his game to say.
    const bool magico = hab.empty() ? RegrasHab::spec(cx->ch)["ataquePadrao"]["tipo"].vista() == "semente"
                                    : RegrasHab::skill(cx->ch, hab)["damageType"].vista() == "magico";
    const Valor rolagem = RegrasPvp::rolar(
        cx->ch, alvo->ch, {.dano = dano, .magico = magico, .metros = metros(cx, alvo)}, s_.acaso);
    const bool esquivou = JS::v(rolagem["esquivou"]);
    const Valor aviso = dic({{"d", dano}, {"magico", magico}});
    // A dodged blow brings no effect. The effect's harm is scaled before it is sent and stored, so
    // the target's game and the server's list work with the same number, at least 1.
    if (!esquivou && efeito.eh_dic()) {
        if (const double dele = efeito["dano"].real(); dele > 0)
            efeito.por("dano", std::max(1.0, JS::round(dele * RegrasPvp::fator(cx->ch, alvo->ch))));
        aviso.por("ef", efeito);
        ferir(cx, alvo, efeito);
    }
    acertar(cx, alvo, rolagem, aviso);
    // Only a skill that hit can be thrown back, never a plain blow.
    if (!esquivou && !hab.empty()) devolver(cx, alvo, rolagem["dano"].real());
    return feito({{"cor", PvpServidor::cor(cx)},
                  {"flagAte", PvpServidor::rosa_ate(cx)},
                  {"dano", esquivou ? Valor(0) : rolagem["dano"]},
                  {"esquivou", esquivou}});
}

// It waits for what the target's game makes of it. Nothing waits for one who just woke up.
void Golpes::acertar(const Conexao::Ref& de, const Conexao::Ref& em, const Valor& rolagem,
                     const Valor& aviso) {
    const Valor numero = s_.vida->golpe(em, rolagem, de->pers->nome);
    // No number was given, so the blow does not count and nobody hears of it. A dodge goes on,
    // since his game still shows it.
    if (numero.nulo() && !JS::v(rolagem["esquivou"])) return;
    // The number goes into a copy, because golpe still reads the roll after this call.
    const Valor srv = rolagem.clonar();
    srv.por("golpeId", numero);
    aviso.fundir(dic({{"de", MundoServidor::jid(*de)},
                      {"nome", de->pers->nome},
                      {"nivel", Personagem::nivel(de->ch)},
                      {"srv", srv}}));
    s_.rede.avisar(em, "pvp:dano", aviso);
    // Mana is earned only for life that was there to take: a roll of 500 on a target with 120 left
    // counts as 120.
    if (!numero.nulo()) s_.vida->mana_por_dano(de, std::min(rolagem["dano"].real(), s_.vida->estado(em).hp));
}

// --- a harm that goes on ---

void Golpes::ferir(const Conexao::Ref& cx, const Conexao::Ref& alvo, const Valor& efeito) {
    // Puts a wound on the list or renews one that is there.
    const ManaPorDano& r = mana_por_dano();
    const std::string tipo = efeito["tipo"].texto();
    if (!r.ativo || !dano_de(tipo)) return;
    const double agora = JS::agora(), ate = agora + efeito["ms"].real(),
                 dano = efeito["dano"].real() > 0 ? efeito["dano"].real() : r.dano;
    // One wound for each attacker, target and kind. A second hit does not stack: it keeps the
    // later end and the stronger harm, and leaves the next tick where it was, so quick hits cannot
    // push it back.
    const auto velho = std::ranges::find_if(ferimentos_, [&](const Ferimento& f) {
        return f.de == cx->pers_id() && f.em == alvo->pers_id() && f.tipo == tipo;
    });
    if (velho == ferimentos_.end())
        ferimentos_.push_back({cx->pers_id(), alvo->pers_id(), tipo, dano, ate, agora + r.cada_ms});
    else
        velho->ate = std::max(velho->ate, ate), velho->dano = std::max(velho->dano, dano);
}

// Works through all wounds and drops those that are over. It takes no life itself; it reckons what
// a tick is worth and credits the attacker.
void Golpes::passo() {
    if (ferimentos_.empty()) return;
    const double agora = JS::agora();
    const ManaPorDano& r = mana_por_dano();
    std::erase_if(ferimentos_, [&](Ferimento& f) {
        const Conexao::Ref de = s_.presentes.do_personagem(f.de), em = s_.presentes.do_personagem(f.em);
        // The end is looked at before the tick, so a tick that falls due at the very end no longer
        // counts. A wound also ends when either of the two leaves or dies.
        if (!de || !em || agora >= f.ate || s_.vida->morto(de) || s_.vida->morto(em)) return true;
        if (agora < f.proximo) return false;
        f.proximo = agora + r.cada_ms;
        // Every draw gives the same middle value, so equal ticks are reckoned equally and luck
        // plays no part.
        Acaso sempre_igual({0.5});
        const Valor tirou = RegrasCombate::dano_recebido(em->ch,
                                                         {.valor = f.dano,
                                                          .nivel = Personagem::nivel(de->ch),
                                                          .dot = true,
                                                          .dot_tipo = dano_de(f.tipo),
                                                          .jogador = true},
                                                         sempre_igual);
        const double vida = std::min(tirou["dano"].real(), s_.vida->estado(em).hp);
        // Moves the loss onto the attacker's account, which counts when it is asked who killed the
        // target.
        s_.pvp->sangrou(em, vida, de);
        s_.vida->mana_por_dano(de, vida);
        return false;
    });
}

// --- blades that throw a skill back ---

void Golpes::devolver(const Conexao::Ref& cx, const Conexao::Ref& alvo, double dano) {
    // Looks for the blade skill among the target's skills. The first one found decides, whether or
    // not it throws anything back.
    for (const Valor& sk : RegrasHab::spec(alvo->ch)["skills"].elementos()) {
        if (sk["combatProfile"].vista() != "barreiraLaminas") continue;
        double parte = 0;
        for (const Valor& e : RegrasHab::efeitos(alvo->ch, sk))
            if (e["tipo"].vista() == "refleteHabilidadesJogador") parte = e["valor"].real(0.5);
        // The last use of the skill tells whether the blades still stand: with 7000 ms and the
        // slack of 400, a use 7.2 seconds ago still counts and one 7.5 seconds ago does not.
        const auto& usos = alvo->estado<HabilidadesServidor::Estado>().usos;
        const auto dela = usos.find(sk["id"].vista());
        const double dura = sk["barreiraLaminas"]["duracaoMs"].real(BARREIRA_MS) + BARREIRA_FOLGA_MS;
        const double volta = JS::round(dano * parte);
        // Nothing comes back when the share rounds to 0, when the skill was never used, or when
        // the blades are down.
        if (volta <= 0 || dela == usos.end() || dela->second.empty() ||
            JS::agora() - dela->second.back() > dura)
            return;
        // Straight to acertar and not through golpe, so what was thrown back cannot be thrown back
        // again.
        return acertar(alvo, cx, dic({{"dano", volta}}),
                       dic({{"d", volta}, {"magico", false}, {"refletido", true}}));
    }
}
