// What lies on the ground: potions for whoever comes by, and a carpet of runes.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogo/classes/alquimista/alquimista.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"

// --- potions ---

Tarefa<void> Alquimista::feira(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    const double raio = u.raio();
    golpear(onde);
    const auto surpresa = u.talento("garrafaSurpresa");
    // The surprise costs some flasks, and a seal adds one. selo takes the seals as it answers, so
    // it must be asked once for each cast.
    double n = u["frascos"] + u.soma("maisFrasco", "n") - surpresa["n"];
    if (selo("seloApoio", u["selosPorFrasco"])) ++n;
    if (surpresa)
        for (const Alvo& m : vivos(onde, raio))
            for (const Estado e : {Estado::Queimadura, Estado::QueimaduraFrio})
                jogo.buffs->dot_mob(m, e, 1, surpresa["ms"]);
    // Evenly around, and never on top of each other.
    const double comeca = sorteio() * 2 * PI;
    // With six flasks they lie 60 degrees apart, at 0.45 to 0.75 of the radius and flattened to
    // look like ground. Each has a task of its own and sets off 60 ms after the one before.
    for (int i = 0; i < n; ++i) {
        const double ang = comeca + 2 * PI * i / n, longe = raio * (0.45 + 0.3 * sorteio());
        iniciar(frasco(u, onde + Vec2(std::cos(ang) * longe, std::sin(ang) * longe * 0.6), i * 60.0));
    }
}

Tarefa<void> Alquimista::frasco(Uso u, Vec2 onde, double atraso) {
    co_await espera_ms(atraso);
    co_await arremessar(
        u, "fxVooFrames", [onde] { return std::optional(onde); }, u.geral("fxProjectileSpeed"), 90);
    // Started and not awaited: the throw is over, and the flask on the ground lives on by itself.
    iniciar(no_chao(u, onde));
}

Tarefa<void> Alquimista::no_chao(Uso u, Vec2 onde) {
    fx_de(u, "fxPousoFrames", onde, {.ms = 70, .linha = onde.y + 1});
    const double ate = JS::agora() + u["duracaoMs"] * u.talento("fermentacao").ou("mult", 1);
    const double perto_px = u["pegarRaio"], pisca = u["piscaMs"];
    // Lives as long as this task. When it ends, whether by time, by a foe or by the hero, the weak
    // pointer expires and the picture goes with it; a shared pointer in the lambda would keep the
    // flask on view.
    const auto deitado = std::make_shared<bool>(true);
    fx_de(u, "fxChaoFrames", onde,
          {.ms = 110,
           .enquanto = [w = std::weak_ptr(deitado)] { return !w.expired(); },
           .desloca = {0, -12},
           .linha = onde.y,
           .escala = 0.7,
           .cada =
               [ate, pisca](Visual& v, double) {
                   // In its last pisca milliseconds it is dim for one half of each 300 ms and
                   // bright for the other.
                   const double resta = ate - JS::agora();
                   v.opacidade = resta < pisca && std::fmod(resta, 300) < 150 ? 0.25 : 1;
               }});
    for (; JS::agora() < ate; co_await proximo_quadro()) {
        // Foes come first: if one of them and the hero reach the flask in the same frame, it
        // breaks and heals nobody.
        if (const auto pisa = vivos(onde, perto_px); !pisa.empty()) {
            if (const auto t = u.talento("garrafaSurpresa"))
                for (const Estado e : {Estado::Queimadura, Estado::QueimaduraFrio})
                    jogo.buffs->dot_mob(pisa.front(), e, 1, t["ms"]);
            fx_de(u, "fxPousoFrames", onde, {.ms = 70, .linha = onde.y + 1});
            co_return;
        }
        // At full life he does not use it up: it goes on lying there, and the loop looks again in
        // the next frame.
        if (jogo.vida->morto || P().distancia(onde) > perto_px ||
            estado().character["hp"].real() >= st("maxHp"))
            continue;
        pegar(u, onde);
        co_return;
    }
}

// The next one within a moment helps less.
void Alquimista::pegar(const Uso& u, Vec2 onde) {
    const double agora = JS::agora();
    // A pause longer than sequenciaMs since the last flask starts the count again.
    seguidos_ = agora - pegou_em_ <= u["sequenciaMs"] ? seguidos_ + 1 : 0;
    pegou_em_ = agora;
    // With curaPct 0.10, passoPct 0.02 and minPct 0.05, flasks in a row give 10, 8, 6 and then 5
    // percent of his full life.
    const double parte = std::max(u["minPct"], u["curaPct"] - u["passoPct"] * seguidos_);
    // This share does not go through lei, so balance has no part in it; the passive for low life
    // is therefore applied here by hand.
    double vida = st("maxHp") * parte;
    if (const auto p = passiva("curaVidaBaixa");
        p && estado().character["hp"].real() < st("maxHp") * p["abaixo"])
        vida *= 1 + p["valor"];
    curar(vida);
    fx_de(u, "fxPegarFrames", onde, {.ms = 55, .desloca = {0, -12}, .camada = CamadaDeFx::FRENTE});
    som().efeito("SFX_POCAO");
    if (const auto t = u.talento("cargaVigor")) jogo.buffs->talent_buff("pressa", t["ms"]);
}

// --- runes ---

namespace {
// Kept for each foe by itself, so one that burns does not delay another. Zero lets the first step
// onto the runes burn and hold at once.
struct NasRunas {
    double queima_em = 0, prende_em = 0;
};
}  // namespace

Tarefa<void> Alquimista::tapete(Uso u) {
    if (!u.mira) co_return;
    const Mira a = *u.mira;
    // Two directions at right angles, along the carpet and across it; both the sparks and the test
    // of where he stands are reckoned in them.
    const Vec2 rumo = Vec2::do_angulo(a.ang, 1), lado(-rumo.y, rumo.x);
    golpear(a.onde + rumo * METRO);
    som().efeito("SFX_MAGIA_VIVA");
    double ms = u["duracaoMs"];
    // Without enough seals the carpet is laid all the same, only for its plain time.
    if (const double n = u["selosPrecisa"]; selo("seloForca", n)) {
        ms += u["seloForcaMs"];
        const std::string menos = "−" + texto_de_numero(n);
        jogo.buffs->icone(P() - Vec2(0, 70), "seloForca", menos, "Selo da Força " + menos);
    }
    const double fim = JS::agora() + ms;
    // Rune after rune, away from him.
    const double passo = std::max(20.0, a.meia * 1.1);
    // With meia 40 the runes are 44 px apart, so a carpet of 200 has them at 22, 66, 110, 154 and
    // 198. The farther ones appear later, up to nearly 300 ms, so it seems to unroll.
    for (double x = passo / 2; x < a.longe; x += passo)
        fx_de(u, "fxPisoFrames", a.onde + rumo * x,
              {.ms = 110,
               .dur = ms - x,
               .volta_em = 0,
               .atraso = 300 * x / a.longe,
               .some = 400,
               .camada = CamadaDeFx::CHAO,
               .raio = a.meia});
    // Stuns those who are there as it is laid; whoever walks in later is slowed but not stunned.
    for (const Alvo& m : na_mira(a))
        jogo.habilidades->atordoar(m, u["atordoaMs"], {.estrelas = u.sk["fxStunFrames"]});
    const auto chama = u.talento("chamaLiberada"), raiz = u.talento("paralisacao"),
               supr = u.talento("seloSupressao");
    double bate_em = JS::agora() + u["tickMs"], luz_em = 0;
    for (; JS::agora() < fim; co_await proximo_quadro()) {
        const double agora = JS::agora();
        if (agora >= luz_em) {
            luz_em = agora + 160;
            const Vec2 aqui =
                a.onde + rumo * (a.longe * sorteio()) + lado * (a.meia * 0.87 * (2 * sorteio() - 1));
            fx_de(u, "fxLuzFrames", aqui, {.ms = 60, .desloca = {0, -18}, .linha = aqui.y, .escala = 0.6});
        }
        const bool bate = agora >= bate_em;
        // Reckoned from the time it was due and not from now, so late frames do not add up: with
        // 500 ms between blows, one dealt at 510 is followed by one due at 1000.
        if (bate) bate_em += u["tickMs"];
        // Drawn once for each blow, so all who stand there take the same v.
        const double v = bate ? raw(u) : 0;
        for (const Alvo& m : na_mira(a)) {
            // Renewed in every frame for a short time, so it wears off soon after the foe has left
            // the runes.
            m->estados.por(Estado::Desaceleracao, 300);
            auto& dele = m->lembrar<NasRunas>();
            if (chama && agora >= dele.queima_em) {
                dele.queima_em = agora + chama["cadaMs"];
                jogo.buffs->dot_mob(m, Estado::Queimadura, 1, chama["ms"]);
            }
            if (raiz && agora >= dele.prende_em) {
                dele.prende_em = agora + raiz["cadaMs"];
                jogo.buffs->aplicar(m, Estado::Enraizado, raiz["ms"]);
            }
            if (supr) m->estados.por(Estado::Supressao, 300, 1, 0, supr["reduz"]);
            if (bate) jogo.buffs->dano_continuo(m, v, true, "#8fd8ff");
        }
        const Vec2 d = P() - a.onde;
        // His place in the carpet's own measure: with rumo (1, 0), a distance of (120, -15) is 120
        // along and 15 aside, which is inside if longe is at least 120 and meia at least 15.
        const double ao_longo = d.x * rumo.x + d.y * rumo.y, ao_lado = d.x * lado.x + d.y * lado.y;
        // Skips his own gains for this frame and no more: the foes have been dealt with above,
        // wherever he is.
        if (jogo.vida->morto || ao_longo < 0 || ao_longo > a.longe || std::abs(ao_lado) > a.meia) continue;
        manter("pressa");
        if (u.talento("runasDefensivas")) manter("defesa");
        if (u.talento("focoEnergia")) manter("focoEnergia");
    }
}

// As long as he stands there.
void Alquimista::manter(std::string_view buff) {
    const Valor b = jogo.buffs->tem_buff(buff);
    if (b.nulo())
        jogo.buffs->talent_buff(buff, 600);
    else if (b["until"].real() < JS::agora() + 600)
        b.por("until", JS::agora() + 600);
}
