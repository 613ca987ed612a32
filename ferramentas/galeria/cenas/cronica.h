// Cronica writes down what a fight shows and sounds like, frame by frame: whether a blow is answered at once,
// which sound belongs to it, how long a monster winds up before it hits.
//
//   cronica 3              # strikes the one nearest to him and tells everything of the next 3 seconds
//   cronica 3 olhar        # only looks
//   ouvido                 # what has sounded since he was asked last, music too
//
//   [   0 ms, frame 0] key
//   [   2 ms, frame 1] hero swings · sound attack_melee
//   [ 163 ms, frame 9] Coelho loses 12, lights up, gives way · sound hit · reads "12"
#pragma once

#include "motor/palco/robo.h"

class Cronica {
  public:
    static Roteiro::Verbos verbos();
};
