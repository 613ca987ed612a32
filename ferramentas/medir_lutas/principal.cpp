// medir_lutas: how long each specialization fights with a monster of its own level at the levels 1, 10, 30
// and 60, what that costs it, and how long a level takes. `--json` gives a line for each. ORV_PACOTE names
// the package.
//
// `--skills=60` tells instead what one use of each skill does at that level: hold that against what the robot
// sees in the game (ferramentas/galeria/cenas/treino.h).
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <exception>

#include "comum/argumentos.h"
#include "comum/dados.h"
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

}  // namespace

int main(int argc, char** argv) try {
    const Argumentos argumentos(argc, argv);
    const bool json = argumentos.tem("json");
    const Valor tabela = dados().obter("classes");
    if (const std::string nivel = argumentos.valor("skills"); !nivel.empty())
        return listar_skills(tabela["classes"], std::stod(nivel)), 0;
    for (const double nivel : {1, 10, 30, 60}) {
        if (!json)
            std::printf(
                "\nlevel %-2.0f          basic s  skills s  damage/s  life %%  mana %%  hours/level\n",
                nivel);
        double menos = HUGE_VAL, mais = 0;
        for (const Valor& c : tabela["classes"].elementos())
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
        if (!json) std::printf("the strongest deals %.2f times the damage of the weakest\n", mais / menos);
    }
    return 0;
} catch (const std::exception& erro) {
    std::fprintf(stderr, "%s\n", erro.what());
    return 1;
}
