// Where one gets to on foot. Heroes leap into woods and over cliffs: ground that they may land on must have a
// way out, so whatever no way leads to is closed.
#pragma once

#include <vector>

#include "ferramentas/mapa/mundo/cenario.h"

// The free ground, in parts that hang together.
struct Partes {
    explicit Partes(const Cenario& cenario);

    Grade<int> numero;         // of a tile's part, from 1; 0 where nobody walks
    std::vector<int> tamanho;  // in tiles, by number
};

// Once the wild has grown: cuts a path to every clearing that lost its own, and closes all ground that is
// still cut off from the towns (`Cenario::isolado`). Islets stay open for those who come by ship.
void ligar_clareiras(Cenario& cenario);
