// Room that the database keeps for itself, in a file beside its own. When the disk is full it is given up: so the game
// goes on for a while, and its administrator can come in, read why, and make room.
#pragma once

#include <string>

namespace reserva {

void soltar_se_preciso(const std::string& banco);
void cuidar(const std::string& banco);  // now and then: and keeps it anew when there is room again
bool gasta(const std::string& banco);   // the disk is nearly full

}  // namespace reserva
