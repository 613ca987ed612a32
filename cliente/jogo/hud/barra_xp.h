// BarraXp runs along the lower edge of the screen: how far the next level is.
#pragma once

#include "cliente/ui/desenhos.h"

class BarraXp : public BarraV3 {
  public:
    static double altura();  // higher on a phone, which shows all of this smaller

    BarraXp();
    void mostrar_de(const Valor& ch);
};
