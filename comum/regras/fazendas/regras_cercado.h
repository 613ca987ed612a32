// RegrasCercado is how many animals a farm feeds, and a farmer with it.
#pragma once

#include "motor/valores/valor.h"

class RegrasCercado {
  public:
    static double limite_fazenda(const Valor& fazenda);
    // On all his farms together; who has none may still hold as many as a small one feeds.
    static double limite_pessoa(const Valor& homes);
};
