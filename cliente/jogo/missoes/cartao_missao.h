// What a quest looks like, wherever it is shown: in its window, when somebody asks for it, when he pays.
#pragma once

#include <string>

#include "cliente/ui/kit.h"

class JanelasHud;

// Experience, money and things, side by side. A press on a thing opens its card.
void premios_da_missao(No& em, JanelasHud& janelas, const Valor& recompensa, double lado = 36);
// "Juvina", "vila de Baía da Rede": who takes or gives it, and where he lives.
std::string onde_mora(std::string_view npc);
// The card below somebody's words: what it is and brings, and what is to be done. One that he does not have
// yet shows its beginning.
void cartao_da_missao(Coluna& em, JanelasHud& janelas, const Valor& missao);
