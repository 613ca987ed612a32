// What he does to a place: a burning circle, souls let loose, an unfair swap, and an eclipse of his own.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogo/classes/bruxo/bruxo.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/som/som.h"
#include "comum/frase.h"
#include "comum/medidas.h"
#include "motor/palco/pintor.h"

// --- circle ---

Tarefa<void> Bruxo::circulo(Uso u) {
    // Without an aimed place nothing is conjured and no zone starts.
    if (!u.mira) co_return;
    conjura(u.mira->onde, true);
    som().efeito("SFX_MAGIA_SOMBRIA");
    // The zone lives on in a task of its own, here at full strength; troca starts the same kind of
    // zone at 0.6.
    iniciar(zona(u, u.mira->onde, u.raio(), u["ms"] + u.soma("bxDuracaoMais", "ms"), 1));
}

// Shared by the circle and by the trail that troca leaves. Radius, time and strength come in apart
// from u so that each caller can set them, while ticks, life steal and talents are read from u.
// One tick is waited out before the first blow: with 1000 ms ticks and 5000 ms, blows fall at
// 1000, 2000 and so on up to 5000.
Tarefa<void> Bruxo::zona(Uso u, Vec2 onde, double raio, double ms, double fator) {
    fx("CIRCULO_ABRE", onde, {.ms = 60, .camada = CamadaDeFx::CHAO, .raio = raio});
    // The opening picture has 360 ms to itself, so the spinning one starts that much later and
    // lasts that much less. With 5000 ms it runs from 360 to 5000, and its end brings on the
    // closing picture.
    fx("CIRCULO_GIRA", onde,
       {.ms = 90,
        .dur = ms - 360,
        .volta_em = 0,
        .atraso = 360,
        .camada = CamadaDeFx::CHAO,
        .raio = raio,
        .fim = [this, onde, raio] {
            fx("CIRCULO_FECHA", onde, {.ms = 60, .camada = CamadaDeFx::CHAO, .raio = raio});
        }});
    // Roots those inside at the opening; whoever walks in later stays free, as this stands before
    // the tick loop.
    if (const auto t = u.talento("bxPrisao"))
        for (const Alvo& m : vivos(onde, raio)) jogo.buffs->aplicar(m, Estado::Enraizado, t["ms"]);
    const double cada = u["tickMs"];
    // Rounded to whole ticks, and at least one: 5000 ms over ticks of 1500 makes 3 blows, the last
    // at 4500 ms.
    const int n = static_cast<int>(std::max(1.0, JS::round(ms / cada)));
    for (int i = 0; i < n; ++i) {
        co_await espera_ms(cada);
        double total = 0;
        for (const Alvo& m : vivos(onde, raio)) {
            total += bater(u, m, fator, {.cor = "#b070ff"});
            // The blow may have felled it or taken it away, so ask again before laying curses on
            // it. Its damage is already in the total.
            if (!m || m->caido()) continue;
            mandinga(m, u["mandingaMs"]);
            if (const auto t = u.talento("bxLento")) jogo.buffs->aplicar(m, Estado::Desaceleracao, t["ms"]);
            if (const auto t = u.talento("bxQueima")) queimar(m, t["n"], t["ms"]);
        }
        const Vec2 v = P() - onde;
        // His own gains need him alive and inside. Circles on the ground are drawn flattened, so
        // the height is stretched back by 0.6: with a radius of 100 he is at the edge when 60 px
        // below the middle. The zone goes on striking without him.
        if (jogo.vida->morto || Vec2(v.x, v.y / 0.6).comprimento() > raio) continue;
        // Life is a share of this tick's damage alone; the mana below comes from standing here,
        // even if nothing was hit.
        if (total > 0) curar(total * u["rouboVida"]);
        if (const auto t = u.talento("bxAltar")) dar_mana(t["mana"]);
    }
}

// Neither costs anything where nothing would come of it.
bool Bruxo::antes_de_usar(const Valor& sk) {
    // Leaves with false and without a word. True comes back only when a reason was found and told
    // below, as the pointer turns into a bool at the return.
    if (jogo.vida->morto || jogo.habilidades->falta(sk) > 0) return false;
    const std::string_view perfil = sk["combatProfile"].vista();
    const Alvo m = alvo();
    const char* nao = nullptr;
    const Uso u = jogo.habilidades->uso(sk);
    // A hit reported by pvp is enough, even with no monster near. colheita and troca test the same
    // things again when they run, since this check holds only for its own moment.
    if (perfil == "bxColheita" && perto(P(), u.raio()).empty() && !jogo.pvp->acerta(u))
        nao = "nenhum inimigo por perto";
    else if (perfil == "bxTroca" && m && agua(m->pos))
        nao = "não dá pra trocar com quem está na água";
    if (nao) jogo.negar(frase("%s: %s.", sk["name"], nao));
    return nao;
}

// --- harvest ---

Tarefa<void> Bruxo::colheita(Uso u) {
    const auto alvos = perto(P(), u.raio());
    conjura(alvos.empty() ? P() + frente() * METRO : alvos.front()->pos);
    som().efeito("SFX_MAGIA_SOMBRIA");
    fx("COLHEITA_CONJURA", P(), {.ms = 80, .segue = eu({0, 2}), .frente = 6});
    // Leaves before any soul is spent. The refusal is told only if pvp reports no hit either.
    if (alvos.empty()) {
        if (!jogo.pvp->acerta(u))
            jogo.negar(std::string(u.sk["name"].vista()) + ": nenhum inimigo por perto.");
        co_return;
    }
    const double tem = almas_.n();
    // The talent holds one soul back from the price, not from the flight: with 5 souls, 4 are
    // spent and 5 fly.
    if (tem > 0) almas_.gastar(tem - (u.talento("bxGuardaUma") ? 1 : 0));
    // With no souls at all a single one still flies, weakened to fracaFator.
    const int n = static_cast<int>(std::max(1.0, tem));
    const double fator = tem > 0 ? 1 : u["fracaFator"];
    for (int i = 0; i < n; ++i) {
        // They hang in a flat ring above him and take the targets in turn: 5 souls on 2 targets go
        // 3 and 2. They leave one after another, at 250 ms, 340, 430 and so on.
        const double ang = 2 * PI * i / n;
        iniciar(alma(u, alvos[static_cast<size_t>(i) % alvos.size()],
                     Vec2(std::cos(ang) * 26, -30 + std::sin(ang) * 12), fator, 250 + 90.0 * i));
    }
}

Tarefa<void> Bruxo::alma(Uso u, Alvo m, Vec2 de, double fator, double atraso) {
    // It waits above him until it is its turn.
    fx("ALMA_VOO", P() + de, {.ms = 60, .dur = atraso, .volta_em = 0, .segue = eu(de), .ang = -PI / 2});
    co_await espera_ms(atraso);
    // A soul whose target fell while it waited is lost; it seeks no other.
    if (!m || m->caido()) co_return;
    // P() is read again here because he may have walked on during the wait.
    const Voo v{
        .de = P() + de, .m = m, .vel = u["velM"] * METRO, .parte = "ALMA_VOO", .cada = rastro(u, m, fator)};
    const Chegada c = co_await voar(v);
    fx("ALMA_IMPACTO", c.onde, {.ms = 50, .segue = segue(m)});
    // A blow that does no damage ends it here, with no status, no healing and no new souls.
    if (!m || m->caido() || bater(u, m, fator, {.cor = "#b9a6ff"}) <= 0) co_return;
    if (m && !m->caido()) m->estados.por(Estado::Particula, u["partMs"]);
    // Measured by his own greatest life, not by the damage: 1000 life, a curaPctVida of 0.02 and
    // full strength give 20, and a weak soul gives less.
    const double cura = st("maxHp") * u["curaPctVida"] * fator;
    if (!jogo.vida->morto) curar(cura);
    if (const auto t = u.talento("bxAlento"))
        jogo.apoio->curar(jogo.apoio->aliados_lista(P(), t["raioM"] * METRO, 1), cura, true);
    // A target that is gone after the blow counts as fallen too.
    if (const auto t = u.talento("bxFarta"); t && (!m || m->caido())) almas_.mudar(t["almas"]);
}

// Whom it passes it strikes as well, once and half as hard.
std::function<void(Vec2)> Bruxo::rastro(const Uso& u, const Alvo& m, double fator) {
    const auto t = u.talento("bxCaminho");
    if (!t) return {};
    constexpr double METADE = 0.5, SOBRE_O_CHAO = 18;
    // The list of those already struck lives inside the function and starts with the target, which
    // gets its own blow on arrival. It belongs to one soul, so a second soul may strike the same
    // bystander again. u is copied because the flight outlasts this call.
    return [this, u, fator, largura = t["larguraM"] * METRO, feitos = std::vector{m}](Vec2 onde) mutable {
        for (const Alvo& outro : vivos(onde + Vec2(0, SOBRE_O_CHAO), largura)) {
            if (std::ranges::find(feitos, outro) != feitos.end()) continue;
            feitos.push_back(outro);
            bater(u, outro, fator * METADE, {.cor = "#b9a6ff"});
        }
    };
}

// --- swap ---

Tarefa<void> Bruxo::troca(Uso u) {
    const Alvo m = alvo();
    if (!m || jogo.vida->morto) co_return;
    // Both places are fixed before the wait: he lands where the target stood at the cast, whatever
    // it does in those 160 ms.
    const Vec2 de = P(), para = m->pos;
    // He would end up standing there himself.
    if (agua(para)) {
        jogo.negar(std::string(u.sk["name"].vista()) + ": não dá pra trocar com quem está na água.");
        co_return;
    }
    // After the refusals, so that a swap that is turned down does not set it off.
    if (const auto t = u.talento("bxDuasVezes")) duas_vezes(u, t["ms"]);
    conjura(para);
    som().efeito("SFX_PORTAL");
    fx("TROCA", de, {.ms = 50, .desloca = {0, -42}, .linha = de.y + 1});
    fx("TROCA", para, {.ms = 50, .desloca = {0, -42}, .linha = para.y + 1});
    co_await espera_ms(160);
    // Either of them may have fallen meanwhile; then nobody moves.
    if (jogo.vida->morto || !m || m->caido()) co_return;
    ir(para);
    jogo.monstros->empurrao(m, de, 80);
    jogo.buffs->aplicar(m, Estado::Cegueira, u["cegoMs"] + u.soma("bxCegoMais", "ms"));
    if (const auto t = u.talento("bxRastro")) {
        // Written with this-> because the local de hides the method. The trail takes its ticks and
        // talents from the circle skill, but its place, size and time from here.
        iniciar(zona(this->de("bxCirculo"), de, t["raioM"] * METRO, t["ms"], 0.6));
    }
}

// --- eclipse ---

Tarefa<void> Bruxo::eclipse(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    const double raio = u.raio();
    // Talents cannot bring the cast under half a second: 2500 less 2200 would be 300, and 500 is
    // used.
    const double ms = std::max(500.0, u.geral("castMs") - u.soma("bxCastMenos", "ms"));
    const auto total = u.talento("bxTotal");
    // Spent as the cast begins, and the number kept for the blow at its end.
    const double almas = total ? almas_.gastar() : 0;
    conjura(onde);
    som().efeito("SFX_MAGIA_SOMBRIA");
    fx("ECLIPSE_AVISO", onde, {.ms = 90, .dur = ms, .volta_em = 0, .camada = CamadaDeFx::CHAO, .raio = raio});
    // The dark sun grows above the place and falls at the end.
    fx("ECLIPSE_SOL", onde - Vec2(0, 110),
       {.ms = 80,
        .dur = ms,
        .volta_em = 0,
        .camada = CamadaDeFx::FRENTE,
        .cada = [onde, ms](Visual& v, double t) {
            // k is the share of the cast gone by, and cai stays 0 until 80% of it, then climbs to
            // 1. The size grows from 0.8 to 3.2 by 60%. The sun hangs 120 px up and drops faster
            // and faster to 10: at 90% cai is 0.5 and the height 92.5.
            const double k = std::clamp(t / ms, 0.0, 1.0), cai = std::max(0.0, (k - 0.8) / 0.2);
            const double tam = 2 * (0.4 + 1.2 * std::min(1.0, k / 0.6));
            v.escala = Vec2(tam, tam);
            v.posicao = onde - Vec2(0, 110 * (1 - cai * cai) + 10);
        }});
    const bool pronto = co_await conjurar(ms);
    if (!pronto) co_return;
    fx("ECLIPSE_IMPACTO", onde, {.ms = 60, .linha = onde.y + 1, .raio = raio});
    som().efeito("SFX_TROVAO");
    tremer(260, 0.008);
    const double puxa = u.talento("bxPuxa").ou("m", u["puxaM"]) * METRO;
    Alvo mais_forte;
    for (const Alvo& m : vivos(onde, raio)) {
        puxar(m, onde, puxa);
        // Agony already on the monster feeds the blow: 5 stacks at 0.1 make 1.5. Three souls at
        // 0.2 would multiply that by 1.6; without bxTotal almas is 0 and that part stays 1.
        const double agonia = 1 + m->estados[Estado::Agonia] * u["porAgonia"];
        bater(u, m, agonia * (1 + almas * total["porAlma"]) * senhor(), {.cor = "#e6c25a"});
        if (!m || m->caido()) continue;
        jogo.buffs->aplicar(m, Estado::Silenciamento, u["silencioMs"]);
        // Compared after the blow and among survivors, so the mark below goes to the one with most
        // life left.
        if (!mais_forte || m->hp > mais_forte->hp) mais_forte = m;
    }
    if (const Uso marca = this->de("bxMarca"); marca && mais_forte && u.talento("bxCeleste"))
        iniciar(ruina(marca, mais_forte));
    if (const auto t = u.talento("bxNoite")) iniciar(noite(u, onde, raio, t["ms"]));
}

Tarefa<void> Bruxo::noite(Uso, Vec2 onde, double raio, double ms) {
    Fx::desenho(jogo, onde, ms,
                [raio](Pintor& p, double parte) {
                    // Fades in over the first eighth of the time and out over the last fifth, at
                    // half darkness in between.
                    const double alfa = 0.5 * std::min({1.0, parte * 8, (1 - parte) * 5});
                    for (double y = -0.6 * raio; y < 0.6 * raio; y += 4) {
                        // A flattened disc built of strips 4 px high, their half width cut down to
                        // an even number for a stepped edge: with a radius of 100, the strip at
                        // -28 gets 88.
                        const double k = y / (0.6 * raio),
                                     meia = std::floor(std::sqrt(1 - k * k) * raio / 2) * 2;
                        p.ret({-meia, y, 2 * meia, 4}, Cor(0.05, 0.02, 0.12, alfa));
                    }
                },
                {.camada = CamadaDeFx::CHAO});
    // The wait is the loop's step, so the first blindness falls at once. 1500 ms renewed every
    // 1000 leaves no gap for those who stay inside.
    for (const double ate = JS::agora() + ms; JS::agora() < ate; co_await espera_ms(1000))
        for (const Alvo& m : vivos(onde, raio)) jogo.buffs->aplicar(m, Estado::Cegueira, 1500);
}
