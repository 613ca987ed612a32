/*
 * Picks the places of a list by its name from the settings in "game"; names other than "inventory"
 * and "houseChest" get the vault.
 */
#include "comum/regras/itens/espacos.h"

#include "comum/ajustes.h"

namespace {

struct Todos {
    Espacos bolsa, cofre, bau;
    void campos(auto&& f) { f("inventory", bolsa), f("bank", cofre), f("houseChest", bau); }
};

}  // namespace

const Espacos& Espacos::de(std::string_view lista) {
    const Todos& t = ajustes<Todos>("game");
    return lista == "inventory" ? t.bolsa : lista == "houseChest" ? t.bau : t.cofre;
}
