// Nodes that bear a certain name, for whoever builds windows anew: some must not go while the player needs them.
#pragma once

#include <algorithm>
#include <string_view>

#include "motor/palco/no.h"

namespace marcados {

inline constexpr char PERGUNTANDO[] =
    "Perguntando";  // a button that waits for a second press (botao_certeza)

inline bool ha(const No& ramo, std::string_view nome) {
    return ramo.nome == nome ||
           std::ranges::any_of(ramo.filhos(), [&](const auto& f) { return ha(*f, nome); });
}

}  // namespace marcados
