// PosicaoSalva is where a character will stand when it comes back: {world, x, y, facing}. Its own steps say so, never a
// save: whoever could name a place there would travel by leaving the game.
#pragma once

#include <optional>
#include <string>

#include "motor/valores/valor.h"
#include "motor/valores/vec2.h"

struct PosicaoSalva {
    Valor guardada;             // as it came from the store; null without one
    std::optional<Vec2> mundo;  // the last accepted place in the open world, …
    std::string olha = "down";  // … and which way he looked there
    std::optional<Vec2> volta;  // during an event: where the player returns to
    bool em_evento = false;     // also true when that place is not in the open world

    // What to store with the record; null when nothing is known.
    Valor para_gravar() const;

    void campos(auto&& f) {
        f("posicaoSalva", guardada), f("ultMundo", mundo), f("olha", olha);
        f("volta", volta), f("emEvento", em_evento);
    }
};
