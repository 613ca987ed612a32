// PaginaDespedida is shown to a guest who wants to leave his account. Nobody can ever come back to it, so he
// reads what he would lose, and can keep it instead.
#pragma once

#include "cliente/entrada/pagina_entrada.h"

class PaginaDespedida : public PaginaEntrada {
  public:
    PaginaDespedida(TelaEntrada& entrada, Valor herois)
        : PaginaEntrada(entrada), herois_(std::move(herois)) {}

  protected:
    void montar() override;

  private:
    Valor herois_;
};
