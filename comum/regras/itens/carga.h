// What rides on carts and in ships: packages of trade, and fish.
#pragma once

#include <algorithm>
#include <string_view>

#include "comum/regras/itens/regras_itens.h"

namespace carga {

// Is "vehicleCargo", "shipHold" or "boatFish" made for that thing?
inline bool serve(std::string_view onde, std::string_view id) {
    return (onde != "boatFish" && RegrasItens::eh_pacote(id)) || (onde != "shipHold" && RegrasItens::eh_peixe(id));
}

// Was it loaded for a larger one? Then whatever he rides goes at a walk.
inline bool demais(const Valor& ch, const Valor& veiculo) {
    const auto ha = std::ranges::count_if(ch["vehicleCargo"].elementos(), [](const Valor& l) { return !l.nulo(); });
    return static_cast<double>(ha) > veiculo["packages"].real();
}

}  // namespace carga
