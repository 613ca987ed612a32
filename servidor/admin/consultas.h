// Consultas shows an administrator who plays: the server at a glance, the search for a player, one character
// with all that it has.
#pragma once

#include "servidor/rede/conexao.h"

class AdminServidor;
class Banco;
class Mexer;

class Consultas {
  public:
    Consultas(AdminServidor& admin, Banco& banco, const Mexer& mex);

  private:
    Valor marcas();  // what waits for an administrator
    Valor resumo();
    Valor buscar(const Valor& m);
    Valor personagem(const Valor& m);

    AdminServidor& admin_;
    Banco& banco_;
    const Mexer& mex_;
};
