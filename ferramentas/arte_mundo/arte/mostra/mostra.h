// The pictures by which the workshop judges itself: every tile, every thing on its ground, a town in the way
// of each people, the wild of five biomes. `oficina_arte_mundo --mostra=<folder>` writes them; the tests know
// some by heart.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ferramentas/arte_mundo/arte/cena.h"
#include "ferramentas/arte_mundo/arte/partes.h"

namespace arte {

Quadro mostra_de_tiles();
Quadro mostra_de_coisas();
Quadro mostra_de_casas();
Quadro encontro_dos_biomas();
Cena vila(Povo povo, bool acesa = false);
Cena mato(std::string_view bioma);  // floresta deserto neve rochoso amaldicoada

struct Pintura {
    std::string nome;
    Quadro (*pintar)();
};
const std::vector<Pintura>& mostra();

// A stand-in to judge scale and calm by; the game's people have their own workshop.
Quadro boneco(Escala cabelo = WOOD, Escala roupa = SEA, Escala pele = SKIN_A);

// A row of things on one ground; nothing in between leaves a gap.
struct Faixa {
    std::string_view chao;
    int altura;
    std::vector<Quadro> coisas;
};
Quadro faixas(const std::vector<Faixa>& todas, int largura);

}  // namespace arte
