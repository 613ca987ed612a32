// Treino is the robot that tries skills and counts: what build/medir_lutas reckons is held against what comes
// of them in the game.
//
//   soltar bkSalto 8       # that skill, on who is near; prints what it did in so many seconds
//   soltar U 8 /tmp/u      # the ultimate; with pictures /tmp/u_1.png …
//   provar bkSalto 6       # on fresh dummies: its card, and what came of it without talents and with each;
//                          # behind the seconds: which skills he uses first
//   ritmo 20               # fights who is near with his whole bar; prints the damage a second
//   passivas 20            # the same on dummies, with each passive alone on his bar
//   ao_lado Lia            # to another player in sight, whoever bites
#pragma once

#include <string>
#include <vector>

#include "cliente/jogo/monstros/mob.h"
#include "motor/palco/robo.h"

class Jogo;

class Treino {
  public:
    explicit Treino(Robo& robo);

    static Roteiro::Verbos verbos();

    void soltar(const std::string& qual, double segundos, const std::string& fotos);
    void ritmo(double segundos);
    void passivas(double segundos);
    void provar(const std::string& qual, double segundos, const std::vector<std::string>& antes);
    void ao_lado(const std::string& nome);

  private:
    Valor por_na_barra(const std::string& qual, std::string& tecla) const;
    double falta(const Valor& sk) const;  // ms and mana until it can be used
    Alvo mais_perto() const;
    void achegar(Vec2 px, double perto);
    // Without any help, at half his life, before so many fresh dummies.
    void recomecar(Vec2 onde, int bonecos);

    Robo& robo_;
    Jogo& jogo_;
};
