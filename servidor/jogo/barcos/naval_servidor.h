// Still to be built; until then it changes nothing and forbids nothing.
//
// NavalServidor is crews and their stations on players' ships, and cannon fire.
#pragma once

#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

class NavalServidor {
  public:
    explicit NavalServidor(Servidor& s) : s_(s) {}

    // Off every ship, seat and vehicle, before somebody is moved.
    void soltar(const Conexao::Ref& /*cx*/, const std::string& /*motivo*/ = "") {}

    // The stored `ship` is right again: it was mended, or he was given one. Whoever changes it on the server
    // says so, or its old state is believed.
    void reparado(const Conexao::Ref& /*cx*/) {}

    // who left at sea has his ship under him before anyone looks where he stands
    void antes_de_entrar(const Conexao::Ref& /*cx*/) {}
    void saiu(const Conexao::Ref& /*cx*/) {}
    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
