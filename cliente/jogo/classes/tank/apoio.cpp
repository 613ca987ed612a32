// The gladiator's wrath and the armour that lives.
#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/tank/tank.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/medidas.h"
#include "comum/tabelas.h"

// --- wrath: stronger by his frenzy, longer by who stands near ---

Tarefa<void> Tank::ira_gladiador(Uso u) {
    // Frenzy and allies are read only after the cast has succeeded, so what counts is how things
    // stand then; a broken cast gives nothing.
    const bool pronto = co_await conjurar(u);
    if (!pronto) co_return;
    const double bonus = std::min(u["bonusMax"], u["bonusPorFrenesi"] * st("frenesi"));
    const double juntos =
        static_cast<double>(jogo.apoio->aliados_lista(P(), u["raioAliadosM"] * METRO).size());
    // The cap holds for the extra time, not the whole. With 10000 ms, 1000 per ally and at most
    // 4000 extra, two allies give 12000 and six give 14000.
    const double ms = u["duracaoMs"] + std::min(u["maxExtraMs"], juntos * u["porAliadoMs"]);
    const Valor ira = jogo.buffs->talent_buff("ira", ms);
    ira.por("bonus", bonus);
    // Rounded to one decimal of a percent: a bonus of 0.1234 reads 12.3.
    ira.por("nome", frase("Fúria da Arena +%s%%", JS::round(bonus * 1000) / 10));
    jogo.buffs->talent_buff("impulso", u["impulsoMs"]);
    jogo.buffs->talent_buff("pressa", u["pressaMs"]);
    golpear(P() + frente() * METRO);
    tremer(160, 0.004);
    fx_de(u, "effectFrames", P(), {.segue = eu(u, "fxOffsetY"), .camada = CamadaDeFx::FRENTE});
    // The end time also serves as the mark of this casting. A new wrath changes ira_ate_, and the
    // auras of the old one stop at once instead of being drawn along with the new.
    const double ate = ira_ate_ = JS::agora() + ms;
    const auto dura = [this, ate] { return ira_ate_ == ate && JS::agora() < ate; };
    fx_de(u, "fxAuraFrames", P(),
          {.ms = 100, .enquanto = dura, .segue = eu(u, "fxAuraOffsetY"), .camada = CamadaDeFx::ATRAS});
    // The same aura again at half strength, without the layer behind him, so that he seems to
    // stand inside it.
    fx_de(u, "fxAuraFrames", P(),
          {.ms = 100, .enquanto = dura, .segue = eu(u, "fxAuraOffsetY"), .alfa = 0.5});
    if (const auto t = u.talento("adrenalina")) {
        const double corre = t["ms"];
        jogo.buffs->tirar_buff("correntes");
        jogo.buffs->talent_buff("pressa", corre), jogo.buffs->talent_buff("vontadeFerro", corre);
        fx_de(u, "fxAdrenalinaFrames", P(), {.ms = 80, .segue = eu(u, "fxAdrenalinaOffsetY")});
        jogo.apoio->enviar("buff:adrenalina", jogo.apoio->aliados_lista(P(), t["raioM"] * METRO),
                           dic({{"ms", corre}}));
    }
    // Allies get a share of his bonus for the full time: 0.2 with a fator of 0.5 gives them 0.1.
    if (const auto t = u.talento("gritoFuria"))
        jogo.apoio->enviar("buff:grito", jogo.apoio->aliados_lista(P(), t["raioM"] * METRO),
                           dic({{"bonus", bonus * t["fator"]}, {"ms", ms}}));
    jogo.vida->mudou.emitir();
}

// --- armour ---

Tarefa<void> Tank::armadura_viva(Uso u) {
    const bool pronto = co_await conjurar(u);
    if (!pronto) co_return;
    double ms = u["duracaoMs"];
    // Allies are counted once, here. Those who come or leave later do not change the duration.
    if (const auto t = u.talento("duracaoPorAliado"))
        ms += std::min(t["maxMs"],
                       t["porAliadoMs"] *
                           static_cast<double>(jogo.apoio->aliados_lista(P(), t["raioM"] * METRO).size()));
    crescer("armaduraViva", ms);
    golpear(P() + frente() * METRO);
    // As with the wrath, the end time marks this casting; here his death ends the picture as well.
    const double ate = armadura_ate_ = JS::agora() + ms;
    const auto vive = [this, ate] { return armadura_ate_ == ate && JS::agora() < ate && !jogo.vida->morto; };
    fx_de(u, "fxSurgeFrames", P(), {.ms = 90, .segue = eu(u, "fxArmaduraOffsetY")});
    fx_de(u, "fxArmaduraFrames", P(),
          {.ms = 110, .enquanto = vive, .atraso = 450, .segue = eu(u, "fxArmaduraOffsetY")});
    if (const auto t = u.talento("fraquezaArea"))
        for (const Alvo& m : vivos(P(), t["raioM"] * METRO))
            jogo.buffs->aplicar(m, Estado::Fraqueza, t["ms"]);
    // Needs at least one living enemy in raioM. The allies who share the defence are sought in a
    // radius of their own.
    if (const auto t = u.talento("defesaSeInimigo"); t && !vivos(P(), t["raioM"] * METRO).empty()) {
        jogo.buffs->talent_buff("defesa", ms);
        jogo.apoio->buff(jogo.apoio->aliados_lista(P(), t["raioAliadosM"] * METRO), "defesa", ms);
    }
    if (u.talento("resistControle")) jogo.buffs->talent_buff("resiliencia", ms);
    // Started and not awaited, so the cleansing runs beside the healing below.
    if (u.talento("limpaDots")) iniciar(limpar_males(u));

    const auto grupo = u.talento("curaGrupo");
    // One heal for each second, the first after a full second: 8400 ms give 8, 8500 give 9.
    for (int i = 0; i < JS::round(ms / 1000); ++i) {
        co_await espera_ms(1000);
        // A newer casting has its own loop, so the older one must end here or both would heal.
        if (armadura_ate_ != ate || jogo.vida->morto) co_return;
        // Worked out anew each second, so changes to his life or healing count at once. With 1000
        // maxHp, 0.02 a second and curaRecebida 0.5 it is 30, and the group's share is taken from
        // that.
        const double cura = JS::round(st("maxHp") * u["curaPorSeg"] * (1 + st("curaRecebida")));
        jogo.vida->curar(cura);
        fx_de(u, "fxCuraFrames", P(), {.segue = eu(u, "fxCuraOffsetY")});
        if (grupo)
            jogo.apoio->curar(jogo.apoio->aliados_lista(P(), grupo["raioM"] * METRO), cura * grupo["fator"]);
    }
}

Tarefa<void> Tank::limpar_males(Uso u) {
    const auto t = u.talento("limpaDots");
    const double cada = t["cadaMs"];
    // Whole intervals only: 7000 ms at 2000 each make 3 rounds. The time is the talent's own and
    // does not look at armadura_ate_.
    for (int i = 0; i < std::floor(t["ms"] / cada); ++i) {
        co_await espera_ms(cada);
        std::string quais;
        for (const Valor& id : t.valor()["efeitos"].elementos()) {
            const Valor b = jogo.buffs->tem_buff(id.vista());
            if (b.nulo()) continue;
            const Valor def = tabelas::buff(id.vista());
            quais += (quais.empty() ? "−" : ", −") + JS::ou(def["nome"], id.vista());
            // Each round takes one stack off every listed effect he has. Three become two; one, or
            // no count at all, means the effect is removed.
            const double n = JS::ou(b["stacks"], 1.0) - 1;
            if (n > 0)
                b.por("stacks", n);
            else
                jogo.buffs->tirar_buff(id.vista());
        }
        if (!quais.empty()) texto(P() - Vec2(0, 80), "Resistência: " + quais, "#8fe05a");
    }
}
