// Still to be built; until then it changes nothing and forbids nothing.
//
// DialogoNpc is somebody's words at the foot of the screen, and what one may answer.
#pragma once

#include "cliente/jogo/interacao/conversa_npc.h"
#include "cliente/ui/kit.h"
#include "motor/palco/controles/controle.h"

class Hud;

class DialogoNpc : public Controle {
  public:
    explicit DialogoNpc(Hud& hud) : hud_(hud) {}

    void falar(const ConversaNpc& /*n*/) {}                             // quest, shop or plain words
    void abrir(const ConversaNpc& /*n*/, kit::Rico /*cartao*/ = {}) {}  // the panel itself
    bool fechar() { return {}; }                                        // false: none was open

  private:
    Hud& hud_;
};
