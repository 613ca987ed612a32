// Still to be built; until then it changes nothing and forbids nothing.
//
// JusticaServidor is pools of blood, reports, juries, bribes and jail.
#pragma once

#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

class JusticaServidor {
  public:
    explicit JusticaServidor(Servidor& s) : s_(s) {}

    // marks the place of a murder
    void poca(const Conexao::Ref& /*vitima*/, const Conexao::Ref& /*por*/, bool /*navio*/ = false) {}
    Valor julgamento_de(int64_t /*id*/) { return {}; }  // running trial with him as accused or member; null
    bool iniciar_julgamento(const Conexao::Ref& /*reu*/, const std::string& /*cidade*/) { return {}; }

    void entrou(const Conexao::Ref& /*cx*/) {}
    void saiu(const Conexao::Ref& /*cx*/) {}
    void tick() {}  // each second
    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
