// Radar shows who sails beyond the edge of the screen. North is above.
#pragma once

#include <string>
#include <vector>

#include "motor/palco/controles/arranjos.h"

class Rotulo;

class Radar : public Coluna {
  public:
    struct Contato {
        std::string nome;
        Vec2 onde;  // in parts of its range
        bool amigo = false;
    };
    Radar();
    void mostrar_contatos(std::vector<Contato> todos);

  private:
    class Tela;
    Tela& tela_;
    Rotulo* legenda_ = nullptr;
};
