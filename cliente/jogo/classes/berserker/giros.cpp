// Whirlwind and massacre: blows in all directions.
#include <algorithm>
#include <cmath>

#include "cliente/jogo/classes/berserker/berserker.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"

Tarefa<void> Berserker::redemoinho(Uso u) {
    // Parts of a blow from talents are dropped: 6 and 1.5 make 7.
    const int n = static_cast<int>(u["golpes"] + std::floor(u.soma("bkGolpesMais", "n")));
    const double cada = u["tickMs"], ate = JS::agora() + n * cada;
    const auto solto = u.talento("bkVel"), puxa = u.talento("bkPuxa");
    // Has to keep its name and live to the end of the task: it holds his speed down as long as it
    // exists.
    const auto lento = jogo.jogador->passos.segurar(solto ? solto["vel"] : u["vel"]);
    // reduzir reads this for bkInabalavel; max keeps a longer time already set.
    giro_ate_ = std::max(giro_ate_, ate);
    fx("GIRO", P(),
       {.ms = 40,
        .enquanto = [this, ate] { return JS::agora() < ate && !jogo.vida->morto; },
        .segue = eu({0, -8}),
        .escala = u.raio() / 72});
    double ganha = 0;
    for (int i = 1; i <= n; ++i) {
        // He turns all the time, and strikes at every full turn.
        for (int k = 0; k < 4; ++k) {
            // Four turns per blow, each blow starting one direction further on.
            virar(i + k);
            co_await espera_ms(cada / 4);
        }
        // Leaves only the loop, so the gain at the end is still paid. massacre returns outright
        // instead.
        if (jogo.vida->morto) break;
        som().efeito("attack_melee");
        const auto quem = vivos(P(), u.raio());
        for (const Alvo& m : quem) {
            if (puxa) puxar(m, P(), puxa["m"] * METRO, 24);
            if (bater(u, m)) cortar(m);
        }
        // One rage per blow that finds somebody, however many, up to coleraMax for the whole
        // whirl.
        if (!quem.empty() && ganha < u["coleraMax"]) ++ganha, colera_.mudar(1, false);
        // Only the first blow counts, or each turn would pay eco again.
        if (i == 1) eco(quem.size());
    }
    ganho_uso(u, 0);
}

Tarefa<void> Berserker::massacre(Uso u) {
    const int n = static_cast<int>(u["golpes"] + std::floor(u.soma("bkGolpesMais", "n")));
    const double cada = u["intervaloMs"];
    // Capped by his own maximum: with coleraCheia 10 and a maximum of 8, 8 is enough.
    const bool cheia = colera_.n() >= std::min(u["coleraCheia"], colera_.max());
    const double fator = cheia ? u["mult"] : 1;
    const auto preso = jogo.jogador->passos.segurar();
    if (cheia) fx("FURIA", P(), {.segue = eu({0, 5})});
    // Comes after cheia and fator are fixed, so all blows stay strong though the rage is gone.
    if (cheia && !u.talento("bkSemConsumir")) colera_.gastar();
    const auto final = u.talento("bkMassacreFinal");
    size_t mais = 0;
    for (int i = 0; i < n; ++i) {
        if (i > 0) co_await espera_ms(cada);
        if (jogo.vida->morto) co_return;
        const bool ultimo = i == n - 1;
        const double raio = u.raio();
        virar(i);
        som().efeito(ultimo ? "attack_heavy" : "attack_melee");
        fx(cheia ? "MASSACRE_OURO" : "MASSACRE", P(),
           {.ms = 40, .segue = eu({0, -14}), .escala = raio * 0.85 / 84, .ang = i * 1.7, .vira = i % 2 == 1});
        tremer(ultimo ? 240 : 90, ultimo ? 0.008 : 0.003);
        const auto quem = vivos(P(), raio);
        // eco is paid once, for the blow that struck the most.
        mais = std::max(mais, quem.size());
        for (const Alvo& m : quem) {
            const Golpe g{.cor = cheia ? Cor("#ffd24a") : BRANCO};
            // The factors multiply: a mult of 1.5 and a final fator of 2 make the last blow 3
            // times as strong.
            const double dano = bater(u, m, fator * (ultimo && final ? final["fator"] : 1), g);
            if (dano && ultimo && final && m && !m->caido())
                jogo.habilidades->atordoar(m, final["atordoaMs"]);
        }
        if (ultimo)
            fx("MASSACRE_FIM", P(), {.ms = 55, .camada = CamadaDeFx::CHAO, .escala = (raio + 20) / 120});
    }
    ganho_uso(u, 0);
    eco(mais);
    // preso still lives here, so he is held 100 ms past the last blow.
    co_await espera_ms(100);
}
