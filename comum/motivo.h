// Motivo names the refusals that the player's game acts on. The key stands beside the text, so that nobody
// decides by words that may be corrected:
//
//   recusa("Essa missão já foi concluída.", Motivo::JA_FEITA)        // the server
//   if (r["motivo"] == Motivo::JA_FEITA) …                           // the player's game
#pragma once

#include <string_view>

namespace Motivo {
inline constexpr std::string_view JA_FEITA = "jaFeita",  // done, paid or taken before
    NAO_VISTO = "naoVisto";                              // the server has not seen him do it
}  // namespace Motivo
