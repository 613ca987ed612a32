/*
 * Works out what a skill costs, how soon it is ready, how far it reaches and how hard it may hit,
 * from the hero's record and the class table. `spec` comes first, as it decides which skills and
 * passives are his. Talents then enter in two ways: `mods` gives shares that multiply, `efeitos`
 * and `talento_soma` give fixed amounts that are added or taken off. Lower limits are applied
 * after the talents, so that no pile of them gets below. Functions that need his status make it
 * themselves when `st` is null, so passing it on saves reckoning it again.
 */
#include "comum/regras/habilidades/regras_hab.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/regras/classes/regras_terceira.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/licencas.h"
#include "comum/texto.h"

namespace {

// What counts for a skill whose record is silent; `RECARGA_MIN` is instead the smallest factor
// that the shares of talents may leave of a cooldown.
constexpr double RECARGA_MS = 5000, RECARGA_MIN = 0.2, MANA_PADRAO = 50;
constexpr double ALCANCE_M = 3, FAIXA_M = 4.5, MENOR_ALCANCE_M = 1.2, AREA_M = 2.2;

Valor por_id(const Valor& registros, std::string_view id) {
    for (const Valor& r : registros.elementos())
        if (r["id"].vista() == id) return r;
    return {};
}

double metro(const Valor& sk) { return JS::ou(sk["metroPx"], METRO); }
// What talents add to that number, whatever else they do.
double soma_de(const std::vector<Valor>& efeitos, std::string_view campo) {
    double n = 0;
    for (const Valor& e : efeitos) n += e[campo].real();
    return n;
}

// A talent's field names a skill by its id or by its profile; or several of them.
bool nomeia(const Valor& campo, const Valor& sk) {
    // Lists are searched in depth. `JS::v` stands first so that an absent field is not compared
    // with a profile that the skill may lack too.
    const auto e = campo.elementos();
    return JS::v(campo) && (campo == sk["id"] || campo == sk["combatProfile"] ||
                            std::any_of(e.begin(), e.end(), [&](const Valor& um) { return nomeia(um, sk); }));
}

// With `campo` the skills are named by that field of the row's own record, otherwise by `quais` in
// the row, where "*" means all of them.
bool apressa(const Licenca& l, const Valor& sk) {
    return l.linha.tem("campo") ? nomeia(l.dele[l.linha["campo"].vista()], sk)
                                : l.quais() == "*" || nomeia(l.linha["quais"], sk);
}

struct Controle {
    const char* tipo;
    double ms;
    std::initializer_list<std::string_view> palavras;
};
// A skill says in its text what it does; the first row that fits counts.
const Controle CONTROLES[] = {{"atordoamento", 1500, {"atordo", "congelar por", "congela o"}},
                              {"enraizado", 2000, {"enraiz", "imobiliz", "prende o alvo"}},
                              {"medo", 1500, {"medo", "amedront"}},
                              {"desaceleracao", 3000, {"desacelera", "lentid"}},
                              {"queimaduraFrio", 4000, {"queimadura de frio"}},
                              {"sangramento", 5000, {"sangramento", "sangrar"}},
                              {"veneno", 5000, {"veneno", "envenen"}},
                              {"queimadura", 5000, {"queimadura", "incendi"}}};

bool diz(std::string_view texto, const std::initializer_list<std::string_view>& palavras) {
    return std::any_of(palavras.begin(), palavras.end(),
                       [&](std::string_view p) { return texto.find(p) != texto.npos; });
}

// `aqui` belongs to the caller because a reference to it may be returned; it has to live as long
// as the result is used.
const Valor& ou_status(const Valor& st, const Valor& ch, Valor& aqui) {
    return st.nulo() ? aqui = RegrasCombate::status(ch, JS::agora()) : st;
}

}  // namespace

// A specialization that the class does not have, or none chosen yet, falls back to the first one.
Valor RegrasHab::spec(const Valor& ch) {
    const Valor tabela = dados().obter("classes");
    for (const Valor& cls : tabela["classes"].elementos()) {
        if (!(cls["id"] == ch["classId"])) continue;
        for (const Valor& s : cls["specializations"].elementos())
            if (s["id"] == ch["specId"]) return s;
        return cls["specializations"][0];
    }
    return {};
}

Valor RegrasHab::skill(const Valor& ch, std::string_view id) {
    const Valor sk = por_id(spec(ch)["skills"], id);
    return sk.nulo() ? RegrasTerceira::ult(ch, id) : sk;
}

bool RegrasHab::aberta(const Valor& ch, const Valor& dela) {
    return Personagem::nivel(ch) >= JS::ou(dela["unlockLevel"], 1);
}

// Doubles and unknown ids still use up their place: of the bar a, a, b, c only a and b count, for
// c stands in the fourth.
std::vector<Valor> RegrasHab::passivas(const Valor& ch, const Valor& spec, bool todas) {
    std::vector<Valor> r;
    const auto postas = ch["passBar"].elementos();
    for (size_t i = 0; i < std::min(postas.size(), PASSIVAS); ++i) {
        if (std::find(postas.begin(), postas.begin() + static_cast<long>(i), postas[i]) !=
            postas.begin() + static_cast<long>(i))
            continue;
        const Valor p = por_id(spec["passives"], postas[i].vista());
        if (!p.nulo() && (todas || aberta(ch, p))) r.push_back(p);
    }
    return r;
}

// Talents change the percentage, which never falls below 1 unless the skill is free by `semMana`.
// With 10 %, a `cost` of -0.2 and 50 mana at most, it is 8 % and thus 4 mana.
double RegrasHab::custo(const Valor& ch, const Valor& sk, const Valor& st) {
    if (JS::v(sk["semMana"])) return 0;
    Valor aqui;
    const double pct = std::max(1.0, RegrasCombate::custo_mana_pct(sk) * (1 + mods(ch, sk).cost));
    return JS::round(JS::ou(ou_status(st, ch, aqui)["maxMana"], MANA_PADRAO) * pct / 100);
}

// The order matters: first the shares of talents, then their fixed ms, then the share from his
// status on what is left. 10000 ms with a `cooldown` of -0.3 make 7000, less 1000 fixed 6000, less
// a tenth 5400.
double RegrasHab::recarga(const Valor& ch, const Valor& sk, const Valor& st) {
    Valor aqui;
    const double ms =
        JS::ou(sk["cooldownMs"], RECARGA_MS) * std::max(RECARGA_MIN, 1 + mods(ch, sk).cooldown) -
        talento_soma(ch, sk, "recargaMenos", "ms") - talento_soma(ch, sk, "infernoCongelado", "recargaMs");
    return std::max(RECARGA_MENOR_MS, ms * (1 - RegrasCombate::menos_recarga(ou_status(st, ch, aqui))));
}

double RegrasHab::alcance(const Valor& ch, const Valor& sk) {
    const double padrao = sk["targetType"].vista() == "direcao" ? FAIXA_M : ALCANCE_M,
                 m = JS::ou(sk["rangeTiles"], padrao) + soma_de(efeitos(ch, sk), "alcanceM");
    return std::max(MENOR_ALCANCE_M, m * (1 + mods(ch, sk).range)) * metro(sk);
}

double RegrasHab::raio(const Valor& ch, const Valor& sk) {
    const auto seus = efeitos(ch, sk);
    double m = JS::ou(sk["areaRadiusTiles"],
                      JS::ou(dados().obter("game")["combat"]["aoeDefaultRadiusTiles"], AREA_M));
    // These two kinds replace the radius instead of adding to it, so they must come before the
    // sums below, or they would wipe them out.
    for (const Valor& e : seus)
        if (e["tipo"].vista() == "posicoesProximas" || e["tipo"].vista() == "dissonancia")
            m = e["raioM"].real(m);
    m += soma_de(seus, "raioMaisM") + talento_soma(ch, sk, "raioMais", "m") +
         talento_soma(ch, sk, "infernoCongelado", "areaM");
    return m * metro(sk);
}

bool RegrasHab::dinamica(const Valor& ch, const Valor& sk) {
    // `recargaMenos` is left out because `recarga` already takes it off as a fixed amount. Any
    // other kind that begins with "recarga" counts here by its name alone.
    for (const Valor& e : efeitos(ch, sk))
        if (e["tipo"].vista().starts_with("recarga") && e["tipo"].vista() != "recargaMenos") return true;
    // "adianta" is asked of this skill alone, "apressa" of all that he has, since another skill or
    // a passive may hurry this one.
    return !licencas(ch, sk, "adianta").empty() ||
           std::ranges::any_of(licencas(ch, "apressa"), [&](const Licenca& l) { return apressa(l, sk); });
}

bool RegrasHab::dois_usos(const Valor& ch, const Valor& sk) { return !licencas(ch, sk, "duas").empty(); }

// Steps, not a slope: level 49 still has 1.25, level 50 has 1.4.
double RegrasHab::estagio(double nivel) {
    return nivel >= 60 ? 1.58 : nivel >= 50 ? 1.4 : nivel >= 40 ? 1.25 : nivel >= 30 ? 1.12 : 1;
}

// Talents that take power away do not lower this limit; only a gain raises it. Without a status it
// is 0.
double RegrasHab::max_golpe(const Valor& ch, const Valor& sk, double folga, const Valor& st) {
    Valor aqui;
    const Valor& s = ou_status(st, ch, aqui);
    if (s.nulo()) return 0;
    const double cru = RegrasCombate::golpe_cru(s, s["spec"]["attributes"], sk);
    return RegrasCombate::teto_de_golpe(ch, s, cru * (1 + std::max(0.0, mods(ch, sk).power)), folga);
}

double RegrasHab::max_basico(const Valor& ch, double folga, const Valor& st) {
    Valor aqui;
    const Valor& s = ou_status(st, ch, aqui);
    return s.nulo() ? 0 : RegrasCombate::teto_de_golpe(ch, s, s["power"].real(), folga);
}

// A length in `atordoaMs` goes before the text, but is cut at twice the usual stun: 5000 becomes
// 3000 with the 1500 of the table, or 2000 if `duracoes` says 1000. Otherwise the description
// decides, and without a fitting word the result is null.
Valor RegrasHab::efeito_pvp(const Valor& sk, const Valor& duracoes) {
    const auto dura = [&](const Controle& c) { return duracoes[c.tipo].real(c.ms); };
    if (const double ms = JS::ou(sk["atordoaMs"], 0.0); ms > 0)
        return dic({{"tipo", CONTROLES[0].tipo}, {"ms", std::min(ms, 2 * dura(CONTROLES[0]))}});
    const std::string texto = texto::minusculo(sk["description"].vista());
    for (const Controle& c : CONTROLES)
        if (diz(texto, c.palavras)) return dic({{"tipo", c.tipo}, {"ms", dura(c)}});
    return {};
}
