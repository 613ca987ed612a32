// What a request is answered with (`Resultado`): a dictionary that holds either `erro`, a text for the
// player, or `ok` with the fields of the answer. What his game must understand of a refusal is a key of Motivo.
#pragma once

#include <string_view>

#include "comum/motivo.h"
#include "motor/valores/valor.h"

// The database could not store it.
inline constexpr const char* NAO_GRAVOU = "O servidor não conseguiu gravar: nada mudou.";

inline Valor recusa(std::string_view texto) { return dic({{"erro", texto}}); }
inline Valor recusa(std::string_view texto, std::string_view motivo) {
    return dic({{"erro", texto}, {"motivo", motivo}});
}

inline Valor feito(std::initializer_list<std::pair<std::string_view, Valor>> campos = {}) {
    const Valor r = dic({{"ok", true}});
    for (const auto& [chave, valor] : campos) r.por(chave, valor);
    return r;
}
