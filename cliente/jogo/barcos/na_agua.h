// NaAgua is a piece of sea in a window, with a ship on it, drawn `k` times as large as its pixels. Places lie freely
// on it.
#pragma once

#include "motor/palco/controles/controle.h"
#include "motor/palco/textura.h"

class NaAgua : public Controle {
  public:
    NaAgua(Vec2 tamanho, Textura navio, double k, Textura depois = {});
    void ao_quadro(double dt) override { idade_ += dt; }
    void desenhar(Pintor& p) override;

  private:
    Textura navio_, depois_;  // `depois`: what becomes of it, faintly
    double k_, idade_ = 0;
};
