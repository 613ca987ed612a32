// Ultimates that hold: time stands still, walls rise, a tree heals.
#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/ultimates.h"
#include "comum/medidas.h"

// --- nothing reaches him ---

Tarefa<void> UltimatesCliente::refugio(Uso u, Ponto) {
    const double ms = u["imuneMs"], gelo = u["congelaMs"];
    // Immunity is a moment in time that `imune` compares with the clock, so nothing has to switch
    // it off. `veu` writes the same two fields, and the later one counts.
    imune_ate_ = JS::agora() + ms, imune_texto_ = "Tempo parado";
    marca("Refúgio Temporal", ms);
    parte("CRONO_DOMO", P(), {.dur = ms, .segue = eu()});
    // Only those near him at the start are frozen; whoever comes later is not. The ice is drawn
    // just for those the stun took.
    for (const Alvo& m : em_volta(P(), u["raioM"] * METRO))
        if (jogo.habilidades->atordoar(m, gelo, {.gelo = true}))
            parte("CRONO_GELO", m->meio(), {.dur = gelo, .segue = segue(m), .fica = false});
    // The heals are awaited here, the first asked for after 300 ms and the others every 900.
    co_await curas(u["curaPct"], 300, 900);
}

Tarefa<void> UltimatesCliente::veu(Uso u, Ponto) {
    const double ms = u["imuneMs"];
    // This replaces the end and the word that `refugio` may have left, even if that one would have
    // lasted longer.
    imune_ate_ = JS::agora() + ms, imune_texto_ = "Errou";
    marca("Véu do Esquecimento", ms);
    parte("VEU_AURA", P(), {.dur = ms, .segue = eu()});
    jogo.buffs->talent_buff("pressa", ms);
    const Ref<Ator> ele(jogo.jogador->ator);
    if (ele) ele->opacidade = 0.35;
    co_await espera_ms(ms);
    // Only this line brings his full opacity back, so the wait above must come to its end. The
    // actor is asked again, as it may be gone by then.
    if (ele) ele->opacidade = 1;
}

Tarefa<void> UltimatesCliente::troca_pele(Uso u, Ponto) {
    const double ms = u["imuneControleMs"];
    parte("PELE_CASCA", P());
    // The aura starts 500 ms late and is that much shorter, so it ends with the protection: 4000
    // ms leave 3500. The floor of 1 keeps a short one from falling to zero or below.
    parte("PELE_AURA", P(), {.dur = std::max(1.0, ms - 500), .atraso = 500, .segue = eu()});
    // What already ails him is taken off once, here; nothing below repeats it.
    limpar({"atordoamento", "enraizado", "medo", "desaceleracao", "correntes", "silenciamento", "veneno",
            "sangramento", "queimadura", "agonia", "mandinga"});
    jogo.buffs->talent_buff("vontadeFerro", ms);
    marca("Troca de Pele", ms);
    co_await curas(u["curaPct"], 400, 800);
}

// --- he does not die, and lives on others ---

Tarefa<void> UltimatesCliente::pacto_imortal(Uso u, Ponto) {
    const double ms = u["naoMorreMs"];
    // `furia_imortal` and `arvore_vida` write this same pair, so the last one begun says until
    // when he holds out and by which name.
    nao_morre_ate_ = JS::agora() + ms, salva_ = "pactoImortal";
    marca("Pacto Imortal", ms);
    parte("PACTO_AURA", P(), {.dur = ms, .segue = eu()});
    for (int i = 0; i < static_cast<int>(ms / 1000); ++i) {
        co_await espera_ms(1000);
        // He can still die in the meantime, and then the drain stops before another blow or heal.
        if (jogo.vida->morto) co_return;
        double soma = 0;
        for (const Alvo& m : em_volta(P(), u["raioM"] * METRO)) {
            const Vec2 de = m->meio();
            // The drop starts where the monster was, but asks for his position each frame, so it
            // finds him even while he runs.
            parte("PACTO_GOTA", de, {.dur = 400, .cada = [this, de](Visual& v, double t) {
                                         v.posicao = de + (P() - Vec2(0, 16) - de) * std::min(1.0, t / 400);
                                     }});
            soma += bater(u, m, 1, "#ff9ab0");
        }
        // He is healed once a second from the sum of the blows: three of 40 at a share of 0.5 give
        // 60.
        jogo.vida->curar(soma * u["curaDoDano"]);
    }
}

Tarefa<void> UltimatesCliente::furia_imortal(Uso u, Ponto) {
    constexpr double CADA_MS = 700;
    const double ms = u["naoMorreMs"];
    nao_morre_ate_ = JS::agora() + ms, salva_ = "furiaImortal";
    marca("Fúria Imortal", ms);
    parte("FURIA_AURA", P(), {.dur = ms, .segue = eu({0, 5}), .camada = CamadaDeFx::ATRAS});
    for (int i = 0; i < static_cast<int>(ms / CADA_MS); ++i) {
        co_await espera_ms(CADA_MS);
        if (jogo.vida->morto) co_return;
        const auto todos = em_volta(P(), 2.5 * METRO);
        // With nobody near, this turn is lost, not saved up; the next comes 700 ms later.
        if (todos.empty()) continue;
        if (Ator* ator = jogo.jogador->ator) ator->tocar("attack", true);
        // Only the first one in the list is struck, and the heal is a share of what that one blow
        // gave.
        jogo.vida->curar(bater(u, todos.front()) * u["rouboVida"]);
    }
}

// --- walls ---

Tarefa<void> UltimatesCliente::bastiao(Uso u, Ponto) {
    const double ms = u["duraMs"], r = u["raioM"] * METRO;
    // One number and one end, set over whatever was there before: two reductions do not add up.
    reducao_ = u["reducao"], reducao_ate_ = JS::agora() + ms;
    marca("Bastião Sagrado", ms);
    parte("BASTIAO_DOMO", P(), {.dur = ms, .segue = eu()});
    parte("BASTIAO_GRITO", P(), {.camada = CamadaDeFx::CHAO});
    provocar(P(), r, ms);
    jogo.apoio->barreira(jogo.apoio->aliados_lista(P(), r, 8), u["escudoAliados"], ms);
    // Nothing waits here, but `co_return` is what makes this a coroutine, which the table of
    // scripts expects.
    co_return;
}

Tarefa<void> UltimatesCliente::totem(Uso u, Ponto) {
    constexpr double CADA_MS = 400, PUXA = 7 * METRO;
    const double ms = u["duraMs"];
    const Vec2 onde = P() + Vec2(46 * lado(), 6);
    // The reduction covers whoever stands within `raioM` of the totem, not of him. The pull on
    // monsters has its own, separate reach of 7 metres.
    totem_ = {onde, JS::agora() + ms, u["reducao"], u["raioM"] * METRO};
    marca("Guardião Totêmico", ms);
    parte("TOTEM_URSO", onde, {.dur = ms});
    provocar(onde, PUXA, ms);
    while (totem_.ate > JS::agora()) {
        // The lure is asked for 1500 ms and renewed every 400, so it does not lapse between turns.
        // What is left of the last one is ended after the loop.
        jogo.monstros->isca(Isca::ULT, onde, {.ms = 1500, .raio = PUXA, .provoca_ms = 2500});
        co_await espera_ms(CADA_MS);
    }
    jogo.monstros->isca_fim(Isca::ULT);
}

Tarefa<void> UltimatesCliente::fortim(Uso u, Ponto) {
    const double ms = u["duraMs"], r = u["raioM"] * METRO;
    const Vec2 onde = P() + Vec2(40 * lado(), 2);
    fortim_ = {onde, JS::agora() + ms, u["reducao"], r};
    marca("Fortim de Campanha", ms);
    parte("FORTIM_BARRICADA", onde, {.dur = ms, .vira = lado() < 0});
    // Barriers go once to allies near the barricade at this moment; the zone itself goes on
    // covering the place until its end.
    jogo.apoio->barreira(jogo.apoio->aliados_lista(onde, r, 8), u["escudoAliados"], ms);
    co_return;
}

// --- medicine ---

Tarefa<void> UltimatesCliente::panaceia(Uso u, Ponto) {
    // Life is read once, so the heal and the shield are measured by the same full life: of 1000, a
    // share of 0.3 shields 300.
    const double ms = u["duraMs"], cheia = st("maxHp"), cura = u["curaPct"];
    parte("PANACEIA_CHUVA", P(), {.dur = 3600, .segue = eu()});
    parte("PANACEIA_ESCUDO", P(), {.dur = ms, .segue = eu()});
    limpar({"atordoamento", "enraizado", "medo", "desaceleracao", "veneno", "sangramento", "queimadura",
            "agonia"});
    jogo.vida->curar(cheia * cura);
    jogo.barreira->dar(JS::round(cheia * u["escudoPct"]), ms, {.nome = "Panaceia"});
    marca("Panaceia", ms);
    jogo.apoio->curar_parte(jogo.apoio->aliados_lista(P(), u["raioM"] * METRO, 8), cura);
    co_return;
}

Tarefa<void> UltimatesCliente::arvore_vida(Uso u, Ponto) {
    const double ms = u["duraMs"], r = u["raioM"] * METRO, cura = u["curaPctSeg"];
    const double cheia = st("maxHp");
    const Vec2 onde = P() + Vec2(80 * lado(), -8);
    // The time in which he cannot die is a number of its own, apart from how long the tree stands.
    nao_morre_ate_ = JS::agora() + u["naoMorreMs"], salva_ = "arvoreVida";
    marca("Árvore da Vida", ms);
    parte("ARVORE_AREA", onde, {.dur = ms, .camada = CamadaDeFx::CHAO, .raio = r});
    parte("ARVORE_VIDA", onde, {.dur = ms});
    tremer(700, 0.004);
    for (int i = 0; i < static_cast<int>(ms / 1000); ++i) {
        co_await espera_ms(1000);
        // He is healed only while he is within the tree's circle, and it grows 80 px ahead of him.
        // Allies, too, are sought around the tree, anew each second.
        if (P().distancia(onde) <= r) jogo.vida->curar(cheia * cura);
        jogo.apoio->curar_parte(jogo.apoio->aliados_lista(onde, r, 8), cura);
    }
}
