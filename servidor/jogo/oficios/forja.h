// Forja is the smith's work: a piece of gear from materials, from the older piece whose +N it inherits, and
// from others thrown in for a better rarity. Luck decides what comes of it.
//
// The request may name places of the bag: `base`, the older piece, where he has several; `aux`, those thrown
// in. They are spent only when they have helped.
#pragma once

#include "servidor/jogo/oficios/atendimento.h"

class Servidor;

class Forja {
  public:
    explicit Forja(Servidor& s) : s_(s) {}

    // {out, qtd, meta, rarity, herdou?, aux?}; a refusal may hold `escolherBase`, pieces to choose from.
    Valor forjar(const Atendimento& a, const Valor& receita);

  private:
    Servidor& s_;
};
