// Waves that sweep a strip before him: the genie of the lamp, and plain energy.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/jogo/classes/mago/mago.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"

// What depends on who stands in the strip at the cast is settled at once: the cooldown, the healed
// illusions, the ring and the barrier. Only then comes the delay, and the wave goes out from the
// spot where he cast, even if he has moved on.
Tarefa<void> Mago::genio(Uso u) {
    if (!u.mira) co_return;
    Mira faixa = *u.mira;
    faixa.onde = P();
    const Vec2 rumo = Vec2::do_angulo(faixa.ang), de = faixa.onde;
    golpear(de + rumo * METRO);
    fx_de(u, "fxEspiritoFrames", de - rumo * 10, {.ms = 70, .escala = 1.2});
    const auto presente = u.talento("presenteIfrite"), forte = u.talento("furiaIfrite");
    const auto na_frente = na_mira(faixa);
    // Counted before the delay, so a monster that steps into the strip later no longer shortens
    // the cooldown. With 1000 ms for each burning one and a ceiling of 3000, two give 2000 and
    // five give 3000.
    const auto quentes =
        std::ranges::count_if(na_frente, [](const Alvo& m) { return m->estados[Estado::Queimadura] > 0; });
    if (quentes > 0)
        jogo.habilidades->adiantar(u.sk, std::min(u["maxQueimMs"], double(quentes) * u["porQueimMs"]));
    for (Ilusao* i : ilusoes())
        if (i->tipo == "flamejante" && i->pos.distancia(P()) <= u["curaRaioM"] * METRO)
            i->hp = i->max, i->aquecer(u["ilusaoMs"]);
    if (presente) iniciar(anel_de_fogo(u, raw(u, presente["fatorDps"])));
    // The barrier doubles when enough monsters stand in front at the cast, burning or not.
    if (forte)
        barreira_mental(forte["barreiraPor"] * (double(na_frente.size()) >= forte["minAlvos"] ? 2 : 1),
                        forte["barreiraMs"]);

    co_await espera_ms(u["ondaAtrasoMs"]);
    // Length in pixels over speed in pixels a second: a strip of 8 m at 4 m a second takes 2000
    // ms. Flames and hits both run on this time and so stay together.
    const double longe = faixa.longe, ms = longe / (u["ondaVelM"] * METRO) * 1000;
    // Flames side by side, as wide as the strip.
    for (const double lado : {-0.5, 0.5})
        fx_de(u, "effectFrames", de,
              {.ms = 60, .dur = ms, .volta_em = 0, .some = 120, .cada = [=](Visual& s, double t) {
                   // The share stops at 1, so a flame stays at the far end while it fades instead
                   // of flying past it.
                   s.posicao =
                       de + rumo * (longe * std::min(1.0, t / ms)) + rumo.ao_lado() * (lado * faixa.meia);
               }});
    // The strip keeps its start and only grows, so whoever was hit is found again on the next
    // frames. This list keeps it to one hit each.
    std::vector<Alvo> feitos;
    for (Percurso onda(ms); onda; co_await proximo_quadro()) {
        // At least one pixel long, since on the first frame the share may still be 0.
        faixa.longe = std::max(1.0, longe * onda.parte());
        for (const Alvo& m : na_mira(faixa)) {
            if (std::ranges::find(feitos, m) != feitos.end()) continue;
            feitos.push_back(m);
            // Read before the blow, because afterwards the target may be gone.
            const bool queimava = m->estados[Estado::Queimadura] > 0;
            if (!bater(u, m, 1, {.cor = "#ffb070"}) || !m || m->caido()) continue;
            const bool mais = presente && queimava;
            // A burning target under presenteIfrite gets the talent's stacks and the longer of the
            // two times; the others get one stack for the skill's own time.
            m->estados.por(Estado::Fusao, mais ? std::max(u["fusaoMs"], presente["fusaoMs"]) : u["fusaoMs"],
                           mais ? presente["fusao"] : 1);
            fx_de(u, "fxBrasaFrames", m->pos, {.ms = 70, .voltas = 2, .segue = segue(m, 0), .fica = false});
            empurrar(m, rumo, (u["empurraM"] + forte["maisM"]) * METRO, 300);
        }
    }
}

// It goes with him and bites once a second.
Tarefa<void> Mago::anel_de_fogo(Uso u, double forca) {
    const auto t = u.talento("presenteIfrite");
    const double ms = t["ms"], raio = t["raioM"] * METRO, ate = JS::agora() + ms;
    jogo.buffs->talent_buff("encantamentoIfrite", ms);
    fx_de(u, "fxAnelFrames", P(),
          {.ms = 90,
           .enquanto = [this, ate] { return JS::agora() < ate && !jogo.vida->morto; },
           .segue = eu({0, 5}),
           .camada = CamadaDeFx::CHAO,
           .raio = raio});
    // The first bite comes after a full second, and the count is rounded: 4400 ms give four bites,
    // less than 500 ms give none.
    for (int i = 0; i < JS::round(ms / 1000); ++i) {
        co_await espera_ms(1000);
        if (jogo.vida->morto) co_return;
        // Looked up anew around him at each bite, so monsters come under the ring and leave it as
        // he walks.
        for (const Alvo& m : vivos(P(), raio)) {
            jogo.buffs->dano_continuo(m, forca, true, "#ffb070");
            if (m && !m->caido() && m->estados[Estado::Queimadura])
                m->estados.por(Estado::Fusao, t["fusaoMs"], t["fusao"]);
        }
    }
}

Tarefa<void> Mago::onda(Uso u) {
    if (!u.mira) co_return;
    Mira faixa = *u.mira;
    faixa.onde = P();
    const Vec2 rumo = Vec2::do_angulo(faixa.ang), de = faixa.onde - Vec2(0, 12);
    golpear(P() + rumo * METRO);
    const double fator = 1 + st("concentracao");
    // The local vector de hides the method of the same name, hence this->. The time is given at
    // the cast, whether or not the wave hits anything.
    if (const auto t = u.talento("poderOculto"))
        jogo.habilidades->adiantar(this->de("destruicao").sk, t["ms"]);
    const auto gelo = u.talento("energiaGelo"), fogo = u.talento("energiaFogo"),
               quente = u.talento("ondaFogo"), algemas = u.talento("algemasMagicas");
    // Ice wins over fire when he has both talents.
    const std::string tipo = gelo ? "gelida" : fogo ? "flamejante" : "basica";
    co_await espera_ms(u["atrasoMs"]);
    const double longe = faixa.longe, ms = longe / (u["velM"] * METRO) * 1000;
    // A half-width of 96 shows the picture at full size and 48 at half; below 0.3 it shrinks no
    // further.
    fx_de(u, "effectFrames", de,
          {.ms = 45,
           .dur = ms + 120,
           .volta_em = 0,
           .some = 140,
           .escala = std::max(0.3, faixa.meia / 96),
           .ang = faixa.ang,
           .cada = [=](Visual& s, double t) { s.posicao = de + rumo * (longe * std::min(1.0, t / ms)); }});
    std::vector<Alvo> feitos;
    for (Percurso voo(ms); voo; co_await proximo_quadro()) {
        faixa.longe = std::max(1.0, longe * voo.parte());
        for (const Alvo& m : na_mira(faixa)) {
            if (std::ranges::find(feitos, m) != feitos.end()) continue;
            feitos.push_back(m);
            fx_de(u, "fxImpactoFrames", m->meio(), {.ms = 45, .escala = 0.75});
            bater(u, m, fator, {.cor = "#9ad8ff"});
            // The list grows by one at a time, so equality holds at most once a wave and a single
            // illusion comes. This stands before the check below so that a target killed by the
            // blow counts too.
            if (double(feitos.size()) == u["minAlvosIlusao"]) criar_ilusao({.tipo = tipo});
            if (!m || m->caido()) continue;
            if (quente) jogo.buffs->dot_mob(m, Estado::Queimadura, quente["acumulos"], quente["ms"]);
            if (algemas) jogo.buffs->aplicar(m, Estado::Enraizado, algemas["ms"]);
            if (gelo) {
                jogo.buffs->aplicar(m, Estado::Congelamento, gelo["congMs"]);
                m->estados.por(Estado::Correntes, gelo["correntesMs"]);
            }
            if (fogo) mandinga(m, fogo["mandingaMs"]);
        }
    }
}
