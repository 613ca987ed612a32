// Posicao is where a character stands now, as everyone near sees it.
//
// `mapa` names the place: "mundo" is the open world, "masm:…" a dungeon, "int:…" the inside of a building.
// x and y are pixels of that place, five above the hero's feet.
#pragma once

#include <string>

#include "motor/valores/valor.h"
#include "motor/valores/vec2.h"

struct Posicao : Vec2 {
    static constexpr const char* MUNDO = "mundo";

    std::string mapa = MUNDO;
    std::string dir = "down";  // or "up", "left", "right"
    std::string anim = "idle";
    Valor barco;         // the ship under the hero, {t, d, s}; null on foot
    std::string veic;    // the vehicle it rides
    std::string bordo;   // whose ship carries it, and
    std::string carona;  // whose vehicle: then it does not move by itself

    bool no_mundo() const { return mapa == MUNDO; }

    void campos(auto&& f) {
        f("mapa", mapa), f("x", x), f("y", y), f("dir", dir), f("anim", anim), f("barco", barco);
        f("veic", veic), f("bordo", bordo), f("carona", carona);
    }
    // Without what it does not ride.
    Valor valor() const {
        const Valor r = dic({{"mapa", mapa}, {"x", x}, {"y", y}, {"dir", dir}, {"anim", anim}});
        if (!barco.nulo()) r.por("barco", barco);
        if (!veic.empty()) r.por("veic", veic);
        if (!bordo.empty()) r.por("bordo", bordo);
        if (!carona.empty()) r.por("carona", carona);
        return r;
    }
};
