// Lets the wild grow in what people left: cliffs, clearings, woods, rocks, herbs and what can be gathered.
#pragma once

#include "ferramentas/mapa/mundo/cenario.h"

void erguer_serras(Cenario& cenario);
void plantar(Cenario& cenario);
