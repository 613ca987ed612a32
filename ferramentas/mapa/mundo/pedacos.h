// Writes the finished world as the game reads it: an index and blocks of chunks.
#pragma once

#include <map>
#include <string>

#include "ferramentas/mapa/mundo/cenario.h"

// Global id of each sheet's first tile.
const std::map<std::string, int>& primeiros_ids();

void gravar_pedacos(const Cenario& cenario, const std::string& pasta);

std::string base64(std::string_view bytes);
