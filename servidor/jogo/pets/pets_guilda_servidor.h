// Still to be built; until then it changes nothing and forbids nothing.
//
// PetsGuildaServidor is the guild's creature, which fights beside its owner for half an hour.
#pragma once

#include <optional>
#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

struct GolpeNoPet {
    bool magico = false, elite = false;
    double fn = 1;  // how strong monsters are to him
};

class PetsGuildaServidor {
  public:
    explicit PetsGuildaServidor(Servidor& s) : s_(s) {}

    struct Provocacao {
        double raio = 0, ms = 0;  // px
    };
    std::optional<Provocacao> provocacao(const Conexao::Ref& /*cx*/) { return {}; }  // while one is out
    // true: it died
    bool golpe(const Conexao::Ref& /*cx*/, double /*dano*/, double /*nivel*/, GolpeNoPet /*g*/ = {}) {
        return {};
    }

  private:
    Servidor& s_;
};
