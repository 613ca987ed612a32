// MascoteDaGuilda is that companion's body: how it fights, draws monsters to itself, and shows what it does
// for the hero.
#pragma once

#include "cliente/jogo/classes/companheiro.h"

class MascoteDaGuilda : public Companheiro {
  public:
    MascoteDaGuilda(Jogo& jogo, Valor especie, double ate);
    ~MascoteDaGuilda() override;

    const Valor especie;  // its entry in `game.petsGuilda.lista`
    void ferir(double dano);

    void golpear(const Alvo& m) override;
    Alvo escolher() override;  // the one whom the hero has just hit
    void sumir(double ms = 500) override;
    void morrer();  // and is gone, too
    void ao_quadro(double dt) override;

  private:
    void acertar(const Alvo& m);
    void provocar();
    void chamar(double raio, double ms);  // monsters to itself, with the next word of where it stands
    void pulsar();
    void contar(const std::string& texto);  // in the log, not too often
    void largar_barra();

    Ref<Visual> barra_;
    Chama chama_;
    double chama_ate_ = 0;
    double surgiu_em_, provoca_em_, pulsa_em_, contou_em_;
};
