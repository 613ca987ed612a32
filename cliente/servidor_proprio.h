// ServidorProprio is the world on this machine: a server that comes and goes with the game, for who plays
// alone or tries something out. A second game on the same machine joins the first one's.
#pragma once

#include <memory>
#include <string>

#include "motor/arquivos/processo.h"

class ServidorProprio {
  public:
    ServidorProprio();
    const std::string& endereco() const { return endereco_; }

  private:
    Trava trava_;
    std::string endereco_;
    std::unique_ptr<Processo> processo_;
};
