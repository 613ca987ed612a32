// Could that monster strike the hero back where he stands? If not, his blows do nothing to it: across a long wall or a
// river he neither chooses nor strikes it by himself.
#pragma once

#include "cliente/jogo/monstros/mob.h"

class Jogo;

bool revida(Jogo& jogo, const Alvo& m);
