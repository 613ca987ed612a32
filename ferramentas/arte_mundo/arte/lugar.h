// Chance that depends on a place alone: the same tile looks the same in every picture and on every machine.
#pragma once

#include <cstdint>

namespace arte {

template <class... Inteiro>
uint32_t lugar(Inteiro... valores) {
    uint32_t x = 2166136261U;
    auto misturar = [&x](uint32_t v) {
        x = (x ^ v) * 16777619U;
        x ^= x >> 13;
        x *= 0x5bd1e995U;
        x ^= x >> 15;
    };
    (misturar(static_cast<uint32_t>(valores)), ...);
    return x;
}

// Rounds down for places west or north of the origin too.
constexpr int divisao_baixa(int a, int b) { return a >= 0 ? a / b : -((b - 1 - a) / b); }

}  // namespace arte
