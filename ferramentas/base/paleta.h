// The game's colours: fifteen ramps from dark to light. Nothing is drawn in any other colour.
#pragma once

#include <string_view>
#include <vector>

#include "motor/arquivos/imagem.h"

struct Rampa {
    std::string_view nome;
    std::vector<Cor8> cores;
};

// All ramps, in their order (the order is part of some recipes).
const std::vector<Rampa>& paleta();

// Index of a ramp by its name, -1 when there is none.
int indice_rampa(std::string_view nome);
