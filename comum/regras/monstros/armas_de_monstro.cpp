/*
 * Finds a monster's shot, skill and reach in `mobAbilities` of the game data. A `proj` in the
 * template goes before the words of its name, and the reach follows from the shot: without a
 * projectile record it strikes only as far as `CORPO`.
 */
#include "comum/regras/monstros/armas_de_monstro.h"

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/texto.h"

namespace {

constexpr double CORPO = 1.2 * METRO;

Valor habilidades() { return dados().obter("game")["mobAbilities"]; }

// The word of the first rule that fits into its name.
std::string por_palavra(const Valor& regras, const Valor& t, const char* chave) {
    // Only the name is made lower case, so the rules' words must be so already; of several rules
    // that fit, the earlier wins.
    const std::string nome = texto::minusculo(t["name"].vista());
    for (const Valor& r : regras.elementos())
        for (const Valor& p : r["words"].elementos())
            if (nome.find(p.vista()) != std::string::npos) return r[chave].texto();
    return {};
}

}  // namespace

std::string ArmasDeMonstro::tiro(const Valor& t) {
    return JS::v(t["proj"]) ? t["proj"].texto() : por_palavra(habilidades()["rules"], t, "proj");
}

std::string ArmasDeMonstro::skill(const Valor& t) {
    const Valor H = habilidades();
    const std::string qual = por_palavra(H["skillRules"], t, "skill");
    return qual.empty() ? H["defaultSkill"].texto() : qual;
}

double ArmasDeMonstro::alcance(const Valor& t) {
    const Valor dele = habilidades()["projectiles"][tiro(t)];
    return dele.nulo() ? CORPO : dele["range"].real() * METRO;
}
