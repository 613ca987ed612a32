// The "Fragmentos do Caos" that light the crystals of skills: what a hero has earned by growing, and what his
// crystals cost. The player's game asks before one is lit, the server before it believes that one is.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "motor/valores/valor.h"

namespace fragmentos {

inline constexpr std::array<std::string_view, 3> CORES{"verde", "roxo", "vermelha"};

double custo(std::string_view cor);  // of one crystal: 1, 2 or 3

double ganhos(const Valor& ch);                // with what quests have added
double ganhos(const Valor& ch, double nivel);  // by that level alone
double gastos(const Valor& ch, std::string_view sem_skill = {}, std::string_view sem_cor = {});

// Who has spent more than he has earned gets all of it back. What he reads then, or "".
std::string devolver(const Valor& ch);

// The skill, and the specialization it belongs to. Of whichever class: what he chose before a change of class
// is still paid for.
struct Achada {
    Valor sk, spec;
};
Achada achar(std::string_view skill);

}  // namespace fragmentos
