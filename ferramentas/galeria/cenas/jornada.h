// Jornada works for a while and prints what an hour of it brings at the prices of shops: `medir_lutas --ganhos` reckons the
// same for all trades, and may be wrong.
//
//   jornada caca 20         # for so many minutes; or any profession that `profissao` knows
//   conta                   # how long he has played and what he is worth: for whatever lies between two of them
#pragma once

#include "motor/palco/robo.h"

class Jornada {
  public:
    static Roteiro::Verbos verbos();
};
