// Arrows, the storm that quickens them, and the falcons that take marked prey.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/jogo/classes/arqueiro/arqueiro.h"
#include "cliente/som/som.h"
#include "comum/frase.h"

Tarefa<void> Arqueiro::flecha(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    golpear(m->pos);
    const double v = raw(u), longe = m->pos.distancia(P()) / M;
    bool segunda = false;
    if (const auto t = u.talento("tiroDuplo")) {
        const double agora = JS::agora(), recarga = jogo.habilidades->falta(u.sk);
        segunda = duplo_ate_ > agora;
        duplo_ate_ = segunda ? 0 : agora + recarga;
        jogo.habilidades->por_recarga(u.sk, segunda ? recarga * (1 + t.nz("mais", 0.9)) : 0);
    }
    if (segunda)
        proximo_ = "lobo";
    else
        chamar(u, "lobo", "loboMs");
    co_await espera_ms(u.ou("puxaMs", 280) / std::max(1.0, jogo.combate->vel_mult()));
    som().efeito("attack_bow");
    Voo voo{.de = mao(), .m = m};
    voo.vel = u.ou("velM", 12) * 1.6 * M, voo.quadros = Fx::nomes(u.sk["fxVooFrames"]), voo.some = true;
    voo.cada = [this, u, antes = 0.0](Vec2 onde) mutable {
        if (JS::agora() - antes < u.ou("rastroMs", 30)) return;
        antes = JS::agora();
        fx_de(u, "fxRastroFrames", onde, {.ms = 60});
    };
    const Chegada c = co_await voar(voo);
    if (!c || !m) co_return;
    fx_de(u, "effectFrames", m->meio(), {.ms = 50});
    jogo.combate->hit_mob(m, v, {.cor = "#d9b4ff"});
    if (const auto t = u.talento("atirador"); t && longe > t.ou("longeM", 7) && m && !m->caido())
        jogo.combate->hit_mob(m, v * t.nz("extra", 0.5), {.cor = "#ffd24a"});
    if (const auto t = u.talento("sangramentoAlvo"); t && m && !m->caido())
        jogo.buffs->sangrar(m, 1, t.ou("ms", 6000));
    if (const auto t = u.talento("tiroConectado"))
        for (const Alvo& outro : vivos(c.onde, t.ou("raioM", 5) * M))
            jogo.buffs->aplicar(outro, Estado::Desaceleracao, t.ou("ms", 3000));
}

// --- a fan of arrows ---

Tarefa<void> Arqueiro::leque(Uso u) {
    if (!u.mira) co_return;
    Mira m = *u.mira;
    m.onde = P();
    if (m.longe <= 0) m.longe = u.geral("rangeTiles", 9) * M;
    if (m.cone <= 0) m.cone = u.geral("coneGraus", 18) * PI / 180;
    const Vec2 rumo = Vec2::do_angulo(m.ang);
    golpear(P() + rumo * M);
    auto quem = na_mira(m);
    std::ranges::stable_sort(quem, {}, [&](const Alvo& a) { return a->pos.distancia(m.onde); });
    if (const auto max = static_cast<size_t>(u.ou("alvos", 5)); quem.size() > max) quem.resize(max);
    if (const auto t = u.talento("buffAoUsarTM"))
        jogo.buffs->talent_buff(t.valor()["buff"].vista(), t.ou("ms", 6000));
    chamar(u, "aranha", "aranhaMs");

    const double puxa = u.ou("puxaMs", 280), vel = u.ou("velM", 20) * M;
    const int n = static_cast<int>(u.ou("flechas", 7));
    const Vec2 de = mao();
    for (int i = 0; i < n; ++i) {
        const double ang = m.ang + (i - (n - 1) / 2.0) * u.ou("abreGraus", 5) * PI / 180;
        const Vec2 para = Vec2::do_angulo(ang);
        fx_de(u, "fxVooFrames", de,
              {.ms = 60,
               .dur = m.longe / vel * 1000,
               .volta_em = 0,
               .atraso = puxa,
               .some = 100,
               .escala = 0.6,
               .ang = ang,
               .ancora = Vec2(26.0 / 112, 0.5),
               .cada = [=](Visual& s, double t) { s.posicao = de + para * (vel * t / 1000); }});
    }
    for (const Alvo& a : quem) iniciar(leque_acerta(u, a, puxa + a->pos.distancia(m.onde) / vel * 1000));
    co_await espera_ms(puxa);
    som().efeito("attack_bow");
}

Tarefa<void> Arqueiro::leque_acerta(Uso u, Alvo m, double espera) {
    co_await espera_ms(espera);
    if (!m) co_return;
    fx_de(u, "effectFrames", m->meio(), {.ms = 50});
    bater(u, m);
    if (!m || m->caido()) co_return;
    if (const auto t = u.talento("sangramentoAlvo")) jogo.buffs->sangrar(m, 1, t.ou("ms", 6000));
    if (const auto t = u.talento("cascoExplosivo")) {
        m->estados.por(Estado::Desaceleracao, 300 + t.ou("lentoMs", 1000));
        empurrar(m, m->pos - P(), t.ou("empurraM", 4) * M, 300);
    }
}

// --- the storm: faster and farther for a while ---

Tarefa<void> Arqueiro::tempestade(Uso u) {
    const bool pronto = co_await conjurar(u, 1000);
    if (!pronto) co_return;
    const double ms = u.ou("durMs", 8000), ate = JS::agora() + ms;
    golpear(P() + frente() * M);
    jogo.buffs->talent_buff("ultravelocidade", ms);
    tempestade_ = {.ate = ate,
                   .alcance = u.nz("alcanceMais", 0.5),
                   .dano = 1 + u.soma("danoEnquantoAtiva", "mult"),
                   .sangra = u.talento("autoSangramento"),
                   .lento = u.talento("autoDesaceleracao")};
    fx_de(
        u, "effectFrames", P(),
        {.enquanto = [this, ate] { return tempestade_.ate == ate && JS::agora() < ate && !jogo.vida->morto; },
         .segue = eu({0, 5}),
         .alfa = 0.7});
    if (const auto t = u.talento("pressaAoAtivar")) jogo.buffs->talent_buff("pressa", t.ou("ms", 7000));
    chamar(u, "aranha", "aranhaMs");
    const auto capa = u.talento("capaEncantada");
    if (!capa) co_return;
    co_await espera_ms(ms);
    if (tempestade_.ate != ate || jogo.vida->morto) co_return;
    jogo.barreira->dar(st("maxHp") * capa.nz("barreiraFrac", 0.05) * capa.ou("barreiraN", 2));
    jogo.buffs->talent_buff("regeneracao", capa.ou("ms", 6000));
}

// --- marks and falcons ---

void Arqueiro::apos_golpe(const Alvo& m) {
    const Uso u = m ? jogo.habilidades->de("cacaFalcao", "falcao") : Uso();
    if (!u) return;
    if (m->estados[Estado::Saque]) {
        if (const auto t = u.talento("lancaAfiada"); t && sorteio() < t.nz("chance", 0.5))
            jogo.buffs->aplicar(m, Estado::Fraqueza, t.ou("ms", 4000));
        if (const auto t = u.talento("tremorCacador"); t && sorteio() < t.nz("chance", 0.5))
            jogo.buffs->aplicar(m, Estado::Vulnerabilidade, t.ou("ms", 4000));
    }
    m->estados.por(Estado::Saque, u.ou("saqueMs", 6000) + u.talento("cacadaContinua").ou("ms", 0), 1,
                   u.ou("saqueMax", 5));
}

bool Arqueiro::marcada_por_perto(const Uso& u) const {
    const auto quem = vivos(P(), u.ou("alcanceM", 14) * M);
    return std::ranges::any_of(quem, [](const Alvo& m) { return m->estados[Estado::Saque] > 0; });
}

bool Arqueiro::antes_de_usar(const Valor& sk) {
    if (sk["combatProfile"].vista() != "cacaFalcao" || jogo.vida->morto || jogo.habilidades->falta(sk) > 0)
        return false;
    const Uso u = jogo.habilidades->de("cacaFalcao", "falcao");
    if (!u || marcada_por_perto(u)) return false;
    jogo.negar(
        frase("%s: nenhum inimigo com Saque por perto (até %s m). Acerte o monstro com "
              "o ataque automático primeiro.",
              sk["name"], u.ou("alcanceM", 14)));
    texto(P() - Vec2(0, 58), "Sem Saque", "#ffcf7a");
    return true;
}

Tarefa<void> Arqueiro::falcoes(Uso u) {
    golpear(P() + frente() * M);
    fx_de(u, "effectFrames", P(), {.ms = 80, .segue = eu({0, 5})});
    std::vector<Alvo> presas;
    for (const Alvo& m : vivos(P(), u.ou("alcanceM", 14) * M))
        if (m->estados[Estado::Saque]) presas.push_back(m);
    if (const auto t = u.talento("furtoAlma"); t && !presas.empty())
        jogo.vida->curar(
            JS::round(st("maxHp") * std::min(t.nz("max", 0.35),
                                             t.nz("porAlvo", 0.07) * static_cast<double>(presas.size()))));
    const auto cheiro = u.talento("cheiroSangue");
    double espera = 260;
    for (const Alvo& m : presas) {
        if (cheiro) jogo.buffs->sangrar(m, cheiro.ou("acumulos", 3), cheiro.ou("ms", 6000));
        const double n = m->estados[Estado::Saque];
        m->estados.tirar(Estado::Saque);
        iniciar(um_falcao(u, m, n, espera));
        espera += u.ou("intervaloMs", 70);
    }
    chamar(u, "javali", "javaliMs");
    co_return;
}

Tarefa<void> Arqueiro::um_falcao(Uso u, Alvo m, double vezes, double espera) {
    co_await espera_ms(espera);
    if (!m) co_return;
    Voo v{.de = P() - Vec2(0, 90), .m = m};
    v.vel = u.ou("velM", 16) * M, v.quadros = Fx::nomes(u.sk["fxFalcaoFrames"]), v.some = true;
    const Chegada c = co_await voar(v);
    if (!c || !m) co_return;
    fx_de(u, "fxAcertoFrames", m->meio(), {.ms = 50});
    bater(u, m, vezes, {.cor = "#ffcf7a", .falcao = true});
}
