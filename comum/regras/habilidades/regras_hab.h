// RegrasHab is what holds for skills, alike on both halves.
#pragma once

#include "motor/valores/valor.h"

class RegrasHab {
  public:
    // The specialization that decides about the character's skills, or null for a class that nobody knows.
    static Valor spec(const Valor& ch);
};
