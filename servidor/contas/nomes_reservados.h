// Who is called like the people that care for the game, or has a guild called so, would speak for them.
#pragma once

#include <string_view>

bool nome_reservado(std::string_view nome);
