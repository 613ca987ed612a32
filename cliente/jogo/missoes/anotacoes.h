// Anotacoes is the recipes that a player has noted down: what they still need stands beside his quests until
// he has the thing.
//
//   if (const auto a = Anotacoes::acao(jogo, id)) acoes.push_back(*a);      // on the card of a thing
//   for (const Anotacoes::Nota& n : Anotacoes::todas()) …
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/itens/cartao_item.h"

class Jogo;

struct Anotacoes {
    struct Material {
        std::string nome;
        double tem = 0, quer = 1;
    };
    struct Nota {
        std::string id, nome, oficina;
        std::vector<Material> materiais;
        bool pronta() const;
    };
    // Forgets those that are no longer needed.
    static std::vector<Nota> todas();
    static void tirar(std::string_view item);

    // To note it down, or to cross it out; nothing for what cannot be made or is his already.
    static std::optional<AcaoDeItem> acao(Jogo& jogo, std::string_view item);
};
