// Luck that was drawn stays drawn. What comes of it may find no room, and the refusal undoes the whole change: whoever
// asked again would draw anew, until he likes what comes.
//
//   Acaso acaso = sorte_guardada(s_, cx, "bolsa:" + id);      // inside the change
//   if (acaso() < chance) …
//
// The same thing meets the same luck until a change that used it has been stored. Its text names all that is paid, as
// the room has understood it: one more field in a request must not make it another thing, nor a cheap one use up
// the bad luck of a dear one. Who asks several times in one change gets a luck for each. However long he is away, the
// server keeps it for him (`sortes`).
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "comum/acaso.h"
#include "servidor/rede/conexao.h"

class Servidor;

struct SorteGuardada {
    std::deque<std::vector<double>> fila;  // what is drawn
    size_t em_uso = 0;                     // the first ones, by the change that is running
};

Acaso sorte_guardada(Servidor& s, const Conexao::Ref& cx, const std::string& coisa);
