// What a fallen monster leaves: into the hero's copy of his bag, and written over the place where it fell.
#pragma once

#include "cliente/jogo/monstros/mob.h"

class Jogo;

// `morte` is an entry of "mob:mortes". False when it did not fit into our copy.
bool guardar_saque(const Valor& ch, const Valor& morte);
void mostrar_saque(Jogo& jogo, const Alvo& m, const Valor& morte);
// What comes to him of the kills of his party: "aviso" with {xp} or {saqueGrupo}.
void mostrar_parte(Jogo& jogo, const Valor& aviso);
