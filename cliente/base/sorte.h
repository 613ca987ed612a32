// The luck of the player's game. What counts is drawn by the server, from `s.acaso`.
//
//   if (sorte()() < chance) …            sorte().inteiro(2, 4)            see comum/acaso.h
#pragma once

#include "comum/acaso.h"

inline Acaso& sorte() {
    static thread_local Acaso a;
    return a;
}
