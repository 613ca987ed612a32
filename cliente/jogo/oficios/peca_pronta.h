// The moment in which a piece is finished, and what may become of one before it is: both over the bench.
#pragma once

#include <string_view>

#include "motor/palco/geometria.h"
#include "motor/valores/valor.h"

class JanelasHud;

// Everything else goes dark, and there it is: its rarity, its name, its lines. The next press anywhere goes on.
void peca_pronta(JanelasHud& janelas, const Valor& it);
// Plain things only flash on the bench.
bool vale_um_momento(std::string_view raridade);

// Which lines such a piece may get, beside the point.
void atributos_possiveis(JanelasHud& janelas, const Valor& def, Vec2 onde);
