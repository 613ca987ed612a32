// Still to be built; until then it changes nothing and forbids nothing.
//
// PainelMissao is the quests that the player follows, in the region panel.
#pragma once

#include "motor/palco/controles/controle.h"

class Hud;

class PainelMissao : public Controle {
  public:
    explicit PainelMissao(Hud& hud) : hud_(hud) {}

  private:
    Hud& hud_;
};
