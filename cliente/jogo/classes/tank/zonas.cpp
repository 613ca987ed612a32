// Seven witnesses that take over pain, and swords that rain.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/tank/tank.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"

namespace {

// At most one offer a second goes out, though oferecer_protecao is called on every frame.
constexpr double OFERTA_MS = 1000;
constexpr double ESTATUA = 0.65;  // they are not to hide the fight

}  // namespace

// --- witnesses ---

Tarefa<void> Tank::defensores(Uso u) {
    if (!u.mira) co_return;
    // Taken before the wait, so the zone stands where he aimed when he pressed.
    const Vec2 onde = u.mira->onde;
    const bool pronto = co_await conjurar(u);
    if (!pronto) co_return;
    const double agora = JS::agora(), ms = u["duracaoMs"], raio = u.raio();
    // Written only after the cast has succeeded, and as a whole: a second zone replaces the first
    // along with its start, its end and the standing flag.
    defesa_ = {.onde = onde, .raio = raio, .desde = agora, .ate = agora + ms, .parado = true};
    const int n = static_cast<int>(u["estatuas"]);
    // The ring of statues never reaches beyond the area they protect.
    const double roda = std::min(u["rodaM"] * METRO, raio), quadro = u.geral("fxFrameMs", 110);
    for (int k = 0; k < n; ++k) {
        // The first stands at the top and the rest follow at equal angles: with four, at -90, 0,
        // 90 and 180 degrees. The height is then pressed to 0.6, as a circle seen at a slant.
        const Vec2 v = Vec2::do_angulo(-PI / 2 + k * 2 * PI / n);
        const Vec2 aqui = onde + Vec2(v.x, v.y * 0.6) * roda;
        // Each rises 60 ms after the one before. With k 2 and eight pictures of 110 ms, it starts
        // at 120 and stands from 1000 on.
        const double surge = k * 60.0,
                     em_pe = surge + quadro * static_cast<double>(u.sk["fxSurgeFrames"].tamanho());
        fx_de(u, "fxSurgeFrames", aqui, {.ms = quadro, .atraso = surge, .linha = aqui.y, .escala = ESTATUA});
        // The late start is taken off the duration, so all of them stop standing at ms together,
        // just when the vanishing pictures begin.
        fx_de(u, "fxEstatuaFrames", aqui,
              {.ms = quadro,
               .dur = ms - em_pe,
               .volta_em = 0,
               .atraso = em_pe,
               .linha = aqui.y,
               .escala = ESTATUA});
        fx_de(u, "fxSomeFrames", aqui, {.ms = quadro, .atraso = ms, .linha = aqui.y, .escala = ESTATUA});
    }
    tremer(120, 0.003);
    som().efeito("attack_heavy");
    const auto aliados = jogo.apoio->aliados_lista(onde, raio);
    // The caster gets his own buff only if he stands inside; the zone may lie away from him.
    if (P().distancia(onde) <= raio) jogo.buffs->talent_buff("defesa", ms);
    if (u.talento("posicoesProximas")) crescer("posicoesProximas", ms);
    jogo.apoio->buff(aliados, "defesa", ms);
    // Does not wait for the next second, so the party hears of the zone at once.
    oferecer_protecao(true);
}

// The party's games ask for it: they hand over what stands here.
void Tank::oferecer_protecao(bool ja) {
    const double agora = JS::agora();
    // Alone in a party there is nobody to protect. The clock is set only further down, so a call
    // turned away by these checks is tried again on the next frame.
    if ((!ja && agora < oferta_em_) || estado().character["party"]["members"].tamanho() < 2) return;
    const Uso u = jogo.habilidades->de("defensores", "defensores");
    if (!u || !rede().conectado()) return;
    oferta_em_ = agora + OFERTA_MS;
    const double vida = estado().character["hp"].real() / std::max(1.0, st("maxHp"));
    // Sent even when it is false, so the others learn that he has too little life to help. With
    // vidaMin 0.3 he stops at 30 percent, unless the talent lifts the limit.
    const Valor d = dic({{"ok", bool(u.talento("semVidaMinima")) || vida > u["vidaMin"]}});
    // One form or the other, never both: while the zone stands the offer names its place,
    // otherwise it gives only a radius and a share.
    if (defesa_.ate > agora) {
        d.por("ativo", dic({{"x", JS::round(defesa_.onde.x)},
                            {"y", JS::round(defesa_.onde.y)},
                            {"raio", defesa_.raio},
                            {"pct", u.talento("posicoesProximas").ou("pct", u["atPct"])}}));
    } else {
        const auto mais = u.talento("passivaMais");
        const double pct = u["pasPct"];
        d.por("passivo", dic({{"raio", (u["pasRaioM"] + u.soma("passivaAlcance", "maisM")) * METRO},
                              {"pct", mais && vida > mais["vidaAcima"] ? pct + mais["pct"] : pct}}));
    }
    jogo.apoio->enviar("protetor", d);
}

// Reductions multiply. 200 with reduz 0.1 and a sem_dor of 0.2 becomes 144, and inside the time of
// the zone an atReduz of 0.25 leaves 108.
void Tank::receber_redirecionado(double dano) {
    const Uso u = jogo.habilidades->de("defensores", "defensores");
    if (!u || jogo.vida->morto) return;
    const double agora = JS::agora();
    const bool zona = defesa_.ate > agora;
    dano *= (1 - u.soma("passivaAlcance", "reduz")) * (1 - sem_dor());
    if (zona) {
        // Counted from the moment the zone rose, not from the press. It leaves before any life is
        // spent or ultimo_dano is touched.
        if (const auto t = u.talento("imuneInicio"); t && agora - defesa_.desde < t["ms"])
            return texto(P() - Vec2(0, 54), "Imune", "#ffe08a");
        dano *= 1 - u["atReduz"];
        if (const auto t = u.talento("parado"); t && defesa_.parado) dano *= 1 - t["reduz"];
    }
    dano = JS::round(dano);
    // Less than half a point rounds to nothing and is not shown.
    if (dano <= 0) return;
    texto(P() + Vec2(10, -50), "-" + texto_de_numero(dano), "#ff9b6b");
    jogo.vida->ultimo_dano = agora;
    const bool ate_cair = bool(u.talento("semVidaMinima"));
    // Only with the talent, and only when the damage would take all he has left, does it go on to
    // ferir, with a Ferida that names the cause. Everything else is simply spent.
    if (!ate_cair || dano < estado().character["hp"].real()) return jogo.vida->gastar_vida(dano);
    Ferida f;
    f.dano = dano, f.dot = f.verdadeiro = f.redirecionado = true, f.nome = "quem feriu o seu grupo";
    jogo.vida->ferir(f);
}

// --- swords ---

Tarefa<void> Tank::chover_espadas(Uso u, Mira onde, double ate) {
    const double quadro = u.geral("fxFrameMs", 80);
    // The end time doubles as a token: a new cast writes another one into arsenal_ate_, and the
    // older rain stops at its next turn.
    while (arsenal_ate_ == ate && JS::agora() < ate) {
        // The root spreads the swords evenly over the disc: a draw of 0.25 lands at half the
        // radius. Without it they would crowd in the middle.
        const Vec2 v = Vec2::do_angulo(sorteio() * 2 * PI, onde.raio * 0.9 * std::sqrt(sorteio()));
        const Vec2 aqui = onde.onde + Vec2(v.x, v.y * 0.8);
        // It falls into the ground, stands there and fades.
        fx_de(u, "fxEspadaFrames", aqui, {.ms = quadro, .linha = aqui.y, .cada = [aqui](Visual& s, double t) {
                                              // Starts 150 above, is 75 above at 90 ms and touches
                                              // the ground at 180, when the dust below begins.
                                              s.posicao = aqui - Vec2(0, std::max(0.0, 1 - t / 180) * 150);
                                          }});
        fx_de(u, "fxPoeiraFrames", aqui, {.ms = 80, .atraso = 180, .linha = aqui.y + 1, .escala = 0.7});
        co_await espera_ms(u["espadaCadaMs"] + sorteio() * u["espadaVariaMs"]);
    }
}

Tarefa<void> Tank::arsenal(Uso u) {
    if (!u.mira) co_return;
    Mira onde = *u.mira;
    onde.raio = u.raio();
    golpear(onde.onde);
    const double ms = u["duracaoMs"], cada = u["cadaMs"];
    // Kept both in the member and here, so that this cast can tell whether it is still the latest.
    const double ate = arsenal_ate_ = JS::agora() + ms;
    iniciar(chover_espadas(u, onde, ate));
    if (const auto t = u.talento("dancaEspada"))
        jogo.buffs->talent_buff(t.valor()["buff"].texto("dancaEspada"), ms);

    // How long a target has stayed inside, and whether it has been rooted during that stay.
    struct Dentro {
        Alvo m;
        double desde;
        bool preso = false;
    };
    std::vector<Dentro> dentro;
    // Whoever leaves is struck off, so on return both the time and the root begin anew. Whoever
    // stays keeps his first time.
    const auto contar = [&](const std::vector<Alvo>& quem) {
        std::erase_if(dentro, [&](const Dentro& d) { return std::ranges::find(quem, d.m) == quem.end(); });
        for (const Alvo& m : quem)
            if (std::ranges::none_of(dentro, [&](const Dentro& d) { return d.m == m; }))
                dentro.push_back({m, JS::agora()});
    };
    // Counted before the first wait, so those already inside have their time run from the cast and
    // not from the first blow.
    contar(vivos(onde.onde, onde.raio));
    const auto raiz = u.talento("enraizarApos"), sangue = u.talento("sangrarApos"),
               poucos = u.talento("poucosAlvos");
    const bool so_uma_vez = raiz.valor()["umaVez"].logico(true);
    // With ms 8000 and cada 1000 this is eight blows, the first after one second.
    for (int i = 0; i < JS::round(ms / cada); ++i) {
        co_await espera_ms(cada);
        if (arsenal_ate_ != ate) co_return;
        contar(vivos(onde.onde, onde.raio));
        const bool duelo = poucos && dentro.size() <= poucos["maxAlvos"];
        // A frenesi of 0.2 and a duel bonus of 0.3 multiply to 1.56.
        const double v = raw(u, (1 + st("frenesi")) * (duelo ? 1 + poucos["valor"] : 1));
        for (Dentro& d : dentro) {
            jogo.combate->dano_sem_desvio(d.m, v, duelo ? "#ffd24a" : "#ffe9a8");
            // The blow may have felled it, and the fallen are neither rooted nor bled.
            if (!d.m || d.m->caido()) continue;
            const double ha = JS::agora() - d.desde;
            // The exchange gives false the first time, which roots; afterwards it gives true, and
            // only an umaVez of false lets the root come again on each later blow.
            if (raiz && ha > raiz["aposMs"] && (!std::exchange(d.preso, true) || !so_uma_vez))
                jogo.buffs->aplicar(d.m, Estado::Enraizado, raiz["ms"]);
            if (sangue && ha > sangue["aposMs"]) jogo.buffs->sangrar(d.m, sangue["acumulos"], sangue["ms"]);
        }
    }
}
