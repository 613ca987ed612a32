// Whole houses, town walls, gates and bridges.
#pragma once

#include <string_view>

#include "ferramentas/arte_mundo/arte/partes.h"

namespace arte {

// `acesa`: the windows are lit, as at night.
Quadro construir(std::string_view tipo, Povo povo, bool acesa = false, int semente = 1);

Quadro muralha(Povo povo, int tiles = 2, int semente = 1);
Quadro portao(Povo povo);

// Two tiles broad by default; the ends rise, the middle repeats every 16 pixels.
Quadro ponte_deitada(int tiles, Povo povo, int largura = 2);
Quadro ponte_em_pe(int tiles, Povo povo, int largura = 2);

}  // namespace arte
