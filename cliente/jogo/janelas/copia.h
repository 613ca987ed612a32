// Copia is the server's answer as a window keeps it between two drawings: the old one stays on the screen until the
// new one is there. Put it into the window's state.
//
//   struct NoCorreio { Copia caixa; };
//   const Valor& r = e.caixa.pedir(janelas, "shop", "correio:caixa");    // null before the first answer
//   e.caixa.esquecer();                                                  // something has changed: ask anew
#pragma once

#include <string>

#include "motor/valores/valor.h"

class JanelasHud;

class Copia {
  public:
    // Asks again when its answer is some seconds old. A refusal holds `erro`.
    const Valor& pedir(JanelasHud& janelas, const std::string& janela, const std::string& tipo,
                       const Valor& dados = dic());
    const Valor& dados() const { return dados_; }
    void esquecer() { ++vez_, quando_ = NUNCA; }
    void largar() { dados_ = {}, esquecer(); }  // the old one would tell an untruth meanwhile

  private:
    static constexpr double NUNCA = -1e9;
    Valor dados_;
    double quando_ = NUNCA;
    int vez_ = 0, pedida_ = -1;
};
