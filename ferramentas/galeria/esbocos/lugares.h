// Where sketches take place when not in the open world, and whom they meet there.
#pragma once

#include <string>

#include "cliente/jogo/hud/hud.h"

class Ator;

// A dungeon's room as its record draws it; the hero stands at `onde`, in its own pixels. Gives the room's
// corner in the world: add it to every point of the record.
Vec2 ir_a_masmorra(Hud& hud, const std::string& id, Vec2 onde);

// Another player, as the server would show him.
struct Gente {
    const char *nome, *classe;
    Vec2 onde;  // from the hero
    const char* dir = "down";
    double vida = 100;
    const char *guilda = "", *cor = "";  // "pk" and "flag" colour his name
    const char* anim = "idle";
    int nivel = 24;
};
void por_gente(Hud& hud, std::initializer_list<Gente> todos);

// A figure that stands there, without a name.
Ator& por_figura(Hud& hud, const char* cid, Vec2 onde, const char* dir = "down", double escala = 2);
