// Who is called like the people that care for the game, or has a guild called so, would speak for them. And nobody is
// called like another one, however he writes it: "JoÃo" would pass for João, also at the gate of a farm.
#pragma once

#include <string_view>

class Banco;

bool nome_reservado(std::string_view nome);
bool nome_em_uso(Banco& banco, std::string_view tabela, std::string_view nome);  // in its column `nome`
