// Estaleiro builds the game's ships out of little cubes: a hull with its planks, decks, masts and sails, as
// it is at one moment (sails furled or full, firing, sinking, or half built). `retratar` looks at such a ship
// from above and from the south, whichever way it heads, as the player sees all other things of the world.
//
// Measures are art pixels: `u` from stern to bow, `v` from port to starboard, `w` up from the water.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "motor/arquivos/imagem.h"

struct Mastro {
    double u, altura;
    double verga;   // half the breadth of its sails; 0 for a bare pole
    int velas = 1;  // square sails one above the other; 0 is one sail fore and aft
};

struct Navio {
    std::string_view tipo;
    double comprimento, meia_boca, costado;  // length, half the breadth, height of the side
    double popa, proa;                       // how far stern and bow rise above the side
    double castelo;                          // height of the aftercastle, 0 for none
    std::vector<Mastro> mastros;
    std::string_view casco, faixa, vela;  // ramps of the palette
    int canhoes = 0;                      // on each side
    bool remos = false, carga = false, rede = false;
};

// The ships a player can own.
const std::vector<Navio>& navios();

struct Momento {
    double fase = 0;      // 0 to 1 through the loop: flags and sails move
    bool velas = false;   // set, or furled on their yards
    double afundado = 0;  // 0 afloat, 1 gone
    int fumaca = 0;       // puffs of powder smoke at the guns, 1 to 3
    int obra = 3;         // 1 keel and ribs, 2 planked, 3 finished
};

// One picture of `lado` x `lado` art pixels. `rumo` is the heading in degrees on the screen: 0 east, 90
// south.
Imagem retratar(const Navio& navio, const Momento& momento, double rumo, int lado);
