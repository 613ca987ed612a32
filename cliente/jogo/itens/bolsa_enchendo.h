// BolsaEnchendo says in time that the bag fills up, and who takes what is in it: once, then again after there
// was room.
#pragma once

#include "motor/palco/no.h"

class Hud;

class BolsaEnchendo : public No {
  public:
    explicit BolsaEnchendo(Hud& hud) : hud_(hud) {}
    void ao_entrar() override;

  private:
    void olhar();

    Hud& hud_;
    bool disse_ = false;
};
