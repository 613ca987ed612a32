// Thorns, roots, a swarm, a storm of vines, and the seeds that he throws by himself.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/druida/druida.h"
#include "cliente/jogo/combate/tiro.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"

namespace {

// Kept on the monster through lembrar, not on the swarm, so the pause outlives a single cast.
struct Picado {
    double livre_em = 0;  // no new effects before
};

}  // namespace

Tarefa<void> Druida::espinhos(Uso u) {
    const Alvo m = alvo();
    if (!m || m->caido()) co_return;
    gesto(m->pos);
    const double gasta = u["gastaSeiva"];
    // Settled before the wait, so sap won or lost during those 280 ms can't change this cast. Too
    // little sap spends nothing and gives the plain thorns.
    const bool forte = seiva_.n() >= gasta;
    if (forte) {
        seiva_.gastar(gasta);
        fx("SEIVA_GASTA", P(), {.segue = eu({0, -16})});
    }
    std::vector<Alvo> quem{m};
    const auto moita = u.talento("drEspalha");
    // quem already holds the main target, hence <=: with alvos at 2, sizes 1 and 2 still let one
    // in and size 3 stops, which makes two extra monsters.
    if (moita)
        for (const Alvo& outro : perto(m->pos, moita["raioM"] * METRO, m))
            if (static_cast<double>(quem.size()) <= moita["alvos"]) quem.push_back(outro);
    // The first three frames take 3 * 93 = 279 ms, so the thorns stand at full height just as the
    // 280 ms wait ends and the damage falls.
    for (const Alvo& a : quem)
        dois(forte && a == m ? "ESPINHOS_OURO" : "ESPINHOS", a->pos,
             {.ms_de = [](int i) { return i < 3 ? 93.0 : 60.0; },
              .segue = segue(a, 0),
              .escala = a == m ? 0.8 : 0.6});
    co_await espera_ms(280);
    som().efeito("SFX_RAIZES");
    for (const Alvo& a : quem) {
        const bool principal = a == m;
        const double fator = !principal ? moita["fator"] : forte ? u["multSeiva"] : 1;
        // The blow itself can kill or remove the target, so it is looked at again before rooting.
        // Side targets take damage but are never rooted from here.
        if (!bater(u, a, fator) || !principal || !a || a->caido()) continue;
        const double ms = forte ? u["raizMs"] : u.talento("drSempreRaiz")["ms"];
        if (ms > 0) jogo.buffs->aplicar(a, Estado::Enraizado, ms), presa_em_raizes(a, ms);
    }
    ganho_uso(u, u["seiva"]);
}

Tarefa<void> Druida::raizes(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    // preso sets the length of the circle, of the root and of the later bites, so a talent that
    // lengthens it moves all three together.
    const double raio = u.raio(), atraso = u["atrasoMs"], preso = u["raizMs"] + u.soma("drRaizMais", "ms");
    gesto(onde);
    jogo.jogador->passos.segurar_por(200);
    // Five frames share the delay, then the loop starts at frame 5: with atraso 600 each takes 120
    // ms, and the growing part ends when the roots break out.
    fx("CIRCULO", onde,
       {.ms_de = [atraso](int i) { return i < 5 ? atraso / 5 : 120.0; },
        .dur = atraso + preso,
        .volta_em = 5,
        .some = 500,
        .camada = CamadaDeFx::CHAO,
        .raio = raio});
    co_await espera_ms(atraso);
    som().efeito("SFX_RAIZES");
    tremer(140, 0.004);
    for (int i = 0; i < 5; ++i) {
        // The square root spreads the roots evenly over the area instead of crowding them in the
        // middle: a draw of 0.25 lands at half the reach, not a quarter. The 0.6 below flattens
        // the ring to the slant of the ground.
        const Vec2 v =
            Vec2::do_angulo(2 * PI * acaso(i + onde.x), raio * 0.85 * std::sqrt(acaso(i + onde.y)));
        fx("RAIZES", onde + Vec2(v.x, v.y * 0.6),
           {.ms = 75, .atraso = 160 * acaso(i * 5.0), .escala = 0.45, .vira = i % 2 == 0});
    }
    // Taken once, after the delay. The bites further down walk this same list, so a monster that
    // enters later is neither rooted nor bitten.
    const auto quem = vivos(onde, raio);
    for (const Alvo& m : quem)
        if (bater(u, m) && m && !m->caido()) {
            jogo.buffs->aplicar(m, Estado::Enraizado, preso);
            presa_em_raizes(m, preso);
        }
    // Pays for everyone caught in the circle, even those the blow missed. The cap covers only that
    // part: 5 monsters at 1 each with seivaMax 3 give 3, and the talent's sap comes on top.
    seiva_.mudar(std::min(u["seivaMax"], static_cast<double>(quem.size()) * u["seivaPorAlvo"]) +
                 u.soma("drSeivaMais", "n"));
    const auto dentes = u.talento("drRaizDano");
    // One bite for each whole second of root, so 2500 ms gives two. The state is asked for again
    // every time, and a monster that has lost its root is spared.
    for (int i = 1; dentes && i <= static_cast<int>(preso / 1000); ++i) {
        co_await espera_ms(1000);
        for (const Alvo& m : quem)
            if (m && !m->caido() && m->estados[Estado::Enraizado])
                bater(u, m, dentes["fator"], {.sem_efeitos = true});
    }
}

// --- bees ---

Tarefa<void> Druida::enxame(Uso u) {
    if (!u.mira) co_return;
    const double nasce = JS::agora() + 380;
    // This coroutine holds the only lasting owner. When it ends, the weak pointers in enxames_ and
    // in the effects expire, which is what makes the bees fade.
    const auto e = std::make_shared<Enxame>();
    *e = {u.mira->onde, u.raio(), nasce + u["ms"] + u.soma("drDuracaoMais", "ms"), u};
    std::erase_if(enxames_, [](const auto& w) { return w.expired(); });
    enxames_.push_back(e);
    gesto(e->onde);
    const Vec2 de = mao();
    // The lambdas keep weak pointers on purpose: a strong one would keep the swarm alive through
    // its own picture, and enquanto would never turn false.
    for (int i = 0; i < 4; ++i)
        fx("ENXAME", de,
           {.ms = 80,
            .enquanto = [w = std::weak_ptr(e)] { return !w.expired(); },
            .some = 500,
            .segue = [w = std::weak_ptr(e), de, nasce, i]() -> std::optional<Vec2> {
                const auto ele = w.lock();
                if (!ele) return {};
                // Goes from 0 in his hand to 1 at the swarm. With 190 ms left it is 0.5, where the
                // sine peaks and lifts the bees 30 above the straight line.
                const double voo = std::clamp(1 - (nasce - JS::agora()) / 380, 0.0, 1.0);
                // 6000 / 950 is about 6.32, close to a full turn of 6.28, so the wrap hardly
                // shows. i * PI / 2 keeps the four a quarter turn apart.
                const double t = std::fmod(JS::agora(), 6000) / 950 + i * PI / 2;
                const Vec2 la =
                    ele->onde + Vec2(std::cos(t), std::sin(t) * 0.6) * (ele->raio * 0.45) - Vec2(0, 16);
                return de + (la - de) * voo - Vec2(0, 30 * std::sin(PI * voo));
            },
            .escala = 0.9,
            .vira = i % 2 == 1});
    som().efeito("SFX_ENXAME");
    co_await espera_ms(380);
    std::vector<Alvo> picados;
    double ganho = 0;
    // ate is read afresh each round because morreu_monstro can push it back while the swarm is
    // out.
    while (JS::agora() < e->ate && !jogo.vida->morto) {
        for (const Alvo& m : vivos(e->onde, e->raio)) {
            auto& p = m->lembrar<Picado>();
            const bool nova = std::ranges::find(picados, m) == picados.end();
            // A monster new to this swarm always gets the effects, whatever an earlier swarm left
            // in livre_em. After that they return at most every 2 s: with stings 500 ms apart,
            // about one in four carries them.
            const bool com = nova || JS::agora() >= p.livre_em;
            if (com) p.livre_em = JS::agora() + 2000;
            if (bater(u, m, 1, {.sem_efeitos = !com})) fx("PICADA", m->meio(), {.ms = 50});
            if (!nova) continue;
            picados.push_back(m);
            // One sap for each new monster, not for each sting, until seivaMax has been paid out.
            if (ganho < u["seivaMax"]) ++ganho, seiva_.mudar(1, false);
        }
        // They drift after the quarry between two stings.
        Monotonico antes = laco().agora();
        for (Percurso vez(u["tickMs"]); vez; co_await proximo_quadro()) {
            const Monotonico agora = laco().agora();
            // Real seconds since the last frame, so the drift covers the same ground at any frame
            // rate.
            const double s = static_cast<double>(agora - std::exchange(antes, agora)) / 1000;
            const Alvo dele = alvo();
            const auto em_volta = perto(e->onde, 6 * METRO);
            // His own target comes first if it lives and is within 6 m of the swarm, not of him.
            // Otherwise the first monster in em_volta is followed, and with none the swarm hovers.
            const Alvo m = dele && !dele->caido() && dele->pos.distancia(e->onde) <= 6 * METRO ? dele
                           : em_volta.empty()                                                  ? Alvo()
                                              : em_volta.front();
            if (!m) continue;
            const Vec2 v = m->pos - e->onde;
            // The step is capped by the distance left, so the swarm can't overshoot, and the 4
            // unit dead zone keeps it from trembling on top of its quarry.
            if (v.comprimento() > 4) e->onde += v.normal() * std::min(v.comprimento(), u["velM"] * METRO * s);
        }
    }
    fx("ENXAME_FIM", e->onde - Vec2(0, 16), {.ms = 75});
}

void Druida::morreu_monstro(const Alvo& m, const Valor&) {
    if (!ativo() || !m.existe()) return;
    if (const auto p = passiva("drJardim"))
        plantar({}, m->pos, p["raioM"] * METRO, p["ms"], st("maxHp") * p["pct"], true);
    // Talents come from the Uso of the cast that made the swarm. The sting loop has already taken
    // its list by then, so a kill in mid-round widens only the rounds after it.
    for (const auto& w : enxames_)
        if (const auto e = w.lock())
            if (const auto t = e->u.talento("drPraga"); t && e->onde.distancia(m->pos) <= e->raio + 10)
                e->raio += t["raioM"] * METRO, e->ate += t["ms"];
}

// --- storm ---

Tarefa<void> Druida::tempestade(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    const double raio = u.raio(), cada = u["intervaloMs"], nuvem = u["nuvemMs"];
    const int n = static_cast<int>(u["golpes"] + std::floor(u.soma("drGolpesMais", "n")));
    gesto(onde);
    jogo.jogador->passos.segurar_por(nuvem);
    // The sap drunk here strengthens every strike: 5 sap at porSeiva 0.1 makes forte 1.5. It is
    // fixed now, so sap gained during the storm adds nothing.
    const double gasta = seiva_.gastar(), forte = 1 + gasta * u["porSeiva"];
    if (gasta > 0) fx("SEIVA_GASTA", P(), {.segue = eu({0, -16})});
    // The last strike falls at nuvem + (n - 1) * cada, so the sky stays dark for one more interval
    // and 500 ms.
    const double tudo = nuvem + n * cada + 500;
    fx("REDEMOINHO", onde,
       {.ms = 75, .dur = tudo, .volta_em = 0, .some = 500, .raio = raio * 0.8, .alfa = 0.75});
    for (const double x : {-0.5, 0.0, 0.5})
        fx("NUVEM_ESCURA", onde,
           {.ms = 130,
            .dur = tudo,
            .volta_em = 0,
            .some = 500,
            .desloca = {x * raio, x == 0 ? -126.0 : -118.0},
            .camada = CamadaDeFx::FRENTE});
    co_await espera_ms(nuvem);
    const auto final = u.talento("drFinal"), puxa = u.talento("drPuxa"), boa = u.talento("drTempCura");
    for (int i = 0; i < n; ++i) {
        if (i > 0) co_await espera_ms(cada);
        const bool ultimo = i == n - 1;
        const auto quem = vivos(onde, raio);
        const Vec2 solto = Vec2::do_angulo(2 * PI * acaso(i + onde.x), raio * 0.7 * acaso(i + 3));
        // Only the picture of the bolt is aimed: even strikes pick a monster, odd ones a loose
        // spot, the last the centre. Damage goes to all of quem wherever it falls. The index needs
        // acaso to stay below 1.
        const Vec2 cai = ultimo ? onde
                         : i % 2 == 0 && !quem.empty()
                             ? quem[static_cast<size_t>(acaso(i * 3.3 + onde.x) * double(quem.size()))]->pos
                             : onde + Vec2(solto.x, solto.y * 0.6);
        fx("RAIO_VINHA", cai, {.ms = 55, .camada = CamadaDeFx::FRENTE, .escala = ultimo ? 1.3 : 1});
        som().efeito("SFX_TROVAO");
        tremer(ultimo ? 260 : 90, ultimo ? 0.008 : 0.003);
        for (const Alvo& m : quem) {
            if (puxa) puxar(m, onde, puxa["m"] * METRO, 6, 80);
            const double dano =
                bater(u, m, forte * (ultimo && final ? final["fator"] : 1), {.sem_efeitos = !ultimo});
            if (dano && ultimo && final && m && !m->caido())
                jogo.habilidades->atordoar(m, final["atordoaMs"]);
        }
        // Each strike heals, even when no monster stands in the circle.
        if (boa) curar_area(u, onde, raio, st("maxHp") * boa["pct"]);
    }
    fx("ANEL_FOLHAS", onde, {.ms = 70, .camada = CamadaDeFx::CHAO, .raio = raio * 1.2});
    ganho_uso(u, 0);
}

// --- seeds ---

bool Druida::ataque_longe(const Valor& ataque, const Alvo& m, double) {
    if (ataque["tipo"].vista() != "semente") return false;
    // The seed flies as its own task and works out its own damage, so true comes back at once and
    // the damage passed in goes unused.
    iniciar(semente(m, ataque["fatorMag"].real(0.55), JS::ou(ataque["velM"], 9.0) * METRO));
    return true;
}

Tarefa<void> Druida::semente(Alvo m, double fator, double vel) {
    // Fixed at the throw: fury or sap that changes while the seed flies doesn't alter it. False
    // leaves out the bonus for skills at full sap.
    gesto(m->pos);
    // The level's factor is for skills: with it a seed would outdo every other basic attack.
    const double v = st("mag") * fator * jogo.buffs->forca_mult() * dano_mult(false);
    co_await espera_ms(90);
    Voo voo{.de = mao(), .m = m};
    voo.vel = vel * 1.3, voo.parte = "SEMENTE", voo.some = true;
    const Valor ap = jogo.combate->AP();
    Tiro::vestir(voo, ap);
    const Chegada c = co_await voar(voo);
    // The flight takes time, so the target may be gone by now, and blindness is judged on arrival.
    if (!c || !m || jogo.buffs->cego_erra(m->cabeca())) co_return;
    if (!Tiro::estourar(jogo, ap, m->meio())) fx("SEMENTE_IMPACTO", m->meio(), {.ms = 45});
    if (!jogo.combate->hit_mob(m, v, {.magico = true, .cor = "#c8ff9a"})) co_return;
    seiva_.lutou();
    // Only seeds that hit are counted: with autoCada 3 the sap comes on hits 3, 6 and 9. The floor
    // of 1 keeps a zero setting from dividing by zero.
    if (++sementes_ % std::max(1, static_cast<int>(classe()["seiva"]["autoCada"].real())) == 0)
        seiva_.mudar(1, false);
    if (const auto p = passiva("drSementeAfiada"); p && m && !m->caido() && sorteio() < p["chance"])
        jogo.buffs->sangrar(m, p["n"], p["ms"]);
}
