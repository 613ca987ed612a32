// What leaves the crossbow: the basic shot, heavy, explosive, blunt and piercing bolts, and a volley.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/sobrevivente/sobrevivente.h"
#include "cliente/jogo/combate/tiro.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"

// --- how he shoots ---

// Mult 0: it was cut off.
Tarefa<Sobrevivente::Tiro> Sobrevivente::atirar(Alvo m, std::string parte, double vel) {
    revelar();
    golpear(m->pos);
    som().efeito("attack_bow");
    // The multiplier is taken before the wait and kept for the whole flight, so nothing that
    // happens to the ambush in those 150 ms changes this bolt.
    const double mult = usar_tocaia();
    co_await espera_ms(150);
    // An empty Tiro has mult 0 and so counts as false; the callers stop on it before any blow is
    // dealt.
    if (!m || m->caido() || jogo.vida->morto) co_return Tiro{};
    const Vec2 boca = mao();
    fx("DISPARO", boca, {.ms = 50, .camada = CamadaDeFx::FRENTE, .ang = (m->meio() - boca).angulo()});
    const Voo v{.de = boca, .m = m, .vel = vel, .parte = parte, .cor = mult > 1 ? Cor("#fff0b0") : BRANCO};
    // How the flight ended is not tested: once the bolt has left, a Tiro with its landing point
    // goes back. The explosive bolt needs that, since it bursts there even when its target is
    // gone.
    const Chegada c = co_await voar(v);
    if (mult > 1) {
        fx("TOCAIA_GOLPE", c.onde, {.ms = 55, .camada = CamadaDeFx::FRENTE});
        texto(c.onde - Vec2(0, 30), "Tocaia!", "#ffe08a");
    }
    co_return Tiro{c.onde, c.ang, mult};
}

// False leaves the attack to whoever asked. True comes back as soon as the bolt is started,
// because virote runs on as its own task and deals the damage later.
bool Sobrevivente::ataque_longe(const Valor& ataque, const Alvo& m, double dano) {
    if (ataque["tipo"].vista() != "svVirote" || !ativo()) return false;
    iniciar(virote(m, dano, false));
    return true;
}

// With segundo set this is the follow-up of svDuplo: no ambush, no swing, a shorter draw, and no
// roll for yet another, so the chain ends at two bolts.
Tarefa<void> Sobrevivente::virote(Alvo m, double dano, bool segundo) {
    const Valor ap = jogo.combate->AP();
    revelar();
    const double mult = segundo ? 1 : usar_tocaia();
    if (!segundo) golpear(m->pos);
    som().efeito("attack_bow");
    co_await espera_ms(segundo ? 90 : ap["puxaMs"].real(160));
    if (!m || m->caido() || jogo.vida->morto) co_return;
    const Vec2 boca = mao();
    fx("DISPARO", boca,
       {.ms = 40, .camada = CamadaDeFx::FRENTE, .escala = 0.75, .ang = (m->meio() - boca).angulo()});
    Voo v{.de = boca,
          .m = m,
          .vel = JS::ou(ap["velM"], 20.0) * METRO,
          .parte = mult > 1 ? "VIROTE_OURO" : "VIROTE",
          .some = true};
    ::Tiro::vestir(v, ap);
    const Chegada c = co_await voar(v);
    // Blindness is asked only on arrival. A miss leaves before the damage, and so before the roll
    // for a second bolt.
    if (!c || !m || m->caido() || jogo.buffs->cego_erra(m->cabeca())) co_return;
    // The leading :: is needed, as plain Tiro means the struct nested in this class. With an
    // ambush the test stops at its left half, so the attack's own burst is not tried and the
    // golden impact is shown instead.
    if (mult > 1 || !::Tiro::estourar(jogo, ap, c.onde))
        fx(mult > 1 ? "TOCAIA_GOLPE" : "IMPACTO", c.onde, {.ms = 50, .camada = CamadaDeFx::FRENTE});
    if (mult > 1) texto(c.onde - Vec2(0, 30), "Tocaia!", "#ffe08a");
    // Read before the hit, so a slow that this very bolt might bring does not count for svOlho.
    const bool lento = m->estados.preso() || m->estados[Estado::Desaceleracao] > 0;
    const auto olho = passiva("svOlho");
    // With dano 100, an ambush of 1.5 and svOlho at 0.2, a slowed or held target is dealt 180, any
    // other 150.
    const double feito = jogo.combate->hit_mob(m, dano * mult * (olho && lento ? 1 + olho["dano"] : 1));
    const auto p = passiva("svDuplo");
    // The target is looked at again because the hit may have felled it. The second bolt gets the
    // plain dano, without the ambush.
    if (feito > 0 && !segundo && p && m && !m->caido() && sorteio() < p["chance"])
        iniciar(virote(m, dano, true));
}

// --- heavy ---

Tarefa<void> Sobrevivente::pesado(Uso u) { co_await pesado_com(u, 1); }

Tarefa<void> Sobrevivente::pesado_com(Uso u, double fator) {
    const Alvo m = alvo();
    if (!m || m->caido()) co_return;
    const Tiro t = co_await atirar(m, "PESADO", u["velM"] * METRO);
    if (!t) co_return;
    fx("IMPACTO_FORTE", t.onde, {.ms = 50, .camada = CamadaDeFx::FRENTE});
    // The blow comes first, and the push only follows if it hurt and the target still stands. The
    // direction is that of the bolt's flight, not the line from his feet.
    if (bater(u, m, t.mult * fator) <= 0 || !m || m->caido()) co_return;
    empurrar(m, Vec2::do_angulo(t.ang), (u["empurraM"] + u.soma("svEmpurraMais", "m")) * METRO);
}

// --- explosive ---

Tarefa<void> Sobrevivente::explosivo(Uso u) {
    const Alvo m = alvo();
    if (!m || m->caido()) co_return;
    const Tiro t = co_await atirar(m, "EXPLOSIVO", u["velM"] * METRO);
    if (!t) co_return;
    // The place is fixed here once for both explosions. Without a target it is the bolt's landing
    // point, lowered by 16.
    const Vec2 onde = m ? m->pos : t.onde + Vec2(0, 16);
    estourar(u, m, onde, t.mult, true);
    const auto outra = u.talento("svDuplaExplosao");
    if (!outra) co_return;
    co_await espera_ms(outra["ms"]);
    // Only its own fator counts here: the ambush in t.mult went into the first explosion alone.
    estourar(u, m, onde, outra["fator"], false);
}

void Sobrevivente::estourar(const Uso& u, const Alvo& certo, Vec2 onde, double fator, bool forte) {
    const double raio = u.raio();
    explosao(onde, raio, forte);
    for (const Alvo& m : vivos(onde, raio)) {
        // Whoever is not the bolt's own target is marked as splash. Burning and push are kept for
        // those the blast hurt and did not fell.
        if (bater(u, m, fator, {.cor = "#ffb070", .respinga = m != certo}) <= 0 || !m || m->caido()) continue;
        jogo.buffs->dot_mob(m, Estado::Queimadura, u["queimaN"] + u.soma("svQueimaMais", "n"), u["queimaMs"]);
        // Within one unit of the centre there is no usable direction away from it, so nobody there
        // is pushed.
        if (const auto t = u.talento("svEmpurraArea"); t && m->pos.distancia(onde) > 1)
            empurrar(m, (m->pos - onde).normal(), t["m"] * METRO);
    }
}

// --- blunt ---

Tarefa<void> Sobrevivente::rombudo(Uso u) {
    const Alvo m = alvo();
    if (!m || m->caido()) co_return;
    const Tiro t = co_await atirar(m, "ROMBUDO", u["velM"] * METRO);
    if (!t) co_return;
    bater_rombudo(u, m, t.mult);
    const auto r = u.talento("svRicochete");
    if (!r) co_return;
    auto outros = perto(m->pos, r["raioM"] * METRO, m);
    // The min matters: resize to more than there are would fill the list with empty targets. Five
    // nearby and alvos 2 leave two; one nearby stays one.
    outros.resize(std::min(outros.size(), static_cast<size_t>(r["alvos"])));
    for (const Alvo& outro : outros) iniciar(ricochete(u, t.onde, outro));
}

// A rebound flies at 0.8 of the speed and hits with the talent's fator instead of the ambush. It
// ends in bater_rombudo, not rombudo, so it stuns but does not bounce again.
Tarefa<void> Sobrevivente::ricochete(Uso u, Vec2 de, Alvo m) {
    const Voo v{.de = de, .m = m, .vel = 0.8 * u["velM"] * METRO, .parte = "ROMBUDO", .some = true};
    const Chegada c = co_await voar(v);
    if (c) bater_rombudo(u, m, u.talento("svRicochete")["fator"]);
}

void Sobrevivente::bater_rombudo(const Uso& u, const Alvo& m, double fator) {
    // Guards the rebounds, whose target may have fallen to something else while they were in the
    // air.
    if (!m || m->caido()) return;
    fx("IMPACTO_FORTE", m->meio(), {.ms = 50, .camada = CamadaDeFx::FRENTE});
    fx("CHOQUE", m->meio(), {.ms = 45, .camada = CamadaDeFx::FRENTE});
    tremer(70, 0.003);
    if (bater(u, m, fator, {.cor = "#ffe08a"}) <= 0 || !m || m->caido()) return;
    jogo.habilidades->atordoar(m, u["atordoaMs"] + u.soma("svAtordoaMais", "ms"));
}

// --- piercing ---

Tarefa<void> Sobrevivente::perfurante(Uso u) {
    const Alvo m = alvo();
    if (!m || m->caido()) co_return;
    revelar();
    golpear(m->pos);
    const double carga = u["carregaMs"];
    // His feet are held 80 ms longer than the charge, so he has not walked off when the bolt
    // leaves.
    jogo.jogador->passos.segurar_por(carga + 80);
    fx("PERF_CARGA", mao(),
       {.ms = carga / 6,
        .segue = [this]() -> std::optional<Vec2> { return mao(); },
        .camada = CamadaDeFx::FRENTE});
    co_await espera_ms(carga);
    // Only his own death stops the shot. If the target falls during the charge, the bolt goes
    // straight ahead instead; the ambush is taken only now, not when the charge begins.
    if (jogo.vida->morto) co_return;
    const double mult = usar_tocaia(), longe = u["comprimentoM"] * METRO;
    const Vec2 boca = mao(), rumo = m && !m->caido() ? (m->meio() - boca).normal() : frente();
    const Vec2 do_chao = P();
    som().efeito("attack_bow");
    tremer(90, 0.003);
    fx("DISPARO", boca, {.ms = 50, .camada = CamadaDeFx::FRENTE, .ang = rumo.angulo()});
    std::vector<Alvo> furados;
    const bool firme = static_cast<bool>(u.talento("svSemQueda"));
    Voo v{.de = boca, .para = boca + rumo * longe, .vel = u["velM"] * METRO, .parte = "PERFURANTE"};
    if (mult > 1) v.cor = Cor("#fff0b0");
    // Called with the bolt's place as it flies. It holds furados, mult and other locals by
    // reference, so the flight has to be awaited in this function; started as a separate task it
    // could outlive them.
    v.cada = [&, boca, rumo, do_chao](Vec2 onde) {
        const double feito = (onde - boca).comprimento();
        for (const Alvo& dele : vivos(do_chao, longe + METRO)) {
            if (std::ranges::find(furados, dele) != furados.end()) continue;
            const Vec2 d = dele->meio() - boca;
            // Distance along the path and sideways from it, which needs rumo to be of length 1.
            // For rumo (1, 0) and d (120, 10) they are 120 and 10: hit once the bolt has flown
            // 120, if half its width plus 12 reaches 10.
            const double ao_longo = d.escalar(rumo), ao_lado = std::abs(d.x * rumo.y - d.y * rumo.x);
            if (ao_longo < 0 || ao_longo > feito || ao_lado > u["larguraM"] * METRO / 2 + 12) continue;
            // Counted before this one joins furados, so the first takes the full blow. At
            // quedaPorAlvo 0.2 the shares are 1, 0.8, 0.6, 0.4 and then 0.3, the floor set below.
            const double queda = firme ? 0 : u["quedaPorAlvo"] * static_cast<double>(furados.size());
            furados.push_back(dele);
            fx("IMPACTO", dele->meio(), {.ms = 45, .camada = CamadaDeFx::FRENTE});
            bater(u, dele, mult * std::max(0.3, 1 - queda));
        }
    };
    co_await voar(v);
    const auto prego = u.talento("svPregar");
    // The last one pierced is the one pinned, and only after the flight is over.
    if (prego && !furados.empty()) prender(furados.back(), prego["ms"]);
}

// --- volley ---

Tarefa<void> Sobrevivente::saraivada(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    const double raio = u.raio(), cada = u["intervaloMs"], queda = u["quedaMs"];
    const int ondas = static_cast<int>(u["ondas"] + u.soma("svOndasMais", "n"));
    revelar();
    golpear(onde);
    som().efeito("attack_bow");
    jogo.jogador->passos.segurar_por(300);
    // Taken once, so a single ambush strengthens all the waves.
    const double mult = usar_tocaia();
    fx("DISPARO", mao() - Vec2(0, 6), {.ms = 50, .camada = CamadaDeFx::FRENTE, .ang = -PI / 2});
    // The mark on the ground lasts for the wind-up, all waves and the last fall: 5 waves of 300 ms
    // with a fall of 250 make 2030 ms.
    fx("SARAIVADA_AREA", onde,
       {.ms = 90,
        .dur = 280 + ondas * cada + queda,
        .volta_em = 2,
        .some = 400,
        .camada = CamadaDeFx::CHAO,
        .raio = raio});
    co_await espera_ms(280);
    const auto fim = u.talento("svFinal");
    for (int i = 0; i < ondas; ++i) {
        // The bolts are shown first and the wave strikes one interval later. Targets are looked up
        // anew at each strike, so walking out of the circle avoids the rest and walking in does
        // not.
        cair_virotes(u, onde, raio, i, queda);
        co_await espera_ms(cada);
        const bool ultima = i + 1 == ondas;
        tremer(ultima ? 160 : 50, ultima ? 0.005 : 0.0015);
        for (const Alvo& m : vivos(onde, raio)) {
            // The talent's fator and its stun belong to the last wave alone; the earlier ones use
            // 1.
            if (bater(u, m, mult * (ultima && fim ? fim["fator"] : 1)) <= 0 || !m || m->caido()) continue;
            if (ultima && fim) jogo.habilidades->atordoar(m, fim["atordoaMs"]);
        }
        if (ultima) poeira(onde, raio);
    }
}

// Pictures only; saraivada deals the damage, by circle and not by where these land.
void Sobrevivente::cair_virotes(const Uso& u, Vec2 onde, double raio, int onda, double queda) {
    const Vec2 rumo = Vec2(0.45, 1).normal();
    for (int j = 0; j < u["virotes"]; ++j) {
        // The root spreads evenly distributed values over the disc instead of crowding its middle.
        // The arguments mix wave and bolt, so that the waves do not fall in one pattern.
        const double ang = 2 * PI * acaso(13.1 * onda + 7.7 * j), r = std::sqrt(acaso(3.3 * onda + 11.9 * j));
        const Vec2 aqui = onde + Vec2(std::cos(ang), std::sin(ang) * 0.45) * (raio * 0.95 * r);
        const double atraso = 100 * acaso(onda + 2.1 * j);
        fx("VIROTE", aqui,
           {.ms = 60,
            .dur = queda,
            .volta_em = 0,
            .atraso = atraso,
            .camada = CamadaDeFx::FRENTE,
            .ang = rumo.angulo(),
            .cada = [aqui, rumo, queda](Visual& v, double t) {
                // Starts 150 units back along the slant and ends exactly on the spot: halfway
                // through the fall 75 are left.
                v.posicao = aqui - rumo * (150 * (1 - t / queda));
            }});
        if (j % 2 == 0) continue;  // some break
        fx("SARAIVADA_CRAVADO", aqui,
           {.ms = 70, .dur = 1500, .atraso = atraso + queda, .some = 500, .linha = aqui.y, .escala = 0.5});
    }
}
