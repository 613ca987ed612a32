// Still to be built, but for choosing one; until then it changes nothing and forbids nothing.
//
// PvpCliente is other players as targets.
#pragma once

#include <string>
#include <string_view>

#include "cliente/jogo/classes/uso.h"
#include "cliente/jogo/monstros/mob.h"
#include "motor/palco/no.h"

class Jogo;

class PvpCliente : public No {
  public:
    explicit PvpCliente(Jogo& jogo) : jogo_(jogo) {}

    bool pk() const { return {}; }                                // the switch of the region panel
    std::string alvo;                                             // the selected player's jid
    void selecionar(const std::string& jid, bool atacar = true);  // then no monster is chosen
    void membro(const std::string& jid) { alvo = alvo == jid ? "" : jid; }
    void limpar() { alvo.clear(); }  // himself too
    void alternar_eu() {}
    bool em_si() const { return {}; }
    void redimir(std::string /*item*/) {}
    // Selected, or nearer than the monster, and he may be struck. `alcance` in px, 0: the basic attack's.
    std::string alvo_jogador(const Alvo& /*m*/, double /*alcance*/ = 0) { return {}; }
    void golpe_jogador(std::string /*jid*/, double /*dano*/) {}
    void hab_pvp(const Uso& /*u*/) {}  // all who stand in that skill

  private:
    Jogo& jogo_;
};
