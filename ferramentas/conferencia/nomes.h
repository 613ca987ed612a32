// Nomes knows the tables of a package and every id that they define, by kind: "item", "monstro", "regiao" …
#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class Nomes {
  public:
    // Reads the package that the program runs with; the tables as `Dados` has them.
    Nomes();

    Valor tabela(std::string_view nome) const;
    Valor lugares() const;  // mapa/lugares.json
    const std::map<std::string, Valor, std::less<>>& tabelas() const { return tabelas_; }
    // Throws std::runtime_error for a kind that nobody knows.
    bool existe(std::string_view tipo, std::string_view id) const;
    const std::set<std::string, std::less<>>& todos(std::string_view tipo) const;
    static std::vector<std::string_view> definicoes();  // where ids are defined: "game.zones.#"

  private:
    using Ids = std::set<std::string, std::less<>>;
    Ids& de(std::string_view tipo) { return ids_[std::string(tipo)]; }

    std::map<std::string, Valor, std::less<>> tabelas_;
    std::map<std::string, Ids, std::less<>> ids_;
};

// Calls f(value, where) for each place that a path of a table means: "items.items.*.class" goes through every
// entry, and a last step "#" means the keys.
using Visita = std::function<void(const Valor&, const std::string&)>;
void percorrer(const Valor& raiz, std::string_view caminho, const Visita& f);
