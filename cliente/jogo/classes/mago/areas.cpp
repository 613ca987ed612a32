// Destruction, comet and gravity well: what falls on a place.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/jogo/classes/mago/mago.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/medidas.h"
#include "comum/tabelas.h"

// --- where he points, and at every illusion ---

Tarefa<void> Mago::destruicao(Uso u) {
    // Without an aimed point nothing happens at all; the other skills in these files that need a
    // place begin with the same test.
    if (!u.mira) co_return;
    golpear(u.mira->onde);
    fx_de(u, "fxCastFrames", P(), {.ms = 55, .segue = eu({0, 5}), .camada = CamadaDeFx::ATRAS});
    const auto todas = ilusoes();
    // With no illusion to join in, part of the wait is given back: if falta returns 8000 and
    // semIlusoes is 0.5, adiantar gets 4000.
    if (todas.empty()) jogo.habilidades->adiantar(u.sk, jogo.habilidades->falta(u.sk) * u["semIlusoes"]);
    double fator = 1 + st("concentracao");
    // The fire talent wins if he has both. One plain illusion is enough for the bonus, which is
    // added once and then holds for every blast, his own and theirs.
    const auto t = u.talento("destruicaoFogo") ? u.talento("destruicaoFogo") : u.talento("destruicaoGelo");
    if (t && std::ranges::any_of(todas, [](const Ilusao* i) { return i->tipo == "basica"; }))
        fator *= 1 + t["basicaMais"];
    co_await espera_ms(140);
    iniciar(explodir(u, u.mira->onde, fator));
    // The list is asked for anew because todas holds raw pointers from before the wait, and an
    // illusion may have left since. The blasts are started and not awaited, so they run side by
    // side, and a monster inside several circles is hit by each.
    for (const Ilusao* i : ilusoes()) iniciar(explodir(u, i->pos, fator));
    if (!u.talento("fendaTemporal")) co_return;
    co_await espera_ms(500);
    static constexpr const char* TIPOS[] = {"flamejante", "gelida", "basica"};
    // A draw of 0.5 gives index 1, "gelida". The remainder keeps the index inside the table even
    // if the draw were exactly 1.
    criar_ilusao({.tipo = TIPOS[static_cast<size_t>(sorteio() * 3) % 3]});
}

// Place and factor come by value, so an illusion that walks off or vanishes during the delay does
// not move or change its blast.
Tarefa<void> Mago::explodir(Uso u, Vec2 onde, double fator) {
    const double raio = u.raio();
    fx_de(u, "effectFrames", onde, {.ms = 65, .raio = raio});
    som().efeito("attack_heavy");
    co_await espera_ms(u["acertoMs"]);
    tremer(180, 0.005);
    // He may have died during acertoMs: the picture and the shaking still play out, but nobody is
    // hurt.
    if (jogo.vida->morto) co_return;
    for (const Alvo& m : vivos(onde, raio)) {
        bater(u, m, fator, {.cor = "#e0a0ff"});
        if (m) fx_de(u, "fxFaiscaFrames", m->meio(), {.ms = 45});
    }
}

// --- a comet ---

Tarefa<void> Mago::cometa(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    // The force is worked out before the fall, so a buff won or lost while the comet is in the air
    // does not change it.
    const double raio = u.raio(), queda = u["quedaMs"], v = raw(u);
    golpear(onde);
    fx_de(u, "fxCometaFrames", onde,
          {.ms = 60,
           .dur = queda,
           .volta_em = 0,
           .atraso = u["atrasoMs"],
           .linha = onde.y + 4000,
           .ang = Vec2(-140, 300).angulo(),
           .cada = [=](Visual& s, double t) {
               // Sideways it moves evenly, downwards ever faster: the offset from the target is
               // (140, -300) at the start, (70, -225) at half time and (0, 0) at the end.
               const double q = t / queda;
               s.posicao = onde + Vec2(140 * (1 - q), -300 * (1 - q * q));
           }});
    // Delay and fall are waited for together, so that the damage comes as the picture touches the
    // ground.
    co_await espera_ms(u["atrasoMs"] + queda);
    fx_de(u, "effectFrames", onde, {.ms = 60, .frente = 0, .raio = raio * 1.05});
    som().efeito("attack_heavy");
    tremer(260, 0.008);
    const auto foco = u.talento("focoGelido");
    for (const Alvo& m : vivos(onde, raio)) {
        // Read before the hit, so that the state the comet finds decides on the freezing, whatever
        // the hit itself changes.
        const bool gelado = m->estados[Estado::ZeroAbsoluto] > 0;
        jogo.combate->hit_mob(m, v, {.magico = true, .cor = "#a8e0ff"});
        if (!m || m->caido()) continue;
        jogo.buffs->dot_mob(m, Estado::QueimaduraFrio, 1, u["qfMs"]);
        if (!gelado) continue;
        jogo.habilidades->atordoar(m, u["congelarMs"], {.gelo = true});
        if (foco) jogo.buffs->dot_mob(m, Estado::QueimaduraFrio, 1, foco["qfMs"]);
    }
    // His place is read at the impact, not at the cast: he must stand in the circle when it lands.
    if (const auto t = u.talento("apagaoNeve"); t && P().distancia(onde) <= raio)
        jogo.buffs->talent_buff("defesa", t["defesaMs"]);
    for (Ilusao* i : ilusoes()) {
        // The distance is measured from the mage, not from the impact, so an icy illusion far from
        // the comet can still profit.
        if (i->tipo != "gelida" || i->pos.distancia(P()) > u["curaRaioM"] * METRO) continue;
        i->crescer(u["vidaMais"]);
        i->apressar(u["impulsoMs"]);
    }
}

// --- a well: each pulse tears reality a little, the last one tears it open ---

Tarefa<void> Mago::poco(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    golpear(onde);
    const bool pronto = co_await conjurar(u);
    if (!pronto) co_return;
    const auto chamas = u.talento("singChamas"), inferno = u.talento("infernoCongelado");
    const double raio = u.raio(), ms = u["durMs"] + chamas["maisMs"];
    // Force and end are fixed once the casting has succeeded. The pictures run on vive, so they
    // stop when the time is up or he dies.
    const double forca = raw(u, 1 + st("energiaCaos")), ate = JS::agora() + ms;
    const auto vive = [this, ate] { return JS::agora() < ate && !jogo.vida->morto; };
    fx_de(u, "fxAbreFrames", onde, {.ms = 70, .camada = CamadaDeFx::CHAO, .raio = raio});
    fx_de(
        u, "effectFrames", onde,
        {.ms = 90, .enquanto = vive, .atraso = 400, .camada = CamadaDeFx::CHAO, .raio = raio, .alfa = 0.85});
    fx_de(u, "fxGira2Frames", onde,
          {.ms = 80, .enquanto = vive, .atraso = 480, .raio = raio * 0.62, .alfa = 0.9});
    // Whole seconds give the pulses and the rest is waited for afterwards: 4500 ms make four
    // pulses, then 500 ms, then the bursting.
    const int n = static_cast<int>(ms / 1000);
    for (int j = 0; j < n; ++j) {
        co_await espera_ms(1000);
        if (jogo.vida->morto) co_return;
        puxao(u, onde, raio, forca);
    }
    co_await espera_ms(ms - n * 1000.0);
    if (jogo.vida->morto) co_return;
    fx_de(u, "fxExplodeFrames", onde, {.ms = 60, .raio = raio});
    fx_de(u, "fxRestoFrames", onde, {.ms = 90, .atraso = 300});
    som().efeito("attack_heavy");
    tremer(260, 0.007);
    const double por = tabelas::efeito("fendaRealidade")["danoPorAcumulo"].real(0.1);
    for (const Alvo& m : vivos(onde, raio)) {
        // Each stack of Fenda left by the pulses adds to the last blow: at 0.1 a stack, five
        // stacks make it 1.5 times forca.
        jogo.combate->hit_mob(m, forca * (1 + por * m->estados[Estado::Fenda]),
                              {.magico = true, .cor = "#e0a0ff"});
        if (!m || m->caido()) continue;
        // Fusao comes after the blow, so the bursting does not profit from the stacks it leaves;
        // mult_dano reads them for later damage.
        if (chamas) m->estados.por(Estado::Fusao, chamas["fusaoMs"], chamas["fusao"]);
        if (inferno) jogo.habilidades->atordoar(m, inferno["congelarMs"], {.gelo = true});
    }
}

void Mago::puxao(const Uso& u, Vec2 onde, double raio, double forca) {
    const auto chamas = u.talento("singChamas"), inferno = u.talento("infernoCongelado");
    for (const Alvo& m : vivos(onde, raio)) {
        // Burning monsters suffer more: with porQueimadura 0.1 and three stacks the pulse does 1.3
        // times forca.
        const double brasa = chamas ? chamas["porQueimadura"] * m->estados[Estado::Queimadura] : 0;
        jogo.buffs->dano_continuo(m, forca * (1 + brasa), true, "#c58cf0");
        if (!m || m->caido()) continue;
        // Asked before the stack is added, since afterwards the answer would be no every time. It
        // keeps the lingering picture to one for each spell of Fenda instead of one for each
        // pulse.
        const bool nova = !m->estados[Estado::Fenda];
        m->estados.por(Estado::Fenda, u["fendaMs"]);
        fx_de(u, "fxAcertoFrames", m->meio(), {.ms = 50});
        if (nova)
            fx_de(u, "fxInfectaFrames", m->pos,
                  {.ms = 90,
                   .enquanto = [m] { return m && m->estados[Estado::Fenda] > 0; },
                   .segue = segue(m, 0),
                   .fica = false,
                   .alfa = 0.8});
        // Only those already cold-burnt get this state, and it is the one cometa looks for when it
        // decides whom to freeze.
        if (inferno && m->estados[Estado::QueimaduraFrio])
            m->estados.por(Estado::ZeroAbsoluto, inferno["zeroMs"]);
    }
}
