// Who puts goods into his ship or cart, or takes some out, stands beside it. Its place is told by his own game; of
// a ship that carries something only where he was last seen aboard counts, or else it would follow him over land.
// That place is `ancora` in his record.
#pragma once

#include <string_view>

#include "motor/valores/vec2.h"
#include "servidor/rede/conexao.h"

class Mapa;

namespace poroes {

void ancorar(const Conexao::Ref& cx, Vec2 onde);  // there is his ship
bool embarca(const Conexao::Ref& cx, Vec2 onde);  // may it be there that he goes aboard?
bool vazio(const Valor& ch);                      // nothing lies in his ship
// "shipHold", "boatFish" or "vehicleCargo". Whoever serves a request that touches one asks here first.
inline constexpr const char* LONGE = "Chegue perto do seu transporte.";
bool alcanca(const Conexao::Ref& cx, std::string_view onde, Mapa& mapa);

}  // namespace poroes
