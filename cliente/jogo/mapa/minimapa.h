// Minimapa is the land around the hero, small and round, in the region panel: the world itself, seen a second
// time from high above, and on it what one looks for. What lies beyond its rim waits there, in its direction.
// A press opens the map of the whole world.
#pragma once

#include "motor/palco/controles/controle.h"

class Hud;
class Vista;

class Minimapa : public Controle {
  public:
    static constexpr double MENOS = 24, MAIS = 150;  // tiles across

    explicit Minimapa(Hud& hud);

    double tiles() const { return tiles_; }
    void mudar_zoom(double fator);

    void ao_entrar() override;
    void ao_quadro(double dt) override;
    void desenhar(Pintor& p) override;

  private:
    class Marcas;

    Hud& hud_;
    Vista& vista_;
    Marcas* marcas_;
    double tiles_ = 96, desde_ = 1;
};
