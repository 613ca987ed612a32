/*
 * Runs the rogue's three skills as coroutines: a strike, a thrown blade and a vanishing act. Both
 * attacks fix their damage with raw() at the cast, wait for the blow or the flight, and then test
 * the target again before acting on it. They call hit_mob() directly, so the hooks of Kit::bater()
 * play no part. Vanishing starts `furtividade` and may leave a Sombra behind, which calls back
 * into golpe_da_sombra() for its heavy blow. `pressa_` links the vanishing to ao_quadro(), which
 * takes the haste away once he is no longer hidden.
 */
#include "cliente/jogo/classes/ladino/ladino.h"

#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"
#include "comum/regras/habilidades/regras_hab.h"

namespace {

constexpr Vec2 NO_GOLPE{0.5, 0.86};  // where the strike lies on its tall picture

}  // namespace

// The empty Jeito has no block of its own, so each skill must name its block as the third
// argument.
Ladino::Ladino(Jogo& j) : Kit(j, {}) {
    nome = "Ladino";
    habilidade("ataqueSombras", &Ladino::ataque_sombras, "ataqueSombras");
    habilidade("laminaCrepusculo", &Ladino::lamina, "laminaCrep");
    habilidade("invisibilidade", &Ladino::sumico, "invis");
}

Tarefa<void> Ladino::ataque_sombras(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    golpear(m->pos);
    // Whether he is hidden is asked at the cast, before the wait and the hit.
    if (u.talento("recargaSeInvisivel") && jogo.furtividade->arte()) jogo.habilidades->aprontar(u.sk);
    fx_de(u, "effectFrames", m->meio(),
          {.ms = 45, .segue = segue(m), .vira = m->pos.x < P().x, .ancora = NO_GOLPE});
    // Reckoned before the wait, so a buff that runs out in the meantime still counts for this
    // strike.
    const double v = raw(u);
    co_await espera_ms(u.geral("fxAcertoMs"));
    if (!m || jogo.vida->morto) co_return;
    jogo.combate->hit_mob(m, v, {.cor = "#d9b4ff"});
    adiantar_outra(u.talento("recargaOutraSkill"));
    // The hit may have killed it; poison and roots are only for a target that still stands.
    if (!m || m->caido()) co_return;
    if (const auto t = u.talento("venenoAlvo"))
        jogo.buffs->dot_mob(m, Estado::Veneno, t["acumulos"], t["ms"]);
    if (const auto t = u.talento("enraizarAlvo")) jogo.buffs->aplicar(m, Estado::Enraizado, t["ms"]);
}

Tarefa<void> Ladino::lamina(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    golpear(m->pos);
    // Here the stacks lengthen the haste: 2000 ms with 3 stacks give 6000 ms.
    if (const auto t = u.talento("pressaAoUsar")) jogo.buffs->talent_buff("pressa", t["ms"] * t["acumulos"]);
    const double v = raw(u);
    co_await espera_ms(80);
    Voo voo{.de = mao(), .m = m};
    voo.vel = u.geral("fxProjectileSpeed") * METRO, voo.quadros = Fx::nomes(u.sk["fxKunaiFrames"]);
    // `em` belongs to the lambda and lets through at most one puff of smoke every 34 ms, however
    // often the flight calls. It starts at 0, so the first call draws at once.
    voo.cada = [this, u, em = 0.0](Vec2 onde) mutable {
        if (JS::agora() < em) return;
        em = JS::agora() + 34;
        fx_de(u, "fxFumacaFrames", onde, {.ms = 60, .alfa = 0.9});
    };
    const Chegada c = co_await voar(voo);
    if (jogo.vida->morto) co_return;
    fx_de(u, "fxImpactoFrames", c.onde, {.ms = 45});
    const Vec2 onde = m->pos;
    if (m) jogo.combate->hit_mob(m, v, {.cor = "#d9b4ff"});
    if (m && !m->caido()) {
        m->estados.estender(Estado::Desaceleracao, u["lentoMs"]);
        jogo.buffs->icone(m->cabeca() - Vec2(0, 22), "desaceleracao", {}, "Desaceleração");
        if (const auto t = u.talento("vulnerabilidadeAlvo"))
            jogo.buffs->aplicar(m, Estado::Vulnerabilidade, t["ms"], t["acumulos"]);
    }
    // The splash is measured from where the target stood before the hit, so it also works when the
    // hit killed it. The target itself is left out, having had its share; with `fatorDano` 0.5 a
    // blade of 200 does 100 to each of the others.
    if (const auto t = u.talento("danoEmVolta"))
        for (const Alvo& a : perto(onde, t["raioM"] * METRO, m)) {
            fx_de(u, "fxImpactoFrames", a->meio(), {.ms = 45, .escala = 0.8});
            jogo.combate->hit_mob(a, v * t["fatorDano"], {.cor = "#c8a0ff"});
            if (a && !a->caido()) a->estados.estender(Estado::Desaceleracao, t["lentoMs"]);
        }
    // Unlike the splash, this poison leaves nobody out: the target gets it too if it still lives.
    if (const auto t = u.talento("venenoEmVolta"))
        for (const Alvo& a : vivos(onde, t["raioM"] * METRO))
            jogo.buffs->dot_mob(a, Estado::Veneno, t["acumulos"], t["ms"]);
}

// --- gone ---

Tarefa<void> Ladino::sumico(Uso u) {
    // A base of 5000 ms with `cilada` 0.2 and a duration talent of 0.1 gives 5000 * 1.2 * 1.1 =
    // 6600 ms. The same length serves the hiding, its haste and what is sent to the party.
    const double ms = JS::round(u["baseMs"] * (1 + st("cilada")) *
                                (1 + RegrasHab::mods(estado().character, u.sk).duration));
    som().efeito("SFX_MAGIA_SOMBRIA");
    jogo.furtividade->entrar(u.sk, ms);
    if (const auto t = u.talento("regeneracaoAoUsar")) jogo.buffs->talent_buff("regeneracao", t["ms"]);
    if (u.talento("pressaInvisivel")) pressa_ = true, jogo.buffs->talent_buff("pressa", ms);
    if (const auto t = u.talento("invisibilidadeMassa"))
        jogo.apoio->enviar("buff:invisMassa", jogo.apoio->aliados_lista(P(), t["raioM"] * METRO),
                           dic({{"ms", ms}, {"bloqueioMs", t["bloqueioMs"]}}));
    if (const auto t = u.talento("medoEmVolta"))
        for (const Alvo& m : vivos(P(), t["raioM"] * METRO)) jogo.buffs->aplicar(m, Estado::Medo, t["ms"]);
    // The blade's talent of that kind works around whom it hits, this one around him.
    if (const auto t = u.talento("venenoEmVolta"); t && t.valor()["emVoce"].logico())
        for (const Alvo& m : vivos(P(), t["raioM"] * METRO))
            jogo.buffs->dot_mob(m, Estado::Veneno, t["acumulos"], t["ms"]);
    if (const auto t = u.talento("cloneSombras")) {
        // There is one shadow at a time: an earlier one is sent off quickly before the new one
        // takes its place in `sombra_`.
        if (sombra_) sombra_->sumir(100);
        sombra_ = &criar<Sombra>(jogo, t, P() + Vec2(-22, 4),
                                 [this](const Alvo& m) { iniciar(golpe_da_sombra(m)); });
    }
    // Nothing above waits, so this line is what makes the function a coroutine.
    co_return;
}

Tarefa<void> Ladino::golpe_da_sombra(Alvo m) {
    const Uso u = de("ataqueSombras");
    fx_de(u, "effectFrames", m->meio(), {.ms = 45, .segue = segue(m), .ancora = NO_GOLPE});
    co_await espera_ms(u.geral("fxAcertoMs"));
    // base() and not raw(): the strength of his buffs and the multipliers of the fight are not
    // reckoned into the shadow's blow.
    if (m) jogo.combate->hit_mob(m, base(u), {.cor = "#b48cff", .clone = true});
}

void Ladino::golpe_isca(const Valor& m) {
    if (sombra_ && !JS::v(m["k"])) sombra_->ferir(JS::ou(m["d"], 1.0));
}

void Ladino::ao_quadro(double) {
    // The flag is cleared together with the buff, so the haste is taken off once and not again
    // every frame.
    if (!pressa_ || jogo.furtividade->arte()) return;
    pressa_ = false;
    jogo.buffs->tirar_buff("pressa");
}
