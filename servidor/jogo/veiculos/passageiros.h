// Still to be built; until then it changes nothing and forbids nothing.
//
// Passageiros is the seats on players' vehicles, and a potion that makes them faster.
#pragma once

#include <optional>
#include <string>

#include "servidor/mundo/posicao.h"

#include "servidor/rede/conexao.h"

class Servidor;

class Passageiros {
  public:
    explicit Passageiros(Servidor& s) : s_(s) {}

    std::optional<Posicao> a_bordo(const Conexao::Ref& /*cx*/) { return {}; }  // where the driver takes him
    bool leva(const Conexao::Ref& /*cx*/) const { return false; }  // somebody rides with him
    // false: he sat nowhere
    bool descer_veic(const Conexao::Ref& /*cx*/, const std::string& /*motivo*/) { return {}; }
    // all his passengers get off
    void encerrar_veic(const Conexao::Ref& /*cx*/, const std::string& /*motivo*/) {}

    void saiu(const Conexao::Ref& /*cx*/) {}
    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
