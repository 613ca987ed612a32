// Still to be built; until then it changes nothing and forbids nothing.
//
// BarraDeAcoes is the bar under the player's fingers: skills, or what the vehicle that carries him can do.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "motor/palco/controles/controle.h"

class Hud;

class BarraDeAcoes : public Controle {
  public:
    explicit BarraDeAcoes(Hud& hud) : hud_(hud) {}

    void comer(int /*bolinha*/) {}                      // R and G: what lies in that bubble
    void refazer() {}                                   // what it shows has changed; a held slot is kept
    void recarga(std::string /*id*/, double /*ms*/) {}  // skill, vehicle action, "pot:hp", "TELE_UNI"
    [[nodiscard]] std::shared_ptr<void> esconder() { return {}; }  // as long as it is kept

  private:
    Hud& hud_;
};
