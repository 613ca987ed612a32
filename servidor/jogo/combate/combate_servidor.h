// Still to be built; until then it changes nothing and forbids nothing.
//
// CombateServidor judges a player's hits on monsters, and pays what a kill gives.
#pragma once

#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

class CombateServidor {
  public:
    explicit CombateServidor(Servidor& s) : s_(s) {}

    double max_de(const Conexao::Ref& /*cx*/) { return {}; }  // largest hit accepted now
    // how strong monsters are to him and his party
    double nivel_ref(const Conexao::Ref& /*cx*/) { return 1; }
    // {ok, nivel, xp, subiu}; logged
    Valor dar_xp(const Conexao::Ref& /*cx*/, double /*n*/, const std::string& /*motivo*/ = "xp") {
        return {};
    }
    // A hit that the server rolled on {id, d}, with all that a kill gives: {ok, hp, maxHp, morto}.
    Valor dano_servidor(const Conexao::Ref& /*cx*/, const Valor& /*alvo*/, double /*dano*/) { return {}; }

    void esquecer() {}  // tables were published

  private:
    Servidor& s_;
};
