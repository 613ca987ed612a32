// The hero's gear as counters name it: what he wears first, then what lies in his bag.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "motor/valores/valor.h"

struct PecaDoHeroi {
    std::string ref;   // "eq:arma", "inv:3"
    std::string onde;  // "Arma principal", "mochila"
    Valor it;          // {id, qty, meta}
};
std::vector<PecaDoHeroi> pecas_do_heroi(const std::function<bool(const Valor& it)>& serve);
