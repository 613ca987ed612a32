// Joystick is the stick under the left thumb: it gives the hero its direction. Left to itself it waits in its
// corner and jumps under a finger that comes down on the free left side; once the player has moved it to a
// place of its own choice, it stays there. A finger that lifts there without having steered meant the world.
#pragma once

#include <optional>
#include <utility>

#include "motor/palco/controles/controle.h"
#include "motor/tempo/laco.h"

class Hud;

class Joystick : public Controle {
  public:
    explicit Joystick(Hud& hud);

    static double lado();  // as large as the player wants it

    Vec2 vetor() const { return vetor_; }  // length 0 to 1
    bool flutua() const { return flutua_; }

    void desenhar(Pintor& p) override;
    void ao_evento_cru(Evento& e) override;
    void ao_ponteiro(Evento& e) override;  // a mouse, where a computer plays a phone
    void ao_quadro(double dt) override;
    std::string leitura() const override { return "joystick"; }

  private:
    bool fixo() const;
    bool comeca(Vec2 ponto, Vec2 na_tela);
    void mover(Vec2 ponto);
    void pegar(int dedo, Vec2 ponto);
    void terminar();
    void devolver();
    void por_vetor(Vec2 v);
    Vec2 na_raiz(Vec2 tela) const;

    Hud& hud_;
    int dedo_ = -1;
    Vec2 vetor_;
    bool flutua_ = false;
    bool engolir_ = false;  // what this finger does as mouse belongs to the stick too
    // Where and when a finger came down under which it floats, until it steers.
    std::optional<std::pair<Vec2, Monotonico>> aperto_;
};
