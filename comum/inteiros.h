// Whole numbers in messages and records.
#pragma once

#include <cmath>
#include <cstdint>
#include <string>

#include "motor/valores/valor.h"

// Players' games may send anything: is it a number without a fraction, and in these bounds?
inline bool inteiro_entre(const Valor& v, double de, double ate) {
    return v.eh_numero() && v.real() == std::floor(v.real()) && v.real() >= de && v.real() <= ate;
}

// Short ids: 1295 is "zz".
inline std::string em_base_36(uint64_t n) {
    std::string r;
    do r.insert(r.begin(), "0123456789abcdefghijklmnopqrstuvwxyz"[n % 36]);
    while (n /= 36);
    return r;
}
