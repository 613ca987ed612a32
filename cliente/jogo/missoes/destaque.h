// Still to be built; until then it changes nothing and forbids nothing.
//
// Destaque puts a light on the thing of the screen that a quest wants.
#pragma once

#include "motor/palco/controles/controle.h"

class Hud;

class Destaque : public Controle {
  public:
    explicit Destaque(Hud& hud) : hud_(hud) {}

  private:
    Hud& hud_;
};
