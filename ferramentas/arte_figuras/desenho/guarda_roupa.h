// GuardaRoupa holds everything a figure can be made of: heads, hair, hats, clothes and things to hold, as
// text grids that a person edits.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

struct Molde {
    std::vector<int> numeros;  // where it sits; each kind of grid has its own
    std::vector<std::string> linhas;
};

class GuardaRoupa {
  public:
    // Reads every grid of the folder. Throws std::runtime_error when a file cannot be read.
    explicit GuardaRoupa(const std::string& pasta);

    // Null when there is no such grid.
    const Molde* procurar(std::string_view tipo, std::string_view nome, std::string_view direcao) const;
    // The grid of this direction, else the one seen from the front. Throws std::out_of_range when both miss.
    const Molde& achar(std::string_view tipo, std::string_view nome, std::string_view direcao = "down") const;
    // "hat", "hair", "held", …; empty for a word that names no grid.
    std::string_view tipo_de(std::string_view nome) const;

  private:
    void ler(const std::string& arquivo);

    std::map<std::string, Molde, std::less<>> moldes_;  // "hat wizard left"
    std::map<std::string, std::string, std::less<>> tipos_;
};
