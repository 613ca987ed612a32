// MemoriaDasPlantas keeps on this device what grew on the farms that the player has seen, so that they stand in
// leaf at once when he comes back, and not only when the server has answered.
#pragma once

#include <string>

#include "motor/valores/valor.h"

class MemoriaDasPlantas {
  public:
    MemoriaDasPlantas();

    Valor de(const std::string& fazenda) const;  // a copy of its cells; null when it was never seen
    void guardar(const std::string& fazenda, const Valor& cells);
    void gravar();  // when something is new

  private:
    void podar() const;

    Valor tudo_ = dic();
    bool nova_ = false;
};
