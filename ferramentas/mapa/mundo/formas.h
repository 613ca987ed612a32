// Soft shapes: what a ruler drew becomes what water and wind left.
#pragma once

#include "ferramentas/mapa/mundo/grade.h"
#include "ferramentas/mapa/mundo/ruido.h"

// Mean of the mask over a square of side 2·raio + 1, taken twice: 0 far outside, 1 deep inside.
Grade<float> desfocada(const Mascara& mascara, int raio);
// The mask with soft, uneven edges, `forca` 0 (round) to 1 (torn).
Mascara organica(const Mascara& mascara, int raio, const Ruido& ruido, double forca);
// Steps to the nearest corner or tile that is set, at most `longe`.
Mascara distancias(const Mascara& fonte, uint8_t longe);
