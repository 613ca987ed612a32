// Rain and sand: loops of noise whose end meets their beginning.
#pragma once

#include "ferramentas/som/sintese/efeitos.h"

Estereo gravar_laco(const Efeito& efeito, const Orquestra& orquestra, uint64_t semente);
