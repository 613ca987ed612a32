// Leap, fissure and charge: over ground and through it.
#include <algorithm>
#include <cmath>

#include "cliente/jogo/classes/berserker/berserker.h"
#include "cliente/som/som.h"
#include "comum/frase.h"
#include "comum/medidas.h"

// Moves him to his enemies or sends the blow to them. The leap and the fissure fix their point at
// the start but look for targets only when the blow falls, so whoever has left by then is spared,
// and a talent can add a second wave. The charge instead follows a living target frame by frame
// and hands over to trombada on contact.
Tarefa<void> Berserker::salto(Uso u) {
    if (!u.mira) co_return;
    const Vec2 para = u.mira->onde;
    const double raio = u.raio(), voo = u["vooMs"];
    // Refused before anything is shown or moved, so a cast at water has no effect but the message.
    if (agua(para)) {
        jogo.negar(frase("%s: não dá pra cair na água.", u.sk["name"]));
        co_return;
    }
    golpear(para);
    poeira(P(), 2, 12);
    // The mark gets the same length as the flight, so it lasts until he lands.
    fx("SALTO_MIRA", para,
       {.ms = 60, .dur = voo, .volta_em = 0, .camada = CamadaDeFx::CHAO, .escala = raio / 72});
    co_await saltar(para, voo, 46);
    if (jogo.vida->morto) co_return;
    jogo.jogador->passos.segurar_por(80);
    fx("SALTO_IMPACTO", para, {.ms = 60, .camada = CamadaDeFx::CHAO, .escala = raio / 72});
    poeira(para, 6, raio * 0.8);
    som().efeito("attack_heavy");
    tremer(200, 0.006);
    // This one list serves the blows, the gain and eco. It counts those found in the circle,
    // whether or not bater then succeeds.
    const auto quem = vivos(para, raio);
    const auto puxa = u.talento("bkPuxa");
    for (const Alvo& m : quem) {
        if (puxa) puxar(m, para, puxa["m"] * METRO, 6);
        // The handle and caido() are tested after the blow, since the blow itself may have killed
        // the target.
        if (bater(u, m) && m && !m->caido()) jogo.buffs->aplicar(m, Estado::Desaceleracao, u["lentoMs"]);
    }
    // With 5 per target and a limit of 20, three targets give 15 and six give 20.
    ganho_uso(u, std::min(u["coleraMax"], static_cast<double>(quem.size()) * u["coleraPorAlvo"]));
    eco(quem.size());
    const auto onda = u.talento("bkOndaChoque");
    if (!onda) co_return;
    co_await espera_ms(260);
    const double longe = onda["raioM"] * METRO;
    fx("BRADO", para, {.ms = 50, .camada = CamadaDeFx::CHAO, .escala = longe / 116});
    // Asked again after the pause and with its own radius, so the wave can reach others than the
    // landing did.
    for (const Alvo& m : vivos(para, longe)) bater(u, m, onda["fator"]);
}

Tarefa<void> Berserker::fenda(Uso u) {
    if (!u.mira) co_return;
    const Vec2 para = u.mira->onde, de = P();
    const double raio = u.raio();
    // Talents cannot push the delay below 150 ms: 400 less 300 still waits 150.
    const double atraso = std::max(150.0, u["atrasoMs"] - u.soma("bkAtrasoMenos", "ms"));
    brandir(para);
    jogo.jogador->passos.segurar_por(250);
    som().efeito("attack_heavy");
    // The crack runs towards them.
    const double longe = de.distancia(para);
    // One strip for each 34 px up to half a radius before the point, and at least one at close
    // range. A distance of 200 with a radius of 60 gives (200 - 30) / 34, so 5 strips, centred at
    // 17, 51 and so on to 153. With a delay of 500 they start 60 ms apart, the last at 240.
    const int riscos = std::max(1, static_cast<int>((longe - raio / 2) / 34));
    const Vec2 rumo = (para - de).normal();
    for (int s = 0; s < riscos; ++s)
        fx("FENDA_RISCO", de + rumo * ((s + 0.5) * 34),
           {.ms = 90, .atraso = s * atraso * 0.6 / riscos, .camada = CamadaDeFx::CHAO, .ang = rumo.angulo()});
    // Starts at 55% of the delay and divides the rest by eight for the frame time: a delay of 800
    // starts it at 440 with 45 ms a frame, and eight of those end at 800, when the fissure opens.
    fx("FENDA_CARGA", para,
       {.ms = std::max(20.0, atraso * 0.45 / 8),
        .atraso = atraso * 0.55,
        .camada = CamadaDeFx::CHAO,
        .escala = raio / 88});
    co_await espera_ms(atraso);
    fx("FENDA", para, {.ms = 70, .camada = CamadaDeFx::CHAO, .escala = raio / 88});
    poeira(para, 5, raio * 0.7);
    tremer(240, 0.006);
    const auto quem = vivos(para, raio);
    for (const Alvo& m : quem)
        if (bater(u, m) && m && !m->caido()) jogo.habilidades->atordoar(m, u["atordoaMs"]);
    const auto t = u.talento("bkColeraPorAlvo");
    // Without the talent the base gain is 0, but ganho_uso is still called.
    ganho_uso(u, t ? std::min(t["max"], static_cast<double>(quem.size()) * t["n"]) : 0);
    eco(quem.size());
    const auto abalo = u.talento("bkAbalo");
    if (!abalo) co_return;
    co_await espera_ms(abalo["ms"]);
    fx("FENDA", para, {.ms = 60, .camada = CamadaDeFx::CHAO, .escala = raio / 88 * 0.75, .alfa = 0.85});
    tremer(140, 0.003);
    for (const Alvo& m : vivos(para, raio)) bater(u, m, abalo["fator"]);
}

Tarefa<void> Berserker::investida(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    // Held for as long as this coroutine lives, so whichever return ends the charge also gives his
    // steps back.
    const auto preso = jogo.jogador->passos.segurar();
    const double vel = u["velM"] * METRO;
    const auto caminho = u.talento("bkCaminho");
    std::vector<Alvo> tocados{m};
    const Monotonico inicio = laco().agora();
    Monotonico antes = inicio;
    double rastro_em = 0, correu_s = 0;  // a slow moment of the machine does not count as running
    while (true) {
        const Vec2 falta = m->pos - P(), rumo = falta.normal();
        const Monotonico agora = laco().agora();
        // A frame counts for at most 0.1 s. After a stall of a second at 500 px/s he moves 50 px,
        // not 500.
        const double s = std::min(0.1, static_cast<double>(agora - antes) / 1000), passo = vel * s;
        antes = agora, correu_s += s;
        // Two clocks end a hopeless chase. At 500 ms a frame, 1.5 s of counted running would take
        // over 7 s, so the real-time limit of 6 s ends it first.
        const bool desiste = correu_s > 1.5 || static_cast<double>(agora - inicio) > 6000;
        if (!m || m->caido() || jogo.vida->morto || desiste) co_return;
        // Contact is at 26 px, or further out when the next step is longer, so a fast charge does
        // not jump past the target. A step of 60 stops at 62.
        if (falta.comprimento() <= std::max(26.0, passo + 2)) co_return trombada(u, m, rumo);
        ir(P() + rumo * passo);
        if (JS::agora() >= rastro_em) {
            rastro_em = JS::agora() + 70;
            olhar(m->pos);
            fx("POEIRA", P() - rumo * 12, {.ms = 70, .vira = rumo.x < 0});
            fx("VELOCIDADE", P() - Vec2(0, 16) - rumo * 20,
               {.ms = 45, .ang = rumo.angulo() + PI / 2, .alfa = 0.8});
        }
        // tocados starts with the target itself, which gets its blow in trombada. Others are
        // struck and pushed once, however many frames he stays near them.
        if (caminho)
            for (const Alvo& outro : vivos(P(), 26)) {
                if (std::ranges::find(tocados, outro) != tocados.end()) continue;
                tocados.push_back(outro);
                bater(u, outro, caminho["fator"]);
                empurrar(outro, rumo.ao_lado(), 30);
            }
        co_await proximo_quadro();
    }
}

// Ends a charge. rumo is the direction of the last step, so the target is thrown on along the line
// of the run.
void Berserker::trombada(const Uso& u, const Alvo& m, Vec2 rumo) {
    brandir(m->meio());
    fx("CHOQUE", m->pos, {.ms = 50, .camada = CamadaDeFx::CHAO});
    fx("IMPACTO", m->meio(), {.ms = 45});
    poeira(m->pos, 6, 40);
    som().efeito("attack_heavy");
    tremer(180, 0.006);
    // Comes before the blow and does not depend on it, so the target is pushed even when bater
    // fails.
    empurrar(m, rumo, u["empurraM"] * METRO, 200);
    if (bater(u, m) && m && !m->caido())
        jogo.habilidades->atordoar(m, u["atordoaMs"] + u.soma("bkAtordoaMais", "ms"));
    // The circle is around him, not the target, and is struck whether or not the main blow
    // succeeded.
    if (const auto t = u.talento("bkInvestidaArea"))
        for (const Alvo& outro : perto(P(), t["raioM"] * METRO, m)) bater(u, outro, t["fator"]);
    ganho_uso(u, u["colera"]);
}
