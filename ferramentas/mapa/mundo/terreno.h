// Terreno is the bare land: what is sea, lake, river, ridge and dry ground, and to which region each tile
// belongs.
#pragma once

#include "ferramentas/mapa/mundo/grade.h"
#include "ferramentas/mapa/mundo/plano.h"

enum class Agua : uint8_t { Seco, Mar, Lago, Rio };

struct Terreno {
    explicit Terreno(const Plano& plano);

    // On tile corners.
    Grade<Agua> agua;
    Mascara serra;           // ridges
    Mascara ponte;           // the great bridges over the sea, built as solid ground
    Grade<uint16_t> do_mar;  // distance to the sea in tiles, up to 60

    // On tiles: place in the list of regions.
    Grade<uint8_t> regiao;

    bool molhado(int tx, int ty) const;  // most of the tile's corners are wet
    bool seco_em_volta(int tx, int ty, int raio) const;
};
