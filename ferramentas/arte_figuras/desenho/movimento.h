// Monsters and animals need no drawn frames: whole rows of the finished solid are squashed, swayed and lifted,
// before the outline is drawn around it.
#pragma once

#include <string_view>

#include "ferramentas/arte_figuras/desenho/objetos.h"

Camada mover(const Camada& parado, std::string_view animacao, int quadro, Lado lado);
