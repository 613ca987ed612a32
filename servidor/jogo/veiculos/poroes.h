// Who puts goods into his ship or cart, or takes some out, stands beside it. Its place is told by his own game; of
// a ship that carries something only where he was last seen aboard counts, or else it would follow him over land.
#pragma once

#include <string_view>

#include "servidor/rede/conexao.h"

class Mapa;

namespace poroes {

void visto_a_bordo(const Conexao::Ref& cx);  // he sails: there is his ship
// "shipHold", "boatFish" or "vehicleCargo"
bool alcanca(const Conexao::Ref& cx, std::string_view onde, Mapa& mapa);

}  // namespace poroes
