// Still to be built; until then it changes nothing and forbids nothing.
//
// ControlePad plays the game with a gamepad: it presses the same keys as a keyboard.
#pragma once

#include "motor/palco/controles/controle.h"

class Hud;

class ControlePad : public Controle {
  public:
    explicit ControlePad(Hud& hud) : hud_(hud) {}

  private:
    Hud& hud_;
};
