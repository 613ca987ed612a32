// The game as a player runs it, from the window's first frame to its last. Gives the program's exit code.
#pragma once

#include "comum/argumentos.h"

int rodar_jogo(Argumentos argumentos);
