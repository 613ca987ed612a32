// Still to be built; until then it changes nothing and forbids nothing.
//
// Guildas is members, ranks and the two chests of every guild.
#pragma once

#include <string>
#include <vector>

#include "servidor/rede/conexao.h"

class Servidor;

class Guildas {
  public:
    explicit Guildas(Servidor& s) : s_(s) {}

    // {id, nome, tag, cargo, guildaId, liderId} of his guild, or null
    Valor guilda_de(int64_t /*id*/) { return {}; }
    std::vector<int64_t> membros(int64_t /*guilda*/) { return {}; }
    Valor membro_de(int64_t /*id*/) { return {}; }  // his row
    bool pode(const std::string& /*cargo*/, const std::string& /*acao*/) { return {}; }
    void atualizar_tag(int64_t /*id*/) {}      // the name over his head, then the bonuses
    void avisar_guilda(int64_t /*guilda*/) {}  // the window of all members
    Valor aceitar(const Conexao::Ref& /*cx*/, const Valor& /*convite*/) { return {}; }  // {ok, guilda}

    void entrou(const Conexao::Ref& /*cx*/) {}
    void depois_de_sair(int64_t /*id*/) {}

  private:
    Servidor& s_;
};
