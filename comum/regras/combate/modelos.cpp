// Kinds of monsters: how a short description becomes a record with life, attack and experience.
#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/lugares.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/texto.h"

namespace {

constexpr size_t NOME_MAX = 80;

// The fields of a description pass through here before they are used as names or keys, which bars
// other types and overlong text.
bool nome(const Valor& v) { return v.eh_texto() && texto::tamanho(v.vista()) <= NOME_MAX; }

Valor achar(const Valor& registros, const char* chave, const Valor& qual) {
    for (const Valor& r : registros.elementos())
        if (r[chave] == qual) return r;
    return {};
}

// What had something keeps at least 1 of it.
double escalado(double valor, double fator) {
    return std::max(valor > 0 ? 1.0 : 0.0, JS::round(valor * fator));
}
// A stat the record lacks stays absent instead of turning up as 0.
void escalar(const Valor& t, const char* k, double fator) {
    if (!t[k].nulo()) t.por(k, escalado(t[k].real(), fator));
}

// All kinds made here pass through efetivo at this point, so callers hand in figures that are not
// yet balanced. The chave is built from the description, so equal descriptions give equal keys.
Valor especie(const Valor& t, const Valor& rid, std::string chave, bool naval, bool elite = false) {
    return dic({{"t", RegrasCombate::efetivo(t)},
                {"elite", elite},
                {"naval", naval},
                {"rid", rid},
                {"chave", std::move(chave)}});
}

// With nf it makes the region's fallback sea monster; otherwise a pirate. A region without
// monsters gives null, since both take their level from them.
Valor do_mar(const Valor& d, const Valor& r) {
    const Valor naval = dados().obter("game")["naval"];
    if (r["monsters"].vazio() || !JS::v(naval)) return {};
    if (nome(d["nf"]))
        return especie(RegrasCombate::naval_reserva(r), r["id"], frase("nf:%s", r["id"]), true);

    if (!JS::v(naval["pirate"])) return {};
    // A pirate takes its level from the named monster, or from the region's average when no name
    // is given. A name the region does not have gives null.
    const Valor base = nome(d["n"]) ? achar(r["monsters"], "name", d["n"]) : RegrasCombate::naval_reserva(r);
    if (base.nulo()) return {};
    return especie(RegrasCombate::pirata(base["level"].real()), r["id"],
                   frase("pi:%s:%s", r["id"], nome(d["n"]) ? d["n"].vista() : ""), true);
}

Valor da_regiao(const Valor& d) {
    Valor t = achar(Lugares::regiao(d["r"].vista())["monsters"], "name", d["n"]);
    if (t.nulo()) return {};
    if (JS::v(d["nv"])) {
        // Cloned before it is marked, so that the region's own record does not become naval.
        t = t.clonar();
        t.por("naval", true);
    }
    // The key keeps el as it was asked for, but the elite flag also needs a monster of that
    // category. An ordinary monster asked for with el ends in 1 in its key and is still not elite.
    const bool el = JS::v(d["el"]);
    return especie(t, d["r"], frase("r:%s:%s:%d", d["r"], d["n"], el ? 1 : 0), JS::v(d["nv"]),
                   el && t["category"].vista() == "elite");
}

// The ordinary monster whose level comes nearest.
Valor comum_do_nivel(double nivel) {
    Valor perto;
    double menos = HUGE_VAL;
    const Valor regioes = dados().obter("regions")["regions"];
    for (const Valor& r : regioes.elementos())
        for (const Valor& m : r["monsters"].elementos()) {
            // Monsters without a positive level or life are no use as a yardstick and are skipped
            // along with elites.
            if (m["category"].vista() == "elite" || !(m["level"].real() > 0) || !(m["hp"].real() > 0))
                continue;
            const double longe = std::abs(m["level"].real() - nivel);
            // On a tie the first in the data stays, so 10 and 14 are equally near to 12 and the
            // earlier one is returned.
            if (longe < menos) menos = longe, perto = m;
        }
    return perto;
}

}  // namespace

// Reads the description by which field it has, in this order: f for fauna, nf and pi for the sea,
// then r with n for a region's monster. The first one present decides, even if it leads to null.
Valor RegrasCombate::tipo(const Valor& d) {
    if (nome(d["f"])) {
        const Valor r = Lugares::regiao(d["r"].vista()),
                    animal = dados().obter("animals")["wild"][d["f"].vista()];
        if (r.nulo() || animal.nulo()) return {};
        return especie(fauna(animal, r["levelMin"].real()), r["id"], frase("f:%s:%s", d["f"], r["id"]),
                       false);
    }
    if (nome(d["nf"])) return do_mar(d, Lugares::regiao(d["nf"].vista()));
    if (nome(d["pi"])) return do_mar(d, Lugares::regiao(d["pi"].vista()));
    const Valor r = nome(d["r"]) && nome(d["n"]) ? da_regiao(d) : Valor();
    // A quest's dungeon wants its monsters at another level than they have elsewhere.
    if (!r.nulo() && d["nivel"].real() > 0) r.por("t", escalar_para(r["t"], d["nivel"].real()));
    return r;
}

// Applies the balance factors for the level to a copy. The _doc field marks a finished record and
// makes a second call return it unchanged, which matters because escalar_para receives records
// that have already been through here.
Valor RegrasCombate::efetivo(const Valor& t) {
    const Valor balanco = dados().obter("game")["balanco"];
    if (!JS::v(t) || balanco.nulo() || t.tem("_doc")) return t;
    // Levels are rounded and held to 1 to 60, then made into a position from 0 to 59 in the factor
    // lists.
    const auto i = static_cast<int64_t>(std::clamp(JS::round(JS::ou(t["level"], 1)), 1.0, 60.0)) - 1;

    const Valor& ritmo = balanco["pveRitmo"];
    const std::string categoria = JS::ou(t["category"], "comum");
    const Valor categorias = JS::ou(ritmo["categorias"], lista({"comum", "veterano", "elite"}));
    const auto todas = categorias.elementos();
    // The pace is on unless the data turns it off, and then only for the listed categories.
    const bool no_ritmo = ritmo.eh_dic() && ritmo["ativo"].logico(true) &&
                          std::find(todas.begin(), todas.end(), Valor(categoria)) != todas.end();
    const Valor novo = t.clonar();
    // The figures from before the scaling are kept here, so this must come ahead of the loops.
    novo.por("_doc", dic({{"hp", t["hp"]}, {"atq", t["atq"]}, {"def", t["def"]}, {"mdef", t["mdef"]}}));
    for (const auto& [k, fator] :
         {std::pair{"hp", "fHP"}, {"atq", "fATK"}, {"def", "fDEF"}, {"mdef", "fDEF"}})
        escalar(novo, k, balanco[fator][i].real(1));
    // A second factor on top of the first: hp 100 at 1.5 and then 1.2 ends at 180. Experience is
    // changed only here, and the defences not at all.
    if (no_ritmo)
        for (const char* k : {"hp", "atq", "xp"}) escalar(novo, k, ritmo[k][i].real(1));
    return novo;
}

// Moves a monster to another level by the ratio between the ordinary monsters nearest to the two
// levels. If those have 200 and 800 hp, a monster of 300 gets 1200 and keeps its own character.
// The copied _doc prevents a later efetivo from balancing it again.
Valor RegrasCombate::escalar_para(const Valor& t, double nivel) {
    const Valor de = efetivo(comum_do_nivel(JS::ou(t["level"], 1))), para = efetivo(comum_do_nivel(nivel));
    if (!JS::v(t) || de.nulo() || !(nivel > 0)) return t;
    const Valor novo = t.clonar();
    // Magic defence follows the ratio of def.
    for (const auto& [k, como] : {std::pair{"hp", "hp"}, {"atq", "atq"}, {"def", "def"}, {"mdef", "def"}}) {
        const double a = de[como].real(), b = para[como].real();
        // A zero on either side gives no usable ratio, and the figure stays as it was.
        escalar(novo, k, a > 0 && b > 0 ? b / a : 1);
    }
    novo.por("level", nivel);
    // A rescaled monster gives no experience from its own record.
    novo.por("xp", 0);
    return novo;
}

// An animal with a faixa is chosen by the region's lowest level alone, bounds included, and its
// biomes are not asked. Without one the biome decides. Guarded animals never appear.
std::vector<std::pair<std::string, Valor>> RegrasCombate::fauna_da_regiao(const Valor& regiao,
                                                                          std::string_view bioma) {
    std::vector<std::pair<std::string, Valor>> r;
    const Valor selvagens = dados().obter("animals")["wild"];
    for (const auto& [chave, animal] : selvagens.itens()) {
        if (JS::v(animal["guardado"])) continue;
        const Valor& faixa = animal["faixa"];
        // A region without a level counts as -1, which falls below any range that starts at 0 or
        // more.
        const double nivel = regiao["levelMin"].real(-1);
        const auto biomas = animal["biomes"].elementos();
        if (faixa.eh_lista() ? nivel >= faixa[0].real() && nivel <= faixa[1].real()
                             : std::find(biomas.begin(), biomas.end(), Valor(bioma)) != biomas.end())
            r.emplace_back(chave, animal);
    }
    return r;
}

// Those that attack strike as the monsters around them do.
Valor RegrasCombate::fauna(const Valor& animal, double nivel) {
    const Valor cfg = dados().obter("servidor")["combate"]["fauna"];
    // A straight line from the server's figures: a base of 20 and 5 per level give 70 at level 10.
    const auto curva = [&](const char* base, const char* por_nivel) {
        return cfg[base].real() + nivel * cfg[por_nivel].real();
    };
    // Only aggressive animals get an attack, taken unbalanced from the nearest ordinary monster so
    // that efetivo scales it once, in especie. Peaceful ones have 0, which scaling leaves at 0.
    const bool bravo = JS::v(animal["aggressive"]);
    const Valor t = dic({{"name", animal["name"]},
                         {"level", nivel},
                         {"hp", curva("vidaBase", "vidaPorNivel")},
                         {"atq", bravo ? comum_do_nivel(nivel)["atq"].real() : 0},
                         {"def", curva("defesaBase", "defesaPorNivel")},
                         {"xp", curva("xpBase", "xpPorNivel")},
                         {"category", "comum"},
                         {"passive", !bravo},
                         {"drops", animal["drops"]},
                         {"fauna", true}});
    if (JS::v(animal["scale"])) t.por("scale", animal["scale"]);
    return t;
}

// The first entry that names the region or the biome wins, so narrower ones belong ahead of
// broader ones. Its missing sprite falls back on the animal's, and the name is empty when no entry
// matches.
RegrasCombate::Visual RegrasCombate::fauna_visual(const Valor& animal, std::string_view regiao,
                                                  std::string_view bioma) {
    for (const Valor& v : animal["visualLugar"].elementos())
        if (contem(v["regioes"], regiao) || contem(v["biomas"], bioma))
            return {JS::ou(v["sprite"], animal["sprite"]).texto(), v["nome"].texto()};
    return {animal["sprite"].texto(), ""};
}

Valor RegrasCombate::naval_reserva(const Valor& regiao) {
    const Valor cfg = dados().obter("game")["naval"]["fallback"];
    double soma = 0;
    for (const Valor& m : regiao["monsters"].elementos()) soma += m["level"].real();
    // The average level of all the region's monsters, elites included: 10, 12 and 15 give 12. The
    // divisor is at least 1, so an empty region gives 0 instead of dividing by zero.
    const double nivel =
        JS::round(soma / std::max<double>(1, static_cast<double>(regiao["monsters"].tamanho())));
    const auto curva = [&](const char* por_nivel, double base) {
        return JS::round(cfg[por_nivel].real() * nivel + base);
    };
    return dic({{"name", frase("%s de %s", cfg["name"], regiao["name"])},
                {"level", nivel},
                {"hp", curva("hpPerLv", 60)},
                {"atq", curva("atqPerLv", 6)},
                {"def", curva("defPerLv", 4)},
                {"xp", curva("xpPerLv", 20)},
                {"category", "comum"},
                {"naval", true}});
}

// All figures grow in a straight line with the level. The category "raro" is not in the default
// pace list of efetivo, so unless the data adds it a pirate gets only the first set of factors.
// Its drops are a text, not a list, which is the form the word search of SorteioSaque reads.
Valor RegrasCombate::pirata(double nivel) {
    const Valor cfg = dados().obter("game")["naval"]["pirate"];
    const auto de = [&](const char* k) { return cfg[k].real(); };
    return dic({{"name", frase("%s Lv%s", cfg["name"], nivel)},
                {"level", nivel},
                {"hp", de("hpBase") + de("hpPerLv") * nivel},
                {"atq", JS::round(de("atqBase") + de("atqPerLv") * nivel)},
                {"def", JS::round(de("defPerLv") * nivel)},
                {"xp", de("xpPerLv") * nivel},
                {"category", "raro"},
                {"pirate", true},
                {"proj", "canhao"},
                {"coinMult", cfg["coinMult"]},
                {"drops", "material regional"}});
}
