// Still to be built; until then it changes nothing and forbids nothing.
//
// HabilidadesServidor knows which skills a player cast, and what each allows for how long.
#pragma once

#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

class HabilidadesServidor {
  public:
    explicit HabilidadesServidor(Servidor& s) : s_(s) {}

    double max_agora(const Conexao::Ref& /*cx*/) { return {}; }  // largest hit now
    // does a skill pay for this one? Then it has paid
    bool golpe_grande(const Conexao::Ref& /*cx*/, double /*v*/) { return {}; }
    double reducao(const Conexao::Ref& /*cx*/, double normal) { return normal; }  // what his game may claim
    double cura_pct_seg(const Conexao::Ref& /*cx*/, double normal) { return normal; }
    bool imune(const Conexao::Ref& /*cx*/) { return {}; }
    bool protegendo(const Conexao::Ref& /*cx*/) { return {}; }
    bool nao_morre(const Conexao::Ref& /*cx*/) { return {}; }
    // A save from death that his game names: the life it leaves him, and it is used up; 0 when not his or not
    // ready.
    double salva(const Conexao::Ref& /*cx*/, const std::string& /*licenca*/) { return {}; }
    // how much of this hit a protector took, used up with it
    double desviado(const Conexao::Ref& /*cx*/, double /*dano*/) { return {}; }
    // {ok, max, ef} or {erro}
    Valor pvp_hab(const Conexao::Ref& /*cx*/, const std::string& /*hab*/, const std::string& /*alvo*/) {
        return {};
    }
    double alcance_px(const Conexao::Ref& /*cx*/, const std::string& /*hab*/) { return {}; }

  private:
    Servidor& s_;
};
