// What he throws: a cloud of acid, a mixture that cannot decide, and a flask of cold.
#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/classes/alquimista/alquimista.h"
#include "cliente/som/som.h"
#include "comum/frase.h"
#include "comum/medidas.h"

// --- acid ---

Tarefa<void> Alquimista::acida(Uso u) {
    if (!u.mira) co_return;
    // The spot is fixed at the throw. Flight, cloud and ticks all use this copy, wherever he or
    // the monsters go afterwards.
    const Vec2 onde = u.mira->onde;
    const double raio = u.raio(), cada = u["tickMs"], ms = u["duracaoMs"];
    golpear(onde);
    // The seal takes a share of what is left of the recharge, not of the whole: with 8000 ms left
    // and a share of 0.5, 4000 are taken off.
    if (selo("seloForca")) {
        const double parte = u["seloRecarga"];
        jogo.habilidades->adiantar(u.sk, jogo.habilidades->falta(u.sk) * parte);
        texto(P() - Vec2(0, 70), frase("Recarga −%d%%", JS::round(parte * 100)), "#ffb070");
    }
    co_await arremessar(
        u, "fxFrascoFrames", [onde] { return std::optional(onde); }, u.geral("fxProjectileSpeed"), 70);
    som().efeito("SFX_QUEBRAR");
    fx_de(u, "fxEstouroFrames", onde, {.ms = 60, .desloca = {0, -10}, .linha = onde.y});
    fx_de(u, "fxNevoaFrames", onde,
          {.ms = 120,
           .dur = ms,
           .volta_em = 0,
           .some = 400,
           .linha = onde.y,
           .raio = raio * 0.9,
           .alfa = 0.55});
    // Both talents work once, on those inside when the flask breaks. Whoever walks in later meets
    // only the ticks.
    const auto suga = u.talento("corrupcao"), ar = u.talento("estrangular");
    for (const Alvo& m : vivos(onde, raio)) {
        if (suga) {
            m->estados.estender(Estado::Mandinga, suga["ms"]);
            jogo.buffs->icone(m->cabeca() - Vec2(0, 22), "mandinga", {}, "Mandinga");
        }
        if (!ar) continue;
        jogo.buffs->aplicar(m, Estado::Silenciamento, ar["ms"]);
        // The chains come only to those who already carry a cold burn.
        if (m->estados[Estado::QueimaduraFrio] > 0) jogo.buffs->aplicar(m, Estado::Correntes, ar["ms"]);
    }
    // At least one tick, even for a very short cloud. 5000 ms at 1000 each gives 5, and 5500
    // rounds up to 6. The first comes after one full wait, not at the break.
    for (int n = static_cast<int>(std::max(1.0, JS::round(ms / cada))); n > 0; --n) {
        co_await espera_ms(cada);
        if (jogo.vida->morto) co_return;
        // Rolled once a tick and shared by all in the cloud; the monsters themselves are looked up
        // again, so those who left are spared.
        const double v = raw(u);
        double perdida = 0;
        for (const Alvo& m : vivos(onde, raio)) {
            const double antes = m->hp;
            const double queima = m->estados[Estado::Queimadura] > 0 ? 1 + u["bonusQueimadura"] : 1;
            jogo.buffs->dano_continuo(m, v * queima, true, "#c8f060");
            // Only life really lost counts: a monster with 30 left that takes 100 adds 30, so
            // overkill does not feed the healing below.
            perdida += antes - std::max(0.0, m->hp);
        }
        if (suga && perdida > 0) curar(perdida * suga["rouboVida"]);
    }
}

// --- the unstable mixture ---

// From one to the next, to those it has not met before any other. Without a monster means the hero.
Tarefa<void> Alquimista::instavel(Uso u) {
    const double salto = u["saltoM"] * METRO;
    // volumeAlto replaces the number of jumps, while the seal adds to whichever number was taken.
    double resta = u.talento("volumeAlto").ou("saltos", u["saltos"]);
    if (selo("seloForca")) resta += u["seloSaltos"];
    // An empty target stands for the hero throughout, so each use of a target must go through this
    // test before touching the monster.
    const auto nele = [](const Alvo& m) { return m.existe(); };
    const auto onde_esta = [this, nele](const Alvo& m) { return nele(m) ? m->meio() : P() - Vec2(0, 18); };
    const Alvo heroi;
    const auto primeiros = perto(P(), salto);
    const bool alcanca = alvo() && !alvo()->caido() && alvo()->pos.distancia(P()) <= u.alcance();
    // His chosen target if it is up and in range, otherwise the first monster within one jump,
    // otherwise himself.
    Alvo atual = alcanca ? alvo() : primeiros.empty() ? heroi : primeiros.front();
    Alvo anterior = heroi;
    // Until the first landing, an empty anterior means that nobody came before, not that the hero
    // did. This flag tells the two apart.
    bool do_heroi = true;  // the first flask leaves him
    std::vector<Alvo> vistos{atual};
    golpear(onde_esta(atual));
    fx_de(u, "fxEspiralTrasFrames", P(),
          {.ms = 60, .segue = eu(u, "fxEspiralOffsetY"), .camada = CamadaDeFx::ATRAS});
    fx_de(u, "fxEspiralFrenteFrames", P(),
          {.ms = 60, .segue = eu(u, "fxEspiralOffsetY", 4), .camada = CamadaDeFx::FRENTE});
    co_await espera_ms(250);
    // The hand is read after the wait, so the flask leaves from where he is by then.
    Vec2 de = mao();
    while (true) {
        Voo v{.de = de,
              .m = atual,
              .vel = u["velocidade"] * METRO,
              .quadros = Fx::nomes(u.sk["fxFrascoFrames"]),
              .some = nele(atual),
              .escala = 0.7};
        // The same height as in onde_esta, so a flask meant for him flies to the point from which
        // distances to him are measured.
        if (!nele(atual)) v.segue = eu({0, -18});
        const Chegada c = co_await voar(v);
        if (!c || jogo.vida->morto) co_return;
        de = c.onde;
        fx_de(u, "fxEstouroFrames", de, {.ms = 55, .camada = CamadaDeFx::FRENTE});
        som().efeito("SFX_QUEBRAR");
        cair_em(u, atual);
        // Tested after the landing, so jumps come on top of the first hit: with resta at 3 the
        // mixture lands 4 times.
        if (resta-- <= 0) co_return;
        std::vector<Alvo> outros = perto(de, salto, atual);
        // It may not go straight back to where it came from. With two monsters and the hero out of
        // reach, it goes from one to the other and ends there.
        if (!do_heroi) std::erase(outros, anterior);
        // He joins the choice only if the last two stops were both monsters, so it cannot return
        // to him right after the first throw.
        if (nele(atual) && (do_heroi ? false : nele(anterior)) && P().distancia(de) <= salto)
            outros.push_back(heroi);
        if (outros.empty()) co_return;
        const auto novo = [&vistos](const Alvo& m) { return std::ranges::find(vistos, m) == vistos.end(); };
        // Those not met yet come first, however far within the jump, and then the nearest. Being
        // stable, the sort leaves ties in the order they were found.
        std::ranges::stable_sort(outros, [&](const Alvo& a, const Alvo& b) {
            if (novo(a) != novo(b)) return novo(a);
            return onde_esta(a).distancia(de) < onde_esta(b).distancia(de);
        });
        // The order matters: atual has to be handed to anterior before it is overwritten.
        anterior = atual, atual = outros.front(), do_heroi = false;
        vistos.push_back(atual);
    }
}

// One mixture with two faces. On the hero it gives regeneration, and the talents haste and
// strength; on a monster it burns, and the same talents slow it and make it vulnerable.
void Alquimista::cair_em(const Uso& u, const Alvo& m) {
    const double ms = u["efeitoMs"];
    const auto duplo = u.talento("impactoDuplo"), secreto = u.talento("ingredienteSecreto");
    if (!m.existe()) {
        jogo.buffs->talent_buff("regeneracao", ms * (u.talento("misturaCurativa") ? 2 : 1));
        if (duplo) jogo.buffs->talent_buff("pressa", duplo["ms"]);
        if (secreto) jogo.buffs->talent_buff("forca", secreto["ms"]);
        return;
    }
    // misturaInflamavel is added unasked, so it must read as zero when he has not learnt it.
    jogo.buffs->dot_mob(m, Estado::Queimadura, u["queimaN"] + u.talento("misturaInflamavel")["acumulos"], ms);
    if (duplo) jogo.buffs->aplicar(m, Estado::Desaceleracao, duplo["ms"]);
    if (secreto) jogo.buffs->aplicar(m, Estado::Vulnerabilidade, secreto["ms"]);
}

// --- cold ---

Tarefa<void> Alquimista::gelado(Uso u) {
    // Held from the throw on, so choosing another target in mid-flight does not turn the flask.
    const Alvo alvo_dele = alvo();
    if (!alvo_dele) co_return;
    golpear(alvo_dele->pos);
    const bool forte = selo("seloForca");
    Voo v{.de = mao(),
          .m = alvo_dele,
          .vel = u.geral("fxProjectileSpeed") * METRO,
          .quadros = Fx::nomes(u.sk["fxFrascoFrames"]),
          .escala = 0.7};
    // The flight outlives no local it needs: the lambda owns its copy of u and its counter, which
    // is why it is mutable. Every third step leaves a trail.
    v.cada = [this, u, n = 0](Vec2 onde) mutable {
        if (++n % 3 == 0) fx_de(u, "fxRastroFrames", onde, {.ms = 55, .alfa = 0.8});
    };
    const Chegada c = co_await voar(v);
    if (jogo.vida->morto) co_return;
    // If the monster is gone by now, the flask still breaks, at the place where the flight ended.
    const Vec2 onde = alvo_dele ? alvo_dele->pos : c.onde;
    const double raio = u.raio();
    fx_de(u, "fxEstouroFrames", onde, {.ms = 65, .linha = onde.y + 1, .raio = raio * 0.8});
    som().efeito("SFX_QUEBRAR");
    tremer(120, 0.003);
    // The seal was asked for at the throw and pays here, lengthening both the burn and the freeze.
    const double frio = u["frioMs"] + (forte ? u["seloFrioMs"] : 0);
    const double gelo = u["congelarMs"] + (forte ? u["seloCongelarMs"] : 0);
    for (const Alvo& m : vivos(onde, raio)) {
        jogo.buffs->dot_mob(m, Estado::QueimaduraFrio, u["frioAcumulos"], frio);
        // The ice is drawn only when the stun took hold.
        if (jogo.habilidades->atordoar(m, gelo, {.gelo = true}))
            fx_de(u, "fxGeloFrames", m->pos, {.ms = 80, .segue = segue(m, 0.3)});
        if (const auto t = u.talento("vinculoCongelante")) {
            jogo.buffs->aplicar(m, Estado::Fraqueza, t["ms"], t["fraqueza"]);
            jogo.buffs->aplicar(m, Estado::Desaceleracao, t["ms"]);
            jogo.buffs->aplicar(m, Estado::Congelamento, t["congMs"]);
        }
        if (const auto t = u.talento("criogenese"))
            jogo.buffs->dot_mob(m, Estado::QueimaduraFrio,
                                t["acumulos"] + (m->estados[Estado::Mandinga] > 0 ? t["comMandinga"] : 0),
                                t["ms"]);
    }
    // He is measured by hand against the place of the break, and the allies are looked up around
    // that same point.
    if (P().distancia(onde) <= raio) jogo.buffs->talent_buff("defesa", u["defesaMs"]);
    jogo.apoio->buff(jogo.apoio->aliados_lista(onde, raio), "defesa", u["defesaMs"]);
}
