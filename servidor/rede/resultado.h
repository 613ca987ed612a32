// What a request is answered with (`Resultado`): a dictionary that holds either `erro`, a text for the
// player, or `ok` with the fields of the answer.
#pragma once

#include <string_view>

#include "motor/valores/valor.h"

inline Valor recusa(std::string_view texto) { return dic({{"erro", texto}}); }

inline Valor feito(std::initializer_list<std::pair<std::string_view, Valor>> campos = {}) {
    const Valor r = dic({{"ok", true}});
    for (const auto& [chave, valor] : campos) r.por(chave, valor);
    return r;
}
