// BancaIlegal is what the merchant in the sewer has brought along: a little of what nobody should buy, for the
// whole server together, and how much of it each player may take.
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "comum/acaso.h"
#include "motor/valores/valor.h"

struct BancaIlegal {
    struct Oferta {
        std::string id;
        double qtd = 1, preco = 0;
        std::string raridade = {};  // of gear
        bool pilha = false;         // does not count as the one piece of gear that a player may take
        double inicial = 0;
    };
    std::vector<Oferta> ofertas;
    std::map<int64_t, std::set<std::string>> levou;  // by account

    static BancaIlegal sortear(Acaso& acaso);
    Oferta* de(std::string_view id);
    bool levou_equipamento(int64_t conta) const;
    int vendidas() const;                  // offers of which something is gone
    Valor vista_por(int64_t conta) const;  // as his game shows it: {itens, jaComprou, jaItens}
};
