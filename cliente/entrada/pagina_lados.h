// PaginaLados is the choice between the two peoples: their banners hang side by side, and one of them is
// taken.
#pragma once

#include "cliente/entrada/pagina_entrada.h"

class PaginaLados : public PaginaEntrada {
  public:
    // `personagens`: all heroes of the account.
    PaginaLados(TelaEntrada& entrada, Valor personagens)
        : PaginaEntrada(entrada), personagens_(std::move(personagens)) {}

  protected:
    void montar() override;

  private:
    class Bandeira;
    void montar_largo();
    void montar_em_pe();
    void montar_deitado();
    Bandeira& bandeira(No& em, std::string_view id, const Valor& lado);
    static void nomes(Coluna& em, const Valor& lado, double k);
    void palavras(Coluna& em, std::string_view id, const Valor& lado, double k);
    void marcar(const Bandeira& qual);

    Valor personagens_;
    std::vector<Bandeira*> bandeiras_;
};
