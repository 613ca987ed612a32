// Lets the wild grow in what people left: ponds, heights, clearings, woods, rocks, herbs and small stories.
#pragma once

#include "ferramentas/mapa/mundo/cenario.h"
#include "ferramentas/mapa/mundo/cenas.h"

void abrir_pocas(Cenario& cenario);
void erguer_serras(Cenario& cenario);
void plantar(Cenario& cenario, const std::vector<Cena>& cenas, const std::vector<Cena>& paisagens);

// A clump of two to seven trees: one tall behind, smaller ones before and beside it, bushes at the rim.
void plantar_bosquete(Cenario& cenario, int tx, int ty, int arvores, std::string_view bioma);
