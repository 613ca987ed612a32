/*
 * Weighs what a hero has earned against what his lit crystals cost, with no stored balance:
 * `gastos` sums `talents` anew at each call, and `ganhos` follows from his level and
 * `fragmentosExtra`. `devolver` compares the two and empties `talents` when they no longer fit.
 * `achar` looks skills up in all classes, so a choice whose skill the table lacks costs nothing.
 */
#include "comum/regras/habilidades/fragmentos.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/habilidades/regras_hab.h"

namespace {

constexpr double PONTOS = 35, ATE_NIVEL = 60;

}  // namespace

fragmentos::Achada fragmentos::achar(std::string_view id) {
    const Valor tabela = dados().obter("classes");
    for (const Valor& cls : tabela["classes"].elementos())
        for (const Valor& spec : cls["specializations"].elementos())
            for (const Valor& sk : spec["skills"].elementos())
                if (sk["id"].vista() == id) return {sk, spec};
    return {};
}

// The place in `CORES` is the price, so reordering that array changes what crystals cost. An
// unknown colour costs 0.
double fragmentos::custo(std::string_view cor) {
    const auto i = std::ranges::find(CORES, cor);
    return i == CORES.end() ? 0 : static_cast<double>(i - CORES.begin()) + 1;
}

// A list `niveis` overrides `points` and gives one for each entry that the level has reached.
// Otherwise they grow evenly until level 60: at level 30, floor(29 * 35 / 59) = 17.
double fragmentos::ganhos(const Valor& ch, double nivel) {
    const Valor sistema = RegrasHab::spec(ch)["talentSystem"];
    if (sistema["niveis"].eh_lista()) {
        const auto niveis = sistema["niveis"].elementos();
        return static_cast<double>(
            std::ranges::count_if(niveis, [&](const Valor& n) { return n.real() <= nivel; }));
    }
    const double pontos = JS::ou(sistema["points"], PONTOS);
    return std::min(pontos, std::floor((std::max(1.0, nivel) - 1) * pontos / (ATE_NIVEL - 1)));
}
double fragmentos::ganhos(const Valor& ch) {
    return ganhos(ch, Personagem::nivel(ch)) + std::max(0.0, ch["fragmentosExtra"].real());
}

// `sem_skill` alone leaves out the whole skill, together with `sem_cor` just that one crystal of
// it.
double fragmentos::gastos(const Valor& ch, std::string_view sem_skill, std::string_view sem_cor) {
    double soma = 0;
    for (const auto& [id, escolhas] : ch["talents"].itens()) {
        if ((id == sem_skill && sem_cor.empty()) || achar(id).sk.nulo()) continue;
        for (const std::string_view cor : CORES)
            if (!escolhas[cor].vista().empty() && !(id == sem_skill && cor == sem_cor)) soma += custo(cor);
    }
    return soma;
}

// Changes the record although `ch` is const, and takes all talents, not just the excess. Spending
// exactly what he has is fine.
std::string fragmentos::devolver(const Valor& ch) {
    if (ch["talents"].vazio()) return {};
    const double gasto = gastos(ch), tem = ganhos(ch);
    if (gasto <= tem) return {};
    ch.por("talents", dic());
    return frase("Seus Fragmentos do Caos foram devolvidos: os cristais custavam %d e você tem %d. "
                 "Distribua de novo.",
                 gasto, tem);
}
