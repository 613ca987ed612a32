// What she does with teeth and claws, and how she gets away.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/vibora/vibora.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"

namespace {

// abraco starts the pull after 520 ms and hands it 360, which makes the 880 for which her steps
// are held; this first stun lasts a little beyond that.
constexpr double VEM_MS = 980;  // until the coil has pulled its prey to her

}  // namespace

// --- claw ---

Tarefa<void> Vibora::garra(Uso u) {
    const Alvo m = alvo();
    if (!m || m->caido()) co_return;
    golpear(m->pos);
    som().efeito("SFX_ATQ_ADAGA");
    co_await espera_ms(120);
    // The target can die or vanish during the 120 ms of the swing, so it is tested again before
    // anything reads its position.
    if (!m || m->caido()) co_return;
    golpe_de_garra(m->meio());
    // A blow that deals nothing leaves no toxin and no shake.
    if (bater(u, m) <= 0) co_return;
    envenenar(u, m);
    tremer(60, 0.002);
}

// --- lunge ---

Tarefa<void> Vibora::bote(Uso u) {
    const Alvo m = alvo();
    if (!m || m->caido()) co_return;
    olhar(m->pos);
    som().efeito("attack_melee");
    if (Ator* a = jogo.jogador->ator) a->tocar("walk", true);
    const auto caminho = u.talento("vbCaminho");
    // The chosen target stands in the list from the start, so the trail does not poison it; its
    // own toxin comes with the blow.
    std::vector<Alvo> passou{m};
    {
        // Her steps are held only within this block: they come free before the blow, and also when
        // the chase ends early.
        const auto presa = jogo.jogador->passos.segurar();
        double marca_em = 0;
        Monotonico antes = laco().agora();
        for (Percurso corre(1500); corre; co_await proximo_quadro()) {
            if (!m || m->caido() || jogo.vida->morto) co_return;
            const Monotonico agora = laco().agora();
            // Step length follows the real time since the last frame, so her speed does not depend
            // on the frame rate. At velM 20, a frame of 16 ms moves her 0.32 metres.
            const double passo =
                u["velM"] * METRO * static_cast<double>(agora - std::exchange(antes, agora)) / 1000;
            const Vec2 falta = m->pos - P();
            // She stops short when the next step would reach the target. With a step of 40 the
            // limit is 42 instead of 24, so she cannot leap past it and turn back.
            if (falta.comprimento() <= std::max(24.0, passo + 2)) break;
            ir(P() + falta.normal() * passo);
            // One scale every 60 ms at most, however fast the frames come.
            if (JS::agora() >= marca_em) {
                marca_em = JS::agora() + 60;
                fx("ESCAMA", P(), {.ms = 90, .desloca = {0, 12}, .camada = CamadaDeFx::ATRAS, .escala = 0.6});
            }
            if (!caminho) continue;
            // Whoever she brushes goes into passou, so each monster gets the trail's toxin once
            // per lunge though it may stay near her for many frames.
            for (const Alvo& outro : vivos(P(), 26))
                if (std::ranges::find(passou, outro) == passou.end())
                    passou.push_back(outro), envenenar(outro, caminho["tox"]);
        }
    }
    // The chase can also end because its 1500 ms ran out; still more than two metres away, she
    // does not strike.
    if (m->pos.distancia(P()) > 2 * METRO) co_return;
    golpear(m->pos);
    tremer(140, 0.004);
    const bool da_direita = m->pos.x < P().x;
    fx("BOTE", m->meio(), {.ms = 55, .segue = segue(m), .camada = CamadaDeFx::FRENTE, .vira = da_direita});
    co_await espera_ms(120);
    if (!m || m->caido()) co_return;
    golpe_de_garra(m->meio(), 0.8);
    // The blow itself may have killed the target, hence the second look before stun and toxin.
    if (bater(u, m) > 0 && m && !m->caido()) {
        jogo.habilidades->atordoar(m, controle_ms(u["atordoaMs"] + u.soma("vbAtordoaMais", "ms")));
        envenenar(u, m);
    }
    // With this talent a second claw follows 260 ms later, scaled by fator, and it brings neither
    // stun nor toxin of its own.
    const auto t = u.talento("vbSegundo");
    if (!t) co_return;
    co_await espera_ms(260);
    if (!m || m->caido()) co_return;
    golpe_de_garra(m->meio(), 0.7);
    bater(u, m, t["fator"]);
}

// --- fangs ---

Tarefa<void> Vibora::presas(Uso u) {
    const Alvo m = alvo();
    if (!m || m->caido()) co_return;
    const int golpes = static_cast<int>(u["golpes"] + u.soma("vbGolpesMais", "n"));
    const auto engole = u.talento("vbEngolir");
    // The count must be taken before gastar, after which toxina answers 0.
    const double engolida = engole ? toxina(m) : 0;
    if (engolida > 0) {
        gastar(m);
        fx("TOX_ESTOURO", m->meio(), {.ms = 60, .segue = segue(m), .escala = 0.8});
    }
    co_await espera_ms(60);
    for (int i = 0; i < golpes; ++i) {
        if (!m || m->caido() || jogo.vida->morto) co_return;
        // Swallowed charges are gone from the monster, but engolida keeps every bite of this use
        // counting as one on a poisoned target.
        const bool doente = toxina(m) > 0 || engolida > 0;
        golpear(m->pos);
        fx("PRESAS", m->meio(),
           {.ms = 50, .segue = segue(m), .camada = CamadaDeFx::FRENTE, .ang = i % 2 ? PI / 2 : 0});
        if (doente)
            fx("ANEL", m->meio(), {.ms = 55, .atraso = 150, .segue = segue(m), .camada = CamadaDeFx::FRENTE});
        co_await espera_ms(150);
        // Both bonuses multiply. With 5 charges swallowed, porCarga 0.1 and multEnvenenado 1.2,
        // each bite deals 1.2 * 1.5 = 1.8 times its damage.
        const double mult = (doente ? u["multEnvenenado"] : 1) * (1 + engolida * engole["porCarga"]);
        if (bater(u, m, mult, {.cor = doente ? "#e8ff6a" : "#b8f07a"}) > 0) {
            tremer(50, 0.002);
            // Only the talent's extra charges are added here, not the ability's own tox; without
            // the talent the sum is 0 and envenenar does nothing.
            envenenar(m, u.soma("vbToxMais", "n"));
        }
        // The 150 ms before the hit count towards the interval: at 210 there are 60 left to wait,
        // and below 150 none.
        co_await espera_ms(std::max(0.0, u["intervaloMs"] - 150));
    }
}

// --- coil ---

Tarefa<void> Vibora::abraco(Uso u) {
    const Alvo m = alvo();
    if (!m || m->caido()) co_return;
    golpear(m->pos);
    som().efeito("SFX_MAGIA_VIVA");
    const double segura = u["prendeMs"] + u.soma("vbPrendeMais", "ms");
    const auto coletivo = u.talento("vbAbracoArea");
    std::vector<Alvo> todos{m};
    if (coletivo)
        for (const Alvo& outro : perto(m->pos, coletivo["raioM"] * METRO, m)) todos.push_back(outro);
    jogo.jogador->passos.segurar_por(880);
    jogo.habilidades->atordoar(m, VEM_MS);
    for (const Alvo& dele : todos) enrolar(dele, segura, dele == m ? 1 : 0.7);
    co_await espera_ms(520);
    for (const Alvo& dele : todos) puxar(dele, P(), u["puxaM"] * METRO, dele == m ? 26 : 44, 360);
    co_await espera_ms(528);
    tremer(160, 0.006);
    // Only the chosen prey is bitten. The others caught by the talent get their stun further down,
    // whether or not this blow landed.
    if (m && !m->caido() && bater(u, m) > 0 && m && !m->caido()) {
        jogo.habilidades->atordoar(m, controle_ms(segura));
        envenenar(u, m);
    }
    if (coletivo)
        for (const Alvo& dele : todos)
            if (dele != m && dele && !dele->caido())
                jogo.habilidades->atordoar(dele, controle_ms(coletivo["ms"]));
    const auto suor = u.talento("vbAbracoTox");
    // One dose for each full second of the hold: 2500 ms gives two, at 1000 and 2000. Should the
    // prey die meanwhile, envenenar ignores the rest.
    for (double s = 1000; suor && s <= segura; s += 1000) {
        co_await espera_ms(1000);
        envenenar(m, suor["tox"]);
    }
}

// The snake comes out of the ground, closes around it, bites, and lets go: half before it, half behind.
void Vibora::enrolar(const Alvo& m, double ms, double escala) {
    fx("ABRACO_RACHA", m->pos,
       {.ms = 90, .segue = segue(m, 0), .camada = CamadaDeFx::CHAO, .escala = escala});
    // Draws one piece twice with the same timing, in front of the monster and, under the name
    // ending in _T, behind it. A piece with a duration gets volta_em 0, one without gets -1.
    const auto parte = [&](const char* qual, double quadro, double dur, double atraso, double sobe) {
        const OpcoesDeFx frente{.ms = quadro,
                                .dur = dur,
                                .volta_em = dur > 0 ? 0 : -1,
                                .atraso = atraso,
                                .segue = segue(m, 0),
                                .fica = false,
                                .desloca = Vec2(0, -sobe * escala),
                                .camada = CamadaDeFx::FRENTE,
                                .escala = escala};
        fx(qual, m->pos, frente);
        OpcoesDeFx tras = frente;
        tras.camada = CamadaDeFx::ATRAS;
        fx(std::string(qual) + "_T", m->pos, tras);
    };
    parte("ABRACO_SOBE", 87, 0, 0, 62);
    // The first squeeze begins at 520, together with the pull in abraco, and its 400 ms end at
    // 920, just when the bite starts.
    parte("ABRACO_APERTA", 90, 400, 520, 42);
    parte("ABRACO_MORDE", 60, 0, 920, 42);
    // The second squeeze fills the hold less 200 ms, but at least 200. For 1500 it lasts 1300 and
    // the release starts at 1280 + 1300 = 2580, so both lines must keep the same length.
    parte("ABRACO_APERTA", 110, std::max(200.0, ms - 200), 1280, 42);
    parte("ABRACO_SOLTA", 80, 0, 1280 + std::max(200.0, ms - 200), 56);
}

// --- away ---

Tarefa<void> Vibora::esquiva(Uso u) {
    const Vec2 de = P();
    const Alvo m = alvo();
    // A target at her very spot gives no direction to flee from, so it does not count as a threat
    // and she goes backwards from where she faces.
    const bool ameaca = m && !m->caido() && m->pos.distancia(de) > 1;
    const Vec2 rumo = ameaca ? (de - m->pos).normal() : frente() * -1, lado(-rumo.y, rumo.x);
    const double ms = u["vooMs"];
    // The leap is shortened by 8 at a time while its landing point lies in water, as 100, 92, 84,
    // until 8 or less is left. Only the landing point is tested, not the way there.
    double longe = (u["saltoM"] + u.soma("vbSaltoMais", "m")) * METRO;
    while (longe > 8 && agua(de + rumo * longe)) longe -= 8;
    const double imune = u["imuneMs"] + u.soma("vbImuneMais", "ms");
    // reduzir reads this time and turns away all damage until then.
    imune_ate_ = JS::agora() + imune;
    jogo.buffs->talent_buff("esquivaCobra", imune);
    som().efeito("SFX_MAGIA_VIVA");
    fx("ESCAMAS", de, {.ms = 80, .dur = imune, .volta_em = 0, .some = 250, .segue = eu({0, -18})});
    // The pool runs as a task of its own at the place she left, so it outlasts the leap.
    iniciar(poca(u, de));
    {
        const auto presa = jogo.jogador->passos.segurar();
        int marca = 0;
        for (Percurso voo(ms); voo && !jogo.vida->morto; co_await proximo_quadro()) {
            const double q = voo.freando();
            // The sideways sway is one whole wave: 14 to one side at q 0.25, 14 to the other at
            // 0.75, and 0 at both ends, so she lands on the straight line.
            ir(de + rumo * (longe * q) + lado * (14 * std::sin(q * 2 * PI)));
            if (q * 6 >= marca)
                ++marca, fx("ESCAMA", P(),
                            {.ms = 110, .desloca = {0, 12}, .camada = CamadaDeFx::ATRAS, .escala = 0.6});
        }
    }
    if (const auto t = u.talento("vbContraBote"); t && ameaca && m && !m->caido())
        jogo.habilidades->atordoar(m, controle_ms(t["ms"]));
}

Tarefa<void> Vibora::poca(Uso u, Vec2 onde) {
    const Valor p = u.bloco()["poca"];
    const double raio = u.geral("areaRadiusTiles") * METRO, ms = JS::ou(p["ms"], 4000.0);
    fx("POCA", onde,
       {.ms = 120, .dur = ms, .volta_em = 0, .some = 500, .camada = CamadaDeFx::CHAO, .raio = raio});
    co_await espera_ms(300);
    // t begins at the 300 ms already waited. With 4000 ms there are four rounds, at 300, 1300,
    // 2300 and 3300.
    for (double t = 300; t < ms; t += 1000) {
        for (const Alvo& m : vivos(onde, raio)) {
            // Only the first round strikes; the later ones bring toxin alone.
            if (t < 1000 && raw(u) > 0) bater(u, m);
            envenenar(m, JS::ou(p["tox"], 1.0) + u.soma("vbPocaMais", "tox"));
        }
        co_await espera_ms(1000);
    }
}
