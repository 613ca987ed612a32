// Whom sketches meet.
#pragma once

#include <string>

#include "cliente/jogo/hud/hud.h"

class Ator;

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
