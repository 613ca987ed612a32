// Ofertas is what stands on the auction's list, by price: searched in memory, while its rows stay in the database.
//
//   ofertas.por(id, "ITM_BARRA_N20_v01", meta, 62, expira);
//   const auto achadas = ofertas.achar({.nome = "barra"}, 0, 40);    // the first page of the cheapest
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "motor/valores/valor.h"

class Ofertas {
  public:
    // What players look for in a thing.
    struct Coisa {
        std::string nome, raridade, categoria;
        double nivel = 0;
    };
    static Coisa coisa(std::string_view item, const Valor& meta);

    void por(int64_t id, std::string_view item, const Valor& meta, double preco, int64_t expira);
    void tirar(int64_t id, double preco);
    void esvaziar() { lista_.clear(); }

    // Whose time is over.
    std::vector<int64_t> vencidas(int64_t agora) const;

    // An empty text means any.
    struct Busca {
        std::string nome, categoria, raridade;
        double nivel_min = 0, nivel_max = 9999;
    };
    struct Achadas {
        std::vector<int64_t> ids;  // so many of them, from the one at `de` on
        size_t total = 0;
    };
    Achadas achar(const Busca& b, size_t de, size_t quantas);

  private:
    struct Oferta {
        double preco = 0;
        int64_t id = 0, expira = 0;
        uint32_t tipo = 0;
        bool operator<(const Oferta& o) const { return std::pair(preco, id) < std::pair(o.preco, o.id); }
    };
    // Everything of one item and rarity is found, or not, together.
    struct Tipo {
        std::string item;
        Valor meta;  // its rarity, when it has one of its own
        Coisa coisa;
    };
    void renovar();

    std::vector<Oferta> lista_;  // the cheapest first
    std::vector<Tipo> tipos_;
    std::map<std::pair<std::string, std::string>, uint32_t> qual_;  // item and rarity
    uint64_t versao_ = 0;          // of the tables that `tipos_` were read from
    mutable int64_t proxima_ = 0;  // none runs out before
};
