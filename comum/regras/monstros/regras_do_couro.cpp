/*
 * Finds the band of animals for a level and tells whether a character can skin a given animal.
 * `falta` takes the band from `faixa`, then holds the knife and the Coureiro level against it and
 * answers with the first reason that stands in the way.
 */
#include "comum/regras/monstros/regras_do_couro.h"

#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"

RegrasDoCouro::Faixa RegrasDoCouro::faixa(double nivel) const {
    Faixa f;
    // The last band that begins at or below the level wins, so `niveis` must ascend: with 1, 10,
    // 20 a level of 15 gives band 1, level 10. The first band also takes levels below its start.
    for (size_t i = 0; i < niveis.tamanho(); ++i)
        if (i == 0 || niveis[i].real() <= nivel) f = {static_cast<double>(i), niveis[i].real()};
    return f;
}

std::string RegrasDoCouro::falta(const Valor& ch, const Valor& animal) const {
    const Valor faca = RegrasItens::def(ch["equipment"]["faca"].vista()),
                couro = RegrasItens::def(animal["couro"].vista())["name"];
    if (faca["ferramenta"].vista() != "FACA") return "Equipe uma faca de esfolar.";
    const Faixa f = faixa(JS::ou(animal["nivel"], 1.0));
    // The tier is compared with the band's index, not with its level.
    if (faca["tier"].real() < f.qual)
        return frase("%s precisa de uma faca Nv %s (a sua: Nv %s).", couro, f.nivel, faca["level"]);
    const double sabe = RegrasOficios::nivel(ch, "coureiro");
    return sabe < f.nivel ? frase("%s precisa do Coureiro Nv %s (você: %s).", couro, f.nivel, sabe) : "";
}
