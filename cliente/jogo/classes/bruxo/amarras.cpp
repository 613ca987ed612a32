/*
 * Draws the warlock's thread and shackles and nothing more: no damage or state is dealt here. The
 * thread asks its callbacks for both ends and for whether to go on, so it follows whoever moves
 * and stops when its caller does. The shackles run on a fixed length in ms, and their rune, hands
 * and chains are timed against that one number.
 */
#include "cliente/jogo/classes/bruxo/amarras.h"

#include <algorithm>
#include <cmath>

#include "cliente/jogo/jogo.h"
#include "comum/js.h"

namespace {

constexpr double PENDE = 14;     // px that the thread hangs
constexpr Vec2 RAIZ{0.5, 0.9};   // the hands grow at the bottom of their pictures
constexpr Vec2 PULSO{0, -22};    // there the chains are fixed …
constexpr Vec2 CINTURA{0, -18};  // … and there they hold

const std::vector<std::string>& parte(std::string_view qual) { return Fx::parte("FX_CUSTOM_BRUXO_", qual); }

// The three pictures share ms: the grip starts at 300 and lasts ms - 960, which ends at ms - 660,
// just when the hand begins to sink. With 1200 that is 300 to 540. ms has to be above 960 for the
// grip to have any length.
void mao(Jogo& jogo, Vec2 onde, double ms, bool vira) {
    const auto tocar = [&](std::string_view qual, OpcoesDeFx o) {
        o.ancora = RAIZ, o.linha = onde.y, o.vira = vira;
        Fx::tocar(jogo, parte(qual), onde, o);
    };
    tocar("MAO_SOBE", {.ms = 50});
    tocar("MAO_AGARRA", {.ms = 90, .dur = ms - 960, .volta_em = 0, .atraso = 300});
    tocar("MAO_DESCE", {.ms = 60, .atraso = ms - 660});
}

}  // namespace

void Amarras::fio(Jogo& jogo, const PontoDeFx& alvo, const PontoDeFx& mao,
                  const std::function<bool()>& enquanto) {
    constexpr int GOTAS = 4;
    constexpr double ENTRE_MS = 150, CAI_MS = GOTAS * ENTRE_MS;
    const auto onde = alvo();
    // Without a first position there is nothing to hang the thread on, so no part of it is
    // started.
    if (!onde) return;
    Fx::tocar(jogo, parte("DRENO_ALVO"), *onde,
              {.ms = 80, .enquanto = enquanto, .segue = alvo, .camada = CamadaDeFx::ATRAS});
    Fx::corda(jogo, {.quadros = parte("DRENO_FIO"), .passo = 30, .cai = PENDE, .fio_ms = 70}, alvo, mao,
              enquanto);
    // k runs from the target at 0 to the hand at 1. The sine adds nothing at the ends and the full
    // 14 px in the middle, the same sag that the rope is given. If the target's position is lost,
    // the first one stands in; if the hand's is lost, the drop stays by the target.
    const auto no_fio = [alvo, mao, de = *onde](double k) {
        const Vec2 aqui = alvo().value_or(de);
        return aqui + (mao().value_or(aqui) - aqui) * k + Vec2(0, PENDE * std::sin(PI * k));
    };
    // Starts lie 150 ms apart and one trip takes 600, so the four drops stay evenly spaced as they
    // repeat. At t = 750 a drop is at k = 0.25 of its second trip.
    for (int i = 0; i < GOTAS; ++i)
        Fx::tocar(jogo, parte("DRENO_GOTA"), *onde,
                  {.ms = 70,
                   .enquanto = enquanto,
                   .atraso = i * ENTRE_MS,
                   .camada = CamadaDeFx::FRENTE,
                   .cada = [no_fio](Visual& v, double t) {
                       const double k = std::fmod(t, CAI_MS) / CAI_MS;
                       v.posicao = no_fio(k);
                       // Turned towards a point slightly further along the curve, which is held to
                       // the end of the thread.
                       v.rotacao = (no_fio(std::min(1.0, k + 0.05)) - no_fio(k)).angulo();
                   }});
}

void Amarras::grilhoes(Jogo& jogo, Vec2 onde, double raio, double ms, const std::vector<Alvo>& presos) {
    constexpr double SURGEM_MS = 300, SOLTAM_MS = 380;
    Fx::tocar(jogo, parte("GRILHOES_RUNA"), onde,
              {.ms = 80,
               .dur = ms - 360,
               .volta_em = 0,
               .camada = CamadaDeFx::CHAO,
               .raio = raio,
               .fim = [&jogo, onde, raio] {
                   Fx::tocar(jogo, parte("GRILHOES_FECHA"), onde,
                             {.ms = 60, .camada = CamadaDeFx::CHAO, .raio = raio});
               }});
    std::vector<Vec2> pulsos;  // the two nearest hold a monster: more would hide it
    // Two angles lie on each side, and the smaller height factor flattens the ring like something
    // on the ground. With a radius of 100, -2.5 puts a hand at about (-50, -26). The sign of the
    // cosine mirrors the right-hand ones.
    for (const double ang : {-2.5, -0.65, 2.45, 0.7}) {
        const Vec2 aqui = onde + Vec2(std::cos(ang) * 0.62, std::sin(ang) * 0.43) * raio;
        mao(jogo, aqui, ms, std::cos(ang) > 0);
        pulsos.push_back(aqui + PULSO);
    }
    // With ms of 2500 the chains let go at 2120, after the hands have begun to sink at 1840.
    const double ate = JS::agora() + ms - SOLTAM_MS;
    for (const Alvo& m : presos) {
        // Sorted anew for each monster, which is why the chain below keeps its own copy of the
        // wrist and not a place in the list.
        std::ranges::sort(pulsos, {}, [&](Vec2 p) { return p.distancia(m->pos); });
        for (const Vec2 pulso : {pulsos[0], pulsos[1]})
            Fx::corda(
                jogo, {.quadros = parte("ELO"), .atraso = SURGEM_MS, .cresce_ms = 220},
                [pulso] { return std::optional(pulso); },
                [m]() -> std::optional<Vec2> { return m->pos + CINTURA; },
                [m, ate] { return m && !m->caido() && JS::agora() < ate; });
    }
}
