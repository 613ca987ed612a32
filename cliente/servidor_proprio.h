// ServidorProprio is the world on this machine: a server that comes and goes with the game, for who plays
// alone or tries something out. A second game on the same machine joins the first one's.
#pragma once

#include <memory>
#include <string>

#include "motor/arquivos/processo.h"
#include "motor/rede/porta_guardada.h"

class ServidorProprio {
  public:
    ServidorProprio();
    ~ServidorProprio();
    const std::string& endereco() const { return endereco_; }

    // This game has started a server, and it runs: it may still be reading its world.
    static bool trabalha();

  private:
    Trava trava_;
    PortaGuardada porta_, painel_;
    std::string endereco_;
    std::unique_ptr<Processo> processo_;
};
