// BarraDoChefe stands at the top while a boss fights: who it is, what life it has left, where its second
// phase begins, and what it is about to do. It is the largest thing there, and takes the place of the
// target's frame.
//
//   auto& barra = hud.pendurar<BarraDoChefe>(Canto::Topo, 1, def);    // its record in the table of bosses
//   barra.mostrar({.vida = 41200, .maximo = 65000, .lancando = "Favos que Caem"});
#pragma once

#include <string>

#include "motor/palco/controles/arranjos.h"
#include "motor/valores/valor.h"

class BarraV3;
class Rotulo;

class BarraDoChefe : public Painel {
  public:
    explicit BarraDoChefe(const Valor& def);

    struct Estado {
        double vida = 0, maximo = 1;
        int fase = 1;
        bool atordoado = false;
        std::string lancando = {};
        double visao_s = -1;  // seconds until its lucid vision is ready; below 0: it has none
    };
    void mostrar(const Estado& e);
    Sinal<> quer_ver;  // pressed, where the boss has illusions: fingers have no key for it

    void ao_ponteiro(Evento& e) override;

  private:
    Valor def_;
    BarraV3* vida_;
    Rotulo *estado_, *visao_;
    Painel* faixa_;
};
