// Dominio is what a boss does to the hero's steps and eyes: it turns them round, slows, pulls and throws him,
// and takes his sight. When the fight ends, all of it does.
#pragma once

#include <optional>

#include "cliente/jogo/chefes/chefe.h"
#include "motor/palco/no.h"

class Dominio : public No {
  public:
    explicit Dominio(Chefe& c);

    void inverter(double ms);  // at least so long
    void prender_passos(double ms, double parte);
    void puxar(double ms, double tiles_por_s);
    void empurrar(double ms, double tiles_por_s, double dano_parede);
    void escurecer(double ms, double tiles, bool tinta);  // so far he still sees

    // So long a harm of that length lasts on him, who may be serene.
    static double passa(double ms);

    bool invertido() const;
    bool empurrado() const { return empurrao_.has_value(); }

    void ao_quadro(double dt) override;
    void ao_sair() override;

  private:
    class Veu;
    struct Empurrao {
        Vec2 de, rumo;
        double longe = 0, t0 = 0, ms = 0, dano_parede = 0;
    };
    void levar(double agora, double dt);

    Chefe& c_;
    double invertido_ate_ = 0, lento_ate_ = 0, lento_ = 0, puxa_ate_ = 0, puxa_ = 0;
    std::optional<Empurrao> empurrao_;
    Ref<Veu> veu_;
};
