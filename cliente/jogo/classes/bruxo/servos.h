// Diabrete and Esqueleto serve a warlock: the imp throws fire and may bleed for him, the dead that he raises
// strike for a while. What their blows do is his affair.
#pragma once

#include <functional>

#include "cliente/jogo/classes/companheiro.h"

class Servo : public Companheiro {
  public:
    using Golpear = std::function<void(const Servo&, const Alvo&)>;
    Servo(Jogo& jogo, Como como, Golpear golpe)
        : Companheiro(jogo, std::move(como)), golpe_(std::move(golpe)) {}
    void golpear(const Alvo& m) override { golpe_(*this, m); }

  private:
    Golpear golpe_;
};

class Diabrete : public Servo {
  public:
    // `ao_ir` is called when its contract ends, not when a new one replaces it.
    Diabrete(Jogo& jogo, Como como, double vida, Golpear golpe, std::function<void(Vec2)> ao_ir);

    double hp() const { return hp_; }
    void ferir(double dano);
    void trocar();
    void sumir(double ms = 300) override;

  private:
    double hp_, max_;
    std::function<void(Vec2)> ao_ir_;
};

class Esqueleto : public Servo {
  public:
    using Servo::Servo;
};
