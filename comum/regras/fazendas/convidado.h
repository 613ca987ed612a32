// Whoever may work on somebody else's farm is known there by his name, as its owner has typed it.
#pragma once

#include <string>
#include <string_view>

#include "comum/texto.h"

inline std::string nick_do_convidado(std::string_view digitado) {
    return std::string(texto::primeiros(texto::aparado(digitado), 24));
}
