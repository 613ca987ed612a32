// Batida is the server's heartbeat. When the whole process stood still for a while, players are not to blame
// for messages that piled up: each player's line gets once what it could have sent meanwhile. (Steps need no pardon:
// the way that they may go grows with the time that has passed.)
#pragma once

#include "motor/tempo/relogio.h"
#include "motor/tempo/vida.h"

class Batida {
  public:
    void comecar();
    // The pause that the server is in or just after. While one follows upon the other it is the same.
    struct Pausa {
        int64_t numero = 0;  // 0: none
        int64_t ms = 0;      // for how long everything stood still
    };
    Pausa pausa() const;
    // One beat at that moment; the timer calls it four times a second.
    void bater(Monotonico agora);

  private:
    Vida vida_;
    Monotonico ultima_, perdao_ate_;
    Pausa pausa_;  // the latest
    bool ligada_ = false;
};
