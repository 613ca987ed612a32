/*
 * Turns levels into experience and experience back into levels. montar reads the game table into a
 * Curva that holds the cost of each whole level up to the ceiling, and curva keeps one such
 * derived copy per thread. xp_nivel answers from it, and xp_entre, de_total and somar_xp walk
 * level by level through xp_nivel, so all of them agree on the same rounded costs. nivel_status
 * and f_classe say how far a level lets stats and class factors grow.
 */
#include <algorithm>
#include <cmath>
#include <vector>

#include "comum/derivado.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"

namespace {

constexpr double NIVEIS_STATUS = 59;  // stats are authored for the levels 1 and 60
constexpr double TETO_MAX = 100000;

struct Curva {
    Valor tabela;
    double base = 100, cresce = 1.2, mult = 1;
    double normal = 60;  // the last ordinary level
    bool alem = false;
    double teto = 60, fator_alem = 2, status_alem = 1;
    std::vector<double> custo;  // of each whole level, the first at 0

    // An entry in the table wins over the formula. Without one, the defaults give level 3 a cost
    // of 100 * 1.2^2 = 144, and `mult` is applied to either.
    double comum(double nivel) const {
        const Valor& dado = tabela[static_cast<int64_t>(nivel) - 1];
        const double xp = JS::v(dado) ? JS::num(dado) : JS::round(base * std::pow(cresce, nivel - 1));
        return JS::round(xp * mult);
    }
    double calcular(double nivel) const {
        if (!alem || nivel < normal) return comum(nivel);
        // The last ordinary level already costs by this rule when `alem` is on: with 60 and a
        // factor of 2, level 60 costs twice level 59, and level 61 four times.
        return JS::round(comum(normal - 1) * std::pow(fator_alem, nivel - normal + 1));
    }
};

Curva montar() {
    const Valor game = dados().obter("game"), alem = game["nivelAlem"];
    Curva c;
    c.tabela = game["xpTabela"];
    if (JS::v(game["xpCurve"])) {
        c.base = JS::num(game["xpCurve"]["base"]);
        c.cresce = JS::num(game["xpCurve"]["growth"]);
    }
    c.mult = game["xpMult"].real(1);
    c.normal = JS::ou(game["levelCap"], 60);
    c.alem = alem.eh_dic() && alem["ativo"].logico(true);
    c.fator_alem = alem["fatorXp"].real(2);
    c.status_alem = alem["status"].real(1);
    c.teto = std::min(TETO_MAX, c.alem ? JS::ou(alem["teto"], 1000) : c.normal);
    // Must come last, since calcular reads the fields set above; TETO_MAX keeps the list bounded.
    for (double nivel = 1; nivel <= c.teto; ++nivel) c.custo.push_back(c.calcular(nivel));
    return c;
}

const Curva& curva() {
    static thread_local Derivado<Curva> unica(montar);
    return unica();
}

double positivo(double x) { return x > 0 ? x : 0; }

}  // namespace

double RegrasCombate::xp_nivel(double nivel) {
    const Curva& c = curva();
    const bool inteiro =
        nivel >= 1 && nivel <= static_cast<double>(c.custo.size()) && nivel == std::floor(nivel);
    return inteiro ? c.custo[static_cast<size_t>(nivel) - 1] : c.calcular(std::clamp(nivel, 1.0, TETO_MAX));
}

double RegrasCombate::nivel_max() { return curva().teto; }
double RegrasCombate::nivel_comum(double nivel) { return std::min(nivel, curva().normal); }

double RegrasCombate::nivel_status(double nivel) {
    const Curva& c = curva();
    if (!c.alem || nivel <= c.normal) return (nivel - 1) / NIVEIS_STATUS;
    // The ordinary part is kept whole and only the rest is scaled: with a cap of 60 and a share of
    // 0.5, level 119 gives 1 + 0.5 = 1.5.
    return (c.normal - 1) / NIVEIS_STATUS + (nivel - c.normal) / NIVEIS_STATUS * c.status_alem;
}

double RegrasCombate::xp_total(const Valor& nivel, const Valor& xp) {
    return xp_entre(1, 0, JS::num(nivel), positivo(JS::num(xp)));
}

double RegrasCombate::xp_entre(double nivel_a, double xp_a, double nivel_b, double xp_b) {
    if (nivel_b < nivel_a) return -xp_entre(nivel_b, xp_b, nivel_a, xp_a);
    // Starts with the difference of the partial amounts, then adds each level passed. From level 3
    // with 50 to level 5 with 20, at costs of 144 and 173: -30 + 317 = 287.
    double soma = xp_b - xp_a;
    for (double nivel = nivel_a; nivel + 1 <= std::min(nivel_b, TETO_MAX); ++nivel) soma += xp_nivel(nivel);
    return soma;
}

Valor RegrasCombate::de_total(double total) {
    double nivel = 1, resto = std::floor(positivo(total));
    // With costs of 100 and 120, a total of 250 becomes level 3 with 30 left. At the highest level
    // the surplus simply stays in xp.
    for (; nivel < nivel_max() && resto >= xp_nivel(nivel); ++nivel) resto -= xp_nivel(nivel);
    return dic({{"level", nivel}, {"xp", resto}});
}

int RegrasCombate::somar_xp(const Valor& ch, double quanto) {
    const double trava = JS::ou(ch["nivelTrava"], 0.0);
    const double teto = trava > 0 ? std::min(nivel_max(), trava) : nivel_max(),
                 mais = positivo(JS::round(quanto));
    double nivel = Personagem::nivel(ch), xp = JS::ou(ch["xp"], 0.0);
    int ganhos = 0;
    if (nivel < teto) {
        xp += mais;
        for (; nivel < teto && xp >= xp_nivel(nivel); ++nivel, ++ganhos) xp -= xp_nivel(nivel);
        // Arriving at the lock cuts the surplus, so a level that costs 516 holds at most 515.
        if (trava > 0 && nivel >= teto) xp = std::min(xp, xp_nivel(nivel) - 1);
    } else if (trava > 0 && nivel == trava) {
        xp = std::min(xp_nivel(nivel) - 1, xp + mais);
    }
    ch.por("level", nivel);
    ch.por("xp", xp);
    return ganhos;
}

RegrasCombate::FatorClasse RegrasCombate::f_classe(std::string_view classe, double nivel) {
    const Valor listas = dados().obter("game")["balanco"]["fClasse"][classe];
    if (listas.nulo()) return {};
    // The lists start at level 1, and levels above 60 keep using the entry of level 60.
    const auto i = static_cast<int64_t>(std::clamp(JS::round(nivel), 1.0, 60.0)) - 1;
    return {listas["dano"][i].real(1), listas["vida"][i].real(1), listas["defMonstro"][i].real(1),
            listas["danoMonstro"][i].real(1)};
}
