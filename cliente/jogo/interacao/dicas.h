// Dicas is the row of buttons above the action bar: what can be done here. Under fingers most of them hang as
// bubbles over their targets instead.
#pragma once

#include <vector>

#include "cliente/jogo/interacao/ofertas.h"
#include "motor/palco/controles/arranjos.h"

class Bolinha;
class Hud;

class Dicas : public Fluxo {
  public:
    explicit Dicas(Hud& hud);
    ~Dicas() override;

    void por(std::vector<Oferta> ofertas);

    void ao_quadro(double dt) override;

  private:
    std::vector<size_t> que_flutuam() const;
    void flutuar(const std::vector<size_t>& quais);
    void enfileirar(const std::vector<size_t>& fora);

    Hud& hud_;
    std::vector<Oferta> ofertas_;
    std::vector<size_t> fila_;          // those in the row
    std::vector<std::string> escrito_;  // on its buttons
    std::vector<Ref<Bolinha>> bolinhas_;
};
