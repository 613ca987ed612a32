// Still to be built; until then it changes nothing and forbids nothing.
//
// RegrasPacotes is what holds for packages of trade: what a town packs, what a road pays.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class RegrasPacotes {
  public:
    static Valor pacote(std::string_view /*id*/) { return {}; }                       // null
    static std::vector<Valor> da_maquina(std::string_view /*cidade*/) { return {}; }  // what is packed there
    static std::vector<std::string> cidades_entrega() { return {}; }
    struct Viagem {
        double tiles = 0, mult = 1;
        std::string zona, rota;
    };
    static std::optional<Viagem> viagem(std::string_view /*de*/, std::string_view /*para*/) { return {}; }
    // Nothing where no such road leads; before the town's demand.
    static std::optional<double> valor(const Valor& /*pacote*/, std::string_view /*de*/,
                                       std::string_view /*para*/) {
        return {};
    }
    static Valor confere(const Valor& /*pacote*/, const Valor& /*bolsa*/) { return {}; }  // {linhas, ok}
    static bool consome(const Valor& /*pacote*/, const Valor& /*bolsa*/) { return {}; }
};
