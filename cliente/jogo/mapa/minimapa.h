// Still to be built; until then it changes nothing and forbids nothing.
//
// Minimapa is the land around the hero, small, in the region panel.
#pragma once

#include "motor/palco/controles/controle.h"

class Hud;

class Minimapa : public Controle {
  public:
    explicit Minimapa(Hud& hud) : hud_(hud) {}

  private:
    Hud& hud_;
};
