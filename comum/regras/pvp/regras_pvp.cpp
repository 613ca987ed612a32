/*
 * Reckons a blow between two players. do_golpe and da_skill give its strength before luck and
 * critico draws a multiplier; rolar then takes a claimed strength, raises it by the attacker's
 * bonus and the factor of the pair, lets RegrasCombate::dano_recebido settle the defence and caps
 * what is left by the target's life.
 */
#include "comum/regras/pvp/regras_pvp.h"

#include <algorithm>
#include <cmath>

#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/regras_hab.h"

namespace {

constexpr double XP_SEM_MONSTROS = 100;

Valor pvp() { return dados().obter("game")["pvp"]; }

// Between pairs [level, factor] in any order.
double por_nivel(const Valor& pares, double nivel) {
    const Valor em_ordem =
        JS::ordenar(pares, [](const Valor& a, const Valor& b) { return a[0].real() - b[0].real(); });
    // The last pair below the level is kept here. With [10, 1] and [20, 2] level 15 gives 1 + 1 *
    // 5 / 10 = 1.5; below 10 the first factor holds, above 20 the last one, and without pairs it
    // is 1.
    Valor antes;
    for (const Valor& par : em_ordem.elementos()) {
        if (par.tamanho() < 2) continue;
        const double n = par[0].real(), f = par[1].real();
        if (n >= nivel) {
            if (antes.nulo() || n <= antes[0].real()) return f;
            const double de = antes[0].real(), era = antes[1].real();
            return era + (f - era) * (nivel - de) / (n - de);
        }
        antes = par;
    }
    return antes.nulo() ? 1 : antes[1].real();
}

}  // namespace

bool RegrasPvp::em_guerra() {
    const Valor lados = dados().obter("game")["faccoes"];
    return JS::v(lados["ativo"]) && lados["guerra"].logico(true);
}

double RegrasPvp::do_golpe(double ataque) { return ataque * pvp()["danoMult"].real(0.85); }

double RegrasPvp::da_skill(const Valor& ch, const Valor& sk, const Valor& st) {
    const double base = sk["base60"].real(), coef = sk["coefficient"].real();
    if ((base == 0 && coef == 0) || sk["targetType"].vista() == "ally") return 0;
    const bool magico = sk["damageType"].vista() == "magico";
    // The base part scales with his attack against mag60 or atq60, the other part with the attack
    // alone: base 200, coefficient 0.5, attack 300 and a reference of 600 give 100 + 150 = 250
    // before the multipliers. The floor of 0.001 keeps the divisor above 0.
    const double s = st[magico ? "mag" : "atq"].real(),
                 no_60 = std::max(0.001, JS::ou(st["spec"]["attributes"][magico ? "mag60" : "atq60"], 1.0));
    return do_golpe((base * s / no_60 + s * coef) * (1 + RegrasHab::mods(ch, sk).power) *
                    RegrasHab::estagio(Personagem::nivel(ch)));
}

double RegrasPvp::critico(const Valor& st, Acaso& acaso) {
    const Valor combate = dados().obter("game")["combat"];
    // The cap limits the chance, not the multiplier: a crit of 0.6 under a cap of 0.4 succeeds
    // only on draws below 0.4.
    if (acaso() >= std::min(JS::ou(combate["critCap"], 0.4), st["crit"].real())) return 1;
    return JS::ou(st["critDmg"], JS::ou(combate["critMult"], 1.75));
}

double RegrasPvp::fator(const Valor& quem, const Valor& alvo) {
    const double nivel = Personagem::nivel(quem);
    const std::string_view classe = quem["classId"].vista();
    const RegrasCombate::FatorPvp dele = RegrasCombate::pvp_classe(classe, nivel);
    // The attacker's class counts by what it deals, the target's by what it takes, so swapping the
    // two may change the result. The ordinary class factor joins in only where the attacker's
    // entry has por_nivel set.
    return por_nivel(pvp()["balanco"]["danoPorNivel"], nivel) * dele.dano *
           (dele.por_nivel ? RegrasCombate::f_classe(classe, nivel).dano : 1) *
           RegrasCombate::pvp_classe(alvo["classId"].vista(), Personagem::nivel(alvo)).recebe;
}

Valor RegrasPvp::rolar(const Valor& quem, const Valor& alvo, const Golpe& g, Acaso& acaso) {
    const RegrasCombate::Ofensa o = RegrasCombate::ofensa_pvp(quem, g.metros);
    const Valor r = RegrasCombate::dano_recebido(alvo,
                                                 {.valor = g.dano * (1 + o.bonus) * fator(quem, alvo),
                                                  .nivel = Personagem::nivel(quem),
                                                  .magico = g.magico,
                                                  .precisao = o.precisao,
                                                  .penetracao = o.penetracao,
                                                  .reducao_resist = o.reducao_resist,
                                                  .jogador = true},
                                                 acaso);
    // However strong he is, nobody falls at one blow.
    const double parte = pvp()["balanco"]["golpeMaxPctVida"].real();
    // The cap is a share of the full life, not of what he has left, and a share of 0 turns it off.
    // With 2000 life and a share of 0.35 a blow of 900 becomes 700; the floor of 1 keeps a tiny
    // share from rounding the blow down to nothing.
    const double vida = RegrasCombate::status(alvo, JS::agora())["maxHp"].real();
    if (!JS::v(r["esquivou"]) && parte > 0 && vida > 0)
        r.por("dano", std::min(r["dano"].real(), std::max(1.0, JS::round(vida * parte))));
    return r;
}

double RegrasPvp::xp_ref(double nivel) {
    double longe = HUGE_VAL, xp = 0;
    for (const Valor& regiao : dados().obter("regions")["regions"].elementos())
        for (const Valor& m : regiao["monsters"].elementos()) {
            if (JS::ou(m["category"], "comum") != "comum") continue;
            const double d = std::abs(m["level"].real() - nivel), dele = m["xp"].real();
            // The nearest level wins, and of two equally near the one that gives more: for level
            // 10, monsters of level 8 with 40 and of level 12 with 70 make 70.
            if (d > longe || (d == longe && dele >= xp)) continue;
            longe = d, xp = dele;
        }
    return xp > 0 ? xp : XP_SEM_MONSTROS;
}
