// A stroke of work: how long, on what, how much of it.
#include <algorithm>
#include <cmath>
#include <limits>

#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

// Reckons one stroke of work from the tables, with the constants here for what they leave out.
// no_de first settles which resources may come from a piece, or why none can, and sortear_recurso
// then draws one from that pool. Duration, amount and experience are worked out apart from each
// other, from the levels of resource and profession. chance_dobro gives the chance that qtd_golpe
// turns into pieces.
constexpr double BASE_MS = 1800, POR_NIVEL_MS = 45, REDUCAO = 0.025, MINIMO = 0.35;
constexpr double POR_NIVEL_PROF = 0.005, MAX_PROF = 0.3, POR_FAIXA = 0.05;
constexpr double NIVEL_MAX = 60, GOLPE_MAX = 3;

double nivel_de(const Valor& recurso) { return JS::ou(recurso["level"], 1.0); }

}  // namespace

double RegrasColeta::work_time(std::string_view tipo, double nivel_recurso, double nivel_prof) {
    const Valor t = dados().obter("resources")["tempo"];
    // A `tempo` table has to carry both base and porNivel, for the constants step in only when the
    // whole table is missing. The other fields fall back one by one.
    const double base = t.eh_dic() ? t["base"].real() : BASE_MS,
                 por_nivel = t.eh_dic() ? t["porNivel"].real() : POR_NIVEL_MS;
    // Each level above the resource takes 2.5% off, down to 35% at 26 levels. Resource 10 with
    // profession 20 gives (1800 + 450) * 0.75 = 1687.5 ms before rounding. Being below the
    // resource adds nothing.
    const double f = std::max(JS::ou(t["minimo"], MINIMO),
                              1 - std::max(0.0, nivel_prof - nivel_recurso) * JS::ou(t["reducao"], REDUCAO));
    return JS::round((base + nivel_recurso * por_nivel) * JS::ou(t["tipo"][tipo], 1.0) * f);
}

double RegrasColeta::gather_qty(double nivel, Acaso& acaso) {
    const Valor q = dados().obter("resources")["quantidade"];
    const Valor novato = JS::nz(q["nv1"], lista({70, 25, 5})),
                mestre = JS::nz(q["nv60"], lista({30, 40, 30}));
    // Weights slide in a straight line from novice to master: halfway, at level 30.5, the built-in
    // ones are 50, 32.5 and 17.5.
    const double t = std::clamp((nivel - 1) / (NIVEL_MAX - 1), 0.0, 1.0);
    double peso[3], soma = 0;
    for (size_t i = 0; i < 3; ++i)
        soma += peso[i] = novato[i].real() + (mestre[i].real() - novato[i].real()) * t;
    // Scaled by the sum, so the weights of a table need not add up to 100.
    double r = acaso() * soma;
    for (size_t i = 0; i < 3; ++i)
        if ((r -= peso[i]) < 0) return static_cast<double>(i) + 1;
    // Reached when all weights are zero or rounding leaves a rest.
    return 1;
}

double RegrasColeta::chance_dobro(double nivel_prof, std::string_view ferramenta, double nivel_recurso,
                                  double comida) {
    const Valor d = dados().obter("resources")["dobro"], def = RegrasItens::def(ferramenta);
    // The cap holds for the profession's share alone; tool and food come on top, so the sum may
    // pass 1.
    double chance =
        std::min(JS::ou(d["maxProf"], MAX_PROF), JS::ou(d["porNivelProf"], POR_NIVEL_PROF) * nivel_prof);
    // A tool of tier 4 on a resource of level 7, which is band 1, adds 3 * 0.05 = 0.15.
    if (JS::v(def["ferramenta"]))
        chance += std::max(0.0, def["tier"].real() - faixa_ferr(nivel_recurso)) *
                  JS::ou(d["ferrPorFaixa"], POR_FAIXA);
    return chance + comida;
}

double RegrasColeta::qtd_golpe(double chance, Acaso& acaso) {
    double q = 1;
    // Each further piece uses up 1 of the chance: 1.4 gives a second piece for certain and a third
    // at 0.4. The first failure ends it, so the number of draws varies, and a chance of 0 draws
    // nothing.
    for (; chance > 0 && q < GOLPE_MAX && acaso() < std::min(1.0, chance); --chance) ++q;
    return q;
}

double RegrasColeta::xp_coleta(const Valor& recurso) { return 5 + JS::round(nivel_de(recurso) / 2); }

RegrasColeta::No RegrasColeta::no_de(const Valor& regiao, std::string_view tipo, std::string_view pid,
                                     double nivel_prof) {
    const Oficio* o = oficio(tipo);
    if (!o) return {.erro = "Nada para coletar aqui."};
    const Valor todos = dados().obter("resources")[tipo];
    // A node listed under another kind of work is not taken as its own here and falls through to
    // the region's list.
    if (const auto dele = recurso(pid); dele && dele->tipo == tipo) {
        const double nivel = nivel_de(todos[dele->nome]);
        if (nivel > nivel_prof)
            return {.erro =
                        frase("%s pede %s nível %s (você tem %s).", dele->nome, o->nome, nivel, nivel_prof)};
        return {.pool = {dele->nome}, .nivel = nivel, .proprio = true};
    }
    const Valor nomes = regiao["resources"][tipo];
    if (nomes.vazio()) return {.erro = "Nada para coletar aqui."};
    No no{.nivel = std::numeric_limits<double>::infinity()};
    double facil = no.nivel;
    for (const Valor& nome : nomes.elementos()) {
        const Valor r = todos[nome.vista()];
        const double nivel = nivel_de(r);
        // Taken before the level check, so that the refusal can name the lowest level asked for
        // when the pool stays empty.
        facil = std::min(facil, nivel);
        if (!r.eh_dic() || nivel > nivel_prof) continue;
        no.pool.push_back(nome.texto());
        no.nivel = std::min(no.nivel, nivel);
    }
    if (!no.pool.empty()) return no;
    return {.erro = frase("Os recursos desta região pedem %s nível %s (você tem %s).", o->nome, facil,
                          nivel_prof)};
}

Valor RegrasColeta::sortear_recurso(std::string_view tipo, const No& no, Acaso& acaso) {
    // The pool must not be empty, or size() - 1 below would wrap around. Call this only with a No
    // whose erro is empty.
    const auto n = static_cast<size_t>(acaso() * static_cast<double>(no.pool.size()));
    const std::string& nome = no.pool[std::min(n, no.pool.size() - 1)];
    // Cloned, because the name is written into it and must not end up in the shared table.
    const Valor r = dados().obter("resources")[tipo][nome].clonar();
    r.por("name", nome);
    return r;
}
