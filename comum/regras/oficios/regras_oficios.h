// RegrasOficios is what holds at benches and furnaces: who knows how, what it costs him, how often his
// materials suffice. What things are, and what smiths ask for: RegrasItens.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class RegrasOficios {
  public:
    static Valor receita(std::string_view estacao, std::string_view id);  // null for an unknown one

    static double nivel(const Valor& ch, std::string_view profissao);  // at least 1
    static std::string nome(std::string_view profissao);               // "Ferreiro"
    static std::string profissao(
        const Valor& receita);  // whose work it is; all that is forged is the smith's
    static bool sabe(const Valor& ch, const Valor& receita);

    // The forge: the fee, less what he has been blessed with, and how many times likelier rare pieces are.
    static double taxa(const Valor& ch, const Valor& receita);
    static double sorte(const Valor& ch, const Valor& receita);

    // The furnace: how often the materials suffice, and what that shop's furnace takes.
    static double fornadas(const Valor& lugares, const Valor& receita);
    struct Forno {
        std::string tipo, nome;  // "minerio", "Barras"
    };
    static std::vector<Forno> fornos(const Valor& loja);
    static std::string tipo_do_forno(const Valor& receita);
};
