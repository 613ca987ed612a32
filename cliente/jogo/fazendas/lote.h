// Lote is a piece of land with what grows on it: a farm, or all ground of the open world that is nobody's. Its
// `cells` tell of each tile ("column,row", seen from the farm's corner) what stands there: a plant under its
// corner, {parte: corner} under the other tiles of a larger one, {resto: crop} where it was harvested.
//
//   const Lote lote = lavoura.lote_em(tile);
//   if (const auto p = lote.planta(canto)) …          // the plant that covers this tile, and its corner
#pragma once

#include <optional>
#include <string>

#include "comum/regras/fazendas/quina.h"
#include "motor/palco/geometria.h"
#include "motor/valores/valor.h"

struct Lote {
    static constexpr const char* DE_TODOS = "PUBLICO";

    Valor fazenda;  // null: nobody's
    Valor cells;

    bool publico() const { return fazenda.nulo(); }
    std::string id() const { return publico() ? DE_TODOS : fazenda["id"].texto(); }
    Quina no_mundo(Quina c) const;
    Quina do_mundo(Quina tile) const;
    // In pixels of the world: the middle of a square's lower edge.
    Vec2 pe(Quina c, int lado) const;
    Vec2 meio(Quina c, int lado) const;

    struct Planta {
        Quina canto;
        Valor planta, cultura;
        int lado = 1;
    };
    std::optional<Planta> planta(Quina c) const;
    // What stands under that corner now. Null: nothing.
    void por(Quina c, const Valor& planta) const;
    // Stubble stays until something grows over it.
    static void limpar_restos(const Valor& cells, Quina c, const Valor& planta);
};
