// Still to be built; until then it changes nothing and forbids nothing.
//
// VidaServidor has the last word on a hero's life and mana, on dying and waking up.
//
//   const Valor numero = s_.vida->golpe(cx, rolagem, "Lobo");      // waits until the player's game settles
//   it if (!s_.vida->gastar_mana(cx, 12)) return recusa("Mana insuficiente.");
#pragma once

#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

struct ComoMorrer {
    bool avisar = false;      // repeats it until he gets up, also for somebody who came back dead
    bool sem_contar = false;  // no death in his statistics
};

class VidaServidor {
  public:
    explicit VidaServidor(Servidor& s) : s_(s) {}

    // A blow {dano, esquivou, verdadeiro, …} waits until the player's game settles it, or lands by itself.
    // Gives its number for the notice; null when nothing waits.
    Valor golpe(const Conexao::Ref& /*cx*/, const Valor& /*rolagem*/, const std::string& /*por*/) {
        return {};
    }
    // Dead, by what players read.
    void morrer(const Conexao::Ref& /*cx*/, const std::string& /*por*/, ComoMorrer /*como*/ = {}) {}
    // {ok, hp}; does not move him
    Valor renascer(const Conexao::Ref& /*cx*/, bool /*forcado*/ = false) { return {}; }

    void curar(const Conexao::Ref& /*cx*/, double /*n*/) {}  // nothing for the dead
    void dar_mana(const Conexao::Ref& /*cx*/, double /*n*/) {}
    // false and untouched below `minimo`
    bool gastar_mana(const Conexao::Ref& /*cx*/, double /*custo*/, double /*minimo*/ = 0) { return true; }
    // what his gear turns into mana
    double mana_por_dano(const Conexao::Ref& /*cx*/, double /*dano*/) { return {}; }

    bool morto(const Conexao::Ref& /*cx*/) { return {}; }
    bool protegido(const Conexao::Ref& /*cx*/) { return {}; }                           // woke up just now
    bool cheia(const Conexao::Ref& /*cx*/, const std::string& /*qual*/) { return {}; }  // "hp" or "mana"
    void marcar_pvp(const Conexao::Ref& /*cx*/) {}  // heals count less for a while

  private:
    Servidor& s_;
};
