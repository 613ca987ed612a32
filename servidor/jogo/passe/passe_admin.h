// PasseAdmin is an administrator's hand in the season: its dates and prices, the prizes of the next one and its start,
// and how far a single hero has come.
#pragma once

#include "servidor/rede/conexao.h"

class Servidor;

class PasseAdmin {
  public:
    explicit PasseAdmin(Servidor& s);

  private:
    Valor ver(const Valor& m);
    Valor configurar(const Conexao::Ref& cx, const Valor& m);
    Valor preparar(const Conexao::Ref& cx, const Valor& m);
    Valor ativar(const Conexao::Ref& cx, const Valor& m);
    Valor jogador(const Conexao::Ref& cx, const Valor& m);
    // An edit of the tables that can be undone at the tuning desk; players' games are told.
    Valor publicar(const Conexao::Ref& cx, const Valor& remendos, const std::string& titulo);

    Servidor& s_;
};
