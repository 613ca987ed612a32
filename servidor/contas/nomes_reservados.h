// Who is called like the people that care for the game, or has a guild called so, would speak for them. And nobody is
// called like another one, however he writes it: "JoÃo" would pass for João, also at the gate of a farm. So whoever
// writes "érica" means Érica.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

class Banco;

bool nome_reservado(std::string_view nome);
// By its column `nome`; 0: nobody. Every name that a player has typed is looked up here.
int64_t quem_se_chama(Banco& banco, std::string_view tabela, std::string_view nome);
// That text as a pattern for GLOB, with small and capital letters alike: by itself the database knows only those
// without accents.
std::string em_qualquer_caixa(std::string_view texto);
