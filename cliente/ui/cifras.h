// What a window tells at one glance, before its lists: the few numbers that matter, and how far a work is.
//
//   auto& c = cifras(corpo);
//   cifra(c, "212", "plantados");
//   cifra(c, "37", "prontos para colher", BOM);
//   fases(corpo, 2, 3);
#pragma once

#include "cliente/ui/kit.h"

namespace kit {

Fluxo& cifras(No& em);
// Large, with its name beneath; "0" is faint.
Coluna& cifra(No& em, std::string valor, std::string nome, Cor cor = TEXTO);

// A badge for each phase, joined by a line: ticked, golden, or still to come.
Controle& fases(No& em, int atual, int quantas);

}  // namespace kit
