// The hero's bucket, with which he waters. How much is in it only the player's game knows.
#pragma once

#include "motor/valores/valor.h"

namespace Balde {

Valor item();    // null when watering needs none
bool tem();      // he carries one, or needs none
double cabe();   // times that he can water out of a full one
double cheio();  // … and out of what is in it now
void por(double regas);

}  // namespace Balde
