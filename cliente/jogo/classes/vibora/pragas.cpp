// What she spits, breeds and spreads.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogo/classes/vibora/vibora.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"

// --- green mist ---

Tarefa<void> Vibora::nevoa(Uso u) {
    if (!u.mira) co_return;
    // The loop below moves this point and the picture reads it. It is shared because the picture
    // lasts 700 ms longer than the mist and must not point into a script that has ended.
    const auto onde = std::make_shared<Vec2>(u.mira->onde);  // it may follow somebody
    const double raio = u.raio(), cada = u["tickMs"];
    const double ms = u["ms"] + u.soma("vbDuracaoMais", "ms");
    golpear(*onde);
    som().efeito("SFX_MAGIA_VIVA");
    // The speed is chosen so that the flight takes 0.32 s from any distance: 320 px go at 1000 px
    // a second. Below about 38 px the floor of 120 holds, and it arrives sooner.
    const Voo v{
        .de = mao(), .para = *onde, .vel = std::max(120.0, mao().distancia(*onde) / 0.32), .parte = "GOTA"};
    co_await voar(v);
    fx("NEVOA_ESTOURO", *onde, {.ms = 60, .linha = onde->y + 10, .raio = raio * 0.7});
    fx("NEVOA", *onde,
       {.ms = 110,
        .dur = ms + 700,
        .volta_em = 0,
        .some = 900,
        .segue = [onde] { return std::optional(*onde); },
        .camada = CamadaDeFx::CHAO,
        .raio = raio,
        .alfa = 0.75});
    // Those this mist has blinded already, so that each is blinded once and not at each turn.
    std::vector<Alvo> cegos;
    co_await espera_ms(120);
    // The first turn comes at once: 5000 ms at every 1000 give five, at 0, 1000, 2000, 3000 and
    // 4000.
    for (int i = 0; i * cada < ms; ++i) {
        if (const auto t = u.talento("vbSegue"))
            if (const auto la = perto(*onde, 2 * raio); !la.empty()) {
                // The mist creeps toward the first one found within twice its radius, by one
                // turn's share of its speed, and never beyond it: at 1 metre a second and 500 ms,
                // half a metre.
                const Vec2 falta = la.front()->pos - *onde;
                *onde += falta.normal() * std::min(falta.comprimento(), t["velM"] * METRO * cada / 1000);
            }
        for (const Alvo& m : vivos(*onde, raio)) {
            // Blinding and rooting come before the blow, so they reach even those whom it does not
            // hurt.
            if (const auto t = u.talento("vbCegar"); t && std::ranges::find(cegos, m) == cegos.end())
                cegos.push_back(m), jogo.buffs->aplicar(m, Estado::Cegueira, t["ms"]);
            // Only the first turn roots; whoever walks in later is not held.
            if (const auto t = u.talento("vbPantano"); t && i == 0)
                jogo.buffs->aplicar(m, Estado::Enraizado, controle_ms(t["ms"]));
            // Poison and slowness follow only a blow that got through and left the target
            // standing.
            if (bater(u, m) <= 0 || !m || m->caido()) continue;
            envenenar(u, m);
            jogo.buffs->aplicar(m, Estado::Desaceleracao, controle_ms(u["lentoMs"]));
        }
        co_await espera_ms(cada);
    }
}

// --- numbing spit ---

Tarefa<void> Vibora::cuspe(Uso u) {
    // The target is chosen once, at the start. Later changes of selection do not matter, but it
    // may fall while the script waits, so it is checked again after the flight and after the blow.
    const Alvo m = alvo();
    if (!m || m->caido()) co_return;
    golpear(m->pos);
    const Voo v{.de = mao(), .m = m, .vel = u["velM"] * METRO, .parte = "CUSPE", .some = true};
    const Chegada c = co_await voar(v);
    if (!c || !m || m->caido()) co_return;
    fx("ESPIRRO", c.onde, {.ms = 60, .camada = CamadaDeFx::FRENTE});
    if (bater(u, m) <= 0 || !m || m->caido()) co_return;
    const double ms = u["prendeMs"] + u.soma("vbPrendeMais", "ms");
    prender(m, ms);
    envenenar(u, m);
    // The neighbours, without the target itself, are held for the talent's own time, not for the
    // longer one worked out above.
    if (const auto t = u.talento("vbRespingo"))
        for (const Alvo& outro : perto(m->pos, t["raioM"] * METRO, m)) prender(outro, t["ms"]);
    const auto t = u.talento("vbDepoisLento");
    if (!t) co_return;
    // The slowness is to begin when the hold ends, so the script sleeps through the hold first.
    co_await espera_ms(ms);
    jogo.buffs->aplicar(m, Estado::Desaceleracao, controle_ms(t["ms"]));
}

// --- corrosive spit ---

Tarefa<void> Vibora::corrosiva(Uso u) {
    const Alvo m = alvo();
    if (!m || m->caido()) co_return;
    golpear(m->pos);
    const Voo v{.de = mao(), .m = m, .vel = u["velM"] * METRO, .parte = "GOTA", .some = true};
    const Chegada c = co_await voar(v);
    if (!c || !m || m->caido()) co_return;
    fx("GOTAS", c.onde, {.ms = 60, .camada = CamadaDeFx::FRENTE});
    if (bater(u, m) <= 0 || !m || m->caido()) co_return;
    const double ms = u["corrosaoMs"];
    // It captures by reference, which holds because it is called only from this body and no wait
    // follows.
    const auto molhar = [&](const Alvo& dele, double dura) {
        jogo.buffs->aplicar(dele, Estado::Corrosao, ms);
        fx("ACIDO", dele->meio(),
           {.ms = 110,
            .dur = dura,
            .volta_em = 0,
            .some = 500,
            .segue = segue(dele, 0.7),
            .fica = false,
            .escala = 0.8});
    };
    molhar(m, ms);
    // The target alone is made vulnerable; the neighbours splashed below get acid and poison but
    // not this.
    jogo.buffs->aplicar(m, Estado::Vulnerabilidade, u["vulnMs"], u["vulnN"] + u.soma("vbVulnMais", "n"));
    envenenar(u, m);
    if (const auto t = u.talento("vbRespingoAcido"))
        for (const Alvo& outro : perto(m->pos, t["raioM"] * METRO, m))
            molhar(outro, 0.6 * ms), envenenar(outro, t["tox"]);
}

// --- scorpions ---

Tarefa<void> Vibora::ninho(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    golpear(onde);
    // He stands still for 200 ms only; the nest then works without him.
    jogo.jogador->passos.segurar_por(200);
    const double ms = u["ms"] + u.soma("vbDuracaoMais", "ms");
    const int n = static_cast<int>(u["n"] + u.soma("vbMaisEscorpioes", "n"));
    fx("NINHO_ABRE", onde, {.ms = 60, .linha = onde.y});
    fx("NINHO", onde,
       {.ms = 120,
        .dur = ms,
        .volta_em = 0,
        .atraso = 400,
        .some = 600,
        .desloca = {0, -8},
        .linha = onde.y - 6});
    for (int i = 0; i < n; ++i) {
        // The first waits 420 ms, just after the nest's picture begins at 400; the others follow
        // 140 ms apart.
        co_await espera_ms(i == 0 ? 420 : 140);
        // The angles share out the circle: four scorpions go to 0, 90, 180 and 270 degrees. Only
        // the first can be the queen, and only with the talent.
        iniciar(escorpiao(u, onde, 2 * PI * i / n, i == 0 && u.talento("vbRainha")));
    }
}

// One scorpion's life from start to end: it leaps out of the nest, hunts and stings until its time
// is up, and with the talent bursts at last.
Tarefa<void> Vibora::escorpiao(Uso u, Vec2 ninho, double ang, bool rainha) {
    struct Corpo {
        Vec2 pos;
        bool esquerda = false;
    };
    // This script alone owns the body. The picture holds it weakly, and `enquanto` ends it once
    // the script is over; a strong hold there would keep the picture alive by itself.
    const auto c = std::make_shared<Corpo>(Corpo{ninho, std::cos(ang) < 0});
    const double escala = rainha ? 1.1 : 0.75;
    fx("ESCORPIAO", ninho,
       {.ms = 90,
        .enquanto = [w = std::weak_ptr(c)] { return !w.expired(); },
        .segue = [w = std::weak_ptr(c)]() -> std::optional<Vec2> {
            const auto vivo = w.lock();
            if (!vivo) return {};
            return vivo->pos;
        },
        .desloca = {0, -12},
        .escala = escala,
        .cada =
            [w = std::weak_ptr(c)](Visual& v, double) {
                // The size is taken without its sign before it is turned; otherwise facing left
                // would flip it back and forth each frame.
                if (const auto vivo = w.lock()) v.escala.x = std::abs(v.escala.x) * (vivo->esquerda ? -1 : 1);
            }});
    // In 300 ms it leaps out to a flat ring of 26 by 14 px. The sine lifts it by 18 px halfway and
    // sets it down at the end.
    for (Percurso salta(300); salta; co_await proximo_quadro())
        c->pos = ninho + Vec2(std::cos(ang) * 26, std::sin(ang) * 14) * salta.freando() -
                 Vec2(0, 18 * std::sin(PI * salta.parte()));
    // Its time starts after the leap, so the 300 ms are not taken from the hunt.
    const double ate = JS::agora() + u["ms"] + u.soma("vbDuracaoMais", "ms");
    double pica_em = 0;
    Alvo m;
    Monotonico antes = laco().agora();
    for (; JS::agora() < ate; co_await proximo_quadro()) {
        const Monotonico agora = laco().agora();
        // The step goes by the time since the last frame, so speed does not hang on the frame
        // rate: 3 metres a second over 16 ms make 0.048. `antes` is renewed even in frames without
        // prey, or the first step after idling would be one great jump.
        const double passo =
            u["velM"] * METRO * static_cast<double>(agora - std::exchange(antes, agora)) / 1000;
        // It stays with its prey until that falls or is gone, and only then looks for another
        // around itself.
        if (!m || m->caido()) {
            const auto la = perto(c->pos, u["buscaM"] * METRO);
            m = la.empty() ? Alvo() : la.front();
            if (!m) continue;
        }
        // Each goes for its own spot beside the prey, by the angle it was born with, so that they
        // do not all stand in one point. Within 4 px it stops, which keeps it from trembling.
        const Vec2 falta = m->pos + Vec2(std::cos(ang) * 16, std::sin(ang) * 6) - c->pos;
        if (falta.comprimento() > 4) c->pos += falta.normal() * std::min(passo, falta.comprimento());
        c->esquerda = m->pos.x < c->pos.x;
        if (m->pos.distancia(c->pos) > 28 || JS::agora() < pica_em) continue;
        // The pause counts from the attempt, so a sting that does nothing costs the same time. The
        // first one comes as soon as it is near, as `pica_em` starts at 0.
        pica_em = JS::agora() + u["picadaMs"];
        fx("ESCORPIAO_PICA", c->pos, {.ms = 60, .desloca = {0, -12}, .escala = escala, .vira = c->esquerda});
        if (bater(u, m, rainha ? u.talento("vbRainha")["mult"] : 1, {.cor = "#c8ff4a"}) > 0) envenenar(u, m);
    }
    const auto t = u.talento("vbExplodeFim");
    if (!t) co_return;
    fx("VENENO_EXPLODE", c->pos, {.ms = 60, .raio = t["raioM"] * METRO});
    // The burst poisons all who live around its last place, whether it hunted them or not.
    for (const Alvo& perto_dele : vivos(c->pos, t["raioM"] * METRO)) envenenar(perto_dele, t["tox"]);
}

// --- contagion ---

Tarefa<void> Vibora::contagio(Uso u) {
    const Alvo m = alvo();
    if (!m || m->caido()) co_return;
    golpear(m->pos);
    // What will leap on is measured before the blow adds anything: at least `minTox`, else what
    // the target carries, plus the talent. With a minimum of 2, 5 on the target and 1 more, each
    // leap carries 6.
    const double n = std::max(u["minTox"], toxina(m)) + u.soma("vbToxMais", "n");
    fx("JUNTA", m->meio(), {.ms = 54, .segue = segue(m), .camada = CamadaDeFx::FRENTE});
    co_await espera_ms(320);
    if (!m || m->caido()) co_return;
    const Vec2 de = m->meio();
    fx("VENENO_EXPLODE", de, {.ms = 60, .camada = CamadaDeFx::FRENTE, .escala = 0.8});
    som().efeito("SFX_MAGIA_VIVA");
    tremer(80, 0.003);
    bater(u, m);
    // One already poisoned gets just one more; one without any gets the whole load.
    envenenar(m, toxina(m) > 0 ? 1 : n);
    auto outros = perto(m->pos, (u["raioM"] + u.soma("vbRaio", "raioMaisM")) * METRO, m);
    // The list is cut to the limit but never lengthened, as that would add empty targets.
    outros.resize(std::min(outros.size(), static_cast<size_t>(u["alvos"] + u.soma("vbMaisAlvos", "n"))));
    // The leaps are tasks of their own and set off together; each carries the full `n`, not a
    // share of it.
    for (const Alvo& outro : outros) iniciar(pular(u, de, outro, n));
}

Tarefa<void> Vibora::pular(Uso u, Vec2 de, Alvo m, double n) {
    // As with the mist, the speed follows the distance: 190 px go at 500 px a second, and each
    // leap takes 0.38 s unless the floor of 120 applies.
    const Voo v{.de = de,
                .m = m,
                .vel = std::max(120.0, de.distancia(m->meio()) / 0.38),
                .parte = "COBRINHA",
                .some = true};
    const Chegada c = co_await voar(v);
    if (!c || !m || m->caido()) co_return;
    fx("ESPIRRO", c.onde, {.ms = 60, .camada = CamadaDeFx::FRENTE, .escala = 0.7});
    envenenar(m, n);
    if (const auto t = u.talento("vbLentoPulo"))
        jogo.buffs->aplicar(m, Estado::Desaceleracao, controle_ms(t["ms"]));
    // A leap by itself brings poison and no blow; only this talent adds one, after the poison.
    if (const auto t = u.talento("vbDanoPulo")) bater(u, m, t["fator"]);
}

// This carries poison from a place to a monster, in 0.36 s for all but the shortest ways. Unlike
// `pular` it brings neither slowness nor a blow.
Tarefa<void> Vibora::herdar(Vec2 de, Alvo m, double n) {
    const Voo v{
        .de = de, .m = m, .vel = std::max(120.0, de.distancia(m->meio()) / 0.36), .parte = "COBRINHA"};
    co_await voar(v);
    envenenar(m, n);
}

// --- black blood ---

Tarefa<void> Vibora::sangue_negro(Uso u) {
    const double ms = u["ms"] + u.soma("vbDuracaoMais", "ms");
    sangue_ate_ = JS::agora() + ms;
    golpear(P() + frente() * METRO);
    som().efeito("SFX_MAGIA_SOMBRIA");
    jogo.buffs->talent_buff("sangueNegro", ms);
    // The pictures live as long as the end time is still the one they were born with. A new use
    // writes another and so ends the old ones, instead of laying two auras over each other; his
    // death ends them too.
    const auto corre = [this, ate = sangue_ate_] {
        return sangue_ate_ == ate && ate > JS::agora() && !jogo.vida->morto;
    };
    fx("SANGUE_ENTRA", P(), {.ms = 75, .segue = eu({0, -122})});
    fx("SANGUE_VEIAS", P(), {.ms = 120, .enquanto = corre, .segue = eu({0, 5}), .camada = CamadaDeFx::CHAO});
    fx("SANGUE_AURA", P(),
       {.ms = 100, .enquanto = corre, .segue = eu({0, -32}), .camada = CamadaDeFx::ATRAS, .alfa = 0.8});
    co_return;
}

// --- plague ---

Tarefa<void> Vibora::praga(Uso u) {
    const int ondas = static_cast<int>(u["ondas"] + u.soma("vbGolpesMais", "n"));
    const double cada = u["intervaloMs"], max = u.talento("vbPandemia")["max"], raio = u.raio();
    golpear(P() + frente() * METRO);
    som().efeito("SFX_MAGIA_VIVA");
    // He is held for as long as `presa` lives, which is until the script ends, also when it leaves
    // early because he died.
    const auto presa = jogo.jogador->passos.segurar();
    fx("PRAGA_SELO", P(), {.ms = 80, .segue = eu({0, 5}), .camada = CamadaDeFx::CHAO, .raio = raio / 2});
    co_await espera_ms(600);
    for (int i = 0; i < ondas; ++i) {
        if (jogo.vida->morto) co_return;
        const bool ultima = i + 1 == ondas;
        // The place is fixed for one wave, so picture, snakes and blows agree even if he is moved
        // before the blows fall.
        const Vec2 onde = P();
        golpear(onde + frente() * METRO);
        tremer(ultima ? 220 : 100, ultima ? 0.006 : 0.003);
        fx("PRAGA_ONDA", onde, {.ms = 80, .camada = CamadaDeFx::CHAO, .raio = raio});
        for (int k = 0; k < 6; ++k) {
            // Six snakes stand 60 degrees apart, and each wave turns them by 0.31 radians, so they
            // do not rise in the same spots. Half the height makes the circle lie on the ground.
            const Vec2 v = Vec2::do_angulo(i * 0.31 + k / 6.0 * 2 * PI),
                       la = onde + Vec2(v.x, v.y * 0.5) * (raio * 0.85);
            fx("COBRA", la, {.ms = 70, .atraso = 200, .linha = la.y, .escala = 0.6, .vira = v.x < 0});
        }
        co_await espera_ms(390);
        for (const Alvo& m : vivos(onde, raio)) {
            // Whether the poison is full is read before the blow and before this wave adds its
            // own, so filling it up now pays off only in the next wave.
            const bool cheia = toxina(m) >= teto(max);
            if (bater(u, m, cheia ? u["cheiaMult"] : 1, {.cor = cheia ? "#e8ff6a" : "#b8f07a"}) <= 0 || !m ||
                m->caido())
                continue;
            envenenar(u, m, max);
            jogo.buffs->aplicar(m, Estado::Desaceleracao, controle_ms(u["lentoMs"]));
            if (cheia) fx("VENENO_EXPLODE", m->meio(), {.ms = 60, .escala = 0.6});
            // Only the last wave holds its victims, and only those it hurt and left standing.
            if (const auto t = u.talento("vbPragaFinal"); t && ultima) prender(m, t["ms"]);
        }
        // The 390 ms before the blows are part of the interval: of 1000, 610 remain. With an
        // interval shorter than that, the next wave follows at once.
        if (!ultima) co_await espera_ms(std::max(0.0, cada - 390));
    }
}
