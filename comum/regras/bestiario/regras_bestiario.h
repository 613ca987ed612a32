// RegrasBestiario is what a hero gains by meeting the same monster again and again: at certain counts he hits
// it harder, finds more on it, and may earn a title.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class RegrasBestiario {
  public:
    struct Bonus {
        double dano = 0, drop = 0;  // shares that are added
    };
    static Bonus bonus(double mortes);
    static std::vector<Valor> cruzou(double antes, double depois);  // milestones on the way, in their order
    static Valor proximo(double mortes);                            // null: all were reached
    static std::string texto(const Valor& marco, std::string_view monstro);
    static Valor titulo(const Valor& marco, std::string_view monstro);  // null without one

    // How often a character has defeated that monster, as the server counts.
    static double mortes(const Valor& ch, std::string_view monstro);
};
