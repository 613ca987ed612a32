// War cry, fury, and thirst for battle: what he does to himself.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/jogo/classes/berserker/berserker.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"
#include "motor/palco/transicao.h"

// Casts three skills centred on himself, which run to their end without waiting. The cry weakens
// those around him, while the other two turn rage into timed buffs or refill it. Both of those
// keep their end time in a member, which their aura pictures watch to know when to stop.
Tarefa<void> Berserker::brado(Uso u) {
    const double raio = u.raio();
    golpear(P() + frente() * METRO);
    som().efeito("SFX_VOZ_ORC");
    fx("GRITO", P(), {.ms = 65, .segue = eu({0, -34})});
    // The picture is at scale 1 for a radius of 116, so a radius of 232 draws it twice as large.
    fx("BRADO", P(), {.ms = 50, .camada = CamadaDeFx::CHAO, .escala = raio / 116});
    tremer(180, 0.004);
    const double n = u["fraqN"] + u.soma("bkFraqueza", "n");
    const auto medo = u.talento("bkMedo");
    // The cry runs outwards.
    for (const Alvo& m : perto(P(), raio)) {
        jogo.buffs->aplicar(m, Estado::Fraqueza, u["fraqMs"], n);
        if (medo) jogo.buffs->aplicar(m, Estado::Medo, medo["ms"]);
    }
    jogo.buffs->talent_buff("impulso", u["impulsoMs"]);
    ganho_uso(u, u["colera"]);
    co_return;
}

Tarefa<void> Berserker::furia(Uso u) {
    // Read once before spending, because both the speed and the price are reckoned from the same
    // amount.
    const double n = colera_.n(), ms = u["ms"] + u.soma("bkDuracaoMais", "ms");
    // velMin holds even with little rage. The talent is added after the max, so it counts in full
    // in either case.
    furia_vel_ = std::max(u["velMin"], n * u["velPorColera"]) + u.soma("bkVelMais", "valor");
    const auto guarda = u.talento("bkGuarda");
    // With 55 rage and a "frac" of 0.25, floor(13.75) keeps 13 and 42 are spent. Without the
    // talent the whole 55 goes.
    colera_.gastar(n - (guarda ? std::floor(n * guarda["frac"]) : 0));
    const double ate = furia_ate_ = JS::agora() + ms;
    golpear(P() + frente() * METRO);
    som().efeito("SFX_VOZ_ORC");
    jogo.buffs->talent_buff("furiaSanguinaria", ms);
    jogo.buffs->talent_buff("furia", ms);
    tremer(160, 0.004);
    if (Ator* a = jogo.jogador->ator; a && a->sprite()) {
        const Cor rubro(2.2, 0.7, 0.6);
        SpriteAnimado* s = a->sprite();
        transicao(*s).conduzir(0.3, curva::linear,
                               [s, rubro](double t) { s->cor = misturar(rubro, BRANCO, t); });
    }
    fx("FURIA", P(), {.segue = eu({0, 5})});
    // The aura compares the member with its own copy of the end time. A new cast overwrites the
    // member, so the old aura stops instead of running beside the new one.
    fx("FURIA_AURA", P(),
       {.ms = 90,
        .enquanto = [this, ate] { return furia_ate_ == ate && JS::agora() < ate && !jogo.vida->morto; },
        .atraso = 500,
        .segue = eu({0, 5}),
        .camada = CamadaDeFx::ATRAS});
    co_return;
}

Tarefa<void> Berserker::sede(Uso u) {
    const double ms = u["ms"] + u.soma("bkDuracaoMais", "ms");
    const double ate = sede_ate_ = JS::agora() + ms;
    golpear(P() + frente() * METRO);
    jogo.buffs->talent_buff("sedeBatalha", ms);
    jogo.buffs->talent_buff("forca", ms, u["forcaN"] + u.soma("bkForcaMais", "n"));
    // Filling the bar takes the place of the usual gain; the two are not added together.
    if (u.talento("bkColeraCheia"))
        colera_.mudar(colera_.max());
    else
        ganho_uso(u, 0);
    fx("SEDE", P() - Vec2(0, 14), {.ms = 65, .segue = eu({0, -14})});
    fx("SEDE_AURA", P(),
       {.ms = 110,
        .enquanto = [this, ate] { return sede_ate_ == ate && JS::agora() < ate && !jogo.vida->morto; },
        .atraso = 500,
        .segue = eu({0, 5}),
        .camada = CamadaDeFx::ATRAS});
    co_return;
}
