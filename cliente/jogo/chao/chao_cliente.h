// Still to be built; until then it changes nothing and forbids nothing.
//
// ChaoCliente is packages and fish that lie about.
#pragma once

#include <vector>

#include "motor/palco/geometria.h"
#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class Jogo;

class ChaoCliente : public No {
  public:
    explicit ChaoCliente(Jogo& jogo) : jogo_(jogo) {}

    std::vector<Valor> perto(int /*maximo*/ = 4) const { return {}; }  // nearest first; none for passengers
    void pegar(const Valor& /*item*/) {}                               // gone meanwhile: the nearest in reach
    // all that he carries; how many
    Tarefa<int> soltar_carregado(Vec2 /*onde*/, bool /*com_barco*/ = false) { co_return 0; }

  private:
    Jogo& jogo_;
};
