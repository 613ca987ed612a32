/*
 * Estimates what a hero deals from his record `ch` and his status `st`: the time between plain
 * blows, the size of one, and the damage of one use of a skill, all before armour. Blows, skills
 * and lingering damage all pass through `fator`, so they can be added up. `rende_um_uso` builds on
 * `rendimento`, because a skill may strike with the plain blow, give some back or quicken them.
 * What other monsters get and what armour lets through are separate shares.
 */
#include "comum/regras/habilidades/rendimento.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/jeitos.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/tabelas.h"

namespace {

constexpr double CORPO_PX = 77, TIRO_M = 5, TIRO_MS = 1500;
constexpr double DE_AREA_NOS_OUTROS = 0.7, DE_UM_NOS_OUTROS = 0.1;  // poisons that spread, bursts

Valor combate() { return dados().obter("game")["combat"]; }

// All that makes a bare number larger on the way, with the share of critical ones.
double fator(const Valor& ch, const Valor& st) {
    const auto f = RegrasCombate::f_classe(ch["classId"].vista(), Personagem::nivel(ch));
    const auto traco = [&](const char* k) { return std::clamp(st[k].real(), 0.0, TETO_TRACO); };
    // Criticals enter as an average: crit 0.3 with critDmg 1.75 gives 1 + 0.3 * 0.75 = 1.225. A
    // critDmg below 1 counts as no bonus instead of shrinking the blow.
    const double critico = std::min(JS::ou(combate()["critCap"], 0.4), st["crit"].real()) *
                           std::max(0.0, JS::ou(st["critDmg"], 1.75) - 1);
    // Of the melee and the ranged trait only the larger counts; they are not added up.
    return f.dano * f.dano_monstro * (1 + traco("compostura")) *
           (1 + std::max(traco("corpoACorpo"), traco("distancia"))) * (1 + critico);
}

const ForcaDoRecurso* recurso_de(const Valor& ch, const Valor& spec) {
    for (const ForcaDoRecurso& r : RECURSOS)
        if (spec[r.bloco].eh_dic() && ch["classId"].vista() == r.bloco) return &r;
    return nullptr;
}

double por_ms_que_dura(const Valor& st, std::string_view dot, double acumulos) {
    const Valor e = tabelas::efeito(dot);
    // The mere presence of `danoPorAcumuloAtq` decides for attack; otherwise magic is used. With
    // mag 200, the default 0.12 and 3 stacks: 200 * 0.12 * 3 / 1000 = 0.072 per ms.
    const double por_s = e.tem("danoPorAcumuloAtq") ? st["atq"].real() * e["danoPorAcumuloAtq"].real()
                                                    : st["mag"].real() * e["danoPorAcumuloMag"].real(0.12);
    return por_s * acumulos / 1000;
}

}  // namespace

double cadencia_ms(std::string_view classe) {
    const double por_cento = JS::ou(combate()["ataqueVelClasse"][classe], 100.0);
    // 125 percent turns 1000 ms into 800. The floor of 10 percent keeps the division from zero and
    // the wait at ten times the base or less.
    return combate()["playerAttackCooldownMs"].real(1000) * 100 / std::max(10.0, por_cento);
}

Rendimento rendimento(const Valor& ch, const Valor& st) {
    const Valor &spec = st["spec"], &ataque = spec["ataquePadrao"];
    const ForcaDoRecurso* recurso = recurso_de(ch, spec);
    Rendimento r;
    r.cada_ms = cadencia_ms(ch["classId"].vista()) /
                (1 + st["velAtaque"].real() + (recurso ? recurso->velocidade : 0));
    // Applied after the speed bonus, so that no bonus brings a plain attack other than "garra"
    // below its own cadence.
    if (ataque.eh_dic() && ataque["tipo"].vista() != "garra")
        r.cada_ms = std::max(r.cada_ms, JS::ou(ataque["cadenciaMs"], TIRO_MS));
    const double cru =
        std::max(st["power"].real(),
                 ataque["tipo"].vista() == "semente" ? st["mag"].real() * ataque["fatorMag"].real(0.55) : 0);
    r.golpe = cru * fator(ch, st);
    // Stacks that burn all the time are folded into the blow as what they do until the next one.
    // This needs the final `cada_ms`: `por_ms` divides by it again.
    if (recurso && recurso->acumulos > 0)
        r.golpe += st["atq"].real() * spec[recurso->dot]["porCargaAtq"].real() * recurso->acumulos *
                   fator(ch, st) * r.cada_ms / 1000;
    return r;
}

double rende_um_golpe(const Valor& ch, const Valor& sk, const Valor& st) {
    const Valor& at = st["spec"]["attributes"];
    const auto de = [&](const char* stat, const char* no_60) {
        const double s = st[stat].real();
        // base60 holds for the stat of level 60 and shrinks with it: base60 100 at 50 of 200 gives
        // 25, plus 50 times the coefficient.
        return sk["base60"].real() * s / JS::ou(at[no_60], 1.0) + s * sk["coefficient"].real();
    };
    return std::max(de("atq", "atq60"), de("mag", "mag60")) *
           (1 + std::max(0.0, RegrasHab::mods(ch, sk).power)) * RegrasHab::estagio(Personagem::nivel(ch)) *
           fator(ch, st);
}

double rende_um_uso(const Valor& ch, const Valor& sk, const Valor& st) {
    const Jeito j = jeito(sk);
    const Rendimento comum = rendimento(ch, st);
    const double um = j.do_basico ? comum.golpe : rende_um_golpe(ch, sk, st);
    // The lingering damage is counted once per use, not once per blow. The last term is what plain
    // blows gain while the skill lasts.
    return um * j.golpes * j.fator + por_ms_que_dura(st, j.dot, j.acumulos) * fator(ch, st) * j.dot_ms +
           comum.golpe * j.devolve + comum.por_ms() * (j.velocidade + 2 * j.dano) * j.dura_ms;
}

bool de_area(const Valor& sk) { return sk["areaShape"].vista() != "single" || JS::v(sk["areaRadiusTiles"]); }

double rende_nos_outros(const Valor& sk) {
    // A negative `outros` leaves the share to the shape of the skill; zero is an answer and is
    // kept.
    const double dela = jeito(sk).outros;
    return dela >= 0 ? dela : de_area(sk) ? DE_AREA_NOS_OUTROS : DE_UM_NOS_OUTROS;
}

double alcance_do_golpe(const Valor& st) {
    const Valor& ataque = st["spec"]["ataquePadrao"];
    if (!ataque.eh_dic() || ataque["tipo"].vista() == "garra") return CORPO_PX;
    return JS::ou(ataque["alcanceM"], TIRO_M) * JS::ou(ataque["metroPx"], METRO);
}

double passa_da_armadura(const Valor& st, const Valor& monstro, double nivel_ref) {
    const bool magico = st["mag"].real() > st["atq"].real();
    double armadura =
        monstro["def"].real() * (1 - std::min(RegrasCombate::FURA_MAX, st["penetracao"].real()));
    // A magic hero meets `mdef`, even one of 0, and only without that number a part of `def`.
    if (magico)
        armadura = (monstro["mdef"].eh_numero()
                        ? monstro["mdef"].real()
                        : monstro["def"].real() * combate()["mobMdef"]["default"].real(0.8)) *
                   (1 - std::min(RegrasCombate::FURA_MAX, st["reducaoResist"].real()));
    // With a monster strength of 1, armour 0 lets everything through, 100 half and 300 a quarter.
    return 100 / (100 + RegrasCombate::forca_monstro(nivel_ref, JS::ou(monstro["level"], 1.0)) * armadura);
}
