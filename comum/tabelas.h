// Entries of tables that many rooms ask for, by their names. See `RegrasItens::def` for things, `RegrasHab`
// for skills.
#pragma once

#include <string_view>

#include "comum/dados.h"
#include "comum/listas.h"

namespace tabelas {

// What weakens somebody for a while: "sangramento", "medo" …
inline Valor efeito(std::string_view qual) { return dados().obter("game")["efeitos"][qual]; }
// What strengthens him: "barreira", "pressa" …
inline Valor buff(std::string_view id) { return dados().obter("game")["buffsTalento"][id]; }

// A horse, a cart; null for who goes on foot.
inline Valor veiculo(std::string_view id) {
    return id == "personagem" ? Valor() : com_id(dados().obter("game")["vehicles"], id);
}

}  // namespace tabelas
