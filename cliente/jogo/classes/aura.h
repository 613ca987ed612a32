// Aura is the light around somebody of a third class: his own, or another player's. It goes with its owner.
#pragma once

#include <memory>
#include <string>

#include "cliente/jogo/habilidades/fx.h"

class Aura {
  public:
    // "" for none. It hides while `onde` gives nothing.
    void mostrar(Jogo& jogo, std::string parte, PontoDeFx onde);

  private:
    std::string parte_;
    std::shared_ptr<bool> acesa_;  // the picture looks whether it is still there
};
