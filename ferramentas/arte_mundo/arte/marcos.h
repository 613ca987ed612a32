// The landmarks: one thing in each region that nobody forgets, and by which people find their way.
#pragma once

#include <string_view>
#include <vector>

#include "ferramentas/arte_mundo/arte/quadro.h"

namespace arte {

struct Marco {
    std::string_view lugar;  // the region it stands in, as in the list of places: MARCO_<lugar>
    int pegada_l, pegada_a;  // blocked tiles, 0 for one that lies flat
    Quadro (*pintar)(int quadro);
    int quadros = 1;
    double ritmo = 5;
    int luz = 0;
};

const std::vector<Marco>& marcos_do_oeste();  // Zavivu
const std::vector<Marco>& marcos_do_leste();  // Rerez
const std::vector<Marco>& marcos_do_norte();  // Vyrthen
const std::vector<Marco>& marcos_das_ilhas();

}  // namespace arte
