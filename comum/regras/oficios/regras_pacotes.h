// RegrasPacotes is what holds for packages of trade: what a town packs, of what, and what a road pays. What
// a town has had enough of lowers its price: that is the server's alone.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"
#include "motor/valores/vec2.h"

class RegrasPacotes {
  public:
    static Valor pacote(std::string_view id);                       // of the table `packages`; null
    static std::vector<Valor> da_maquina(std::string_view cidade);  // what is packed there
    static std::vector<std::string> cidades_entrega();

    struct Viagem {
        double tiles = 0, mult = 1;
        std::string zona, rota;  // "vermelha", "Longa"
    };
    static std::optional<Viagem> viagem(std::string_view de, std::string_view para);
    // Nothing where no such road leads; before the town's demand.
    static std::optional<double> valor(const Valor& pacote, std::string_view de, std::string_view para);

    // {linhas, ok}: each line of the recipe, {item or grupo, qtd}, with `tem`. The groups are "peixe", any
    // fish, and "insumo", any produce of hands and farms, for packages that name no recipe.
    static Valor confere(const Valor& pacote, const Valor& bolsa);
    static bool consome(const Valor& pacote, const Valor& bolsa);  // all or nothing

    // Where he wakes who fell there, in pixels. His cart follows him with its load: so that nobody falls in order to
    // carry packages, with some on it that is the nearest town which brings them no farther than he had come.
    static Valor vila_para_acordar(const Valor& ch, Vec2 onde);
};
