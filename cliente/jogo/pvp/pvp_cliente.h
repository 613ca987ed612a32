// Still to be built; until then it changes nothing and forbids nothing.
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

    bool pk() const { return {}; }  // the switch of the region panel
    std::string alvo;               // the selected player's jid
    // selects one of the party, or lets go
    void membro(const std::string& jid) { alvo = alvo == jid ? "" : jid; }
    void alternar_eu() {}
    void redimir(std::string /*item*/) {}
    // Is one nearer than the monster, or selected? Then the basic attack is for him.
    std::string alvo_jogador(const Alvo& /*m*/) { return {}; }
    void golpe_jogador(std::string /*jid*/, double /*dano*/) {}
    void hab_pvp(const Uso& /*u*/) {}  // players in the same area are reported too

  private:
    Jogo& jogo_;
};
