// RegrasCercado is how a plot is divided into fields and pens, and how many animals it feeds.
#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class RegrasCercado {
  public:
    static double limite_fazenda(const Valor& fazenda);
    // On all his farms together; who has none may still hold as many as a small one feeds.
    static double limite_pessoa(const Valor& homes);
    // Of a kind of animal, in ms: until it gives something, with nothing to hurry it, and until it is grown.
    static double produz_ms(const Valor& tipo);
    static double produz_ms(const Valor& tipo, const Valor& ch);  // … for him whose quests may hurry it
    static double cresce_ms(const Valor& tipo);

    // A plot is divided into squares, "column,row"; each is a field or a pen.
    struct Grade {
        int n = 1;                     // squares along each side
        double lado = 1;               // of one, in tiles
        std::set<std::string> presas;  // that never become a pen
        std::string predio;            // that stands there
    };
    static std::optional<Grade> grade(std::string_view tipo, double tamanho);  // nothing: no pens there
    static std::vector<double> opcoes(std::string_view tipo);  // shares of a plot that may be pens
    static std::vector<std::string> quadras(std::string_view tipo, double tamanho, double parte);
    static std::optional<double> parte_atual(const Valor& fazenda);
    static std::string nome_da_parte(double parte);

    // What each tile of a farm is for, row by row. Only tilled soil is sown.
    enum Uso : uint8_t { TERRA_ARADA, RESERVADA, PASTO, PAREDE, TERRA_BATIDA, CAMINHO };
    static std::vector<uint8_t> mascara(const Valor& fazenda);
};
