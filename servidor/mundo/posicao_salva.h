// PosicaoSalva is where a character will stand when it comes back: {world, x, y, facing}. The player's game
// reports it with every save; the server knows better when it saw the character in the open world later than
// that.
#pragma once

#include <optional>

#include "motor/tempo/relogio.h"
#include "motor/valores/valor.h"
#include "motor/valores/vec2.h"

struct PosicaoSalva {
    Valor dita;          // as the player's game reported it last, or as it was stored; null without one
    Monotonico dita_em;  // when it was reported; 0 when it comes from the store
    std::optional<Vec2> mundo;  // the last accepted place in the open world
    Monotonico mundo_em;
    std::optional<Vec2> volta;   // during an event: where the player returns to
    bool em_evento = false;      // also true when that place is not in the open world

    // What to store with the record; null when nothing is known.
    Valor para_gravar() const;

    void campos(auto&& f) {
        f("posicaoSalva", dita), f("posicaoSalvaT", dita_em), f("ultMundo", mundo), f("ultMundoT", mundo_em);
        f("volta", volta), f("emEvento", em_evento);
    }
};
