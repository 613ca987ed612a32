// PadDaEntrada lets somebody who holds nothing but a gamepad come into the world: either stick moves the
// pointer, A presses, B goes back.
#pragma once

#include "cliente/ui/ponteiro_pad.h"

class PadDaEntrada : public PonteiroPad {
  public:
    PadDaEntrada();

    void ao_quadro(double dt) override;

  private:
    Estados antes_{};
};
