/*
 * Runs one illusion from its appearing to its vanishing, on top of the walking and shooting that
 * Companheiro brings. Each frame ao_quadro sets pace and colour, lets the aura, the taunt and the
 * lure do their part, and only then hands over to the base. escolher puts the hero's own target
 * first, and golpear sends a weaker copy of his basic shot. Temporary strengths are end times that
 * the mage's kit sets and that are compared with the clock when needed. The life is a store for
 * other skills, and once indo is true the extras stop.
 */
#include "cliente/jogo/classes/mago/ilusao.h"

#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/classes/kit.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/jogo.h"
#include "comum/dados.h"
#include "comum/medidas.h"
#include "comum/tabelas.h"

namespace {

// Whatever is neither "flamejante" nor "gelida" gets the last colour, "basica" included.
Cor cor_de(const std::string& tipo) {
    return tipo == "flamejante" ? Cor(1.25, 0.85, 0.6)
           : tipo == "gelida"   ? Cor(0.7, 0.95, 1.3)
                                : Cor(0.95, 0.85, 1.15);
}

constexpr double SAI_MS = 300;
// Left, right and below the hero. The constructor wraps lugar around the three, so a fourth
// illusion (lugar 3) steps out to the left again.
constexpr Vec2 LADOS[] = {{-30, 8}, {30, 8}, {0, 28}};

}  // namespace

// The base is built first and still reads sosia; then u_ takes it over by move, so from there on
// only u_ may be read. With an origin given, sai_ate_ is 0 and the stepping out is skipped.
Ilusao::Ilusao(Jogo& jogo_, Uso sosia, Feitio f)
    : Companheiro(jogo_, {.figura = Ator::heroi_de(estado().character),
                          .onde = f.origem.value_or(jogo_.jogador->centro()),
                          .vel = Jogador::cfg()["speedPx"].real(140),
                          .alcance = JS::ou(jogo_.combate->AP()["alcanceM"], 5.0) * METRO,
                          .busca = sosia["buscaM"] * METRO,
                          .cada_ms = JS::ou(jogo_.combate->AP()["cadenciaMs"], 1500.0),
                          .lugar = f.lugar}),
      tipo(f.tipo),
      u_(std::move(sosia)),
      cada_ms_(como.cada_ms),
      sosia_(f.sosia),
      engana_ate_(JS::agora() + f.engana_ms),
      sai_ate_(f.origem ? 0 : JS::agora() + SAI_MS),
      para_(LADOS[static_cast<size_t>(f.lugar) % std::size(LADOS)]) {
    const Valor st = estado().stats();
    // A hero with 1000 life, vida at 0.5 and concentracao at 0.2 gives an illusion with 600.
    hp = max = JS::round(st["maxHp"].real() * u_["vida"] * (1 + st["concentracao"].real()));
    provoca_em_ = JS::agora() + 500;
}

void Ilusao::crescer(double parte) {
    // exchange returns the old flag, so max grows the first time only, while the refill below
    // happens on every call: 600 with parte 0.5 becomes 900 and stays there.
    if (!std::exchange(cresceu_, true)) max = JS::round(max * (1 + parte));
    hp = max;
}

// Whom he fights; else whoever is after him already.
Alvo Ilusao::escolher() {
    const Vec2 heroi = jogo.jogador->centro();
    const auto serve = [&](const Alvo& m) {
        // Measured from the hero and not from the illusion, so that a chase does not lead it far
        // away from him.
        return m && !m->caido() && !m->passivo() && m->pos.distancia(heroi) <= como.busca * 1.5;
    };
    // These come before its present target, so it turns as soon as he picks another monster.
    for (const Alvo& dele : {jogo.monstros->selecionado, jogo.combate->auto_alvo})
        if (serve(dele)) return dele;
    // A target is held up to 1.5 times busca but a new one taken only within busca: at 10 metres
    // it picks up to 10 and lets go after 15, which keeps it from wavering at the edge.
    if (serve(alvo)) return alvo;
    Alvo melhor;
    for (const Alvo& m : jogo.monstros->mobs)
        if (serve(m) && (m->st == 'c' || m->st == 'a') && m->pos.distancia(heroi) <= como.busca &&
            (!melhor || m->pos.distancia(pos) < melhor->pos.distancia(pos)))
            melhor = m;
    return melhor;
}

void Ilusao::golpear(const Alvo& m) {
    if (jogo.combate->AP()["tipo"].vista() != "bolha") return;  // only magic can be copied
    const double agora = JS::agora();
    double dano = estado().stats()["power"].real() * u_["dano"];
    // The bonuses multiply: two stacks at 0.05 and the warmth together give 1.1 * 1.2 = 1.32. All
    // is settled when the shot leaves, so a bonus that ends in flight still counts.
    if (forca_.ate > agora) dano *= 1 + tabelas::buff("forca")["danoPorAcumulo"].real(0.05) * forca_.n;
    if (mais_ate_ > agora) dano *= 1.2;
    const Ref<Ilusao> eu = this;
    jogo.combate->bolha(
        jogo.combate->AP(), m,
        [eu, m, dano] {
            // The shot lands later, when the illusion or the monster may be gone; then it does
            // nothing. After the hit the monster is tested again, before any burning or cold is
            // put on it.
            if (!eu || !m || m->caido()) return;
            eu->jogo.combate->hit_mob(m, dano, {.clone = true});
            if (!m || m->caido()) return;
            if (eu->tipo == "flamejante" && sorte()() < eu->u_["queimChance"])
                eu->jogo.buffs->dot_mob(m, Estado::Queimadura, 1, eu->u_["queimMs"]);
            if (eu->tipo == "gelida" && sorte()() < eu->u_["gelChance"]) {
                m->estados.por(Estado::Congelamento, eu->u_["gelMs"]);
                m->estados.por(Estado::Desaceleracao, eu->u_["gelMs"]);
            }
        },
        [eu, de = pos] { return (eu ? eu->pos : de) - Vec2(0, 22); });
}

void Ilusao::sumir(double ms) {
    // The farewell picture plays only if it is not leaving yet, so a second call does not show it
    // twice.
    if (!indo) {
        const Valor dela = jogo.habilidades->de("destruicao").sk["fxIlusaoFrames"];
        Fx::tocar(jogo, dela.vazio() ? u_.sk["fxSurgeFrames"] : dela, pos - Vec2(0, 14), {.ms = 60});
    }
    Companheiro::sumir(ms);
}

void Ilusao::ao_quadro(double dt) {
    const double agora = JS::agora();
    const double rapida = impulso_ate_ > agora ? tabelas::buff("impulso")["velAtaque"].real(0.2) : 0;
    // Always worked out from the untouched cada_ms_, or the bonus would pile up frame by frame. A
    // pace of 1500 with 0.2 becomes 1250.
    como.cada_ms = cada_ms_ / (1 + rapida);
    if (ator_ && ator_->sprite()) {
        ator_->sprite()->cor = cor_de(tipo);
        // Left alone once it is leaving, since setting it each frame would undo a fade.
        if (!indo) ator_->opacidade = 0.82;
    }
    if (tipo == "flamejante" && !indo) queimar_em_volta(agora);
    if (sosia_ && !indo) provocar(agora);
    // The lure is renewed every frame and never given longer than the time left, so it ends with
    // engana_ate_: with 400 ms to go it asks for 400, not 1500.
    if (engana_ate_ > agora && !indo)
        jogo.monstros->isca(Isca::CLONE, pos, {.ms = std::min(engana_ate_ - agora, 1500.0)});
    // The way out takes 300 ms and is tied to where he is now, so it holds while he walks: with
    // 150 ms left, the illusion on the left stands at (-15, 4) from him.
    if (agora < sai_ate_ && !indo) pos = jogo.jogador->centro() + para_ * (1 - (sai_ate_ - agora) / SAI_MS);
    Companheiro::ao_quadro(dt);
}

void Ilusao::queimar_em_volta(double agora) {
    if (agora < queima_em_) return;
    queima_em_ = agora + 1000;
    // Walks over a copy, so a change to the list while the burns are dealt out cannot upset the
    // loop.
    for (const Alvo& m : std::vector(jogo.monstros->mobs)) {
        if (!m || m->caido() || m->passivo() || m->pos.distancia(pos) > u_["auraRaioM"] * METRO) continue;
        // A monster already burning only has its time renewed, with 0 stacks added; otherwise the
        // aura would heap up one each second.
        if (m->estados[Estado::Queimadura])
            m->estados.por(Estado::Queimadura, u_["auraMs"], 0);
        else
            jogo.buffs->dot_mob(m, Estado::Queimadura, 1, u_["auraMs"]);
    }
}

// They turn on it for a while, as on any decoy.
void Ilusao::provocar(double agora) {
    const auto t = u_.talento("desorientar");
    if (!t) return;
    if (agora >= provoca_em_) {
        // Both times start together: a new round every cadaMs, and within it the pull lasts
        // provMs.
        provoca_em_ = agora + t["cadaMs"], provoca_ate_ = agora + t["provMs"];
        int n = 0;
        for (const Alvo& m : jogo.monstros->mobs)
            if (m && !m->caido() && !m->passivo() && m->pos.distancia(pos) <= t["raioM"] * METRO &&
                n++ < t["alvos"])
                jogo.buffs->icone(m->cabeca() - Vec2(0, 22), "provocado", {}, "Provocado");
    }
    // Repeated each frame with the present position, so the pull moves along with the illusion.
    if (agora < provoca_ate_)
        jogo.monstros->isca(Isca::ISCA, pos, {.raio = t["raioM"] * METRO, .provoca_ms = t["provMs"]});
}
