// Plateia is the robot that watches others fight, without anybody else being there: it tells its own game
// what a server would, and the game shows it. A film made right after it begins with the cast.
//
//   plateia                      # at noon, three monsters stay where they are; he himself is not to be seen
//   alheio druida drChuva        # somebody of that class uses that skill on them; `a` is a shot, `m` a blow
//   alheio bruxo ULT_JUIZOABISMO
//   roda 9                       # so many others stand round him, of all classes
#pragma once

#include <string>

#include "motor/palco/robo.h"

class Jogo;

class Plateia {
  public:
    explicit Plateia(Robo& robo);

    static Roteiro::Verbos verbos();

    void juntar();
    void alheio(const std::string& classe, const std::string& qual);
    void roda(int quantos);

  private:
    Robo& robo_;
    Jogo& jogo_;
};
