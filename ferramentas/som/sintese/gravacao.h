// Turns a score into sound: every voice is played and measured alone, set in its place, and sent into the
// room.
#pragma once

#include "ferramentas/som/sintese/partitura.h"

Estereo gravar_partitura(const Partitura& peca, const Orquestra& orquestra);
