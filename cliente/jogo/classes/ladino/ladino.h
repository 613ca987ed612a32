// Ladino strikes out of the shadow, throws a blade, and vanishes. How he hides is `Furtividade`; here are his
// skills and the shadow that fights on when he is gone.
#pragma once

#include "cliente/jogo/classes/kit.h"
#include "cliente/jogo/classes/ladino/sombra.h"

class Ladino : public Kit {
  public:
    explicit Ladino(Jogo& j);

    void golpe_isca(const Valor& m) override;
    void ao_quadro(double dt) override;

  private:
    Tarefa<void> ataque_sombras(Uso u);
    Tarefa<void> lamina(Uso u);
    Tarefa<void> sumico(Uso u);
    Tarefa<void> golpe_da_sombra(Alvo m);

    Ref<Sombra> sombra_;
    bool pressa_ = false;  // ends when he is seen again
};
