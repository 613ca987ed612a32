// How the picture of a thing follows from its id and name. A rule is a line of receitas/itens.txt:
//
//     ARMA ESPADA/SABRE !GRANDE = espada {liga}
//
// All words must occur (one of those joined by "/"), none of those with "!". The first rule that fits is
// taken. The picture may leave things open:
//
//     {liga}          metal and shape of the thing's level
//     {metal} {tecido} {couro}   the colour of what is worked at that level
//     {se FERRO=ink OURO=gold sea}   by the words it has, else the last
//     {faixa a b c …}  one colour for each of the ten bands
//     {traje PESADO}  cut and colours of the level, for that weight of armour
//     {cor}           the colour that a word of the name stands for ("Poção de Mana": sea), else one of its
//     own {um rose sea}   one of these {n 4}           0 … 3
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace icones {

struct Coisa {
    std::string id;
    std::set<std::string, std::less<>> palavras;  // in capitals, without accents
    int faixa = -1;                               // 0 … 9 by its level; -1 when it has none
};
Coisa coisa(std::string_view id, std::string_view nome, int nivel);
size_t numero_de(std::string_view texto);                      // the same on every machine
std::vector<std::string> em_palavras(std::string_view texto);  // "Poção de Mana" gives POCAO DE MANA

class Regras {
  public:
    explicit Regras(const std::string& arquivo);

    // The line to draw. `tentativa` takes other choices where the rule leaves any. Empty when no rule fits.
    std::string receita(const Coisa& c, int tentativa = 0) const;

  private:
    struct Regra {
        std::vector<std::vector<std::string>> termos;
        std::vector<std::string> proibidas;
        std::string receita;
    };
    std::string preencher(const std::string& lacuna, const Coisa& c, size_t sorte) const;

    std::vector<Regra> regras_;
    std::vector<std::pair<std::string, std::string>> cores_;
};

}  // namespace icones
