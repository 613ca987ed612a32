// PadDaEntrada lets somebody who holds nothing but a gamepad come into the world: either stick moves the
// pointer, A presses, B goes back. Where something is to be written, the cross writes it, letter by letter.
#pragma once

#include "cliente/ui/ponteiro_pad.h"

class Campo;

class PadDaEntrada : public PonteiroPad {
  public:
    PadDaEntrada();

    void ao_quadro(double dt) override;
    void desenhar(Pintor& p) override;

  private:
    Campo* campo() const;  // where the cross writes now
    void escrever_com(const Estados& agora, double dt);
    void outra_letra(const std::string& texto, int passo);

    Estados antes_{};
    double segurada_ = 0;  // until a held direction counts again, in seconds
    bool usado_ = false;   // who types on a keyboard is told nothing
};
