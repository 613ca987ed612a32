// What stands on a farm and around it, worked out of its record: fences, gates, pens, walls. All places are
// tiles of the world.
#pragma once

#include <optional>
#include <vector>

#include "comum/regras/fazendas/quina.h"
#include "motor/palco/geometria.h"
#include "motor/valores/valor.h"

namespace cercas {

// One tile of fence. `qual` says on which of its sides it runs, as the sheet of fences is ordered; the last four
// are a single post in a corner of the tile.
enum Qual {
    CIMA,
    BAIXO,
    ESQUERDA,
    DIREITA,
    CIMA_ESQ,
    CIMA_DIR,
    BAIXO_ESQ,
    BAIXO_DIR,
    POSTE_CIMA_ESQ,
    POSTE_CIMA_DIR,
    POSTE_BAIXO_ESQ,
    POSTE_BAIXO_DIR
};
struct Peca {
    int x = 0, y = 0, qual = CIMA;
};
// An opening of two tiles, by its first one. `folha` names its pictures: "Cima" and "Baixo" lie, "Esq" and "Dir"
// stand.
struct Porteira {
    int x = 0, y = 0;
    const char* folha = "Baixo";
    bool em_pe() const { return folha[0] == 'E' || folha[0] == 'D'; }
    Vec2 meio() const { return em_pe() ? Vec2(x + 0.5, y + 1) : Vec2(x + 1, y + 0.5); }
};
struct Cerca {
    std::vector<Peca> pecas;
    std::vector<Porteira> porteiras;
};

Cerca de_fora(const Valor& fazenda);

using Cercado = std::vector<Quina>;                   // its tiles, seen from the farm's corner
std::vector<Cercado> cercados(const Valor& fazenda);  // pens that touch are one
Cerca em_volta(const Valor& fazenda, const Cercado& cercado);

std::vector<Ret> paredes(const Valor& fazenda);        // what nobody walks through, but for fences
std::optional<Vec2> espantalho(const Valor& fazenda);  // or its sign: the foot
Valor planta(const Valor& fazenda);                    // how a plot of its kind is laid out

}  // namespace cercas
