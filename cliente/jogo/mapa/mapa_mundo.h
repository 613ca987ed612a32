// The window "map": the whole world, and where everything in it is. Whoever knows a place shows it there.
//
//   mapa_em(janelas, {430, 1541}, 5);                        // a tile, and how near
//
//   auto& busca = janelas.estado<BuscaNoMapa>();             // what it looks for is remembered
//   busca = {.tipo = "monstros", .item = "1-5"}, janelas.abrir("map");
#pragma once

#include <string>

#include "motor/palco/geometria.h"

class JanelasHud;

// Opens the map there, also when it is open already.
void mapa_em(JanelasHud& janelas, Vec2 tile, double zoom);

struct BuscaNoMapa {
    std::string
        tipo;  // "monstros", "animais", "mining", "lumber", "herbs", "lago", "mar", "npcs", "fazendas"
    std::string item;     // what of that kind: for monsters their levels, "1-5"
    std::string monstro;  // one of these monsters alone: "Goblin Pidão|4"
};
