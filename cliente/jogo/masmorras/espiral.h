// Espiral is the whirlpool that is a door at sea.
#pragma once

#include "motor/palco/visual.h"

class Espiral : public Visual {
  public:
    static constexpr int NO_CHAO = -30;  // under whoever stands there

    void desenhar(Pintor& p) override;
};
