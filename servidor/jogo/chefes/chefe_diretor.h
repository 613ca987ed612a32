// Still to be built; until then it changes nothing and forbids nothing.
//
// ChefeDiretor is the hand that moves a boss.
#pragma once

#include <string>

#include "servidor/jogo/chefes/chefes_servidor.h"
#include "servidor/jogo/monstros/salas.h"

class Servidor;

class ChefeDiretor {
  public:
    explicit ChefeDiretor(Servidor& s) : s_(s) {}

    // A boss as it stands in its room.
    struct Encontro {
        SalaRef sala;
        std::string chefe;
        PontoDeMob pos;
        int fase = 1;
        bool acordado = false, morto = false;
        ChefesServidor::LutaRef luta;
    };
    const Encontro* encontro(const std::string& /*mapa*/) const { return nullptr; }

    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
