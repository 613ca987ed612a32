/*
 * Lets the robot hunt or work at a trade for some minutes and prints what that brings per hour.
 * What the hero owns is summed up as a Fortuna before and after the work, with gold, things and
 * potions kept apart, and the differences are divided by the time that passed on the stage's
 * clock. Things count at what a shop pays for them, closed pouches at the average of many
 * simulated openings. The verb that only reports uses the same sum without working.
 */
#include "ferramentas/galeria/cenas/jornada.h"

#include <cstdio>
#include <cstdlib>

#include "cliente/base/estado.h"
#include "comum/acaso.h"
#include "comum/duracao.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/cenas/aventura.h"
#include "ferramentas/galeria/cenas/oficios.h"
#include "motor/palco/palco.h"

namespace {

constexpr double MINUTO_S = MINUTO_MS / SEGUNDO_MS, HORA_S = HORA_MS / SEGUNDO_MS;
constexpr int ABERTAS = 200;  // pouches, for what is in one on average

// What one closed pouch is worth on average: it is opened 200 times by the rules, and if these add
// up to 5000, the pouch counts as 25.
double bolsa(std::string_view id) {
    Acaso acaso;
    double soma = 0;
    for (int i = 0; i < ABERTAS; ++i) {
        const Valor dentro = RegrasCombate::bolsa(id, 1, 0, acaso);
        // Something that the rules cannot open is worth nothing, which the first round already
        // shows.
        if (dentro.nulo()) return 0;
        soma += dentro["dinheiro"].real();
        for (const auto& [que, n] : dentro["itens"].itens())
            soma += n.real() * RegrasItens::valor_venda(que, {});
        // Each piece of equipment is priced with its own data, while plain items go by their
        // number.
        for (const Valor& e : dentro["equips"].elementos())
            soma += RegrasItens::valor_venda(e["id"].vista(), e);
    }
    return soma / ABERTAS;
}

struct Fortuna {
    double dinheiro = 0, coisas = 0, pocoes = 0;  // potions at their price: who drinks them has to buy more
};
// Only purse and bag are counted. A thing that he puts on while he works leaves the sum and lowers
// the result.
Fortuna fortuna() {
    const Valor& ch = estado().character;
    Fortuna f{.dinheiro = ch["currency"]["bronze"].real()};
    for (const Valor& lugar : ch["inventory"].elementos()) {
        const std::string_view id = lugar["id"].vista();
        const Valor d = RegrasItens::def(id);
        const double n = RegrasItens::quantos(lugar);
        if (d["use"].vista() == "potion")
            f.pocoes += n * d["price"].real();
        else
            f.coisas +=
                n * (d["use"].vista() == "bolsa" ? bolsa(id) : RegrasItens::valor_venda(id, lugar["meta"]));
    }
    return f;
}

void trabalhar(Robo& robo, const std::string& prof, double minutos) {
    const Fortuna antes = fortuna();
    // `xp` alone would not do, since a new level changes what it counts from; the total can be
    // subtracted across levels.
    const double inicio = palco().tempo(),
                 xp = RegrasCombate::xp_total(estado().nivel(), estado().character["xp"]);
    // Only asked now and then by whoever does the work, so he may go on a little past the end.
    const auto chega = [&] { return palco().tempo() > inicio + minutos * MINUTO_S; };
    if (prof == "caca")
        Aventura(robo).cacar_ate("*", chega);
    else
        Oficios(robo).profissao(prof, chega);
    // Divides by the time that really passed, not by the minutes asked for: 50 gold in 1200 s are
    // a third of an hour's gain, so 150 are printed.
    const double horas = (palco().tempo() - inicio) / HORA_S;
    const Fortuna f = fortuna();
    std::printf("an hour of %s at level %.0f: %.0f gold, things for %.0f, potions for %.0f, %.0f xp\n",
                prof.c_str(), estado().nivel(), (f.dinheiro - antes.dinheiro) / horas,
                (f.coisas - antes.coisas) / horas, (f.pocoes - antes.pocoes) / horas,
                (RegrasCombate::xp_total(estado().nivel(), estado().character["xp"]) - xp) / horas);
}

void contar() {
    const Fortuna f = fortuna();
    std::printf("%.0f s played, %.0f gold, things for %.0f\n", palco().tempo(), f.dinheiro, f.coisas);
}

}  // namespace

Roteiro::Verbos Jornada::verbos() {
    return {{"conta", [](Robo&, const Roteiro::Oque&) { contar(); }},
            {"jornada", [](Robo& r, const Roteiro::Oque& o) {
                 if (o.empty()) throw RoboPerdido("a word is missing");
                 trabalhar(r, o[0], o.size() > 1 ? std::atof(o[1].c_str()) : 10);
             }}};
}
