/*
 * Keeps the life of a boss and the list of who fights it, one entry per map and boss, and tells
 * the players on that map how it stands. Hits come in through golpe: luta_aqui finds the fight by
 * way of the director's encounter, tocar enters the hitter, the life goes down, and then morrer
 * ends the fight and pays the loot, or ajustar fits the life to the number of fighters. Heals by
 * players take the same road without the damage. The ticks finish what calls leave over: notices
 * held back, and life added for fighters who have since stopped.
 */
#include "servidor/jogo/chefes/chefes_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/chefes/regras_chefes.h"
#include "comum/regras/combate/regras_combate.h"
#include "servidor/jogo/chefes/chefe_diretor.h"
#include "servidor/jogo/masmorras/masmorras_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/rede/tentativas.h"
#include "servidor/servidor.h"

namespace {

constexpr double VIDA_HZ = 4, ESQUECE_MS = 600000, CURA_CONTA_MS = 30000, CURA_MAX = 1e6;
constexpr double GRUPO = 5, MAIS_POR_PESSOA = 0.1, ATACANDO_MS = 15000;
constexpr double TARDE = 0.5, VIDA_DE_MISSAO = 0.5;
// Entries that come to nothing count towards this too.
constexpr int64_t GOLPES_MAX = 60;

Valor geral() { return dados().obter("bosses")["geral"]; }
double do_grupo(const char* k, double padrao) { return geral()["grupo"][k].real(padrao); }
double regra(const char* k, double padrao) { return dados().obter("servidor")["chefes"][k].real(padrao); }

// Its record as fights know monsters; null for an unknown boss.
Valor tipo_de(const std::string& id) {
    const Valor def = dados().obter("bosses")["chefes"][id];
    if (!def.eh_dic()) return {};
    const Valor t = RegrasCombate::efetivo(dic({{"name", def["nome"]},
                                                {"level", def["nivel"]},
                                                {"hp", def["vida"]},
                                                {"atq", def["ataque"]},
                                                {"def", def["defesa"]},
                                                {"xp", def["xp"]},
                                                {"category", "chefe"},
                                                {"familia", "CHEFE"},
                                                {"coinMult", JS::ou(geral()["escala"]["moedas"], 1.0)},
                                                {"bolsa", def["bolsa"]},
                                                {"chefe", id}}));
    // Comes after efetivo so that the factor acts on the finished life; rounding keeps it whole.
    t.por("hp", JS::round(t["hp"].real() * JS::ou(geral()["vidaMult"], 1.0)));
    return t;
}

}  // namespace

// --- a fight begins ---

LutaRef ChefesServidor::luta_de(const std::string& mapa, const std::string& chefe, bool nova) {
    // The brackets put an empty entry in the map when there is none, so each way out must fill it
    // or erase it: the ticks follow these pointers without asking.
    LutaRef& l = lutas_[mapa + "|" + chefe];
    if (l && !nova) return l;
    Valor t = tipo_de(chefe);
    if (t.nulo()) return lutas_.erase(mapa + "|" + chefe), nullptr;
    if (const auto missao = s_.masmorras->masm_missao_de(mapa)) {
        // Level first, then the share of life: 1000 after scaling and no vidaChefe gives 500, and
        // never less than 1.
        t = RegrasCombate::escalar_para(t, missao->cfg["nivel"].real());
        t.por("hp", std::max(1.0, JS::round(t["hp"].real() * missao->cfg["vidaChefe"].real(VIDA_DE_MISSAO))));
    }
    // A new object instead of a reset, so whoever still holds the old fight keeps it unchanged.
    l = std::make_shared<LutaDeChefe>();
    l->chefe = chefe, l->mapa = mapa, l->tipo = t;
    l->hp = l->max = l->base = t["hp"].real(1), l->ataque = t["atq"].real();
    l->tocada = JS::agora();
    return l;
}

// A fight that has ended stays ended. Clearing the list also lifts every "tarde" and "parou", and
// the life added for a large group goes with it.
void ChefesServidor::recomecar(const LutaRef& l) {
    if (!l || l->fim) return;
    l->hp = l->max = l->base;
    l->partes.clear();
    avisar(*l, true);
}

// The living one where he is.
LutaRef ChefesServidor::luta_aqui(const Conexao::Ref& cx, std::string_view chefe) const {
    const auto& pos = cx->estado<Presenca>().pos;
    const auto* e = pos ? s_.diretor->encontro(pos->mapa) : nullptr;
    return e && !e->morto && (chefe.empty() || e->chefe == chefe) ? e->luta : nullptr;
}

// --- who takes part ---

LutaDeChefe::Parte& ChefesServidor::tocar(LutaDeChefe& l, const Conexao::Ref& cx, double agora) {
    auto p = std::ranges::find(l.partes, cx->pers_id(), &LutaDeChefe::Parte::id);
    if (p == l.partes.end()) {
        // Judged once, on entering, and before his own blow is taken off: with max 1000 and a
        // share of 0.5, who comes in at 499 is late, at 500 he is not.
        const bool tarde = l.hp < l.max * do_grupo("saqueVidaMinPct", TARDE);
        l.partes.push_back({.id = cx->pers_id(),
                            .nome = cx->pers->nome,
                            .rede = rede_de(cx->ip),
                            .fora = tarde ? "tarde" : nullptr});
        p = l.partes.end() - 1;
    } else if (!p->fora && agora - p->tocou > RegrasChefes::pausa_ms()) {
        // Compared before tocou is renewed below. A reason once set stays, even if he fights on.
        p->fora = "parou";
    }
    p->tocou = l.tocada = agora;
    return *p;
}

// The more fight it at once, the more life it has.
void ChefesServidor::ajustar(LutaDeChefe& l, double agora) {
    if (l.fim) return;
    const double janela = do_grupo("atacandoMs", ATACANDO_MS);
    // Only who has hit or healed within the window counts; being on the list is not enough.
    const auto ativos = static_cast<double>(std::ranges::count_if(l.partes, [&](const auto& p) {
        return std::max(p.bateu, p.curou) > 0 && agora - std::max(p.bateu, p.curou) <= janela;
    }));
    // With base 1000, 0.1 for each and a group of 5, seven fighters give max 1200, and life at 600
    // becomes 800. When two stop, 200 goes again; the clamp leaves at least 1, so nobody's leaving
    // kills the boss.
    const double cada = JS::round(l.base * do_grupo("extraPct", MAIS_POR_PESSOA)),
                 max = l.base + cada * std::max(0.0, ativos - do_grupo("base", GRUPO)), mais = max - l.max;
    if (mais == 0) return;
    l.max = max;
    l.hp = std::clamp(l.hp + mais, 1.0, max);
    avisar(l, true);
}

std::string ChefesServidor::golpe(const Conexao::Ref& cx, const Valor& e, double alcance,
                                  const std::function<double(double dano, double x, double y)>& conta) {
    const std::string id = e["d"]["ch"].texto();
    if (!dados().obter("bosses")["chefes"].tem(id)) return "chefe que não existe";
    const LutaRef l = luta_aqui(cx, id);
    if (!l || l->fim) return {};  // hits that were under way when it fell, or when he left
    // Both can be followed without asking, since luta_aqui gives a fight only where he has a
    // position and the director has a boss on that map.
    const auto& eu = *cx->estado<Presenca>().pos;
    const auto& ele = *s_.diretor->encontro(eu.mapa);
    if (ele.sala->fechada()) return "atrás do portão";
    const double d = ele.pos.distancia(eu);
    if (d > alcance && !s_.vida->protegido(cx))
        return "longe demais (" + texto_de_numero(JS::round(d)) + " px)";

    const double agora = JS::agora();
    double efetivo = 0;
    int64_t lidos = 0;
    for (const Valor& g : e["g"].elementos()) {
        if (++lidos > GOLPES_MAX || l->hp <= 0) break;
        const double dito = JS::round(JS::num(g));
        // Zero, negative and non-finite numbers are dropped here, so they neither hurt the boss
        // nor make him a partaker.
        const double dano = dito > 0 && std::isfinite(dito) ? conta(dito, ele.pos.x, ele.pos.y) : 0;
        if (dano <= 0) continue;
        auto& p = tocar(*l, cx, agora);
        // Only life that was there counts for mana: a hit of 100 on the last 30 gives 30, while
        // his own tally gets the full 100.
        efetivo += std::min(dano, l->hp);
        l->hp -= dano, p.dano += dano, p.bateu = agora;
    }
    if (efetivo > 0) s_.vida->mana_por_dano(cx, efetivo);
    // Must come before ajustar, whose clamp could lift a fallen boss back to 1.
    if (l->hp <= 0) return morrer(*l), "";
    ajustar(*l, agora);
    avisar(*l);
    return {};
}

void ChefesServidor::cura_no_mapa(const Conexao::Ref& cx, double n) {
    const LutaRef l = luta_aqui(cx);
    const double agora = JS::agora();
    // Healing cannot open a fight, only join one touched within the last 30 seconds; the negated
    // test turns away NaN as well as negatives.
    if (!(n >= 0) || !l || l->fim || l->partes.empty() || agora - l->tocada > CURA_CONTA_MS) return;
    if (!s_.diretor->segue(cx)) return;  // whoever heals from the door takes no part in the fight
    auto& p = tocar(*l, cx, agora);
    p.cura += std::min(n, CURA_MAX), p.curou = agora;
    ajustar(*l, agora);
}

void ChefesServidor::curar(const LutaRef& l, double n) {
    // Heals the boss itself, up to its present max; one that has fallen is not brought back.
    if (!l || l->fim || l->hp <= 0 || !(n > 0)) return;
    l->hp = std::min(l->max, l->hp + n);
    avisar(*l);
}

void ChefesServidor::morrer(LutaDeChefe& l) {
    // The end is marked before anything is told or paid, and from then on golpe, ajustar, curar
    // and recomecar leave the fight alone.
    l.fim = true, l.fim_em = JS::agora(), l.hp = 0;
    avisar(l, true);
    saque.pagar(l);
}

// --- what players hear ---

Valor ChefesServidor::vida(const LutaDeChefe& l) {
    return dic({{"chefe", l.chefe},
                {"nivel", l.tipo["level"]},
                {"hp", std::max(0.0, JS::round(l.hp))},
                {"max", l.max},
                {"n", l.partes.size()}});
}

void ChefesServidor::avisar(LutaDeChefe& l, bool ja) {
    const double agora = JS::agora();
    // At 4 a second the gap is 250 ms: a change 100 ms after the last notice only sets the flag,
    // and a later tick sends the life as it is by then.
    l.avisar = !ja && agora - l.avisada_em < 1000 / regra("vidaHz", VIDA_HZ);
    if (l.avisar) return;
    l.avisada_em = agora;
    s_.rede.avisar(s_.mundo->todos_em(l.mapa), "chefe:vida", vida(l));
}

void ChefesServidor::tick() {
    for (const auto& [k, l] : lutas_)
        if (l->avisar) avisar(*l);
}

void ChefesServidor::tick_grupo() {
    const double agora = JS::agora();
    // Only fights above their base need this: growth comes with a hit or heal, but a window runs
    // out without anybody acting.
    for (const auto& [k, l] : lutas_)
        if (l->max > l->base) ajustar(*l, agora);
}

void ChefesServidor::limpar() {
    const double velha = JS::agora() - regra("esqueceMs", ESQUECE_MS);
    std::erase_if(lutas_, [&](const auto& par) {
        const LutaRef& l = par.second;
        // A count of 1 means that only this map holds it. The reference above matters, as a copy
        // would make it 2.
        return l.use_count() == 1 && std::max(l->tocada, l->fim_em) < velha;
    });
}

// Who has just come has not heard what stood there before.
Valor ChefesServidor::nasceu(const Conexao::Ref& cx, const Valor& m) {
    s_.diretor->contar(cx);
    if (const LutaRef l = luta_aqui(cx, m["chefe"].vista())) s_.rede.avisar(cx, "chefe:vida", vida(*l));
    return ciente(cx, m);
}

Valor ChefesServidor::estado(const Conexao::Ref& cx, const Valor& m) {
    // A dead boss is refused like an unknown one, because luta_aqui passes over it.
    const LutaRef l = luta_aqui(cx, m["chefe"].vista());
    if (!l) return recusa("Chefe desconhecido.");
    return feito({{"hp", std::max(0.0, JS::round(l->hp))}, {"max", l->max}, {"fim", l->fim}});
}

// Changes nothing; the answer only says that the server sees to it.
Valor ChefesServidor::ciente(const Conexao::Ref&, const Valor&) { return feito({{"servidor", true}}); }
