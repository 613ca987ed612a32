// Who gives quests and where. What they say is written by hand in the table `quests`; name, figure and place
// follow from the finished world.
#pragma once

#include <string>

#include "ferramentas/mapa/mundo/cenario.h"

// Last of all that is laid out: whoever stands on somebody else's toes, or behind a lamp, a column or a
// crown, steps aside to the nearest place where he is seen.
void dar_lugar_a_todos(Cenario& cenario);

// The table `quests` with who gives them, and with the places of the scenes that they lead to.
void completar_missoes(const Cenario& cenario, const std::string& saida, const std::string& dados);
