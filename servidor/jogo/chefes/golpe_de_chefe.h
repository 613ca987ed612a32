// GolpeDeChefe is one blow out of a boss's table, found again by what a player's game reports of it: nobody is
// hit harder, or softer, than the table says.
#pragma once

#include <optional>
#include <string_view>

#include "motor/valores/valor.h"

struct GolpeDeChefe {
    double mult = 0;
    double parte = 0;  // of the whole life instead, whoever it is

    // `habilidade` may be "" where the blow comes from no single one: a shot, a helper, a puddle.
    static std::optional<GolpeDeChefe> achar(const Valor& chefe, double mult, std::string_view habilidade);
    static double parte_da_vida(const Valor& habilidade);
    // From its warning to its last blow, in ms.
    static double duracao(const Valor& habilidade, bool fase2, double largura_px);
};
