// What a blow takes from a character, and the most that one of its own may deal.
#include <algorithm>
#include <cmath>

#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"

namespace {

// Buffs may add at most 100%, and a parried blow keeps 85% of its damage.
constexpr double BUFF_MAX = 1, APARADO = 0.85;
constexpr double K_PADRAO = 100;

// What softens each kind of damage that goes on.
constexpr std::pair<std::string_view, const char*> RESISTENCIAS[] = {{"queimadura", "resFogo"},
                                                                     {"queimaduraFrio", "resGelo"},
                                                                     {"sangramentoHeroi", "resSangue"},
                                                                     {"veneno", "resVeneno"}};

// However many there are, each stat at most doubles: they are the word of the player's game.
void aplicar_buffs(const Valor& d, const Valor& buffs, double agora) {
    // The values before any buff are kept because d changes as buffs multiply it. Two buffs of 0.6
    // take 100 to 160 and then 256, which is cut back to 200.
    const Valor sem = dic();
    sem.fundir(d);
    const auto fortalecer = [&](const Valor& buff, std::string_view k) {
        // A buff for a stat the record lacks is ignored rather than creating it.
        if (!d.tem(k)) return;
        d.por(k, JS::round(d[k].real() * (1 + buff["value"].real())));
        if (const double teto = sem[k].real() * (1 + BUFF_MAX); d[k].real() > teto) d.por(k, teto);
    };
    for (const Valor& buff : buffs.elementos()) {
        if (!(buff["until"].real() > agora) || !buff["value"].eh_numero()) continue;
        // A list in stats takes the place of the single stat, so one buff is not applied both
        // ways.
        if (!buff["stats"].eh_lista()) fortalecer(buff, buff["stat"].vista());
        for (const Valor& k : buff["stats"].elementos()) fortalecer(buff, k.vista());
    }
}

double ao_menos_1(double dano) { return std::max(1.0, JS::round(dano)); }

}  // namespace

// Takes the status, lays the player's buffs on it and then calls acrescentar. That order keeps
// what acrescentar adds out of the doubling limit. Null when there is no status.
Valor RegrasCombate::defesa(const Valor& ch) {
    const double agora = JS::agora();
    const Valor d = status(ch, agora);
    if (d.nulo()) return {};
    aplicar_buffs(d, ch["buffs"], agora);
    acrescentar(ch, d, agora);
    return d;
}

// A kind that is not in the list has no resistance, so its damage goes through whole.
double RegrasCombate::resistencia(const Valor& status, std::string_view dot) {
    const auto* r = std::ranges::find(RESISTENCIAS, dot, &std::pair<std::string_view, const char*>::first);
    return r == std::end(RESISTENCIAS) ? 0 : status[r->second].real();
}

// Dodge comes first and ends everything; then come the block roll, defence, the class cut against
// monsters, and last resistance or parry and the block itself. Damage is rounded and held to at
// least 1 after each reduction, so a blow that lands never does 0.
Valor RegrasCombate::dano_recebido(const Valor& ch, const Ataque& a, Acaso& acaso) {
    const Valor d = defesa(ch), game = dados().obter("game");
    if (d.nulo()) return dic({{"dano", ao_menos_1(a.valor)}});
    const Valor &combate = game["combat"], &balanco = game["balanco"];
    // An attacker without a level counts as having the target's own. The limits 1 to 60 also keep
    // the index into the K table, which is this level minus 1, from going below its start.
    const double nivel = Personagem::nivel(ch),
                 de_quem = std::clamp(JS::round(a.nivel > 0 ? a.nivel : nivel), 1.0, 60.0);

    // Only precision above 1 eats into evasion: 0.2 against a precision of 1.05 leaves 0.15.
    // Damage over time cannot be dodged.
    if (!a.dot && acaso() < d["evasao"].real() - std::max(0.0, a.precisao - 1))
        return dic({{"esquivou", true}, {"dano", 0}});
    // By default each level the attacker is ahead takes 3% off the block chance: 0.2 becomes 0.17
    // at five levels. A weaker attacker raises it.
    const double chance =
        d["bloqueio"].real() * (1 - (de_quem - nivel) * combate["bloqueioPorNivel"].real(0.03));
    const bool bloqueou = !a.dot && !a.nao_bloqueavel && chance > 0 && acaso() < chance;

    // Penetration is capped at FURA_MAX. For magic a second reduction with the same cap multiplies
    // what is left, instead of being added to the first.
    double defesa = d[a.magico ? "mdef" : "def"].real() * (1 - std::min(FURA_MAX, a.penetracao));
    if (a.magico) defesa *= 1 - std::min(FURA_MAX, a.reducao_resist);
    if (!a.jogador) defesa *= f_classe(ch["classId"].vista(), nivel).def_monstro;
    const double k = JS::ou(balanco[a.magico ? "Kpm" : "Kp"][static_cast<int64_t>(de_quem) - 1], K_PADRAO);
    // With k at 100 and a defence of 100 half the blow remains: 200 becomes 100, then varies
    // between 90 and 110. Higher defence always helps, but less and less.
    double dano = ao_menos_1(a.valor * k / (k + defesa) * (a.magico ? 1 - d["resist"].real() : 1) *
                             (0.9 + acaso() * 0.2));
    if (!a.jogador && !a.pet) {
        // This is a percent per class, held to 90 so that some damage remains. Players and pets
        // are not subject to it.
        const double corte = std::clamp(balanco["reducaoMonstro"][ch["classId"].vista()].real(), 0.0, 90.0);
        dano = ao_menos_1(dano * (1 - corte / 100));
    }

    double fator = 1 - d[a.jogador ? "resiliencia" : "tenacidade"].real();
    bool aparou = false;
    // Damage over time meets the resistance to its kind and is never parried; direct blows can be
    // parried unless they are unblockable.
    if (a.dot)
        fator *= 1 - resistencia(d, a.dot_tipo);
    else if (!a.nao_bloqueavel && d["aparar"].real() > 0 && acaso() < d["aparar"].real())
        aparou = true, fator *= APARADO;
    dano = ao_menos_1(dano * fator);
    if (bloqueou) dano = ao_menos_1(dano * (1 - combate["bloqueioReduz"].real(0.5)));
    return dic({{"dano", dano}, {"bloqueou", bloqueou}, {"aparou", aparou}});
}

// Scales base60 by how the stat compares with its reference value, then adds the coefficient's
// part. A base of 300, atq 500 against 1000 and coefficient 0.5 give 150 + 250 = 400. The largest
// of the attack, magic and power figures wins.
double RegrasCombate::golpe_cru(const Valor& status, const Valor& atributos, const Valor& habilidade) {
    const double base = JS::ou(habilidade["base60"], 0.0), coef = JS::ou(habilidade["coefficient"], 0.0);
    const auto de = [&](const char* stat, const char* no_60) {
        const double s = status[stat].real();
        return base * s / JS::ou(atributos[no_60], 1.0) + s * coef;
    };
    return std::max({status["power"].real(), de("atq", "atq60"), de("mag", "mag60")});
}

// Assumes the best case: a critical hit and, if it helps, the bonus against monsters. Those two
// factors count as at least 1, so neither can lower the ceiling.
double RegrasCombate::teto_de_golpe(const Valor& ch, const Valor& status, double cru, double folga) {
    const FatorClasse f = f_classe(ch["classId"].vista(), Personagem::nivel(ch));
    return std::ceil(cru * f.dano * std::max(1.0, f.dano_monstro) * std::max(1.0, status["critDmg"].real()) *
                     folga);
}

// Looks through every skill of every specialization of the class, whichever one is in use, and
// starts from power so that a class without skills still has a ceiling. Without a status it is 0.
double RegrasCombate::max_golpe(const Valor& ch, double folga) {
    const Valor s = status(ch, JS::agora());
    if (s.nulo()) return 0;
    double cru = s["power"].real();
    for (const Valor& spec : s["cls"]["specializations"].elementos())
        for (const Valor& sk : spec["skills"].elementos())
            cru = std::max(cru, golpe_cru(s, spec["attributes"], sk));
    return teto_de_golpe(ch, s, cru, folga);
}

RegrasCombate::Ofensa RegrasCombate::ofensa_pvp(const Valor& ch, double distancia_m) {
    const double agora = JS::agora();
    const Valor s = status(ch, agora);
    if (s.nulo()) return {};
    acrescentar(ch, s, agora);
    const double lugar = s[distancia_m <= PERTO_M ? "corpoACorpo" : "distancia"].real();
    // Bravura and the bonus for the distance multiply: 0.1 and 0.2 give 1.1 × 1.2 − 1 = 0.32.
    // Exactly PERTO_M still counts as close.
    return {(1 + s["bravura"].real()) * (1 + lugar) - 1, s["penetracao"].real(), s["reducaoResist"].real(),
            s["precisao"].real()};
}
