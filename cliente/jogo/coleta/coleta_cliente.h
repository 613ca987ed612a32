// Still to be built; until then it changes nothing and forbids nothing.
//
// ColetaCliente is trees, ore, herbs, hides and trunks that lightning struck.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/monstros/mob.h"
#include "motor/palco/no.h"

class Jogo;

class ColetaCliente : public No {
  public:
    explicit ColetaCliente(Jogo& jogo) : jogo_(jogo) {}

    static bool cortado(std::string_view /*oid*/) { return {}; }  // gone for this hero
    struct Materia {
        std::string tipo, nome;  // "lumber", "mining" or "herbs"; the resource's name
    };
    static std::optional<Materia> recurso(std::string_view /*pid*/) { return {}; }
    // The kind also of trees, stones and plants without a resource; or "".
    static std::string oficio(std::string_view /*pid*/) { return {}; }
    bool ocupada() const { return {}; }
    void parar() {}                                        // and says so
    bool colher_perto() { return {}; }                     // false: nothing in reach
    std::vector<Alvo> corpos_perto() const { return {}; }  // dead animals that can be skinned
    void esfolar(Alvo /*corpo*/) {}
    bool raio_perto() const { return {}; }
    bool pegar_raio() { return {}; }

  private:
    Jogo& jogo_;
};
