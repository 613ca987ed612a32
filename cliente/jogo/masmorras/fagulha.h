// Fagulha is a spark of light while all else is out, and how far it saves: to the last step.
#pragma once

#include "motor/palco/visual.h"

class Fagulha : public Visual {
  public:
    Fagulha(double raio, double ate) : raio_(raio), ate_(ate) {}  // `ate`: JS::agora
    void ao_quadro(double dt) override;
    void desenhar(Pintor& p) override;

  private:
    double raio_, ate_, idade_ = 0;
};
