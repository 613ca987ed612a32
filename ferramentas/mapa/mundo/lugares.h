// The places outside the towns that people made: landmarks, ports, farm land, the arena field and pirate
// camps.
#pragma once

#include "ferramentas/mapa/mundo/cenario.h"

constexpr int RAIO_ARENA = 22;

void construir_lugares(Cenario& cenario);
