// The player's tables follow those of the server that he plays on.
#pragma once

#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class Dados;
class Rede;

// Gives `ok` and `trocados`, the names of those that were replaced, or `erro`.
Tarefa<Valor> sincronizar(Dados& meus, Rede& rede);
