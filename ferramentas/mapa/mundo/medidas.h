// The size of the world and of its parts, in tiles.
#pragma once

constexpr int LARGURA_MUNDO = 2304;
constexpr int ALTURA_MUNDO = 2048;
constexpr int LADO_PEDACO = 32;  // tiles a chunk
constexpr int LADO_BLOCO = 8;    // chunks a block file
constexpr int PONTOS_TILE = 32;  // world pixels a tile
constexpr int BORDA_MUNDO = 3;   // tiles at the rim that nothing can enter

// No monsters live so near to a town's square, in tiles, nor to anybody who serves players: they stroll and look about.
constexpr int SOSSEGO_DA_VILA = 6, SOSSEGO_DO_BALCAO = 12;

// No quest leads where even the weakest monsters are so many levels above it.
constexpr int MAIS_FORTE_NA_MISSAO = 3;
