// What ties monsters to him or to the ground: the drain's thread, hands of shadow, and a howl.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogo/classes/bruxo/bruxo.h"
#include "cliente/jogo/efeitos.h"
#include "cliente/som/som.h"
#include "motor/palco/pintor.h"

// --- drain ---

Tarefa<void> Bruxo::dreno(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    const int este = ++dreno_;
    const double cada = u.ou("tickMs", 1000), ms = u.ou("ticks", 3) * cada;
    const double longe = u.talento("bxFioFirme").ou("m", u.ou("rompeM", 8)) * M;
    const bool com_alma = almas_.gastar(1) > 0;
    std::vector<Alvo> alvos{m};
    if (const auto t = u.talento("bxDividido"))
        for (const Alvo& outro : vizinhos(m, t.ou("raioM", 4), 1)) alvos.push_back(outro);
    conjura(m->pos, true);
    som().efeito("SFX_MAGIA_SOMBRIA");
    const auto anda = u.talento("bxAndar");
    const auto preso = jogo.jogador->passos.segurar(anda ? anda.nz("vel", 0.5) : 0);
    Efeitos::barra_lancar(jogo, ms);
    // Gone with this task, whatever ends it: the pictures end too.
    const auto vivo = std::make_shared<bool>(true);
    const auto corre = [w = std::weak_ptr(vivo)] { return !w.expired(); };
    fx("DRENO_AURA", P(), {.ms = 90, .enquanto = corre, .segue = eu({0, -50})});
    for (const Alvo& dele : alvos) {
        fx("DRENO_ALVO", dele->meio(), {.ms = 80, .enquanto = corre, .segue = segue(dele)});
        fio(dele, corre);
    }
    const auto acabou = [&](const char* por) {
        jogo.habilidades->mensagem(std::string(u.sk["name"].vista()) + ": " + por + ".");
    };
    const double cura =
        u.nz("curaFrac", 0.5) * (1 + (com_alma ? u.nz("almaCura", 0.3) : 0) + u.soma("bxCuraMais", "valor"));
    for (int i = 0; i < u.ou("ticks", 3); ++i) {
        co_await espera_ms(cada);
        if (dreno_ != este) co_return;
        if (jogo.vida->morto || jogo.buffs->sofre("atordoamento")) {
            acabou("interrompido");
            co_return;
        }
        double total = 0;
        bool algum = false;
        for (const Alvo& dele : alvos) {
            if (!dele || dele->caido() || dele->pos.distancia(P()) > longe) continue;
            algum = true;
            total += bater(u, dele);
            if (const auto t = u.talento("bxVeias")) agonia(dele, 1, t.ou("ms", 6000));
        }
        if (!algum) {
            if (m && !m->caido()) acabou("o fio rompeu");
            co_return;
        }
        if (total <= 0) continue;
        const double sobra = curar(total * cura);
        if (u.talento("bxSobraBarreira") && sobra >= 1) jogo.barreira->dar(JS::round(sobra));
    }
}

// A sagging thread from the monster to his hand, and drops that run along it.
void Bruxo::fio(const Alvo& m, std::function<bool()> enquanto) {
    const auto no_fio = [this, m](double k) {
        const Vec2 de = m->meio(), para = mao();
        return de + (para - de) * k + Vec2(0, 14 * std::sin(PI * k));
    };
    const auto pedacos = Fx::parte("FX_CUSTOM_BRUXO_", "DRENO_FIO");
    const auto gotas = Fx::parte("FX_CUSTOM_BRUXO_", "DRENO_GOTA");
    if (pedacos.empty() || gotas.empty()) return;
    constexpr int N = 10, GOTAS = 4;
    constexpr double PEDACO = 28;
    // As many pieces as it is long: a short one would be a knot.
    for (int i = 0; i < N; ++i)
        fx("DRENO_FIO", no_fio(0),
           {.ms = 70,
            .enquanto = enquanto,
            .some = 120,
            .camada = CamadaDeFx::FRENTE,
            .cada = [no_fio, i](Visual& v, double) {
                const double n =
                    std::clamp(std::round(no_fio(0).distancia(no_fio(1)) / PEDACO), 1.0, N * 1.0);
                v.visivel = i < n;
                const Vec2 de = no_fio(i / n), para = no_fio((i + 1) / n);
                v.posicao = (de + para) / 2, v.rotacao = (para - de).angulo();
                v.escala = {de.distancia(para) / PEDACO, 1};
            }});
    for (int i = 0; i < GOTAS; ++i)
        fx("DRENO_GOTA", no_fio(0),
           {.ms = 70,
            .enquanto = enquanto,
            .atraso = i * 150.0,
            .camada = CamadaDeFx::FRENTE,
            .cada = [no_fio](Visual& v, double t) {
                const double k = std::fmod(t, 600) / 600;
                v.posicao = no_fio(k), v.rotacao = (no_fio(std::min(1.0, k + 0.05)) - no_fio(k)).angulo();
            }});
}

// --- shackles ---

constexpr Vec2 RAIZ{0, -53};  // the hands grow at the bottom of tall pictures

Tarefa<void> Bruxo::grilhoes(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    const double raio = raio_de(u, 3), raiz = u.ou("raizMs", 2000) + u.soma("bxRaizMais", "ms");
    conjura(onde);
    som().efeito("SFX_MAGIA_SOMBRIA");
    fx("GRILHOES_ABRE", onde, {.ms = 63, .camada = CamadaDeFx::CHAO, .raio = raio});
    co_await espera_ms(380);
    maos(onde, raio, std::max(1200.0, raiz + 500));
    tremer(120, 0.003);
    const auto alvos = vivos(onde, raio);
    if (alvos.empty())
        jogo.habilidades->mensagem(std::string(u.sk["name"].vista()) + ": nenhum inimigo na área.", true);
    for (const Alvo& m : alvos) {
        if (const auto t = u.talento("bxPuxa")) puxar(m, onde, t.ou("m", 2) * M);
        const auto contra = u.talento("bxContraAgonia");
        bater(u, m, contra && m->estados[Estado::Agonia] > 0 ? 1 + contra.nz("valor", 0.2) : 1);
        if (!m || m->caido()) continue;
        jogo.buffs->aplicar(m, Estado::Enraizado, raiz);
        fx("MAO_AGARRA", m->pos,
           {.ms = 90,
            .dur = raiz,
            .volta_em = 0,
            .some = 250,
            .segue = segue(m, 0),
            .fica = false,
            .desloca = RAIZ,
            .escala = 0.6});
        jogo.buffs->aplicar(m, Estado::Correntes, u.ou("correntesMs", 3000));
        if (const auto t = u.talento("bxSangra")) jogo.buffs->sangrar(m, t.ou("n", 2), t.ou("ms", 6000));
        if (const auto t = u.talento("bxSilencia"))
            jogo.buffs->aplicar(m, Estado::Silenciamento, t.ou("ms", 2000));
    }
}

// Four hands come up around the rune, hold, and sink again.
void Bruxo::maos(Vec2 onde, double raio, double ms) {
    fx("GRILHOES_RUNA", onde,
       {.ms = 80,
        .dur = ms - 360,
        .volta_em = 0,
        .camada = CamadaDeFx::CHAO,
        .raio = raio,
        .fim = [this, onde, raio] {
            fx("GRILHOES_FECHA", onde, {.ms = 60, .camada = CamadaDeFx::CHAO, .raio = raio});
        }});
    for (const double ang : {-2.5, -0.65, 2.45, 0.7}) {
        const Vec2 aqui = onde + Vec2(std::cos(ang) * 0.62, std::sin(ang) * 0.43) * raio;
        const bool vira = std::cos(ang) > 0;
        fx("MAO_SOBE", aqui, {.ms = 50, .desloca = RAIZ, .linha = aqui.y, .escala = 0.6, .vira = vira});
        fx("MAO_AGARRA", aqui,
           {.ms = 90,
            .dur = ms - 960,
            .volta_em = 0,
            .atraso = 300,
            .desloca = RAIZ,
            .linha = aqui.y,
            .escala = 0.6,
            .vira = vira});
        fx("MAO_DESCE", aqui,
           {.ms = 60, .atraso = ms - 660, .desloca = RAIZ, .linha = aqui.y, .escala = 0.6, .vira = vira});
    }
}

// --- howl ---

Tarefa<void> Bruxo::uivo(Uso u) {
    const double raio = raio_de(u, 4), medo = u.ou("medoMs", 2000) + u.soma("bxMedoMais", "ms");
    conjura(P() + frente() * M);
    som().efeito("SFX_VOZ_LYCAN");
    tremer(180, 0.004);
    fx("UIVO_GRITO", P(), {.ms = 90, .segue = eu({0, -15}), .camada = CamadaDeFx::FRENTE});
    fx("UIVO_ONDA", P(), {.ms = 75, .camada = CamadaDeFx::CHAO, .raio = raio});
    const bool fere = u.sk["damageType"].vista() != "nenhum" && raw(u) > 0;
    for (const Alvo& m : vivos(P(), raio)) {
        if (fere) bater(u, m);
        if (!m || m->caido()) continue;
        jogo.buffs->aplicar(m, Estado::Medo, medo);
        jogo.buffs->aplicar(m, Estado::Fraqueza, u.ou("fraqMs", 6000), u.ou("fraqN", 3));
        if (const auto t = u.talento("bxSilencia"))
            jogo.buffs->aplicar(m, Estado::Silenciamento, t.ou("ms", 2000));
        if (const auto t = u.talento("bxTerror"))
            jogo.buffs->aplicar(m, Estado::Vulnerabilidade, t.ou("ms", 6000), t.ou("n", 3));
    }
    if (const auto t = u.talento("bxFuga")) {
        jogo.buffs->talent_buff("pressa", t.ou("ms", 2000), 2);
        jogo.furtividade->sumir(t.ou("ms", 2000));
        jogo.buffs->icone(P() - Vec2(0, 46), "invisibilidade", {}, "Invisibilidade");
    }
    co_return;
}
