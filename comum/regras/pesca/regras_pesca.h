// RegrasPesca is what both halves reckon alike about fishing: which fish bites, and where schools may be.
#pragma once

#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class Acaso;

class RegrasPesca {
  public:
    struct Peixe {
        Valor especie;  // null: nothing lives there that could bite
        double kg = 0, nivel = 0, valor = 0;
    };
    static Valor spot(std::string_view id);     // of the table `fishing`; null
    static double raio(const Valor& spot);      // of a school, in tiles
    static Valor especie(std::string_view id);  // null
    // Draws four times: species, band, size within it, level.
    static Peixe roll_fish(const Valor& spot, double nivel_pesca, Acaso& acaso);
    static double xp_pesca(std::string_view raridade);
    // Every tile at which that school may be: those of all schools of its region and kind of water.
    static std::vector<Valor> lugares_spot(const Valor& spot);
    static bool da_comida(const Valor& spot);  // a fish for the kitchen lives there
};
