// Tabelas lets an administrator read the game's tables and publish edits of them while people play. Players
// are asked to enter anew; for numbers that may change under their feet there is Balanco, which also keeps what
// stood there before.
#pragma once

#include "servidor/rede/conexao.h"

class AdminServidor;
class Balanco;
class DadosBanco;
class RedeServidor;

class Tabelas {
  public:
    Tabelas(AdminServidor& admin, DadosBanco& dados_banco, Balanco& balanco, RedeServidor& rede);

  private:
    Valor listar();
    Valor ler(const Valor& m);
    Valor publicar(const Conexao::Ref& cx, const Valor& m);

    AdminServidor& admin_;
    DadosBanco& dados_banco_;
    Balanco& balanco_;
    RedeServidor& rede_;
};
