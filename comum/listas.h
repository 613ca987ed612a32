// What is often asked of a list.
#pragma once

#include <algorithm>
#include <span>
#include <string_view>

#include "comum/js.h"
#include "motor/valores/valor.h"

// The record of that id, in a list of them; null without one. Ids of rows are numbers: hand them over as they are.
inline Valor com_id(std::span<const Valor> registros, const Valor& id) {
    const auto r = std::ranges::find_if(registros, [&](const Valor& v) { return v["id"] == id; });
    return !JS::v(id) || r == registros.end() ? Valor() : *r;
}
inline Valor com_id(const Valor& registros, const Valor& id) { return com_id(registros.elementos(), id); }

// Does that text stand in a list of texts?
inline bool contem(const Valor& lista, std::string_view texto) {
    return std::ranges::any_of(lista.elementos(),
                               [&](const Valor& v) { return v.eh_texto() && v.vista() == texto; });
}
