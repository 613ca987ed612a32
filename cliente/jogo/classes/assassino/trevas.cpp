// Darkness that drinks, and bats that burst.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/assassino/assassino.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"

// --- saturation ---

Tarefa<void> Assassino::saturacao(Uso u) {
    // Heal and longer cooldown come before the cast, so both stand even if it is broken off. The
    // penalty is added to what is left: 20000 ms and recargaMs 10000 make 30000.
    if (const auto t = u.talento("restauracaoTrevas"); t && jogo.furtividade->escondido()) {
        jogo.vida->curar(JS::round(st("maxHp") * t["cura"]));
        jogo.habilidades->por_recarga(u.sk, jogo.habilidades->falta(u.sk) + t["recargaMs"]);
    }
    const bool pronto = co_await conjurar(u.geral("castMs"));
    if (!pronto) co_return;
    const double ms = u["duracaoMs"] + u.talento("forcasTrevas")["ms"];
    // This buff is the switch that drenar looks for. The strength beside it gets the same ms, so
    // both run equally long.
    jogo.buffs->talent_buff("saturacaoSombria", ms);
    jogo.buffs->talent_buff("forca", ms, u["forca"]);
    som().efeito("SFX_MAGIA_SOMBRIA");
    fx_de(
        u, "effectFrames", P(),
        {.ms = 90,
         .enquanto = [this] { return !jogo.buffs->tem_buff("saturacaoSombria").nulo() && !jogo.vida->morto; },
         .segue = eu({0, 5}),
         .camada = CamadaDeFx::ATRAS});
}

// Called after each hit through apos_dano, and does nothing unless the saturation buff runs. The
// heal is a share of the damage, at least 1: 200 damage, rouboVida 0.1 and a bonus of 0.5 for low
// life give 30.
void Assassino::drenar(const Alvo& m, double dano) {
    if (dano <= 0 || jogo.vida->morto || jogo.buffs->tem_buff("saturacaoSombria").nulo()) return;
    const Uso u = jogo.habilidades->de("saturacaoSombria", "saturacao");
    if (!u) return;
    const auto sede = u.talento("drenagemVida");
    const bool fraco = sede && estado().character["hp"].real() < st("maxHp") * sede["vidaAbaixo"];
    jogo.vida->curar(std::max(1.0, JS::round(dano * u["rouboVida"] * (fraco ? 1 + sede["bonus"] : 1))));
    // One ally in range, drawn at random, gets a share of the damage, not of his own heal.
    if (const auto t = u.talento("apoioSombrio")) {
        const auto a = jogo.apoio->aliados_lista(P(), t["raioM"] * METRO);
        if (!a.empty())
            jogo.apoio->curar({a[static_cast<size_t>(sorteio() * double(a.size()))]}, dano * t["fator"],
                              true);
    }
    // Holds back only the picture. It must stay below the heals, or quick hits would heal less
    // often.
    if (JS::agora() < dreno_em_) return;
    dreno_em_ = JS::agora() + u["drenoVisualMs"];
    const Vec2 de = m->meio();
    const auto ate = eu({0, -18});
    fx_de(
        u, "fxDrenoFrames", de,
        {.ms = 60, .dur = 320, .volta_em = 0, .camada = CamadaDeFx::FRENTE, .cada = [=](Visual& s, double t) {
             // The start is fixed where the monster was hit, the end follows him. If he has no
             // place now, v is zero and the picture stays put.
             const Vec2 v = ate().value_or(de) - de;
             // Starts slowly and ends fast: at 160 of 320 ms it has gone about 0.29 of the way.
             // The min stops it at him if a frame comes late.
             s.posicao = de + v * (1 - std::cos(std::min(1.0, t / 320) * PI / 2));
             s.rotacao = v.angulo();
         }});
}

void Assassino::adiantar_saturacao(const char* talento) {
    const Uso u = de("saturacaoSombria");
    if (const auto t = u.talento(talento)) jogo.habilidades->adiantar(u.sk, t["ms"]);
}
void Assassino::ao_critico() { adiantar_saturacao("fomeInsaciavel"); }
void Assassino::ao_esquivar(const Ferida&) { adiantar_saturacao("agilidadeSombria"); }

// --- the pack: each hit on a marked one bursts a bat ---

Tarefa<void> Assassino::pacote(Uso u) {
    const double raio = u.raio();
    golpear(P() + frente() * METRO);
    som().efeito("SFX_MAGIA_SOMBRIA");
    fx_de(u, "effectFrames", P(), {.ms = 65, .camada = CamadaDeFx::CHAO, .raio = raio});
    const Vec2 de = P() - Vec2(0, 14);
    const int n = static_cast<int>(u["morcegos"]);
    for (int k = 0; k < n; ++k) {
        // Spreads the bats evenly and then shakes them: with n = 8 the one at k = 2 flies at 90
        // degrees plus up to 0.4 radians. The length is metres per second, as the flight divides t
        // by 1000.
        const Vec2 v = Vec2::do_angulo(2 * PI * k / n + 0.4 * sorteio(), (4 + 3 * sorteio()) * METRO);
        const double vive = 700 + 300 * sorteio();
        fx_de(u, "fxMorcegoFrames", de,
              {.ms = 70,
               .dur = vive,
               .volta_em = 0,
               .atraso = 120 * sorteio(),
               .some = vive * 0.3,
               .vira = v.x < 0,
               .cada = [=](Visual& s, double t) {
                   s.posicao = de + Vec2(v.x, v.y * 0.6) * (t / 1000) - Vec2(0, 10 * t / vive);
               }});
    }
    // The talent's duration replaces the skill's own.
    const double ms = u.talento("almaEnvenenada").ou("ms", u["ms"]), v = raw(u);
    const auto estupor = u.talento("estupor");
    const auto quem = vivos(P(), raio);
    for (const Alvo& m : quem) {
        // The blow comes before the marking, so the charges laid below can't count for it.
        jogo.combate->dano_sem_desvio(m, v, "#b8c0ff");
        if (!m || m->caido()) continue;
        // Clears what was left first, so a second use starts afresh with full charges and time.
        m->estados.tirar(Estado::Particula);
        m->estados.por(Estado::Particula, ms, u["cargas"]);
        if (estupor) jogo.buffs->aplicar(m, Estado::Enraizado, estupor["ms"]);
    }
    // Counts all who were struck, the fallen too. Here reducao is the part taken off: 10000 ms
    // left and 0.3 leave 7000, the reverse of fator in passo.
    if (const auto t = u.talento("sanguessuga"); t && double(quem.size()) >= t["minAlvos"])
        jogo.habilidades->adiantar(u.sk, jogo.habilidades->falta(u.sk) * t["reducao"]);
    co_return;
}

// Others mark monsters so too, but burst nothing.
bool Assassino::marcado(const Alvo& m) const {
    // False while a burst deals its damage, so that damage gets no bonus and sets off no further
    // bursts.
    return !estourando_ && m->estados[Estado::Particula] > 0 && de("pacoteSombrio");
}

double Assassino::mult_golpe(const Alvo& m, double raw, const Golpe&) { return mult_sem_desvio(m, raw); }
double Assassino::mult_sem_desvio(const Alvo& m, double raw) {
    return marcado(m) ? raw * (1 + jogo.habilidades->de("pacoteSombrio", "pacote")["bonus"]) : raw;
}

// The hit that struck a marked monster drains first, then spends one charge.
void Assassino::apos_dano(const Alvo& m, double dano) {
    drenar(m, dano);
    if (marcado(m)) estourar(m);
}

void Assassino::estourar(const Alvo& m) {
    const Uso u = jogo.habilidades->de("pacoteSombrio", "pacote");
    // The charge is spent before the burst is dealt. The marked monster stands in the middle and
    // is struck too if it still lives.
    m->estados.por_n(Estado::Particula, m->estados[Estado::Particula] - 1);
    const double raio = u["estouroRaioM"] * METRO, v = raw(u, u["estouroFator"]);
    fx_de(u, "fxEstouroFrames", m->pos, {.ms = 50, .raio = raio * 0.8});
    // Must enclose the whole loop: these blows can come back through mult_sem_desvio and
    // apos_dano, and without the flag marked neighbours would burst each other in turn. The drain
    // doesn't ask for it.
    estourando_ = true;
    for (const Alvo& a : vivos(m->pos, raio)) jogo.combate->dano_sem_desvio(a, v, "#b8c0ff");
    estourando_ = false;
    // The burst itself may have killed the monster, hence the new look at it.
    if (const auto t = u.talento("explosaoVeneno"); t && m && !m->caido())
        jogo.buffs->dot_mob(m, Estado::Veneno, 1, t["ms"]);
    if (const auto t = u.talento("lacosSombrios")) jogo.habilidades->adiantar(u.sk, t["ms"]);
}
