// Batida is the server's heartbeat. When the whole process stood still for a while, players are not to blame
// for messages that piled up or for a long step: for a time movement checks forgive, and each player's line
// gets once what it could have sent meanwhile.
#pragma once

#include "motor/tempo/relogio.h"
#include "motor/tempo/vida.h"

class Batida {
  public:
    void comecar();
    bool em_pausa() const;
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
