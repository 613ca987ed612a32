// Batida is the server's heartbeat. When the whole process stood still for a while, players are not to blame
// for messages that piled up or for a long step: for a time, flood and movement checks forgive.
#pragma once

#include "motor/tempo/relogio.h"
#include "motor/tempo/vida.h"

class Batida {
  public:
    void comecar();
    bool em_pausa() const;
    // One beat at that moment; the timer calls it four times a second.
    void bater(Monotonico agora);

  private:
    Vida vida_;
    Monotonico ultima_, perdao_ate_;
    bool ligada_ = false;
};
