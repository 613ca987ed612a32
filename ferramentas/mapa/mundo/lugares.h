// The places outside the towns that people made: landmarks, ports, farm land, the arena field and pirate
// camps.
#pragma once

#include "ferramentas/mapa/mundo/cenario.h"
#include "ferramentas/mapa/mundo/cenas.h"

constexpr int RAIO_ARENA = 22;

// `marcos`: what stands round each landmark, a scene by the landmark's id.
void construir_lugares(Cenario& cenario, const std::vector<Cena>& marcos);
