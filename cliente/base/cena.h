// Cena is where things are put now: the open world, a room behind a door, or a dungeon. Figures go into
// `objetos`, what is written about them into `nomes`.
//
//   jogo.cena().objetos->criar<Ator>(cid);
//   jogo.cena_mudou.ligar(vida(), [this] { … });     // bring your figures over, or drop them
//
// A dungeon lies beyond the map's edge in the world's own coordinates: its scene has the world's layers and
// another `mapa`. A building has layers and coordinates of its own.
#pragma once

#include <string>

#include "motor/palco/geometria.h"

class Visual;

struct Cena {
    enum class Tipo : uint8_t { Mundo, Predio, Masmorra } tipo = Tipo::Mundo;
    Visual* objetos = nullptr;   // figures, sorted by their feet
    Visual* nomes = nullptr;     // names, numbers and bars, over figures and night
    std::string mapa = "mundo";  // as the server hears it: "int:…", "masm:…"
    Vec2 volta = {};                  // where he comes out into the open world; nothing in the world itself
};
