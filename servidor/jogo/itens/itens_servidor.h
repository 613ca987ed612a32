// Still to be built; until then it changes nothing and forbids nothing.
//
// ItensServidor serves a player's bag and equipment, and the shops of people.
#pragma once

#include <string>
#include <vector>

#include "servidor/rede/conexao.h"

class Servidor;

class ItensServidor {
  public:
    explicit ItensServidor(Servidor& s) : s_(s) {}

    // May he ask for that where he stands? Why not, or "". The type is the route's, never the message's own.
    std::string longe_do_npc(const Conexao::Ref& /*cx*/, const Valor& /*m*/, const std::string& /*tipo*/) {
        return {};
    }
    struct Lugar {
        std::vector<std::string> cidades;
        std::string assentamento;
    };
    // at these pixels; margin in tiles
    Lugar lugar(double /*px*/, double /*py*/, double /*margem*/ = 0) { return {}; }

  private:
    Servidor& s_;
};
