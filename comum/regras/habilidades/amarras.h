// For how long one use of a skill keeps monsters from fighting: what holds them, and their way back from where it
// pushed them. Whoever changes how a kit holds monsters changes its row in amarras.cpp.
#pragma once

#include "motor/valores/valor.h"

double amarra_um_uso(const Valor& ch, const Valor& sk);  // ms, of all that it holds together
