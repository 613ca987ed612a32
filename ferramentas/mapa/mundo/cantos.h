// Grounds, roads and heights are set on the corners of tiles; a tile then shows the border cell that fits its
// own four corners. These are the steps that keep such borders whole.
#pragma once

#include <vector>

#include "ferramentas/mapa/mundo/grade.h"
#include "ferramentas/mapa/mundo/plano.h"

// Keeps only what holds a block of 2 x 2 corners, so that no spike or speck is left.
Mascara sem_espinhos(const Mascara& cantos);
// The same for the ground and for the gaps in it.
Mascara limpa(const Mascara& cantos);
Mascara oposta(const Mascara& cantos);
// Grown by `passos` corners to every side, diagonals included.
Mascara crescida(const Mascara& cantos, int passos);

// The smooth line through the points, with a point at least every half tile.
std::vector<Ponto> curva(const std::vector<Ponto>& pontos);

// Marks the corners of a path along a smooth line, `largura` corners broad. It never steps diagonally: a path
// that does falls apart into islands.
void abrir_trilha(Mascara& cantos, const std::vector<Ponto>& linha, int largura);
