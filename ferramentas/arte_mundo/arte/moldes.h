// Small drawings in letters that several recipes stamp: marks on the ground, leaves, nuggets, signs, runes.
#pragma once

#include <vector>

#include "ferramentas/arte_mundo/arte/quadro.h"

namespace arte {

using Moldes = std::vector<Molde>;

// Marks on the ground.
extern const Moldes TUFO, FLOR, SEIXO, CONCHA, OSSO, RAIZ, FENDA, ONDULA, FOLHA;
extern const Moldes RAMINHO;       // a few leaves
extern const Moldes RUNA;          // 3 x 6
extern const Molde PEPITA, PONTA;  // metal and gems in a rock
extern const Molde CHAMA;          // a torch's flame

}  // namespace arte
