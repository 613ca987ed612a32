// Rendimento is what a hero deals on the whole, before a monster's armour softens it: with plain blows, and
// with one use of a skill. One blow may be much larger; over a fight nobody who plays by the rules deals
// more.
//
// `st` is what `RegrasCombate::status` made of `ch`.
#pragma once

#include <string_view>

#include "motor/valores/valor.h"

struct Rendimento {
    double golpe = 0, cada_ms = 1000;  // a plain blow, and how often his hands are ready for one
    double por_ms() const { return golpe / cada_ms; }
};
Rendimento rendimento(const Valor& ch, const Valor& st);
// From one plain blow of that class to the next, while nothing makes it quicker.
double cadencia_ms(std::string_view classe);

// One blow of the skill's number.
double rende_um_golpe(const Valor& ch, const Valor& sk, const Valor& st);
// What one use of it does to one monster: the blows that follow included, and what it adds to others.
double rende_um_uso(const Valor& ch, const Valor& sk, const Valor& st);
// … and the share of it that every further monster gets which stands near.
double rende_nos_outros(const Valor& sk);
bool de_area(const Valor& sk);

// How far his plain blows reach, in pixels.
double alcance_do_golpe(const Valor& st);

// The share of a blow that the armour of a monster lets through; `nivel_ref`: how strong monsters are to him.
double passa_da_armadura(const Valor& st, const Valor& monstro, double nivel_ref);
