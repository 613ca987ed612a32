// Arrows, the storm that quickens them, and the falcons that take marked prey.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/jogo/classes/arqueiro/arqueiro.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/som/som.h"
#include "comum/frase.h"
#include "comum/medidas.h"

Tarefa<void> Arqueiro::flecha(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    golpear(m->pos);
    // Damage and distance are taken at the draw, so what moves during the flight changes neither
    // the blow nor the long-shot bonus.
    const double v = raw(u), longe = m->pos.distancia(P()) / METRO;
    bool segunda = false;
    if (const auto t = u.talento("tiroDuplo")) {
        // Reads what is left of the cooldown, so the cooldown must already be running when this
        // starts.
        const double agora = JS::agora(), recarga = jogo.habilidades->falta(u.sk);
        segunda = duplo_ate_ > agora;
        // The first shot clears the cooldown and opens a window as long as it was; a second shot
        // in that window closes it and pays more. With 4000 ms and mais at 0.5, the first leaves
        // the skill ready and the second costs 6000. After the window, the next shot counts as a
        // first again.
        duplo_ate_ = segunda ? 0 : agora + recarga;
        jogo.habilidades->por_recarga(u.sk, segunda ? recarga * (1 + t["mais"]) : 0);
    }
    // The second arrow only names the next kind; it does not send the spirit again.
    if (segunda)
        proximo_ = "lobo";
    else
        chamar(u, "lobo");
    // Attack speed shortens the draw, 300 ms at 1.5 becoming 200, but a factor below 1 does not
    // lengthen it.
    co_await espera_ms(u["puxaMs"] / std::max(1.0, jogo.combate->vel_mult()));
    som().efeito("attack_bow");
    Voo voo{.de = mao(), .m = m};
    voo.vel = u["velM"] * 1.6 * METRO, voo.quadros = Fx::nomes(u.sk["fxVooFrames"]), voo.some = true;
    // The lambda keeps its own clock between frames, so the trail follows rastroMs and not the
    // frame rate. Starting at 0 lets the first puff out at once.
    voo.cada = [this, u, antes = 0.0](Vec2 onde) mutable {
        if (JS::agora() - antes < u["rastroMs"]) return;
        antes = JS::agora();
        fx_de(u, "fxRastroFrames", onde, {.ms = 60});
    };
    const Chegada c = co_await voar(voo);
    // The prey can vanish while the arrow flies; then there is neither damage nor talent.
    if (!c || !m) co_return;
    fx_de(u, "effectFrames", m->meio(), {.ms = 50});
    jogo.combate->hit_mob(m, v, {.cor = "#d9b4ff"});
    if (const auto t = u.talento("atirador"); t && longe > t["longeM"] && m && !m->caido())
        jogo.combate->hit_mob(m, v * t["extra"], {.cor = "#ffd24a"});
    if (const auto t = u.talento("sangramentoAlvo"); t && m && !m->caido())
        jogo.buffs->sangrar(m, 1, t["ms"]);
    // Centred on where the arrow arrived and not on the monster, which the hits above may have
    // done away with.
    if (const auto t = u.talento("tiroConectado"))
        for (const Alvo& outro : vivos(c.onde, t["raioM"] * METRO))
            jogo.buffs->aplicar(outro, Estado::Desaceleracao, t["ms"]);
}

// --- a fan of arrows ---

Tarefa<void> Arqueiro::leque(Uso u) {
    if (!u.mira) co_return;
    // A copy of the aim, so that its origin, reach and cone can be filled in. A reach or cone of
    // zero or less falls back to the general values, and the cone turns from degrees into radians.
    Mira m = *u.mira;
    m.onde = P();
    if (m.longe <= 0) m.longe = u.geral("rangeTiles", 9) * METRO;
    if (m.cone <= 0) m.cone = u.geral("coneGraus", 18) * PI / 180;
    const Vec2 rumo = Vec2::do_angulo(m.ang);
    golpear(P() + rumo * METRO);
    auto quem = na_mira(m);
    // Nearest first, so that the cut to alvos below drops the farthest.
    std::ranges::stable_sort(quem, {}, [&](const Alvo& a) { return a->pos.distancia(m.onde); });
    if (const auto max = static_cast<size_t>(u["alvos"]); quem.size() > max) quem.resize(max);
    if (const auto t = u.talento("buffAoUsarTM")) jogo.buffs->talent_buff(t.valor()["buff"].vista(), t["ms"]);
    chamar(u, "aranha");

    const double puxa = u["puxaMs"], vel = u["velM"] * METRO;
    const int n = static_cast<int>(u["flechas"]);
    const Vec2 de = mao();
    for (int i = 0; i < n; ++i) {
        // Spreads the arrows evenly about the aim: 5 arrows at 6 degrees leave at -12, -6, 0, 6
        // and 12; 4 leave at -9, -3, 3 and 9.
        const double ang = m.ang + (i - (n - 1) / 2.0) * u["abreGraus"] * PI / 180;
        const Vec2 para = Vec2::do_angulo(ang);
        // These arrows are just drawn and hit nothing. The damage comes from the list above, so a
        // monster may be hit where no arrow seems to pass.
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
    // Each target is struck when an arrow would reach it: at 300 px and 600 px per second, 500 ms
    // after the draw. The blows run by themselves, so one does not hold up the next.
    for (const Alvo& a : quem) iniciar(leque_acerta(u, a, puxa + a->pos.distancia(m.onde) / vel * 1000));
    co_await espera_ms(puxa);
    som().efeito("attack_bow");
}

Tarefa<void> Arqueiro::leque_acerta(Uso u, Alvo m, double espera) {
    co_await espera_ms(espera);
    // Tested after the wait, and again after the blow, since either can leave no monster to act
    // on.
    if (!m) co_return;
    fx_de(u, "effectFrames", m->meio(), {.ms = 50});
    bater(u, m);
    if (!m || m->caido()) co_return;
    if (const auto t = u.talento("sangramentoAlvo")) jogo.buffs->sangrar(m, 1, t["ms"]);
    if (const auto t = u.talento("cascoExplosivo")) {
        // The shove takes 300 ms, so the slowing is that much longer and leaves the full lentoMs
        // afterwards.
        m->estados.por(Estado::Desaceleracao, 300 + t["lentoMs"]);
        empurrar(m, m->pos - P(), t["empurraM"] * METRO, 300);
    }
}

// --- the storm: faster and farther for a while ---

Tarefa<void> Arqueiro::tempestade(Uso u) {
    const bool pronto = co_await conjurar(u);
    if (!pronto) co_return;
    const double ms = u["durMs"], ate = JS::agora() + ms;
    golpear(P() + frente() * METRO);
    jogo.buffs->talent_buff("ultravelocidade", ms);
    // Replaces the whole record, so a new storm does not inherit the reach, damage or talents of
    // the last.
    tempestade_ = {.ate = ate,
                   .alcance = u["alcanceMais"],
                   .dano = 1 + u.soma("danoEnquantoAtiva", "mult"),
                   .sangra = u.talento("autoSangramento"),
                   .lento = u.talento("autoDesaceleracao")};
    // Compares the end time as well as the clock, so the drawing of an older storm goes when a new
    // one is cast.
    fx_de(
        u, "effectFrames", P(),
        {.enquanto = [this, ate] { return tempestade_.ate == ate && JS::agora() < ate && !jogo.vida->morto; },
         .segue = eu({0, 5}),
         .alfa = 0.7});
    if (const auto t = u.talento("pressaAoAtivar")) jogo.buffs->talent_buff("pressa", t["ms"]);
    chamar(u, "aranha");
    const auto capa = u.talento("capaEncantada");
    if (!capa) co_return;
    co_await espera_ms(ms);
    // The reward is for a storm that ran its course. After a recast the older coroutine stops
    // here, so two overlapping storms pay once, at the end of the later one.
    if (tempestade_.ate != ate || jogo.vida->morto) co_return;
    // With 1000 life, a barreiraFrac of 0.05 and a barreiraN of 3, the shield is 150.
    jogo.barreira->dar(st("maxHp") * capa["barreiraFrac"] * capa["barreiraN"]);
    jogo.buffs->talent_buff("regeneracao", capa["ms"]);
}

// --- marks and falcons ---

void Arqueiro::apos_golpe(const Alvo& m) {
    const Uso u = m ? jogo.habilidades->de("cacaFalcao", "falcao") : Uso();
    if (!u) return;
    // Asked before the new mark goes on below, so the talents roll only against prey that was
    // already marked when the blow fell.
    if (m->estados[Estado::Saque]) {
        if (const auto t = u.talento("lancaAfiada"); t && sorteio() < t["chance"])
            jogo.buffs->aplicar(m, Estado::Fraqueza, t["ms"]);
        if (const auto t = u.talento("tremorCacador"); t && sorteio() < t["chance"])
            jogo.buffs->aplicar(m, Estado::Vulnerabilidade, t["ms"]);
    }
    // One more mark up to saqueMax, with the talent's time on top of the usual one.
    m->estados.por(Estado::Saque, u["saqueMs"] + u.talento("cacadaContinua")["ms"], 1, u["saqueMax"]);
}

// Uses the same reach as falcoes, so that a use let through here finds its prey there.
bool Arqueiro::marcada_por_perto(const Uso& u) const {
    const auto quem = vivos(P(), u["alcanceM"] * METRO);
    return std::ranges::any_of(quem, [](const Alvo& m) { return m->estados[Estado::Saque] > 0; });
}

// Answers true when the press was dealt with here, by a refusal and its message. When he is dead
// or the skill is cooling down it answers false and says nothing.
bool Arqueiro::antes_de_usar(const Valor& sk) {
    if (jogo.vida->morto || jogo.habilidades->falta(sk) > 0) return false;
    // A spirit that is already leaving counts as none. The refusal is dropped when
    // jogo.pvp->acerta says yes to this use.
    if (sk["combatProfile"].vista() == "furiaEspirito" && (!espirito_ || espirito_->indo) &&
        !jogo.pvp->acerta(jogo.habilidades->uso(sk))) {
        jogo.negar(frase("%s: chame o espírito primeiro.", sk["name"]));
        return true;
    }
    if (sk["combatProfile"].vista() != "cacaFalcao") return false;
    const Uso u = jogo.habilidades->de("cacaFalcao", "falcao");
    if (!u || marcada_por_perto(u)) return false;
    jogo.negar(
        frase("%s: nenhum inimigo com Saque por perto (até %s m). Acerte o monstro com "
              "o ataque automático primeiro.",
              sk["name"], u["alcanceM"]));
    texto(P() - Vec2(0, 58), "Sem Saque", "#ffcf7a");
    return true;
}

Tarefa<void> Arqueiro::falcoes(Uso u) {
    golpear(P() + frente() * METRO);
    fx_de(u, "effectFrames", P(), {.ms = 80, .segue = eu({0, 5})});
    // Gathered before any mark is taken off, because the heal needs the full count first.
    std::vector<Alvo> presas;
    for (const Alvo& m : vivos(P(), u["alcanceM"] * METRO))
        if (m->estados[Estado::Saque]) presas.push_back(m);
    // Grows with the prey up to a cap: at 1000 life, porAlvo 0.02 and max 0.1, three prey heal 60
    // and six heal 100.
    if (const auto t = u.talento("furtoAlma"); t && !presas.empty())
        jogo.vida->curar(
            JS::round(st("maxHp") * std::min(t["max"], t["porAlvo"] * static_cast<double>(presas.size()))));
    const auto cheiro = u.talento("cheiroSangue");
    double espera = 260;
    for (const Alvo& m : presas) {
        if (cheiro) jogo.buffs->sangrar(m, cheiro["acumulos"], cheiro["ms"]);
        // Read before the marks are taken, since the count becomes the falcon's damage factor:
        // three marks make a blow of three. They are spent at the send-off, even if the falcon
        // then finds nobody.
        const double n = m->estados[Estado::Saque];
        m->estados.tirar(Estado::Saque);
        iniciar(um_falcao(u, m, n, espera));
        // Falcons leave one after another: with intervaloMs at 120, at 260, 380 and 500 ms.
        espera += u["intervaloMs"];
    }
    chamar(u, "javali");
    co_return;
}

Tarefa<void> Arqueiro::um_falcao(Uso u, Alvo m, double vezes, double espera) {
    co_await espera_ms(espera);
    if (!m) co_return;
    // Starts above where he stands when its turn comes, not where he used the skill.
    Voo v{.de = P() - Vec2(0, 90), .m = m};
    v.vel = u["velM"] * METRO, v.quadros = Fx::nomes(u.sk["fxFalcaoFrames"]), v.some = true;
    const Chegada c = co_await voar(v);
    if (!c || !m) co_return;
    fx_de(u, "fxAcertoFrames", m->meio(), {.ms = 50});
    bater(u, m, vezes, {.cor = "#ffcf7a", .falcao = true});
}
