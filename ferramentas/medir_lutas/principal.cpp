// medir_lutas: how long each specialization fights with a monster of its own level at the levels 1, 10, 30
// and 60, what that costs it, and how long a level takes. `--json` gives a line for each. ORV_PACOTE names
// the package.
//
// `--elites` tells how a hero of the quest's level fares alone against each elite that a quest asks for, in
// what he has by then. He stands still and drinks nothing: where it says 80 %, the robot wins in the game
// with a quarter of its life left and a few potions less. Then the elites that come by themselves, met by heroes of
// their level in plain gear: what the fight costs the best and the worst off.
//
// `--chefes` tells how many minutes one, three and ten heroes of its level need for each boss, as long as they have
// potions for their mana: the slowest three of a kind, the average, the fastest.
//
// `--ganhos` tells what an hour of each trade brings: within three times of each other at each level is the aim.
// Then how much of each level is plain hunting, and how much of it stories pay.
//
// `--skills=60` tells instead what one use of each skill does at that level: hold that against what the robot
// sees in the game (ferramentas/galeria/cenas/treino.h).
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <exception>

#include "comum/argumentos.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/combate/regras_combate.h"
#include "ferramentas/medir_lutas/ganhos.h"
#include "ferramentas/medir_lutas/luta.h"
#include "motor/valores/json.h"

namespace {

double arredondar(double n, double casas) { return std::round(n * casas) / casas; }

void listar_skills(const Valor& classes, double nivel) {
    for (const Valor& c : classes.elementos())
        for (const Valor& spec : c["specializations"].elementos()) {
            std::printf("\n%s\n", spec["id"].texto().c_str());
            for (const auto& [nome, dano] : Luta(c, spec, nivel).por_uso())
                std::printf("%8.0f  %s\n", dano, nome.c_str());
        }
}

// What a hero of that class has when somebody asks him for that quest: plain pieces from the places that he
// has left behind, and the better ones that the story gave.
Valor veste_ate(const Valor& missao, const Valor& classe, const Valor& spec) {
    constexpr double ATRAS = 5;  // levels
    const Valor itens = dados().obter("items")["items"];
    const Valor veste = Luta::traje(classe, spec, std::max(1.0, missao["nivel"].real() - ATRAS));
    const std::string base = RegrasClasses::base(classe["id"].vista());
    for (const Valor& q : dados().obter("quests")["quests"].elementos()) {
        if (q["id"] == missao["id"]) break;
        if (JS::v(q["paralela"]) ||
            (JS::v(q["lado"]) && JS::v(missao["lado"]) && q["lado"] != missao["lado"]))
            continue;
        for (const auto& [id, n] : q["recompensa"]["porClasse"][base].itens()) {
            const std::string lugar = itens[id]["slot"].texto();
            if (itens[id]["level"].real() >= itens[veste[lugar].texto()]["level"].real())
                veste.por(lugar, JS::texto(id));
        }
    }
    return veste;
}

void listar_elites(const Valor& classes) {
    for (const Valor& q : dados().obter("quests")["quests"].elementos()) {
        const Valor elite = q["eliteQuest"];
        if (!elite.eh_dic()) continue;
        const Valor monstro =
            RegrasCombate::tipo(dic({{"r", elite["regiao"]}, {"n", elite["elite"]}, {"el", 1}}))["t"];
        const double nivel = q["nivel"].real();
        std::printf("\n%s  level %.0f  %s  level %.0f\n                  seconds  life %%\n",
                    q["id"].texto().c_str(), nivel, elite["elite"].texto().c_str(), monstro["level"].real());
        for (const Valor& c : classes.elementos()) {
            if (JS::v(c["inicial"]) != JS::v(q["subclasse"])) continue;  // that quest makes one of the other
            for (const Valor& spec : c["specializations"].elementos()) {
                const Medida m = Luta(c, spec, nivel, monstro, veste_ate(q, c, spec)).medir(true);
                std::printf("%-16s %8.0f %7.0f\n", spec["id"].texto().c_str(), m.segundos, m.vida * 100);
            }
        }
    }
}

void listar_andarilhos(const Valor& classes) {
    const Valor missoes = dados().obter("quests")["quests"];
    std::printf("\n%-24s level   seconds      life %%\n", "");
    for (const Valor& r : dados().obter("regions")["regions"].elementos())
        for (const Valor& m : r["monsters"].elementos()) {
            if (m["category"].vista() != "elite" ||
                std::ranges::any_of(missoes.elementos(),
                                    [&](const Valor& q) { return q["eliteQuest"]["elite"] == m["name"]; }))
                continue;
            const double nivel = m["level"].real();
            const Valor monstro =
                RegrasCombate::tipo(dic({{"r", r["id"]}, {"n", m["name"]}, {"el", 1}}))["t"];
            double rapido = HUGE_VAL, lento = 0, menos = HUGE_VAL, mais = 0;
            for (const Valor& c : classes.elementos())
                for (const Valor& spec : c["specializations"].elementos()) {
                    if (JS::v(c["inicial"]) != (nivel < 10)) continue;
                    const Medida l = Luta(c, spec, nivel, monstro, Luta::traje(c, spec, nivel)).medir(true);
                    rapido = std::min(rapido, l.segundos), lento = std::max(lento, l.segundos);
                    menos = std::min(menos, l.vida), mais = std::max(mais, l.vida);
                }
            std::printf("%-24s %5.0f %4.0f to %3.0f %4.0f to %3.0f\n", m["name"].texto().c_str(), nivel,
                        rapido, lento, menos * 100, mais * 100);
        }
}

void listar_chefes(const Valor& classes) {
    const Valor bosses = dados().obter("bosses"), grupo = bosses["geral"]["grupo"];
    std::printf("%-12s level   alone      three (slowest, fastest)    ten\n", "");
    for (const auto& [id, def] : bosses["chefes"].itens()) {
        const double nivel = def["nivel"].real(), vida = def["vida"].real();
        // A piece of it, so that the mana lasts.
        const Valor pedaco = RegrasCombate::efetivo(dic({{"name", def["nome"]},
                                                         {"level", nivel},
                                                         {"hp", vida / 60},
                                                         {"atq", def["ataque"]},
                                                         {"def", def["defesa"]},
                                                         {"category", "chefe"}}));
        double todos = 0, n = 0, menos = HUGE_VAL, mais = 0;
        for (const Valor& c : classes.elementos())
            for (const Valor& spec : c["specializations"].elementos()) {
                if (JS::v(c["inicial"])) continue;
                const double d = Luta(c, spec, nivel, pedaco, Luta::traje(c, spec, nivel)).medir(true).dano_s;
                todos += d, ++n, menos = std::min(menos, d), mais = std::max(mais, d);
            }
        const double inteiro = pedaco["hp"].real() * 60 / 60, media = todos / n;  // minutes
        const double dez = 1 + grupo["extraPct"].real(0.1) * (10 - grupo["base"].real(5));
        std::printf("%-12s %5.0f %7.1f %10.1f (%.1f, %.1f) %12.1f\n", std::string(id).c_str(), nivel,
                    inteiro / media, inteiro / media / 3, inteiro / menos / 3, inteiro / mais / 3,
                    inteiro * dez / media / 10);
    }
}

}  // namespace

int main(int argc, char** argv) try {
    const Argumentos argumentos(argc, argv);
    const bool json = argumentos.tem("json");
    const Valor tabela = dados().obter("classes");
    if (tabela.vazio()) {
        std::fprintf(stderr, "there is no game package\n");
        return 77;  // what ctest takes for "there was nothing to test"
    }
    if (const std::string nivel = argumentos.valor("skills"); !nivel.empty())
        return listar_skills(tabela["classes"], std::stod(nivel)), 0;
    if (argumentos.tem("ganhos")) return listar_ganhos() ? 0 : 1;
    if (argumentos.tem("chefes")) return listar_chefes(tabela["classes"]), 0;
    if (argumentos.tem("elites")) return listar_elites(tabela["classes"]), listar_andarilhos(tabela["classes"]), 0;
    for (const double nivel : {1, 10, 30, 60}) {
        if (!json)
            std::printf(
                "\nlevel %-2.0f          basic s  skills s  damage/s  life %%  mana %%  hours/level\n",
                nivel);
        double menos = HUGE_VAL, mais = 0;
        for (const Valor& c : tabela["classes"].elementos()) {
            // Subclasses are chosen later.
            if (!JS::v(c["inicial"]) && nivel < tabela["iniciante"]["nivelEscolha"].real()) continue;
            for (const Valor& spec : c["specializations"].elementos()) {
                Luta luta(c, spec, nivel);
                const Medida basico = luta.medir(false), m = luta.medir(true);
                menos = std::min(menos, m.dano_s), mais = std::max(mais, m.dano_s);
                if (json)
                    std::printf("%s\n", escrever_json(dic({{"classe", spec["id"]},
                                                           {"nivel", nivel},
                                                           {"basico_s", arredondar(basico.segundos, 10)},
                                                           {"skills_s", arredondar(m.segundos, 10)},
                                                           {"dano_s", arredondar(m.dano_s, 10)},
                                                           {"horas_nivel", arredondar(m.horas_nivel, 1000)}}))
                                            .c_str());
                else
                    std::printf("%-16s %8.1f %9.1f %9.1f %7.0f %7.0f %12.2f\n", spec["id"].texto().c_str(),
                                basico.segundos, m.segundos, m.dano_s, m.vida * 100, m.mana * 100,
                                m.horas_nivel);
            }
        }
        if (!json) std::printf("the strongest deals %.2f times the damage of the weakest\n", mais / menos);
    }
    return 0;
} catch (const std::exception& erro) {
    std::fprintf(stderr, "%s\n", erro.what());
    return 1;
}
