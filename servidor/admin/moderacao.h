// Moderacao keeps the peace: bans, mutes, and players shown the door; complaints of players against each
// other, their reports of what is broken, and the log of what the server noticed.
#pragma once

#include <string>

#include "servidor/rede/conexao.h"

class AdminServidor;
class Banco;
class Mexer;
class RedeServidor;

class Moderacao {
  public:
    Moderacao(AdminServidor& admin, Banco& banco, RedeServidor& rede, const Mexer& mex);

  private:
    Valor banir(const Conexao::Ref& cx, const Valor& m);
    Valor desbanir(const Conexao::Ref& cx, const Valor& m);
    Valor expulsar(const Conexao::Ref& cx, const Valor& m);
    Valor silenciar(const Conexao::Ref& cx, const Valor& m);
    Valor denuncias(const Valor& m);
    Valor resolver(const Conexao::Ref& cx, const Valor& m);
    Valor reportes(const Valor& m);
    Valor marcar(const Conexao::Ref& cx, const Valor& m);
    Valor registros(const Valor& m);
    std::string conta_por_extenso(int64_t id) const;
    bool mudou(const char* sql, const std::vector<Valor>& valores);  // at least one row

    AdminServidor& admin_;
    Banco& banco_;
    RedeServidor& rede_;
    const Mexer& mex_;
};
