// RegrasColeta is what both halves reckon alike about the work of hands. Here: how professions grow.
#pragma once

#include <string_view>

#include "motor/valores/valor.h"

class RegrasColeta {
  public:
    // Experience needed to pass that level of a profession: what `game.xpProf` says, else the curve.
    static double xp_prof_nivel(std::string_view profissao, double nivel);
    static double xp_to_next(double nivel);  // the curve of all professions (`game.xpCurve`)

    static Valor profs_padrao();  // every profession as a new character has it: {id: {level, xp}}
    // Gives the levels gained. At the highest one the experience keeps growing.
    static int somar_xp_prof(const Valor& registro, std::string_view profissao, double xp);
};
