// EstadoFicha is what the server remembers about its copy of the character record while it is in the world.
#pragma once

#include <cstdint>

struct EstadoFicha {
    int64_t versao = 0;  // of the owner part; the player's game names the one that it knows
    bool nova = false;   // there was no record before this entry

    void campos(auto&& f) { f("donoV", versao), f("novoS4", nova); }
};
