// The room in which the music sounds, and the last steps before a piece leaves the workshop.
#pragma once

#include "ferramentas/som/sintese/som.h"

// What the room answers; `cauda` is the time in seconds until the echo has fallen by 60 dB.
Estereo eco_da_sala(const Estereo& som, double cauda);
// Turns peaks down before they pass `teto`, looking ahead, so that nothing is heard of it.
void limitar(Estereo& som, double teto);
// Colour, loudness in LUFS and peaks of a finished mix.
void acabar_mistura(Estereo& mistura, double lufs);
