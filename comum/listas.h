// What is often asked of a list.
#pragma once

#include <algorithm>
#include <span>
#include <string_view>

#include "motor/valores/valor.h"

// The record of that id, in a list of them; null without one.
inline Valor com_id(std::span<const Valor> registros, std::string_view id) {
    const auto r = std::ranges::find_if(registros, [&](const Valor& v) { return v["id"].vista() == id; });
    return id.empty() || r == registros.end() ? Valor() : *r;
}
inline Valor com_id(const Valor& registros, std::string_view id) { return com_id(registros.elementos(), id); }

// Does that text stand in a list of texts?
inline bool contem(const Valor& lista, std::string_view texto) {
    return std::ranges::any_of(lista.elementos(),
                               [&](const Valor& v) { return v.eh_texto() && v.vista() == texto; });
}
