// Bolinha is a round button in the world: bubbles of interaction, a tree to cut, a plot to sow, a pool of
// blood, a boat at the shore.
#pragma once

#include <functional>
#include <string>

#include "motor/palco/controles/controle.h"

class Bolinha : public Controle {
  public:
    Bolinha(std::string icone, std::function<void()> ao_tocar, double raio = 19);
    void por_icone(std::string icone);

  private:
    std::string icone_;
    std::function<void()> ao_tocar_;
    double raio_;
};
