// FiguraDeVeiculo is a mount, a cart or a ship as windows show it: on a patch of grass or sea. Of one that is not
// his yet the player sees the shadow.
#pragma once

#include <string_view>

#include "motor/palco/controles/controle.h"
#include "motor/palco/textura.h"

class FiguraDeVeiculo : public Controle {
  public:
    enum class Jeito : uint8_t { Inteira, Sombra };
    explicit FiguraDeVeiculo(std::string_view id, Jeito jeito = Jeito::Inteira);  // of a ship: its item
    void desenhar(Pintor& p) override;

  private:
    Textura t_;
    bool agua_, sombra_;
};
