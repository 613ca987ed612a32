// PaginaConexao is shown while the game looks for its server, and when there is none: then the player may try
// again or name another address.
#pragma once

#include "cliente/entrada/pagina_entrada.h"

class PaginaConexao : public PaginaEntrada {
  public:
    // What is going on, or with `perdida` what went wrong.
    PaginaConexao(TelaEntrada& entrada, std::string texto, bool perdida = false)
        : PaginaEntrada(entrada), texto_(std::move(texto)), perdida_(perdida) {}
    void por_texto(std::string texto);

  protected:
    void montar() override;

  private:
    void usar_endereco();
    std::string texto_;
    bool perdida_;
    Ref<Rotulo> rotulo_;
    Ref<CampoComIcone> endereco_;
};
