// What he drinks and what he blows: the elixir of life, an old power, and a dome of glass. The first two
// give him seals.
#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/alquimista/alquimista.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"
#include "comum/regras/habilidades/regras_hab.h"

// The buff has to be running before this is called: the looping effects and the colour loop in
// tingir both stop once tem_buff finds nothing. The surge plays by itself, while the aura and the
// sword wait 350 ms so that they come in after it.
void Alquimista::aura(const Uso& u, std::string_view buff) {
    // The name is copied into a string of its own because the condition is asked long after this
    // call has returned, when the view may point at nothing.
    const auto dura = [this, b = std::string(buff)] {
        return !jogo.vida->morto && !jogo.buffs->tem_buff(b).nulo();
    };
    fx_de(u, "fxSurgeFrames", P(), {.ms = 70, .segue = eu({0, -3})});
    fx_de(u, "fxAuraFrames", P(),
          {.ms = 90,
           .enquanto = dura,
           .atraso = 350,
           .segue = eu(u, "fxAuraOffsetY"),
           .camada = CamadaDeFx::ATRAS});
    fx_de(u, "fxEspadaFrames", P(),
          {.ms = 90, .enquanto = dura, .atraso = 350, .segue = eu(u, "fxEspadaOffsetY"), .escala = 0.6});
    const Cor cor = Cor::de(u.sk["fxAuraTint"].vista(), BRANCO);
    iniciar(tingir(misturar(cor, BRANCO, 0.4), std::string(buff)));
}

// It colours him as long as it works; the old power shows through the elixir of life.
Tarefa<void> Alquimista::tingir(Cor cor, std::string buff) {
    // Two loops can run at once, one for each elixir. While poderAntigo works, the loop of
    // elixirVida goes on ticking but paints nothing, and its colour comes back within 150 ms of
    // the old power ending.
    const auto corre = [this](std::string_view b) { return !jogo.buffs->tem_buff(b).nulo(); };
    const auto pintar = [&](Cor qual) {
        // The actor is fetched at each stroke, not kept across the waits, since he may have none
        // or one without a sprite.
        const Ator* a = jogo.jogador->ator;
        if (a && a->sprite() && (buff == "poderAntigo" || !corre("poderAntigo"))) a->sprite()->cor = qual;
    };
    for (; !jogo.vida->morto && corre(buff); co_await espera_ms(150)) pintar(cor);
    // White goes through the same test as the colour, so an elixir of life that runs out does not
    // wipe the tint of the old power.
    pintar(BRANCO);
}

// --- elixir of life ---

Tarefa<void> Alquimista::elixir(Uso u) {
    const bool pronto = co_await conjurar(u);
    if (!pronto) co_return;
    som().efeito("SFX_POCAO");
    // The two bonuses multiply. With 10000 ms, a balanco of 0.2 and a talent sum of 0.1, it lasts
    // 10000 × 1.2 × 1.1 = 13200 ms.
    const double ms = u["duracaoMs"] * (1 + st("balanco")) * (1 + u.soma("duracaoMais", "valor"));
    crescer("elixirVida", ms);
    jogo.buffs->talent_buff("regeneracao", ms * (u.talento("regeneracaoExtra") ? 2 : 1));
    const auto extrato = u.talento("extratoProtetor");
    // The seals live as long as the elixir, and extratoProtetor doubles their number, not their
    // time.
    jogo.buffs->talent_buff("seloApoio", ms, u["selos"] * (extrato ? 2 : 1));
    if (extrato) {
        jogo.buffs->talent_buff("defesa", extrato["ms"]);
        jogo.apoio->buff(jogo.apoio->grupo(), "defesa", extrato["ms"]);
    }
    // The comma keeps both buffs under the one condition; a semicolon in its place would give the
    // second to everybody.
    if (u.talento("reflexos"))
        jogo.buffs->talent_buff("pressa", 6000), jogo.buffs->talent_buff("agilidade", 6000);
    aura(u, "elixirVida");
    const auto t = u.talento("fortalecimento");
    if (!t) co_return;
    // A pulse starts only if its whole wait still fits. With 10000 ms and one pulse each 3000 ms
    // they fall at about 3000, 6000 and 9000; the next would end at 12000, so the loop stops.
    for (const double ate = JS::agora() + ms; JS::agora() + t["cadaMs"] <= ate;) {
        co_await espera_ms(t["cadaMs"]);
        if (jogo.vida->morto) co_return;
        // Read anew at each pulse, so a change in his magic counts from the next one on. The
        // fallback of 1 keeps the division below defined if the class has no mag60.
        const double mag = st("mag"),
                     mag60 = JS::ou(RegrasHab::spec(estado().character)["attributes"]["mag60"], 1.0);
        // At mag equal to mag60 the first part is just base60. With base60 100, mag 300, mag60 200
        // and coef 0.5 it is 150 + 150 = 300 before lei.
        const double vida = lei(t["base60"] * mag / mag60 + mag * t["coef"]);
        jogo.apoio->curar(jogo.apoio->aliados_lista(P(), t["raioM"] * METRO),
                          JS::round(vida * jogo.apoio->cura_aliado_mult()));
    }
}

// --- old power ---

Tarefa<void> Alquimista::poder(Uso u) {
    const bool pronto = co_await conjurar(u);
    if (!pronto) co_return;
    som().efeito("SFX_MAGIA_SOMBRIA");
    // Resonance lengthens the power and strengthens it too: at 0.3, 10000 ms become 13000 and a
    // dano of 0.2 becomes a bonus of 0.26.
    const double r = st("ressonancia"), ms = u["duracaoMs"] * (1 + r);
    if (const Valor b = jogo.buffs->talent_buff("poderAntigo", ms); !b.nulo())
        b.por("bonus", u["dano"] * (1 + r));
    jogo.buffs->talent_buff("pressa", ms);
    const auto solto = u.talento("poderLiberado");
    // The talent's seals are added without asking whether he has it, so a talent not learnt must
    // read as zero.
    jogo.buffs->talent_buff("seloForca", ms, u["selos"] + solto["selos"]);
    if (solto) {
        jogo.buffs->talent_buff("forca", solto["ms"], solto["forca"]);
        jogo.apoio->buff(jogo.apoio->aliados_lista(P(), solto["raioM"] * METRO), "forca", solto["ms"],
                         solto["forca"]);
    }
    aura(u, "poderAntigo");
    const auto t = u.talento("energiaAncestral");
    if (!t) co_return;
    // Same timing as the elixir's pulses: one whose wait would end after the power does is not
    // begun. The wave's centre is taken from where he stands at that moment, not where he drank.
    for (const double ate = JS::agora() + ms; JS::agora() + t["cadaMs"] <= ate;) {
        co_await espera_ms(t["cadaMs"]);
        if (jogo.vida->morto) co_return;
        const double raio = t["raioM"] * METRO, dura = t["ms"], parte = t["barreiraPct"];
        fx_de(u, "fxOndaFrames", P(), {.ms = 60, .camada = CamadaDeFx::CHAO, .raio = raio});
        for (const Alvo& m : vivos(P(), raio)) {
            jogo.buffs->aplicar(m, Estado::Fraqueza, dura);
            jogo.buffs->aplicar(m, Estado::Vulnerabilidade, dura);
        }
        // His own barrier is worked out here in points and is at least 1; the allies' call gets
        // the bare share instead.
        jogo.barreira->dar(std::max(1.0, st("maxHp") * parte), dura);
        jogo.apoio->barreira(jogo.apoio->aliados_lista(P(), raio), parte, dura);
    }
}

// --- glass dome ---

Tarefa<void> Alquimista::redoma(Uso u) {
    const bool pronto = co_await conjurar(u);
    if (!pronto) co_return;
    som().efeito("SFX_ENCANTAR");
    // The seal is asked for once and its extra stack kept in n, which sizes the barrier and also
    // appears in the text. With 3 stacks of 0.1 each, a seal makes it 4 and the barrier 40% of his
    // life.
    const double n = u["acumulos"] + (selo("seloApoio") ? 1 : 0), ms = u["duracaoMs"];
    const double parte = u["pctPorAcumulo"];
    if (const auto a = jogo.apoio->alvo_aliado(u.alcance())) {
        // An ally's dome stops at half, so 6 stacks of 0.1 give 0.5. His own, further down, has no
        // such cap.
        jogo.apoio->barreira({*a}, std::min(0.5, parte * n), ms);
        texto(a->pos - Vec2(0, 40), "Barreira ×" + texto_de_numero(n), "#9fd8ff");
        fx_de(u, "fxAplicaFrames", a->pos, {.ms = 70, .desloca = {0, -16}});
        // The second dome, for himself, goes by the talent's own stacks and time and not by n.
        if (const auto t = u.talento("duplicacao")) {
            jogo.barreira->dar(st("maxHp") * parte * t["acumulos"], t["ms"]);
            texto(P() - Vec2(0, 60), "Redoma Dupla", "#9fd8ff");
        }
        co_return;
    }
    const auto fenix = u.talento("chamaFenix"), onda = u.talento("ondaCura");
    // Stays empty without either talent. The talents are captured by value because it runs when
    // the barrier ends, after this task is done, and it strikes around where he stands then.
    std::function<void()> fim;
    if (fenix || onda)
        fim = [this, fenix, onda] {
            if (fenix)
                for (const Alvo& m : vivos(P(), fenix["raioM"] * METRO))
                    jogo.buffs->dot_mob(m, Estado::Queimadura, 1, fenix["ms"]);
            if (!onda) return;
            jogo.buffs->talent_buff("regeneracao", onda["ms"]);
            jogo.apoio->buff(jogo.apoio->aliados_lista(P(), onda["raioM"] * METRO), "regeneracao",
                             onda["ms"]);
        };
    const Valor quebra = dic({{"fxQuebraFrames", u.sk["fxQuebraFrames"]},
                              {"fxBarreiraOffsetY", u.sk["fxOrbitaOffsetY"].real() - 8},
                              {"fxScale", u.sk["fxScale"]}});
    const ComoBarreira como{.nome = "Barreira ×" + texto_de_numero(n), .quebra = quebra, .ao_fim = fim};
    jogo.barreira->dar(std::max(1.0, st("maxHp") * parte * n), ms, como);
    // The orbiting glass goes by both the clock and what is left of the barrier, so it vanishes
    // early if the barrier is used up.
    redoma_ate_ = JS::agora() + ms;
    const auto dura = [this] { return jogo.barreira->resta() > 0 && redoma_ate_ > JS::agora(); };
    fx_de(u, "fxAplicaFrames", P(), {.ms = 70, .segue = eu({0, -4})});
    // Two halves of one orbit, one drawn behind him and one in front, so that the glass seems to
    // go round him.
    fx_de(u, "fxOrbitaTrasFrames", P(),
          {.ms = 90, .enquanto = dura, .segue = eu(u, "fxOrbitaOffsetY"), .camada = CamadaDeFx::ATRAS});
    fx_de(u, "fxOrbitaFrenteFrames", P(),
          {.ms = 90, .enquanto = dura, .segue = eu(u, "fxOrbitaOffsetY", 4), .camada = CamadaDeFx::FRENTE});
    if (const auto t = u.talento("escudoAntimagia"))
        for (const Alvo& m : vivos(P(), t["raioM"] * METRO))
            jogo.buffs->aplicar(m, Estado::Correntes, t["ms"]);
    if (const auto t = u.talento("barreiraGelo"))
        for (const Alvo& m : vivos(P(), t["raioM"] * METRO))
            jogo.buffs->dot_mob(m, Estado::QueimaduraFrio, 1, t["ms"]);
}
