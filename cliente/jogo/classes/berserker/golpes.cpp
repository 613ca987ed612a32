// Cleave, rend, slash, and the axe that comes back.
#include <algorithm>
#include <cmath>

#include "cliente/jogo/classes/berserker/berserker.h"
#include "comum/medidas.h"

// Runs four weapon attacks as coroutines: each takes the current target, quits without one, starts
// the swing and its picture, and lets the damage land after a wait or a flight. A target can be
// gone by the time a wait ends, so the handle is tested again before it is used. ganho_uso credits
// the use, and a return before it leaves the cast without that gain.
Tarefa<void> Berserker::fendente(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    // Read before the wait and the blow, so the bonus depends on a bleed that was there when the
    // swing began.
    const bool sangrava = m->estados[Estado::Sangramento] > 0;
    brandir(m->meio());
    fx("FENDENTE", m->meio(), {.ms = 50, .segue = segue(m), .vira = m->pos.x < P().x});
    co_await espera_ms(140);
    if (!m) co_return;
    if (bater(u, m)) {
        sangue(m->meio() + Vec2(0, 8), 1.2);
        tremer(90, 0.002);
    }
    // Credited whatever bater returned, unlike in rasgo, where a failed blow ends the cast without
    // bleed or gain.
    ganho_uso(u, u["colera"] + (sangrava ? u["coleraSangrando"] : 0));
}

Tarefa<void> Berserker::rasgo(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    brandir(m->meio());
    fx("RASGO", m->meio(), {.ms = 50, .segue = segue(m), .vira = m->pos.x < P().x});
    co_await espera_ms(150);
    if (!m || !bater(u, m)) co_return;
    const double n = u["sangraN"] + u.soma("bkSangraMais", "n");
    const double ms = u["sangraMs"] + u.soma("bkDuracaoMais", "ms");
    jogo.buffs->sangrar(m, n, ms);
    sangue(m->meio(), 1.2);
    // Those around get the same strength and length, talents included, but are not struck
    // themselves.
    if (const auto t = u.talento("bkEspalhaSangue"))
        for (const Alvo& outro : perto(m->pos, t["raioM"] * METRO, m)) {
            jogo.buffs->sangrar(outro, n, ms);
            sangue(outro->meio(), 0.8);
        }
    ganho_uso(u, u["colera"]);
}

Tarefa<void> Berserker::talho(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    // The floor lets only whole extra blows count: a talent sum of 1.5 adds one, 0.5 adds none.
    const int n = static_cast<int>(u["golpes"] + std::floor(u.soma("bkGolpesMais", "n")));
    olhar(m->pos);
    co_await espera_ms(80);
    for (int k = 0; k < n; ++k) {
        if (k > 0) co_await espera_ms(u["intervaloMs"]);
        if (!m || m->caido() || jogo.vida->morto) co_return;
        brandir(m->meio());
        fx(k == 2 ? "TALHO_OURO" : "TALHO", m->meio(), {.ms = 45, .segue = segue(m), .vira = k % 2 == 1});
        // Judged anew from the second blow on, so one blow can bring the target under the limit
        // for the next.
        const bool ferido = k > 0 && m->hp < m->max_hp * u["vida"];
        if (bater(u, m, ferido ? u["mult"] : 1)) sangue(m->meio(), 0.8);
    }
    ganho_uso(u, u["colera"]);
}

// From one to the next, and home: who stands in its way back is cut too.
Tarefa<void> Berserker::arremesso(Uso u) {
    const Alvo primeiro = alvo();
    if (!primeiro) co_return;
    brandir(primeiro->meio());
    std::vector<Alvo> fila{primeiro}, tocados;
    const auto salta = u.talento("bkRicochete");
    // The whole line is planned before the axe leaves. Each hop is searched from the last one
    // found and skips those already in line, so "alvos" of 2 gives at most three targets.
    for (int i = 0; salta && i < salta["alvos"]; ++i) {
        const auto em_volta = perto(fila.back()->pos, salta["raioM"] * METRO);
        const auto outro = std::ranges::find_if(
            em_volta, [&](const Alvo& m) { return std::ranges::find(fila, m) == fila.end(); });
        if (outro == em_volta.end()) break;
        fila.push_back(*outro);
    }
    Voo v{.de = P() - Vec2(0, 22)};
    v.vel = u["velM"] * METRO, v.parte = "MACHADO", v.some = true, v.limite_ms = 6000;
    for (const Alvo& m : fila) {
        v.m = m;
        const Chegada c = co_await voar(v);
        // Taken before the check, so that the way home starts where the axe got to even when this
        // leg failed.
        v.de = c.onde;
        if (!c || !m) break;
        tocados.push_back(m);
        fx("IMPACTO", m->meio(), {.ms = 45});
        cortar(m, true);
        tremer(80, 0.002);
        // m is already in tocados, so size 1 means the first target at full damage. salta is read
        // only from the second on, which cannot exist without the talent.
        bater(u, m, tocados.size() > 1 ? salta["fator"] : 1);
        if (m && !m->caido()) jogo.habilidades->atordoar(m, u["atordoaMs"] + u.soma("bkAtordoaMais", "ms"));
    }
    if (tocados.size() == fila.size()) ganho_uso(u, 0);
    v.m = {}, v.some = false, v.segue = eu({0, -22});
    // The callback owns a copy of tocados and adds to it, so nobody is cut twice on the way back,
    // nor again after the way out.
    v.cada = [this, u, tocados](Vec2 onde) mutable {
        for (const Alvo& m : vivos(onde + Vec2(0, 20), 22)) {
            if (std::ranges::find(tocados, m) != tocados.end()) continue;
            tocados.push_back(m);
            if (bater(u, m, u["voltaFator"])) cortar(m);
        }
    };
    co_await voar(v);
}
