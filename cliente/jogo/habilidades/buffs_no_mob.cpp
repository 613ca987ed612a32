// What works on monsters, and what hurts them as long as it lasts.
#include <algorithm>

#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/combate/na_luta.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/escuridao_cliente.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/tabelas.h"
#include "comum/texto.h"

namespace {

// A monster that moved no more than PARADO_PX between two ticks counts as standing still.
constexpr double ACIMA = 22, PARADO_PX = 2;
// The order here is the slot order of Feridas::dots and the order in which machucar lets them
// hurt.
constexpr Estado DOTS[] = {Estado::Queimadura, Estado::QueimaduraFrio, Estado::Veneno, Estado::Agonia};

// When each wound hurts next, and whether it has stood still meanwhile.
struct Feridas {
    // Time of the next bleeding hit, on the clock of JS::agora().
    double sangue = 0;
    // One slot per entry of DOTS: when it hurts next, how many ms the monster has stood still, and
    // where it was at the last tick.
    struct Uma {
        double proximo = 0, parado = 0;
        Vec2 onde;
    } dots[std::size(DOTS)];
};

// A state outside DOTS gives std::size(DOTS), one past the last slot, so ask eh_dot before using
// it as an index.
size_t indice(Estado e) { return static_cast<size_t>(std::ranges::find(DOTS, e) - std::begin(DOTS)); }
bool eh_dot(Estado e) { return indice(e) < std::size(DOTS); }

// The hero's stat that strengthens this wound. Whatever is not one of the three named falls to
// magiaSangue; among DOTS that is Agonia.
const char* escola(Estado e) {
    return e == Estado::Queimadura       ? "magiaFogo"
           : e == Estado::QueimaduraFrio ? "magiaGelo"
           : e == Estado::Veneno         ? "artesVenenosas"
                                         : "magiaSangue";
}

// A single stack shows no number: 1 gives an empty text, 3 gives ×3.
std::string rotulo(double n) { return n > 1 ? frase("×%s", JS::texto(n)) : ""; }
std::string nome_de(Estado e) { return JS::ou(tabelas::buff(regra(e).nome)["nome"], regra(e).nome); }

}  // namespace

// Sends each state to whoever keeps its rules: a stun goes through the habituation of atordoar,
// bleeding and DOTS need their clocks set, and the rest is written straight into `estados`. The
// result tells only that the monster was there; a stun it was immune to gives true as well.
bool BuffsJogo::aplicar(const Alvo& m, Estado e, double ms, double n) {
    if (!m) return false;
    if (e == Estado::Atordoamento) {
        jogo_.habilidades->atordoar(m, ms);
        return true;
    }
    if (e == Estado::Sangramento) return sangrar(m, n, ms), true;
    if (eh_dot(e)) return dot_mob(m, e, n, ms), true;
    // Fear without a time of its own takes it from the table, or 1000 ms when the table has none.
    if (e == Estado::Medo && !(ms > 0)) ms = tabelas::efeito("medo")["fugirMs"].real(1000);
    // Asked before `por`, since afterwards the state is there in either case.
    const bool novo = !m->estados[e];
    m->estados.por(e, ms, n);
    // Who strikes it ten times a second need not read it ten times.
    if (novo || regra(e).teto > 1) icone(m->cabeca() - Vec2(0, ACIMA), regra(e).nome, rotulo(n), nome_de(e));
    return true;
}

// The first wound waits one second before it hurts. Stacks added while it still bleeds leave the
// clock alone, so fast blows neither hasten nor put off the next hit.
void BuffsJogo::sangrar(const Alvo& m, double n, double ms) {
    if (!m) return;
    auto& f = m->lembrar<Feridas>();
    if (!m->estados[Estado::Sangramento]) f.sangue = std::max(f.sangue, JS::agora() + SEGUNDO_MS);
    m->estados.por(Estado::Sangramento, ms, n);
    const Efeito sede = passiva_ativa("sedeDeSangue");
    // The passive's extra stack comes only when the roll falls below chanceExtra, and it has its
    // own time, extraMs.
    if (!sede || sorte()() >= sede["chanceExtra"]) return;
    m->estados.por(Estado::Sangramento, sede["extraMs"], 1);
    icone(m->cabeca() + Vec2(14, 0), "sangramento", "+1", "+1 Sangramento");
}

// A new wound resets its whole slot: first tick in one second, nothing stood still yet, measured
// from where the monster is now. Renewing it keeps the slot, otherwise someone who strikes more
// than once a second would push the tick away forever.
void BuffsJogo::dot_mob(const Alvo& m, Estado e, double n, double ms) {
    if (!m || !eh_dot(e)) return;
    const bool novo = !m->estados[e];
    if (novo) m->lembrar<Feridas>().dots[indice(e)] = {JS::agora() + SEGUNDO_MS, 0, m->pos};
    m->estados.por(e, ms, n);
    if (novo) icone(m->cabeca() - Vec2(0, ACIMA), regra(e).nome, rotulo(m->estados[e]), nome_de(e));
    // Told at each application, renewals too, and after the state is set, so the listeners find it
    // on the monster.
    for (NaLuta* quem : jogo_.na_luta) quem->ao_dot_mob(m, regra(e).nome);
}

// Takes life directly instead of going through hit_mob. The multipliers of all listeners are
// gathered first; then each mult_continuo gets the result of the one before, so their order in
// `na_luta` can matter.
void BuffsJogo::dano_continuo(const Alvo& m, double raw, bool magico, Cor cor, std::string_view ef) {
    if (!m || fora_de_alcance(m) || jogo_.escuridao->bloqueia(m)) return;
    const double def = magico ? jogo_.combate->mob_mdef(*m) : m->t["def"].real();
    const double vulneravel =
        1 + tabelas::efeito("vulnerabilidade")["porAcumulo"].real(0.03) * m->estados[Estado::Vulnerabilidade];
    double mult = 1;
    for (NaLuta* quem : jogo_.na_luta) mult *= quem->mult_dot(m, ef, magico);
    raw *= mult;
    for (NaLuta* quem : jogo_.na_luta) raw = quem->mult_continuo(m, raw, magico);
    // Defence divides rather than subtracts: raw 50 with 2 stacks of vulnerability at 0.03 against
    // 25 defence is 50 * 1.06 * 100 / 125 = 42.4, so 42. At least 1 gets through.
    const double dano = std::max(1.0, JS::round(raw * vulneravel * 100 / (100 + def)));
    jogo_.monstros->tirar_vida(m, dano);
    TextoFlutuante::mostrar(*jogo_.cena().nomes, m->cabeca(), texto_de_numero(dano), cor);
    // The monster may be dead when this returns, so callers that go on must look again, as um_dot
    // does.
    if (m->hp <= 0) jogo_.monstros->matar(m);
}

// --- once a second each ---

// Whoever fell or fled has left it behind: the server would not believe the hit.
bool BuffsJogo::fora_de_alcance(const Alvo& m) const {
    constexpr double LONGE_PX = 580;
    return m->pos.distancia(jogo_.jogador->centro()) > LONGE_PX;
}

// Out of reach nothing ticks and no clock moves. Back in reach, a wound that is overdue hurts
// once; the seconds missed are not made up.
void BuffsJogo::machucar(const Alvo& m, double agora) {
    if (fora_de_alcance(m)) return;
    const double sangue = m->estados[Estado::Sangramento];
    if (sangue > 0 && agora >= m->lembrar<Feridas>().sangue) {
        // Counted from now and not from the time it was due, so a long frame brings one hit and
        // not several.
        m->lembrar<Feridas>().sangue = agora + SEGUNDO_MS;
        const Valor st = estado().stats();
        const Efeito sede = passiva_ativa("sedeDeSangue");
        // Frenzy strengthens only the passive's share: danoSangramento 0.5 with frenesi 0.2 gives
        // 1 + 0.5 * 1.2 = 1.6.
        const double mais = sede ? 1 + sede["danoSangramento"] * (1 + st["frenesi"].real()) : 1;
        jogo_.combate->hit_mob(m,
                               st["atq"].real() *
                                   tabelas::efeito("sangramento")["danoPorAcumuloAtq"].real(0.05) * sangue *
                                   mais * (1 + st["magiaSangue"].real()),
                               {.cor = "#ff5050"});
    }
    for (const Estado e : DOTS) {
        // Asked before each one, because the bleeding or the wound before it may have killed the
        // monster.
        if (!m || m->caido()) return;
        um_dot(m, e, agora);
    }
}

void BuffsJogo::um_dot(const Alvo& m, Estado e, double agora) {
    const double n = m->estados[e];
    if (n <= 0) return;
    auto& f = m->lembrar<Feridas>().dots[indice(e)];
    if (agora < f.proximo) return;
    f.proximo = agora + SEGUNDO_MS;
    const std::string_view tipo = regra(e).nome;
    const Valor ef = tabelas::efeito(tipo), st = estado().stats();
    // An effect that names danoPorAcumuloAtq grows with attack, the others with magic. With 100
    // magic, the default 0.12, 3 stacks and 0.1 in the school, the raw damage is 100 * 0.12 * 3 *
    // 1.1 = 39.6.
    const double base = ef.tem("danoPorAcumuloAtq") ? st["atq"].real() * ef["danoPorAcumuloAtq"].real()
                                                    : st["mag"].real() * ef["danoPorAcumuloMag"].real(0.12);
    dano_continuo(m, base * n * (1 + st[escola(e)].real()), ef["dano"].vista() == "magico",
                  Cor::de(tabelas::buff(tipo)["cor"].vista(), BRANCO), tipo);
    if (!m || m->caido()) return;
    if (sorte()() < ef["medoChance"].real()) aplicar(m, Estado::Medo, JS::ou(ef["medoMs"], 1000.0));
    // From here on only for effects that reward standing still.
    if (!JS::v(ef["paradoMs"])) return;
    // Frost bites deeper into who does not move.
    f.parado = m->pos.distancia(f.onde) > PARADO_PX ? 0 : f.parado + SEGUNDO_MS;
    f.onde = m->pos;
    // With paradoMs 3000 the third still tick in a row is the first to roll. The count is not
    // cleared by a success, so it rolls each second until the monster moves.
    if (f.parado >= ef["paradoMs"].real() && sorte()() < ef["chanceParado"].real(0.15))
        m->estados.por(e, JS::ou(ef["msParado"], 1000.0), 1);
}
