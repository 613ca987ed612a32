// SlotItem is one place for a thing: in the bag, in a chest, on the body, in a recipe. Windows make it with
// `kit::slot_item`, which reads what lies there; press it, drag it (`arrastavel`), drop things on it
// (`recebe`).
#pragma once

#include <string>

#include "motor/palco/controles/botao.h"

class SlotItem : public Botao {
  public:
    explicit SlotItem(double lado = 48);

    // The right button, or a finger that stays on it: what else can be done with the thing.
    Sinal<> detalhes;

    bool item = false;     // something lies in it
    std::string raridade;  // frames it; "" for none
    Textura icone;
    std::string canto;               // how many, or "+3"
    std::string canto_meio, rodape;  // a place that can be bought: "+" and its price
    bool apagado = false;
    bool pessoa = false;     // the place of an outfit
    bool escolhido = false;  // a golden frame around it

    void desenhar(Pintor& p) override;
    std::string leitura() const override { return canto_meio.empty() ? dica() : canto_meio; }
    void ao_ponteiro(Evento& e) override;
    void ao_quadro(double dt) override;

  private:
    double segurado_ = 0;  // seconds
};
