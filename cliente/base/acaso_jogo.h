// The luck of the player's game, where no test has to say what comes:
//
//   if (acaso() < chance) …            acaso.inteiro(2, 4)            see comum/acaso.h
//
// What counts is drawn by the server, from `s.acaso`.
#pragma once

#include "comum/acaso.h"

inline Acaso acaso;
