// Who gives quests and where. What they say is written by hand in the table `quests`; name, figure and place
// follow from the finished world.
#pragma once

#include <string>

#include "ferramentas/mapa/mundo/cenario.h"

void gravar_quem_da_missoes(const Cenario& cenario, const std::string& saida, const std::string& dados);
