// The ground: flat colour with few calm marks, and the cells by which grounds, roads, water and cliffs meet.
// All cells are 16 x 16 art pixels. `caso` tells the corners where the upper ground lies: NW 1, NE 2, SW 4,
// SE 8.
#pragma once

#include <string_view>

#include "ferramentas/arte_mundo/arte/quadro.h"

namespace arte {

inline constexpr int TILE = 16;

Cor cor_do_chao(std::string_view chao);
Cor cor_da_espuma(std::string_view agua);

// Variant 0 is bare; 1-11 carry one calm mark, 12-15 two that touch, 16 and up one rare thing.
Quadro tile_chao(std::string_view chao, int variante);
// Flowers of one colour, tufts or shells as they spread over the ground: a flat picture that fits no grid.
Quadro deriva(std::string_view chao, int tipo, int tamanho, int n);
// The ground where its corners are, transparent elsewhere: over lower land, or over water with bank and foam.
Quadro tile_borda(std::string_view chao, int caso, int variante);
Quadro tile_margem(std::string_view chao, int caso, int variante, std::string_view agua);
// One wall of stones that repeats every CALCADA_TILES. Where many feet pass, most joints are worn away.
Quadro calcada(Cor base, Cor clara, Cor junta, bool gasta);
// How much of its stones a cell of paving shows (1 few joints, 2 most), and of those that lie across its left and right
// border: as much as the cell there shows, so that no stone is cut in two.
struct Emenda {
    int aqui, esquerda, direita;
    int numero() const { return aqui == 1 ? esquerda * 2 + direita : 4 + esquerda * 3 + direita; }
    static Emenda de(int numero) {
        return numero < 4 ? Emenda{1, numero / 2, numero % 2} : Emenda{2, (numero - 4) / 3, (numero - 4) % 3};
    }
};
Quadro tile_estrada(std::string_view tipo, int caso, int variante);
Quadro tile_agua(std::string_view agua, int variante);
Quadro tile_agua_borda(std::string_view agua, int caso, int variante);

// A piece of water, 128 x 128, that joins itself on every side: dark ripples that drift below, light ones
// above.
Quadro agua_em_movimento(std::string_view agua, bool brilho);

struct Falesia {
    Quadro alto, pe;  // the tile itself, and what hangs into the tile below
};
Falesia tile_falesia(std::string_view chao, int caso, int variante);

// The kinds of road in the order of their sheets.
const std::vector<std::string_view>& tipos_de_estrada();

}  // namespace arte
