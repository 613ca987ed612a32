// Entries of tables that many rooms ask for, by their names. See `RegrasItens::def` for things, `RegrasHab`
// for skills.
#pragma once

#include <string_view>

#include "comum/dados.h"

namespace tabelas {

// What weakens somebody for a while: "sangramento", "medo" …
inline Valor efeito(std::string_view qual) { return dados().obter("game")["efeitos"][qual]; }
// What strengthens him: "barreira", "pressa" …
inline Valor buff(std::string_view id) { return dados().obter("game")["buffsTalento"][id]; }

}  // namespace tabelas
