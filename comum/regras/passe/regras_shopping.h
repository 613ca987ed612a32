// RegrasShopping is what the shop for diamonds offers, and for how much. The server sells by it, the window and the
// administration's page show by it. Tabs, offers and packages stand in `game.shopping`.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class RegrasShopping {
  public:
    struct Produto {
        std::string id, item, grupo;  // `grupo`: of classes who may wear it
        double preco = 0, base = 0;   // in diamonds; `base` before an administrator set another one
    };
    struct Pacote {
        std::string id, nome, icone, selo;
        double diamantes = 0, bonus = 0, centavos = 0, base = 0;
        double total() const { return diamantes + bonus; }
    };

    static bool aberto();
    static std::vector<Produto> produtos(std::string_view aba);
    static std::optional<Produto> produto(std::string_view aba, std::string_view id);
    static std::vector<Pacote> pacotes();

    // Everybody owns such a thing once: in bag, vault and house, or on him.
    static bool tem(const Valor& ch, std::string_view item);
    static std::string grupo_de(const Valor& ch);  // to whose clothes he is entitled; "" without any
};
