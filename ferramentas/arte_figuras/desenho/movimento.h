// Monsters and animals need no drawn frames: whole rows of the finished solid are squashed, swayed and
// lifted, before the outline is drawn around it.
#pragma once

#include <string_view>

#include "ferramentas/arte_figuras/desenho/objetos.h"

// A body that moves its own legs is not lifted by halves when it walks.
Camada mover(const Camada& parado, std::string_view animacao, int quadro, Lado lado, bool tem_pernas = false);
