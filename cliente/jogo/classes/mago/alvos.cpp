// Fire ball, ice sphere, and lightning that leaps from one to the next.
#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/jogo/classes/mago/mago.h"
#include "cliente/jogo/habilidades/passivas_jogo.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/medidas.h"
#include "motor/palco/pintor.h"

Tarefa<void> Mago::bola_fogo(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    // The count runs on from cast to cast: the first ball gives false, the second true, the third
    // false. A cast without a target has already returned and does not count, but a ball whose
    // target dies on the way does.
    const bool segunda = ++bolas_ % 2 == 0;
    golpear(m->pos);
    co_await espera_ms(u["saidaMs"]);
    Voo v{.de = mao(), .m = m};
    v.vel = u.geral("fxProjectileSpeed") * 1.3 * METRO, v.quadros = Fx::nomes(u.sk["effectFrames"]);
    const Chegada c = co_await voar(v);
    // The impact is seen and heard even when the target is gone or he has died; only what follows
    // depends on both.
    fx_de(u, "fxImpactFrames", c.onde, {.ms = 55, .segue = segue(m), .escala = 0.6});
    som().efeito("SFX_FOGO");
    tremer(90, 0.002);
    if (!m || jogo.vida->morto) co_return;
    // The place is kept because the hit may take the monster away, and the wave below still needs
    // its centre.
    const Vec2 onde = m->pos;
    double fator = 1;
    // The talent spends one flame, and only if there is one: a `bonus` of 0.3 makes the factor
    // 1.3.
    if (const auto t = u.talento("choqueArdente"); t && jogo.passivas->chamas() >= 1) {
        fator += t["bonus"];
        jogo.passivas->gastar_chama();
    }
    bater(u, m, fator, {.cor = "#ffb070"});
    // Burning needs a survivor of the hit, while the illusion below comes with every second ball
    // that arrives, whether or not the target lived.
    if (const auto t = u.talento("queimaduraACada"); t && segunda && m && !m->caido())
        jogo.buffs->dot_mob(m, Estado::Queimadura, t["acumulos"], t["ms"]);
    if (segunda && u.talento("ilusaoACada")) criar_ilusao({.tipo = "flamejante"});
    if (const auto t = u.talento("ondaExplosiva")) {
        const double raio = t["raioM"] * METRO;
        fx_de(u, "fxImpactFrames", onde - Vec2(0, 12), {.ms = 55, .raio = raio});
        // The list is made after the main hit. If the first target still stands it is in the
        // circle too and takes the wave on top of the ball.
        for (const Alvo& outro : vivos(onde, raio)) bater(u, outro, t["fator"], {.cor = "#ffb070"});
    }
}

// --- ice ---

Tarefa<void> Mago::esfera_gelo(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    golpear(m->pos);
    co_await espera_ms(u["saidaMs"]);
    Voo v{.de = mao(), .m = m};
    v.vel = u.geral("fxProjectileSpeed") * 1.3 * METRO, v.quadros = Fx::nomes(u.sk["effectFrames"]);
    const Chegada c = co_await voar(v);
    const Vec2 onde = m->pos;
    const double raio = u.raio();
    fx_de(u, "fxImpactFrames", c.onde, {.ms = 50});
    som().efeito("SFX_GELO");
    fx_de(u, "fxEstouroFrames", onde, {.ms = 60, .camada = CamadaDeFx::CHAO, .raio = raio});
    fx_de(u, "fxNevoaFrames", onde,
          {.ms = 160,
           .dur = u["nevoaMs"],
           .volta_em = 0,
           .some = 900,
           .camada = CamadaDeFx::CHAO,
           .raio = raio,
           .alfa = 0.35});
    if (jogo.vida->morto) co_return;
    // The monsters are gathered before the first of them is hit, so `n` further down also counts
    // those whom the blast kills.
    const auto quem = vivos(onde, raio);
    const auto frio = u.talento("auraGelida");
    for (const Alvo& a : quem) {
        // No damage means that the hit did not land, and then neither the cold nor the snowflakes
        // follow. The dead get none either.
        if (!bater(u, a, 1, {.cor = "#a8e0ff"}) || !a || a->caido()) continue;
        jogo.buffs->aplicar(a, Estado::Desaceleracao, u["lentoMs"]);
        a->estados.por(Estado::ZeroAbsoluto, u["zeroMs"], u["zeroAcumulos"]);
        fx_de(u, "fxFlocosFrames", a->pos,
              {.ms = 70, .voltas = 3, .segue = segue(a, 0), .fica = false, .alfa = 0.8});
        if (frio) jogo.buffs->dot_mob(a, Estado::QueimaduraFrio, frio["acumulos"], frio["ms"]);
    }
    const auto n = static_cast<double>(quem.size());
    if (const auto t = u.talento("furiaCongelante"); t && n >= t["minAlvos"])
        jogo.buffs->talent_buff(t.valor()["buff"].texto("furia"), t["duracaoMs"]);
    if (const auto t = u.talento("ilusaoGelida"); t && n >= t["minAlvos"]) criar_ilusao({.tipo = "gelida"});
    // The strength is fixed now, with the buffs of this moment, and the storm goes on as a task of
    // its own after the skill has ended.
    if (const auto t = u.talento("nevasca")) iniciar(nevasca(u, onde, raw(u, t["fator"])));
}

Tarefa<void> Mago::nevasca(Uso u, Vec2 onde, double forca) {
    const auto t = u.talento("nevasca");
    const double ms = t["ms"], raio = t["raioM"] * METRO;
    fx_de(u, "fxNevascaFrames", onde, {.dur = ms, .volta_em = 0, .some = 300});
    // One blow a second, the first after a full second: 4000 ms give 4 blows, 4600 ms give 5. Who
    // stands in the circle is asked anew each time, so a monster that walks out is spared and one
    // that walks in is hit. His death ends the storm.
    for (int i = 0; i < JS::round(ms / 1000); ++i) {
        co_await espera_ms(1000);
        if (jogo.vida->morto) co_return;
        for (const Alvo& m : vivos(onde, raio)) jogo.buffs->dano_continuo(m, forca, true, "#a8e0ff");
    }
}

// --- lightning ---

Tarefa<void> Mago::relampago(Uso u) {
    const Alvo primeiro = alvo();
    if (!primeiro) co_return;
    golpear(primeiro->pos);
    const double v = raw(u);
    const auto rod = u.talento("pararaios"), tensao = u.talento("altaTensao"),
               unica = u.talento("cargaConcentrada"), cresce = u.talento("cargaAcumulada"),
               sobre = u.talento("sobrecarga");
    std::vector<Alvo> fila{primeiro};
    // The lightning rod talent keeps the bolt on one target, whatever the others would add.
    // Without it, 3 targets and an `alvosMais` of 2 make up to 5.
    const double n = rod ? 1 : u["alvos"] + tensao["alvosMais"];
    while (static_cast<double>(fila.size()) < n) {
        // Each leap is measured from the last one chosen, not from him, so the chain can reach
        // well beyond his own range. Those already in it are struck out, so nobody is hit twice.
        // It ends early when nobody new is near enough.
        auto em_volta = vivos(fila.back()->pos, u["saltoM"] * METRO);
        std::erase_if(em_volta, [&](const Alvo& m) { return std::ranges::find(fila, m) != fila.end(); });
        if (em_volta.empty()) break;
        // Of two that are as near, the one who came later.
        std::ranges::reverse(em_volta);
        fila.push_back(*std::ranges::min_element(
            em_volta, {}, [&](const Alvo& m) { return m->pos.distancia(fila.back()->pos); }));
    }
    fx_de(u, "fxCargaFrames", mao(), {.ms = 30});
    co_await espera_ms(u["cargaMs"]);
    // Each bolt starts from a fixed point, first his hand and then the middle of the last one hit,
    // so the next bolt can still be drawn when that monster is gone.
    PontoDeFx de = [onde = mao()]() -> std::optional<Vec2> { return onde; };
    for (size_t k = 0; k < fila.size(); ++k) {
        if (k > 0) co_await espera_ms(u["puloMs"]);
        const Alvo m = fila[k];
        // The chain was chosen before the charge, so some may have fallen since. They are skipped,
        // but `k` still counts them, and those behind them keep the strength of their place.
        if (!m || m->caido()) continue;
        const PontoDeFx nele = segue(m, 0.45);
        Fx::raio(jogo, de, nele, u["raioVidaMs"]);
        de = [onde = m->meio()]() -> std::optional<Vec2> { return onde; };
        som().efeito("SFX_RAIO");
        fx_de(u, "effectFrames", m->meio(), {.ms = 50});
        double f = 1 + (rod ? rod["mais"] : 0);
        // For the third target, `k` is 2: a `queda` of 0.2 leaves 1 - 0.4 = 0.6, and a `porAlvo`
        // of 0.1 then makes it 0.6 * 1.2 = 0.72. The floor of 0 keeps a long chain from turning
        // the damage negative.
        if (unica) f *= k == 0 ? 1 + unica["primeiro"] : std::max(0.0, 1 - unica["queda"] * double(k));
        if (cresce) f *= 1 + cresce["porAlvo"] * double(k);
        if (sobre && m->estados[Estado::Queimadura]) f *= 1 + sobre["mais"];
        // Both states are read before the hit, because afterwards the monster may be gone.
        const bool gelado = m->estados[Estado::ZeroAbsoluto] > 0, fundido = m->estados[Estado::Fusao] > 0;
        jogo.combate->hit_mob(m, v * f, {.magico = true, .cor = "#9ad8ff"});
        if (rod && fundido && m && !m->caido()) mandinga(m, rod["mandingaMs"]);
        // The healing depends only on the state noted before the hit, so it also comes when the
        // bolt has killed.
        if (tensao && gelado) jogo.vida->curar(JS::round(st("maxHp") * tensao["curaFrac"]));
    }
}
