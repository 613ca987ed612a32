// Rocks, ores, table rocks, dunes, ruins and graves.
#pragma once

#include <optional>
#include <string_view>

#include "ferramentas/arte_mundo/arte/quadro.h"

namespace arte {

struct Capa {
    Cor corpo, luz;  // moss or snow that lies on the top
};
struct ModoPedra {
    std::optional<Capa> musgo, neve;
};
// A boulder of flat planes; `base` is the tone of the side that faces the player.
Quadro pedra(int semente, int largura = 18, int altura = 14, Escala tons = STONE, int base = 3,
             const ModoPedra& modo = {});

struct Minerio {
    Cor clara, media, escura;
    bool cristal = false;  // grows in points instead of lying in the rock
};
Quadro minerio(const Minerio& m, int semente);
// cobre ferro ouro prata mitril rubi safira
const Minerio& minerio_por_nome(std::string_view nome);

// Table rock: a flat light top, sides in layers that step out and in.
Quadro mesa(int semente, int largura, int altura, Escala tons = SKIN_A);
Quadro duna(int semente, int largura);
Quadro escada(int largura, int altura, Escala tons = STONE, int base = 3);
Quadro coluna_quebrada(Escala tons = STONE, int base = 3);
Quadro arco_quebrado(Escala tons = STONE, int base = 3);
Quadro tumulo(int forma);

}  // namespace arte
