// ArmasDeMonstro is what a monster fights with, by its template `t`, and whom it can strike back: whoever hurts it from
// where it cannot come does nothing to it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "comum/a_pe.h"
#include "motor/valores/valor.h"

struct ArmasDeMonstro {
    static constexpr double PRESO_ESTICA = 1.8;  // where no way is left, it strikes so many times as far

    static std::string tiro(const Valor& t);   // what it shoots, as `game.mobAbilities.projectiles` names it; or ""
    static std::string skill(const Valor& t);  // as `skills` there names it
    static double alcance(const Valor& t);     // of its plain blow, in pixels

    // The tiles over which it comes to where it strikes him, the next one last: none when nothing is between them.
    // Nothing: it cannot. `pode(x, y)`: may it stand there?
    template <class Pode>
    static std::optional<std::vector<Vec2>> caminho(Vec2 de, Vec2 la, double alcance, const Pode& pode) {
        constexpr int VOLTA = 32;  // tiles: it takes no longer way around
        if (a_pe::em_linha(de, la, alcance, pode)) return std::vector<Vec2>{};
        return a_pe::caminho(de, la, alcance, alcance * PRESO_ESTICA, VOLTA, pode);
    }
};
