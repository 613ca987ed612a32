// What the work of hands brings into the bag. All of it, or the reason why not: who gets a reason refuses the
// work, so that nothing of it stays.
#pragma once

#include <string>

#include "comum/regras/itens/regras_itens.h"

inline std::string guardar_ganho(const Valor& ch, std::string_view item, double qtd) {
    if (!RegrasItens::def(item).eh_dic()) return "Item desconhecido.";
    ch.lista_em("inventory");
    return RegrasItens::por_missao(ch, item, qtd) < qtd ? "Inventário cheio." : "";
}
