// What he does to the ground: a leap that leaves something behind, acid rain, and the dragon of wind.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/jogo/classes/arqueiro/arqueiro.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"
#include "motor/palco/pintor.h"

namespace {

// The acid that a monster carries: when it falls, it jumps on.
struct Toxina {
    // The damage that each jump deals, already cut by the talent's frac, and the count of jumps
    // since the rain: 0 on a monster that the rain itself wetted.
    double raw = 0, geracao = 0;
    // Kept whole, because morreu_monstro reads the talent and the frames from it long after chuva
    // has ended.
    Uso u;
};
// Kept on the monster and not on the dragon, so a new dragon does not reset the pause between two
// stuns.
struct Rajada {
    double livre_em = 0;
};

}  // namespace

// --- leap ---

Tarefa<void> Arqueiro::salto(Uso u) {
    if (!u.mira || jogo.vida->morto) co_return;
    // Both ends are fixed before he moves. The blow, the effect and the trap belong to the place
    // he leaves, and P() changes during saltar.
    const Vec2 de = P(), para = u.mira->onde;
    golpear(para);
    const double fator = 1 + u.talento("danoNaoJogador")["mult"];
    fx_de(u, "effectFrames", de, {.ms = 55, .camada = CamadaDeFx::CHAO});
    for (const Alvo& m : vivos(de, u["raioM"] * METRO)) bater(u, m, fator);
    if (const auto t = u.talento("peDeMola")) {
        jogo.buffs->talent_buff("pressa", t["pressaMs"]);
        // The end is a moment on the clock, so a second leap replaces the window of the first and
        // does not add to it.
        mola_ = {JS::agora() + t["alcanceMs"], t["alcanceM"]};
    }
    // Started on its own, so the leap does not wait for the trap. Its damage is worked out here,
    // with the same factor as the blow at take-off.
    if (u.talento("armadilha")) iniciar(armadilha(u, de, raw(u, fator)));
    chamar(u, "javali");
    co_await saltar(para, u["puloMs"], u["alturaPx"]);
    fx_de(u, "fxPousoFrames", para, {.ms = 60, .camada = CamadaDeFx::CHAO, .escala = 0.8});
}

// Lies unarmed for armaMs, then looks for prey every 60 ms until something steps within gatilhoM
// or duraMs runs out. The arguments are copies because it outlives the leap that started it.
Tarefa<void> Arqueiro::armadilha(Uso u, Vec2 onde, double forca) {
    const auto t = u.talento("armadilha");
    const bool explode = t.valor()["armadilha"].vista() == "explosiva";
    // Nobody reads the value; its lifetime is the signal. This coroutine holds the one strong
    // pointer, so the drawing ends with it, whichever way it returns.
    const auto deitada = std::make_shared<bool>(true);
    fx_de(u, explode ? "fxArmaEFrames" : "fxArmaCFrames", onde,
          {.ms = 300,
           .enquanto = [w = std::weak_ptr(deitada)] { return !w.expired(); },
           .camada = CamadaDeFx::CHAO});
    co_await espera_ms(t["armaMs"]);
    const double ate = JS::agora() + t["duraMs"];
    // Prey is looked for before the clock, so a monster found at the last look still springs the
    // trap. If time runs out, it ends without a blow.
    while (vivos(onde, t["gatilhoM"] * METRO).empty()) {
        if (JS::agora() >= ate) co_return;
        co_await espera_ms(60);
    }
    fx_de(u, explode ? "fxExplosaoFrames" : "fxGeloFrames", onde - Vec2(0, explode ? 8 : 0), {.ms = 60});
    if (explode) som().efeito("attack_heavy"), tremer(160, 0.004);
    // The reach of the effect is raioM, apart from the gatilhoM that springs it. The explosive
    // kind deals danoFrac of the damage (200 at 0.4 gives 80); the other kind roots and deals
    // none.
    for (const Alvo& m : vivos(onde, t["raioM"] * METRO)) {
        if (explode)
            jogo.combate->hit_mob(m, forca * t["danoFrac"], {.cor = "#ffb070"});
        else
            jogo.buffs->aplicar(m, Estado::Enraizado, t["raizMs"]);
    }
}

// --- acid rain ---

Tarefa<void> Arqueiro::chuva(Uso u) {
    if (!u.mira || jogo.vida->morto) co_return;
    const Vec2 onde = u.mira->onde;
    olhar(onde);
    // Everything after this depends on a finished cast: when it fails there is no rain, and no
    // spirit is called.
    const bool pronto = co_await conjurar(u);
    if (!pronto) co_return;
    golpear(onde);
    som().efeito("attack_bow");
    const double raio = u.raio(), queda = u["quedaMs"], alto = u["alturaPx"];
    const int n = static_cast<int>(u["flechas"]);
    for (int k = 0; k < n; ++k) {
        // The root spreads the arrows evenly over the disc; without it they would crowd in the
        // middle. A draw of 0.25 gives half the way out, times 0.9: 0.45 of the radius.
        const Vec2 v = Vec2::do_angulo(sorteio() * 2 * PI, std::sqrt(sorteio()) * raio * 0.9);
        const Vec2 aqui = onde + Vec2(v.x, v.y * 0.5);
        // Spreads the arrows over chuvaMs: with 1000 ms and 10 arrows, the one with k = 3 starts
        // at 300 ms.
        const double atraso = k * u["chuvaMs"] / n;
        // At t = 0 the arrow hangs alto pixels above its mark, and at t = queda it touches it. The
        // splash waits atraso + queda to meet it there.
        fx_de(u, "fxQuedaFrames", aqui,
              {.ms = 60,
               .dur = queda,
               .volta_em = 0,
               .atraso = atraso,
               .linha = aqui.y,
               .ang = PI / 2,
               .cada = [=](Visual& s, double t) { s.posicao = aqui - Vec2(0, (1 - t / queda) * alto); }});
        fx_de(u, "fxImpactoFrames", aqui, {.ms = 55, .atraso = atraso + queda});
    }
    fx_de(u, "effectFrames", onde,
          {.ms = 130,
           .dur = 2600,
           .volta_em = 0,
           .atraso = queda,
           .some = 500,
           .camada = CamadaDeFx::CHAO,
           .escala = raio / 168});
    chamar(u, "javali");
    // The rain hurts once, just after the first arrow lands; later arrows are for show. Monsters
    // are looked up after the wait, so one that has walked out by then is spared.
    co_await espera_ms(queda + 60);
    const double v = raw(u);
    const auto veneno = u.talento("venenoArea"), ferrugem = u.talento("corrosaoArea"),
               cadeia = u.talento("reacaoCadeia");
    for (const Alvo& m : vivos(onde, raio)) {
        jogo.combate->hit_mob(m, v, {.cor = "#a3e05a"});
        // The hit may have done away with the monster, so the handle is tested again before any
        // state goes on it.
        if (!m) continue;
        jogo.buffs->aplicar(m, Estado::Silenciamento, u["silMs"]);
        if (veneno) jogo.buffs->dot_mob(m, Estado::Veneno, 1, veneno["ms"]);
        if (ferrugem) jogo.buffs->aplicar(m, Estado::Corrosao, ferrugem["ms"]);
        if (!cadeia) continue;
        m->estados.por(Estado::ToxinaNatural, cadeia["ms"]);
        // A monster that already carried the toxin starts again at generation 0, with fresh
        // damage: 200 at a frac of 0.5 stores 100.
        m->lembrar<Toxina>() = {v * cadeia["frac"], 0, u};
    }
    if (const auto t = u.talento("potencialOculto")) {
        if (P().distancia(onde) <= raio) jogo.buffs->talent_buff("agilidade", t["ms"]);
        if (espirito_ && espirito_->pos.distancia(onde) <= raio) espirito_->fortalecer(t["ms"]);
    }
}

void Arqueiro::morreu_monstro(const Alvo& morto, const Valor&) {
    if (!morto.existe() || !morto->estados[Estado::ToxinaNatural]) return;
    // A copy, so that the damage, the count and the talent stay as they were while the hits below
    // run.
    const Toxina velha = morto->lembrar<Toxina>();
    const auto t = velha.u.talento("reacaoCadeia");
    // With max at 2, carriers of generation 0 and 1 pass the toxin on and those of generation 2 do
    // not. This is what ends the chain.
    if (!t || velha.geracao >= t["max"]) return;
    fx_de(velha.u, "fxImpactoFrames", morto->meio(), {.ms = 60, .escala = 1.7});
    for (const Alvo& m : perto(morto->pos, t["raioM"] * METRO, morto)) {
        jogo.combate->hit_mob(m, velha.raw, {.cor = "#a3e05a"});
        if (!m) continue;
        // Marked after the hit, so one that vanishes under it gets no toxin. The damage passes on
        // whole; only the generation grows.
        m->estados.por(Estado::ToxinaNatural, t["ms"]);
        m->lembrar<Toxina>() = {velha.raw, velha.geracao + 1, velha.u};
    }
}

// --- dragon ---

Tarefa<void> Arqueiro::dragao(Uso u) {
    if (!u.mira || jogo.vida->morto) co_return;
    const Vec2 onde = u.mira->onde;
    golpear(onde);
    const double v = raw(u), raio = u.raio(), ms = u["durMs"], cada = u["batidaMs"];
    const double ate = JS::agora() + ms;
    dragao_ = {ate, u.talento("mataDragoes")};
    // The end time doubles as the dragon's identity. A newer dragon writes another one into
    // dragao_, and the drawing, the shadow and the beats of the old one stop.
    const auto vive = [this, ate] { return dragao_.ate == ate && JS::agora() < ate; };
    constexpr double ALTO = 74;
    fx_de(u, "fxDragaoFrames", onde,
          {.ms = cada / 8,
           .enquanto = vive,
           .some = u["sobeMs"],
           .linha = onde.y + 40,
           .vira = onde.x < P().x,
           .ancora = Vec2(u["origemX"], u["origemY"]),
           .cada = [=](Visual& s, double t) {
               // It swoops down, hovers, and rises when it leaves.
               const double chega = std::min(1.0, t / 450), sai = std::max(0.0, (t - ms) / 900);
               // Height over the ground: 164 at the start, 74 once 450 ms have passed, and 134
               // when he is 450 ms past his time.
               s.posicao = onde - Vec2(0, ALTO + 90 * (1 - chega) * (1 - chega) + 240 * sai * sai);
           }});
    Fx::desenho(jogo, onde, 0,
                [](Pintor& p, double) {
                    p.elipse({}, {44, 15}, Cor(0.05, 0.08, 0.1, 0.3));
                },
                {.enquanto = vive, .camada = CamadaDeFx::CHAO});
    // This talent and the next strike once, at the call, those who are near then; the beats do not
    // repeat them.
    if (const auto t = u.talento("chamaOfuscante"))
        for (const Alvo& m : vivos(onde, t["raioM"] * METRO)) {
            jogo.buffs->aplicar(m, Estado::Cegueira, t["ms"]);
            jogo.buffs->dot_mob(m, Estado::Queimadura, 1, t["ms"]);
        }
    if (const auto t = u.talento("indulgenciaLorde"))
        for (const Alvo& m : vivos(onde, t["raioM"] * METRO))
            jogo.buffs->aplicar(m, Estado::Desaceleracao, t["ms"]);
    chamar(u, "aranha");
    const auto feroz = u.talento("ferocidade");
    // As long as the swoop above, so the first beat comes when he has arrived. With durMs 5000 and
    // batidaMs 1000, beats fall at 450, 1450, 2450, 3450 and 4450.
    co_await espera_ms(450);
    while (vive()) {
        batida(u, onde, raio, v);
        if (feroz && P().distancia(onde) <= feroz["raioM"] * METRO) {
            // Tops the stacks up and does not add a full set each beat: with 5 wanted and 3 held
            // it asks for 2, and for 0 when he has more. The extra 500 ms carry the buff over to
            // the next beat.
            const double falta = feroz["acumulos"] - jogo.buffs->n("forca");
            jogo.buffs->talent_buff("forca", cada + 500, std::max(0.0, falta));
        }
        co_await espera_ms(cada);
    }
}

void Arqueiro::batida(const Uso& u, Vec2 onde, double raio, double v) {
    fx_de(u, "effectFrames", onde, {.ms = 80, .camada = CamadaDeFx::CHAO, .escala = raio / 82, .alfa = 0.6});
    tremer(90, 0.002);
    const auto rajada = u.talento("rajadasDestrutivas");
    for (const Alvo& m : vivos(onde, raio)) {
        jogo.combate->hit_mob(m, v, {.cor = "#8fe0c0"});
        if (!m || m->caido()) continue;
        const Vec2 rumo = (m->pos - onde).normal();
        const double px = u["empurraM"] * METRO;
        // A boss, or a monster that would end up in water, keeps its place, but it has taken the
        // damage and can still be stunned below.
        if (const Vec2 para = m->pos + Vec2(rumo.x, rumo.y * 0.6) * px; !m->boss && !agua(para)) {
            // Stunned for as long as the shove lasts, so it does not walk against it.
            m->estados.por(Estado::Atordoamento, 220);
            jogo.monstros->empurrao(m, para, 220);
        }
        auto& r = m->lembrar<Rajada>();
        // With cadaMs at 3000, a monster stunned now stays free of this stun for the next three
        // seconds, though each beat still hurts and shoves it.
        if (!rajada || JS::agora() < r.livre_em) continue;
        r.livre_em = JS::agora() + rajada["cadaMs"];
        jogo.habilidades->atordoar(m, rajada["ms"], {.estrelas = de("salto").sk["fxStunFrames"]});
    }
}
