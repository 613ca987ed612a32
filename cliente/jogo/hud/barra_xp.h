// BarraXp runs along the lower edge of the screen: how far the next level is.
#pragma once

#include "cliente/ui/desenhos.h"

class BarraXp : public BarraV3 {
  public:
    static constexpr double ALTURA = 14;

    BarraXp() : BarraV3(TonsDeBarra::XP) {}
    void mostrar_de(const Valor& ch);
};
