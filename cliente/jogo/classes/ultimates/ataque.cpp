// Ultimates that strike: what falls, leaps, bites and tramples.
#include <algorithm>
#include <cmath>
#include <map>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/ultimates.h"
#include "cliente/jogo/habilidades/trajeto.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "comum/frase.h"
#include "comum/medidas.h"

// --- a meteor ---

void UltimatesCliente::meteoro_carga(const Uso& u, const Ponto& a, double ms) {
    // The circle stays 600 ms past the charge, longer than the 550 ms that `meteoro` gives the
    // rock to fall.
    parte("MET_CIRCULO", a.ja(), {.dur = ms + 600, .camada = CamadaDeFx::CHAO, .raio = raio(u)});
    const double alto = jogo.jogador->ator ? jogo.jogador->ator->altura() * 0.7 : 28;
    parte("MET_MAO", P(), {.dur = ms, .segue = eu({12 * lado(), -alto})});
}

// The place is read once, before the fall. A monster that walks on during those 550 ms is not
// followed: it is struck only if it still stands within the radius when the rock lands.
Tarefa<void> UltimatesCliente::meteoro(Uso u, Ponto a) {
    const Vec2 onde = a.ja();
    cair("MET_QUEDA", onde + Vec2(300, -380), onde, 550, {.escala = 2});
    co_await espera_ms(550);
    // The blast is drawn a fifth wider than it strikes; the blows below go by the plain radius.
    parte("MET_EXPLOSAO", onde, {.raio = raio(u) * 1.2});
    tremer(450, 0.012), clarao();
    for (const Alvo& m : em_volta(onde, raio(u))) bater(u, m, 1, "#ffb04a");
}

// --- all curses at once ---

void UltimatesCliente::abismo_carga(const Uso&, const Ponto&, double ms) {
    const double alto = jogo.jogador->ator ? jogo.jogador->ator->altura() : 40;
    // The orb swells from scale 2 to 5 over the charge: at half of `ms`, k = 2 * (1 + 1.5 * 0.5) =
    // 3.5. The clamp holds it at 5 if a frame comes late.
    parte("ABISMO_ORBE", P(), {.dur = ms, .segue = eu({0, -alto - 26}), .cada = [ms](Visual& v, double t) {
                                   const double k = 2 * (1 + 1.5 * std::clamp(t / ms, 0.0, 1.0));
                                   v.escala = {k, k};
                               }});
    // The souls run as a task of their own, since this function is no coroutine and cannot wait
    // for them.
    iniciar(almas(ms));
}

Tarefa<void> UltimatesCliente::almas(double ms) {
    constexpr double CADA_MS = 110;
    // One soul for each full 110 ms of the charge: 2000 ms give 18, and the rest is dropped.
    for (int i = 0; i < static_cast<int>(ms / CADA_MS); ++i) {
        // His position is read anew for each soul, so they gather around him where he is now, from
        // a flattened ring.
        const Vec2 cabeca = P() - Vec2(0, 66),
                   de = cabeca + Vec2::do_angulo(sorteio() * 2 * PI) * Vec2(90, 50);
        // Start and head are captured by copy, because the picture goes on moving after this turn
        // of the loop is over. The soul arrives at 400 ms and rests there for the last 20.
        parte("ABISMO_ALMA", de, {.dur = 420, .vira = de.x > cabeca.x, .cada = [=](Visual& v, double t) {
                                      v.posicao = de + (cabeca - de) * std::min(1.0, t / 400);
                                  }});
        co_await espera_ms(CADA_MS);
    }
}

// It goes in two passes: first the orb strikes all in the area and the curses on each are counted,
// then the cursed ones burst one after another, harder the more they bore.
Tarefa<void> UltimatesCliente::juizo_abismo(Uso u, Ponto a) {
    const Vec2 onde = a.ja();
    cair("ABISMO_ORBE", P() - Vec2(0, 66), onde - Vec2(0, 20), 340, {.escala = 1.25});
    co_await espera_ms(340);
    parte("ABISMO_IMPACTO", onde, {.escala = 1.2});
    tremer(350, 0.01), clarao();
    std::vector<std::pair<Alvo, double>> marcados;
    for (const Alvo& m : em_volta(onde, raio(u))) {
        bater(u, m, 1, "#e2b8ff");
        const Estados& e = m->estados;
        // Agonia counts by its level, the other two as one each. Agonia 5 with both others makes
        // 7, which the next line holds to 6.
        const double marcas = e[Estado::Agonia] + (e[Estado::Mandinga] > 0) + (e[Estado::MarcaRuina] > 0);
        if (marcas > 0) marcados.emplace_back(m, std::min(6.0, marcas));
    }
    co_await espera_ms(420);
    for (const auto& [m, marcas] : marcados) {
        // Waits lie between the counting and this blow, so each target is checked again; the count
        // itself is the one noted earlier.
        if (m && !m->caido()) {
            parte("ABISMO_DETONA", m->meio());
            texto(m->cabeca(), frase("Maldição ×%d", marcas), "#c06cff");
            // Agonia and Mandinga are spent before the burst strikes; MarcaRuina is counted but
            // left on.
            m->estados.tirar(Estado::Agonia), m->estados.tirar(Estado::Mandinga);
            bater(u, m, u["detonaPorMarca"] * marcas, "#c06cff");
        }
        // The pause is taken for a fallen target too, so the bursts keep their beat.
        co_await espera_ms(230);
    }
}

// --- hammer, axes, dagger ---

Tarefa<void> UltimatesCliente::martelo(Uso u, Ponto a) {
    const Vec2 onde = a.ja();
    // He lands 40 px to the side he comes from, not on top of the target.
    const Vec2 ao_lado = onde + Vec2(P().x > onde.x ? 40 : -40, 0);
    co_await saltar(ao_lado, 480, 60);
    // He may die during the leap, and then no hammer falls.
    if (jogo.vida->morto) co_return;
    cair("JUIZO_MARTELO", onde - Vec2(0, 200), onde, 220, {.escala = 1.6});
    co_await espera_ms(220);
    parte("JUIZO_IMPACTO", onde, {.raio = raio(u) * 1.2});
    tremer(380, 0.012), clarao();
    const double ms = u["atordoaMs"];
    for (const Alvo& m : em_volta(onde, raio(u))) {
        bater(u, m);
        // The blow may have felled the target, so it is asked again before the stun. The picture
        // shows only when the stun took hold.
        if (m && !m->caido() && jogo.habilidades->atordoar(m, ms))
            parte("TONTO", m->cabeca(), {.dur = ms, .segue = segue(m, 1), .fica = false});
    }
}

Tarefa<void> UltimatesCliente::cataclismo(Uso u, Ponto a) {
    static constexpr Cor CORES[] = {"#ffffff", "#ffe0e0", "#ffc0c0", "#ffa0a0", "#ff8080"};
    // Aimed at a monster, he goes to a spot 30 px to its left; aimed at the ground, to the very
    // place.
    const Vec2 onde = a.ja() - Vec2(a.m ? 30 : 0, 0);
    // Out of range or on water he does not move, and spins where he stands. A monster gets the
    // slack of FOLGA: a range of 5 tiles becomes 6.
    if (onde.distancia(P()) <= u["rangeTiles"] * METRO * (a.m ? FOLGA : 1) && !agua(onde)) ir(onde);
    // The shares used when the table gives none add up to 1, so a monster caught by all five spins
    // takes one full blow.
    const Valor giros = u.sk["giros"].vazio() ? lista({0.12, 0.15, 0.19, 0.24, 0.3}) : u.sk["giros"];
    for (size_t g = 0; g < giros.tamanho() && !jogo.vida->morto; ++g) {
        // Each spin is a tenth of the first one wider, in picture and reach alike: 1, 1.1, 1.2, up
        // to 1.4 for the fifth.
        const double cresce = 1 + 0.1 * static_cast<double>(g);
        // A table with more spins than colours keeps the last colour, instead of reading past the
        // end.
        parte("RUBRO_GIRO", P(), {.escala = cresce, .cor = CORES[std::min(g, std::size(CORES) - 1)]});
        if (Ator* ator = jogo.jogador->ator) ator->tocar("attack", true);
        // The circle is taken around him anew at each spin, so he may carry it along as he moves.
        for (const Alvo& m : em_volta(P(), raio(u) * cresce)) {
            parte("RUBRO_SANGUE", m->meio());
            bater(u, m, giros[g].real());
            if (m) jogo.buffs->sangrar(m, 1, 5000);
        }
        if (g + 1 == giros.tamanho()) tremer(300, 0.01);
        co_await espera_ms(380);
    }
}

Tarefa<void> UltimatesCliente::execucao(Uso u, Ponto a) {
    // Without a monster this script still looks for a player in reach. If there is one it ends
    // quietly; the refusal is told only when there is neither.
    if (!a.m && !jogo.pvp->alvo_jogador(jogo.monstros->selecionado, u.alcance()).empty()) co_return;
    if (!a.m) co_return jogo.negar(frase("%s: nenhum alvo no alcance.", u.sk["name"]));
    parte("FANT_FUMACA", P());
    // The actor can go while the script waits, so `ele` is asked again before each use.
    const Ref<Ator> ele(jogo.jogador->ator);
    if (ele) ele->opacidade = 0;
    co_await espera_ms(380);
    // He is made visible before the check for death, or dying in the smoke would leave him unseen.
    if (ele) ele->opacidade = 1;
    if (jogo.vida->morto || !a.m) co_return;
    // He comes out on the far side: from the left he appears 26 px to its right, and then has to
    // turn around to face it.
    ir(a.m->pos + Vec2(P().x < a.m->pos.x ? 26 : -26, 2));
    olhar(a.m->pos);
    parte("FANT_FUMACA", P());
    if (ele) ele->tocar("attack", true);
    co_await espera_ms(140);
    if (!a.m || a.m->caido()) co_return;
    parte("FANT_CORTE", a.m->meio());
    tremer(200, 0.008);
    // Whether it is weak is settled here, before the last wait, and healing in those 250 ms does
    // not change it. With a limit of 0.3, 20 of 100 life gives 0.2 and the blow is doubled. The
    // floor of 1 avoids dividing by zero.
    const bool fraco = a.m->hp / std::max(1.0, a.m->max_hp) < u["executaAbaixo"];
    co_await espera_ms(250);
    if (!a.m || a.m->caido()) co_return;
    parte("RUBRO_SANGUE", a.m->meio(), {.escala = 1.4});
    if (fraco) texto(a.m->cabeca() - Vec2(0, 14), "EXECUÇÃO!", "#ff4a6a");
    bater(u, a.m, fraco ? 2 : 1, "#ff4a6a");
}

// --- three heads ---

Tarefa<void> UltimatesCliente::mordida_hidra(Uso u, Ponto a) {
    constexpr double QUADRO_MS = 75, NEVOA_MS = 700;
    const Vec2 onde = a.ja();
    auto alvos = em_volta(onde, raio(u));
    // The list is only ever shortened: the smaller of its size and the limit is kept, in the order
    // `em_volta` gave.
    alvos.resize(std::min(alvos.size(), static_cast<size_t>(u["alvos"])));
    double x = onde.x;
    // The heads are drawn 110 px left of the leftmost target, or of the place itself if nothing
    // stands further left.
    for (const Alvo& m : alvos) x = std::min(x, m->pos.x);
    parte("HIDRA_TRES", {x - 110, onde.y - 18}, {.escala = 1.25});
    tremer(500, 0.004);
    // The bites wait for eight frames of the picture and a little more, 660 ms; after that each
    // target has two frames, 150 ms. Change QUADRO_MS and blows and pauses move together.
    co_await espera_ms(8 * QUADRO_MS + 60);
    for (const Alvo& m : alvos) {
        bater(u, m);
        if (m) jogo.buffs->dot_mob(m, Estado::Veneno, 1, 5000);
        co_await espera_ms(2 * QUADRO_MS);
    }
    const double ms = u["nevoaMs"];
    parte("HIDRA_NEVOA", onde, {.dur = ms, .camada = CamadaDeFx::CHAO, .raio = 4 * METRO});
    // Mist of 5000 ms bites 7 times, the first after 700 ms. Those inside are looked up each time,
    // so whoever leaves is spared and whoever enters is hit.
    for (int i = 0; i < static_cast<int>(ms / NEVOA_MS); ++i) {
        co_await espera_ms(NEVOA_MS);
        for (const Alvo& m : em_volta(onde, 4 * METRO)) bater(u, m, u["nevoaPct"], "#9dff7a");
    }
}

// --- a stampede ---

Tarefa<void> UltimatesCliente::estouro(Uso u, Ponto) {
    // One animal's run along a straight line. The picture and the blows each work out its position
    // from the same start, delay and duration. `pisados` keeps it from treading on the same
    // monster twice.
    struct Bicho {
        Vec2 de;
        double sai = 0, dura = 0;
        std::vector<Alvo> pisados;
    };
    static constexpr std::string_view QUAIS[] = {"MANADA_LOBO", "MANADA_JAVALI", "MANADA_URSO",
                                                 "MANADA_CERVO"};
    constexpr int QUANTOS = 18;
    const double rumo = lado(), longe = u["rangeTiles"] * METRO + 200;
    const double golpes = u["golpesPorAlvo"], tonto = u["atordoaMs"];
    const Vec2 daqui = P();
    tremer(2200, 0.003);
    std::vector<Bicho> manada;
    for (int i = 0; i < QUANTOS; ++i) {
        // Four rows, and the kinds shift by one with each column: the first runs 0, 1, 2, 3 and
        // the second 1, 2, 3, 0.
        const int fila = i % 4, qual = (fila + i / 4) % 4;
        const Vec2 de =
            daqui + Vec2(-rumo * (90 + 46 * (i / 4) + sorteio() * 20), -75 + 50 * fila + sorteio() * 14 - 7);
        // One sets off every 60 ms. Kind 2 takes 2360 ms for the way and kind 3 only 1800, where
        // the others take 2000.
        const double sai = i * 60, dura = 2000 * (qual == 2 ? 1.18 : qual == 3 ? 0.9 : 1);
        manada.push_back({de, sai, dura, {}});
        parte(QUAIS[qual], de,
              {.dur = dura,
               .atraso = sai,
               .escala = qual == 2 ? 1.15 : 1,
               .alfa = 0.92,
               .vira = rumo < 0,
               .cada = [=](Visual& v, double t) {
                   v.posicao = de + Vec2(rumo * longe * std::min(1.0, t / dura), 0);
               }});
    }
    // How often each monster was trodden on by the whole herd. With `golpesPorAlvo` at 4 it takes
    // at most four blows of a quarter each, one full blow together.
    std::map<const Mob*, int> levou;
    const double inicio = JS::agora();
    // The loop lasts 3480 ms. The last animal leaves at 1020 and the slowest runs 2360, so all are
    // through by 3380.
    for (double t = 0; t < QUANTOS * 60 + 2400; t = JS::agora() - inicio) {
        for (Bicho& b : manada) {
            const double anda = (t - b.sai) / b.dura;
            // Not yet off, or already at the end of its way: it treads on nobody.
            if (anda < 0 || anda > 1) continue;
            const Vec2 onde = b.de + Vec2(rumo * longe * anda, 0);
            if (sorteio() < 0.05) parte("MANADA_POEIRA", onde, {.camada = CamadaDeFx::ATRAS});
            for (const Alvo& m : vivos(onde, 42)) {
                // The circle of 42 px is a rough first choice; the box of 28 by 30 px decides who
                // is under the hooves.
                const bool longe_dele = std::abs(m->pos.x - onde.x) > 28 || std::abs(m->pos.y - onde.y) > 30;
                if (longe_dele || std::ranges::find(b.pisados, m) != b.pisados.end()) continue;
                b.pisados.push_back(m);
                int& n = levou[&*m];
                if (n >= golpes) continue;
                // The count goes up before the stun is tried, so each tread counts, whether it
                // stuns or not; only a monster's first one tries.
                if (!n++ && jogo.habilidades->atordoar(m, tonto))
                    parte("TONTO", m->cabeca(), {.dur = tonto, .segue = segue(m, 1), .fica = false});
                bater(u, m, 1 / golpes, "#c0f0ff");
            }
        }
        co_await proximo_quadro();
    }
}

// --- bolts, a flask, the ground itself ---

Tarefa<void> UltimatesCliente::barragem(Uso u, Ponto a) {
    const Vec2 onde = a.ja();
    const double r = raio(u);
    parte("BARRAGEM_MIRA", onde, {.dur = 3400, .camada = CamadaDeFx::CHAO, .raio = r});
    co_await espera_ms(300);
    for (int i = 0; i < static_cast<int>(u["virotes"]); ++i) {
        // The square root spreads the bolts evenly over the area; without it they would crowd in
        // the middle. The ellipse is flat, as the ground is seen at a slant.
        const Vec2 desvio =
            Vec2::do_angulo(sorteio() * 2 * PI) * std::sqrt(sorteio()) * Vec2(0.9 * r, 0.38 * r);
        // Each bolt is its own task: it falls for 220 ms while the next starts after 105, so two
        // or three are in the air at once.
        iniciar(virote(u, onde + desvio));
        co_await espera_ms(105);
    }
}

Tarefa<void> UltimatesCliente::virote(Uso u, Vec2 onde) {
    cair("BARRAGEM_VIROTE", onde + Vec2(50, -260), onde, 220, {.ang = -0.19});
    co_await espera_ms(220);
    parte("BARRAGEM_EXPLOSAO", onde);
    // Each bolt looks for its own victims within 46 px, so a monster where bolts land close
    // together is hit by several.
    for (const Alvo& m : em_volta(onde, 46)) bater(u, m, u["porVirote"]);
}

Tarefa<void> UltimatesCliente::elixir(Uso u, Ponto a) {
    constexpr double VOO_MS = 680, CADA_MS = 800;
    const Vec2 onde = a.ja(), de = P() - Vec2(0, 26), ate = onde - Vec2(0, 10);
    parte("ELIXIR_FRASCO", de,
          {.dur = VOO_MS,
           .some = 1,
           .camada = CamadaDeFx::FRENTE,
           .escala = 1.2,
           .cada = trajeto(de, ate, VOO_MS, 130)});
    // The flask flies by itself along `trajeto`; this wait uses the same VOO_MS, so burst and
    // landing meet.
    co_await espera_ms(VOO_MS);
    const double r = raio(u), ms = u["pocaMs"];
    parte("ELIXIR_EXPLOSAO", onde, {.raio = r * 1.1});
    parte("ELIXIR_POCA", onde, {.dur = ms, .camada = CamadaDeFx::CHAO, .raio = r, .alfa = 0.75});
    tremer(300, 0.009), clarao("#d0ffe0");
    for (const Alvo& m : em_volta(onde, r)) {
        bater(u, m, 1, "#8af0b0");
        if (m) jogo.buffs->aplicar(m, Estado::Vulnerabilidade, 6000);
    }
    // The puddle burns once per full 800 ms: 6000 ms give 7 times, each on those who stand in it
    // then.
    for (int i = 0; i < static_cast<int>(ms / CADA_MS); ++i) {
        co_await espera_ms(CADA_MS);
        for (const Alvo& m : em_volta(onde, r)) bater(u, m, u["pocaPct"], "#8af0b0");
    }
}

Tarefa<void> UltimatesCliente::ira_gaia(Uso u, Ponto a) {
    const Vec2 onde = a.ja();
    parte("GAIA_RACHA", onde, {.dur = 3600, .camada = CamadaDeFx::CHAO, .raio = raio(u)});
    tremer(900, 0.006);
    co_await espera_ms(450);
    const double ms = u["enraizaMs"];
    for (const Alvo& m : em_volta(onde, raio(u))) {
        // Picture and root come before the blow, while the target is still there; after `bater` it
        // would have to be asked again.
        parte("GAIA_RAIZ", m->pos, {.dur = ms, .segue = segue(m, 0), .fica = false});
        jogo.buffs->aplicar(m, Estado::Enraizado, ms);
        bater(u, m, 1, "#c0ff9a");
    }
}
