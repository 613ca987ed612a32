// Relogio is something that runs out, in a corner of the screen: its name, the time that is left, a line
// below.
//
//   relogio_ = hud.pendurar<Relogio>(Canto::Topo, 2, "Esgoto", ate, [this] { fora(); });
//                                                                            // a Ref: free it
#pragma once

#include <functional>
#include <string>

#include "cliente/ui/kit.h"
#include "motor/palco/controles/arranjos.h"

class Relogio : public Painel {
  public:
    Relogio(std::string titulo, double ate, std::function<void()> ao_fim = {});  // `ate`: JS::agora
    void por_linha(const kit::Rico& texto);

  private:
    TextoRico* linha_ = nullptr;
};
