// Espacos is how many places the bag, the vault at the bank and the chest at home have, and what more of them
// cost: `game.inventory`, `game.bank`, `game.houseChest`.
//
//   Espacos::de("bankItems").lugares()    // by the list's name in a character's record
#pragma once

#include <algorithm>
#include <string_view>

#include "motor/valores/valor.h"

struct Espacos {
    double no_comeco = 30, maximo = 60, por_expansao = 10;
    Valor compra, expansoes;

    void campos(auto&& f) {
        f.ou("slots", no_comeco), f.ou("max", maximo), f("compra", compra);
        f.ou("expandSlots", por_expansao), f("expandCost", expansoes);
    }
    size_t lugares() const { return static_cast<size_t>(std::max(0.0, no_comeco)); }

    static const Espacos& de(std::string_view lista);
};
