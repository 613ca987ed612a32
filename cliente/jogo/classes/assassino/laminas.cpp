// The shadow step and all that is sharp.
#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/assassino/assassino.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"
#include "comum/regras/habilidades/regras_hab.h"

// The pairs of strings for saturacaoSombria and pacoteSombrio are passed again to habilidades->de
// in trevas.cpp, so change them in both places.
Assassino::Assassino(Jogo& j) : Kit(j, {}) {
    nome = "Assassino";
    habilidade("passoSombras", &Assassino::passo, "passoSombras");
    habilidade("espiralLaminas", &Assassino::espiral, "espiral");
    habilidade("milLaminas", &Assassino::mil_laminas, "milLaminas");
    habilidade("saturacaoSombria", &Assassino::saturacao, "saturacao");
    habilidade("pacoteSombrio", &Assassino::pacote, "pacote");
    habilidade("cortaAlma", &Assassino::ceifador, "cortaAlma");
}

// To a monster, which may walk; with an aim, to a friend.
Tarefa<void> Assassino::passo(Uso u) {
    // With an aim, m stays empty on purpose; without one there must be a target. Past the next
    // check one of the two is there to steer by.
    const Alvo m = u.mira ? Alvo() : alvo();
    if (!m && !u.mira) co_return;
    // Looked up before the cast, so the friend is the one found at the press. Finding nobody does
    // not stop the jump.
    const auto amigo = u.mira ? jogo.apoio->alvo_aliado(u.alcance()) : std::nullopt;
    olhar(m ? m->pos : u.mira->onde);
    // Given before the cast, so it helps during it and is kept even if the cast is broken off.
    if (const auto t = u.talento("impulsoAoUsar")) jogo.buffs->talent_buff("impulso", t["ms"]);
    const bool pronto = co_await conjurar(u.geral("castMs"));
    if (!pronto) co_return;
    const Vec2 de = P(), para = m.existe() ? m->pos : u.mira->onde;
    // Never more than the distance itself, or he would jump backwards. With paraEmPx 40 and a
    // target 25 away, perto_ is 25 and he lands where he stood.
    const double perto_ = std::min(u["paraEmPx"], de.distancia(para));
    fx_de(u, "effectFrames", de, {.ms = 45, .escala = 0.8});
    som().efeito("SFX_MAGIA_SOMBRIA");
    golpear(para);
    co_await saltar(para - (para - de).normal() * perto_, u["puloMs"], u["alturaPx"]);
    fx_de(u, "effectFrames", P(), {.ms = 45, .escala = 0.8});
    // An aimed step deals no damage. The haste is his even when no friend was found.
    if (u.mira) {
        const double ms = u.talento("puloAliado")["pressaMs"];
        jogo.buffs->talent_buff("pressa", ms);
        if (amigo) jogo.apoio->enviar("buff:pressa", {*amigo}, dic({{"ms", ms}}));
        texto(u.mira->onde - Vec2(0, 40), "Pressa", "#ffe08a");
        co_return;
    }
    if (!m) co_return;
    const auto fraco = u.talento("danoVidaBaixa");
    // With abaixo 0.3 and bonus 0.5, a monster at 250 of 1000 is under 300 and takes 1.5 times the
    // blow.
    const bool fim = fraco && m->hp < m->max_hp * fraco["abaixo"];
    jogo.combate->dano_sem_desvio(m, raw(u, fim ? 1 + fraco["bonus"] : 1), "#d9b4ff");
    tremer(90, 0.003);
    // Asked only after the blow; a target that is gone counts as killed, just like one that has
    // fallen.
    if (!m || m->caido()) {
        // Here fator is the part of the wait that stays: 8000 ms left and fator 0.25 advance it by
        // 6000, leaving 2000.
        if (const auto t = u.talento("recargaSeMatar"))
            jogo.habilidades->adiantar(u.sk, jogo.habilidades->falta(u.sk) * (1 - t["fator"]));
    } else if (const auto t = u.talento("enraizarAlvo")) {
        jogo.buffs->aplicar(m, Estado::Enraizado, t["ms"]);
    }
}

// --- blades that find a few around him ---

Tarefa<void> Assassino::espiral(Uso u) {
    const double raio = u.raio();
    golpear(P() + frente() * METRO);
    fx_de(u, "effectFrames", P(),
          {.ms = 50, .segue = eu({0, -4}), .camada = CamadaDeFx::ATRAS, .raio = raio * 0.6});
    auto quem = vivos(P(), raio);
    // The talent's number replaces the skill's own, it is not added to it.
    const auto n = static_cast<size_t>(u.talento("maisAlvos").ou("alvos", u["alvos"]));
    // A shuffle, so that the cut below keeps a random choice and not the first ones found. With
    // five monsters, i = 1 and a draw of 0.5, index 1 trades with 1 + 2 = 3. Writing i + 1 < size
    // keeps an empty list from wrapping round.
    for (size_t i = 0; i + 1 < quem.size(); ++i)
        std::swap(quem[i], quem[i + static_cast<size_t>(sorteio() * double(quem.size() - i))]);
    if (quem.size() > n) quem.resize(n);
    const double v = raw(u);
    // Each knife is a task of its own and nobody waits for it; all carry the same v.
    for (const Alvo& m : quem) iniciar(kunai(u, m, v));
    // Counts those left after the cut, so minAlvos can't be met by monsters that got no knife.
    if (const auto t = u.talento("forcaSeVarios"); t && double(quem.size()) >= t["minAlvos"])
        jogo.buffs->talent_buff("forca", t["ms"], t["acumulos"]);
    if (!quem.empty()) adiantar_outra(u.talento("recargaOutraSkill"));
    co_return;
}

// Takes its arguments by value, because it sleeps and goes on after the loop that started it has
// ended.
Tarefa<void> Assassino::kunai(Uso u, Alvo m, double v) {
    co_await espera_ms(90);
    if (!m) co_return;
    Voo voo{.de = P() - Vec2(0, 20), .m = m};
    voo.vel = u.geral("fxProjectileSpeed") * METRO, voo.quadros = Fx::nomes(u.sk["fxKunaiFrames"]),
    voo.some = true;
    const Chegada c = co_await voar(voo);
    // The flight takes time: it may not arrive, the monster may be gone, or he may have died
    // meanwhile.
    if (!c || !m || jogo.vida->morto) co_return;
    fx_de(u, "fxImpactoFrames", m->meio(), {.ms = 45});
    jogo.combate->hit_mob(m, v, {.cor = "#d9b4ff"});
    if (const auto t = u.talento("venenoAlvo"); t && m && !m->caido())
        jogo.buffs->dot_mob(m, Estado::Veneno, t["acumulos"], t["ms"]);
}

Tarefa<void> Assassino::mil_laminas(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    // The damage is settled here, before the wait; buffs gained until the blow lands don't change
    // it.
    const double raio = u.raio(), v = raw(u);
    // Remembers whether he was hidden when he began. The end asks this, not how he stands by then.
    const bool escondido = jogo.furtividade->escondido();
    golpear(onde);
    // Three pictures start at 0, 90 and 180 ms with 1, 0.78 and 0.56 of the radius, the middle one
    // mirrored.
    for (int i = 0; i < 3; ++i)
        fx_de(u, "effectFrames", onde - Vec2(0, 14),
              {.ms = 40, .atraso = i * 90.0, .raio = raio * (1 - i * 0.22), .vira = i == 1});
    const auto volatil = u.talento("toxinaVolatil"), quebra = u.talento("quebraArmadura"),
               rastro = u.talento("rastroSombras");
    // Done before the wait, so it holds even if he dies before the blades land.
    if (const auto t = u.talento("recarregaSkills"))
        for (const Valor& perfil : t.valor()["perfis"].elementos())
            jogo.habilidades->aprontar(de(perfil.vista()).sk);
    if (rastro) jogo.buffs->talent_buff("pressa", rastro["ms"]);
    co_await espera_ms(u["acertoMs"]);
    if (jogo.vida->morto) co_return;
    som().efeito("SFX_ATQ_ADAGA");
    tremer(150, 0.004);
    for (const Alvo& m : vivos(onde, raio)) {
        // Read before the hit, so the poison added below doesn't raise its own blow. With three
        // stacks and danoPorVeneno 0.1 the factor is 1.3.
        const double n = m->estados[Estado::Veneno];
        jogo.combate->hit_mob(m, v * (volatil ? 1 + volatil["danoPorVeneno"] * n : 1), {.cor = "#d9b4ff"});
        if (!m || m->caido()) continue;
        jogo.buffs->dot_mob(m, Estado::Veneno, 1 + (volatil ? volatil["acumulosExtra"] : 0), u["venenoMs"]);
        if (!quebra) continue;
        m->estados.estender(Estado::Desaceleracao, quebra["lentoMs"]);
        jogo.buffs->aplicar(m, Estado::Corrosao, quebra["corrosaoMs"]);
    }
    // Whoever was seen striking is seen no more.
    if (!rastro || escondido) co_return;
    co_await proximo_quadro();
    co_await proximo_quadro();
    // Death is asked once more, since frames have passed. The time grows with cilada: 2000 ms and
    // 0.25 give 2500.
    if (const Uso arte = de("invisibilidade"); arte && !jogo.vida->morto)
        jogo.furtividade->entrar(arte.sk, JS::round(rastro["ms"] * (1 + st("cilada"))), u.sk["id"]);
}
