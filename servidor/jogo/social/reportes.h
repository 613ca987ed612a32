// Reportes is what players write to those who run the game: a fault, a wish, or that somebody misbehaves.
// They find it on the administrator's page.
#pragma once

#include "servidor/rede/rotas.h"

class Servidor;

class Reportes {
  public:
    explicit Reportes(Servidor& s) : s_(s) {}

    Valor reportar(const Conexao::Ref& cx, const Valor& m);
    Valor denunciar(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Reportes> TIPOS[] = {{"social:reportar", &Reportes::reportar},
                                                 {"social:denunciar", &Reportes::denunciar}};

  private:
    Servidor& s_;
};
