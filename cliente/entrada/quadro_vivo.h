// QuadroVivo is one of the two large paintings behind the screens, with what moves in it: stars that twinkle,
// light on the water, fireflies, sparks of the fire. It covers its parent.
#pragma once

#include <vector>

#include "motor/palco/controles/figura.h"

class QuadroVivo : public Figura {
  public:
    enum class Cena : uint8_t { PorDoSol, Acampamento };
    explicit QuadroVivo(Cena cena);
    void desenhar(Pintor& p) override;

  private:
    struct Ponto {
        Vec2 onde;  // in squares of the painting
        double fase, ritmo;
        enum Tipo : uint8_t { Estrela, Reflexo, Vagalume, Faisca } tipo;
    };
    static void ponto(Pintor& p, const Ponto& q, double t);
    std::vector<Ponto> pontos_;
};
