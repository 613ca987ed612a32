// Queda is the moment everybody came for: the boss has fallen, light breaks out of it, and what it leaves rises
// one thing after another.
//
//   mostrar_queda(jogo, onde, altura, premio);      // "chefe:morte"
#pragma once

#include <string>
#include <vector>

#include "motor/palco/geometria.h"
#include "motor/palco/visual.h"
#include "motor/valores/valor.h"

class Jogo;

std::vector<std::string> nomes_do_saque(const Valor& premio);  // as a sentence names them
// What can be read the longest.
Ref<Visual> mostrar_queda(Jogo& jogo, Vec2 onde, double altura, const Valor& premio);
