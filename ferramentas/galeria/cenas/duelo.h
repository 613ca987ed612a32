// Duelo is the robot before a boss, on a test server: as somebody who heeds what is drawn on the ground, or as one
// who does not.
//
//   vestir             # the best plain pieces and skills for his level; `vestir mage`: he is of that class then
//   covil colmeia      # see mestre.h
//   limpar             # everybody in a dungeon falls, but for its lord
//   duelo 120          # fights for so many seconds, out of every danger, and has to live; prints what it cost
//   duelo 400 /tmp/a   # … until it falls; in that folder are pictures of all that it did
//   teimar 60          # the same, but he neither moves nor drinks, and has to fall
#pragma once

#include <string>
#include <vector>

#include "cliente/jogo/monstros/mob.h"
#include "motor/palco/robo.h"

class Jogo;

class Duelo {
  public:
    explicit Duelo(Robo& robo);
    static Roteiro::Verbos verbos(const std::string& servidor);

    void limpar();
    void lutar(double segundos, bool foge, const std::string& fotos = "");

  private:
    class Album;
    Vec2 rumo(const Alvo& chefe, const Ret& sala);

    Robo& robo_;
    Jogo& jogo_;
    double lado_ = 1;
    std::vector<Vec2> luzes_;  // nothing else saves him until then
    double escuro_ate_ = 0;
};
