// Still to be built; until then it changes nothing and forbids nothing.
//
// ChefesServidor keeps the ledger of each boss fight, and pays what it brings.
#pragma once

#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

class ChefesServidor {
  public:
    explicit ChefesServidor(Servidor& s) : s_(s) {}

    // One entry {id, d, g, c} of a batch of hits on a boss; why it did not count, or "".
    std::string golpe(const Conexao::Ref& /*cx*/, const Valor& /*entrada*/, double /*max*/) { return {}; }
    void cura_no_mapa(const Conexao::Ref& /*cx*/, double /*n*/) {}  // healing counts as taking part
    void entregar_saque(const Conexao::Ref& /*cx*/) {}              // loot that found no room before

    void tick_grupo() {}  // each second
    void limpar() {}      // each minute
    void esquecer() {}    // tables were published
    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
