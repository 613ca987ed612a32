// Duelo is the robot before a boss, on a test server: as somebody who heeds what is drawn on the ground, or as one
// who does not.
//
//   vestir             # the best plain pieces for his level
//   covil colmeia      # see mestre.h
//   duelo 120          # fights for so many seconds, out of every danger; prints what it cost and what it brought
//   teimar 60          # the same, but he does not move a foot
#pragma once

#include "motor/palco/robo.h"

class Jogo;

class Duelo {
  public:
    explicit Duelo(Robo& robo);
    static Roteiro::Verbos verbos(const std::string& servidor);

    void lutar(double segundos, bool foge);

  private:
    // Where to go now; nowhere when he stands well.
    Vec2 rumo() const;

    Robo& robo_;
    Jogo& jogo_;
};
