// What is often asked of a list of texts.
#pragma once

#include <algorithm>
#include <string_view>

#include "motor/valores/valor.h"

inline bool contem(const Valor& lista, std::string_view texto) {
    return std::ranges::any_of(lista.elementos(),
                               [&](const Valor& v) { return v.eh_texto() && v.vista() == texto; });
}
