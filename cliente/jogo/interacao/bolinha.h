// Bolinha is a round button in the world: whom one can talk to, a tree to cut, a plot to sow, a pool of
// blood, a boat at the shore.
//
//   auto& b = jogo.cena().nomes->criar<Bolinha>("porta", [=] { entrar(); });
//   b.pendurar(pe_da_porta);                  // just above that point
//
// Icons: npc missao porta vendedor caldeirao cozinha correio banco teleporte pacotes troca obra esfolar
// fazenda pesca regar colher alimentar barco pacote peixe padrao, and every item (by its id). Any other text
// is written as it stands.
#pragma once

#include <functional>
#include <string>

#include "motor/palco/controles/botao.h"

class Bolinha : public Botao {
  public:
    Bolinha(std::string icone, std::function<void()> ao_tocar, double raio = 19);
    void por_icone(std::string icone);
    void pendurar(Vec2 ponto);

    std::string leitura() const override { return icone_; }
    void desenhar(Pintor& p) override;
    bool contem(Vec2 local) const override;

  private:
    std::string icone_;
    double raio_;
    Textura figura_;
};
