// The monster families of the world. Each function draws one monster of its family: the Solido knows its
// grade and its colours.
#pragma once

#include "ferramentas/arte_figuras/desenho/solido.h"

void golem(Solido& m);
void esqueleto(Solido& m);
void zumbi(Solido& m);
void vampiro(Solido& m);
void fantasma(Solido& m);
void demonio(Solido& m);
void lagarto(Solido& m);
void diabrete(Solido& m);
void goblin(Solido& m);
void orc(Solido& m);
void cogumelo(Solido& m);
void planta(Solido& m);
void aranha(Solido& m);
void rato(Solido& m);
void lobisomem(Solido& m);
void javali(Solido& m);
