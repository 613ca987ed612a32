// What grows was written down otherwise in earlier versions of the game. These bring a record up to date.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "motor/valores/valor.h"

namespace plantas_antigas {

using Devolver = std::function<void(const std::string& semente)>;

// A container {plantas, animais}: waterings were counted otherwise, and crops stood on single tiles. Of what no
// longer has room a seed goes back. True when something changed.
bool converter(const Valor& srv, const Devolver& devolver);
bool em_blocos(const Valor& plantas, const Devolver& devolver);
bool em_fases(const Valor& planta, double agora);

// The container of a record in which the player's game kept his plants itself.
Valor da_ficha(const Valor& ch, int64_t id);

}  // namespace plantas_antigas
