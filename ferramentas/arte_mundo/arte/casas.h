// Whole houses, town walls, gates and bridges.
#pragma once

#include <string_view>

#include "ferramentas/arte_mundo/arte/partes.h"

namespace arte {

// `acesa`: the windows are lit, as at night.
Quadro construir(std::string_view tipo, Povo povo, bool acesa = false, int semente = 1);

Quadro muralha(Povo povo, int tiles = 2, int semente = 1);
Quadro muralha_de_lado(Povo povo);  // runs north-south; repeats every 32 pixels
Quadro torre_da_muralha(Povo povo);
Quadro portao(Povo povo);

// Two tiles broad by default, with ends that rise. `emenda`: planks and slabs fit a middle piece of 16 pixels
// that is laid again and again.
Quadro ponte_deitada(int tiles, Povo povo, int largura = 2, bool emenda = false);
Quadro ponte_em_pe(int tiles, Povo povo, int largura = 2, bool emenda = false);

}  // namespace arte
