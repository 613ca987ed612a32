// Still to be built; until then it changes nothing and forbids nothing.
//
// AntiBotUi asks the player to prove that he is a person.
#pragma once

#include "motor/palco/controles/controle.h"

class Hud;

class AntiBotUi : public Controle {
  public:
    explicit AntiBotUi(Hud& hud) : hud_(hud) {}

  private:
    Hud& hud_;
};
