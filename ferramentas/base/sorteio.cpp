/*
 * Keeps a block of 624 words and renews it whole once proximo_ has run through it. The other draws
 * all take their words from bits32, so one draw more or less changes what follows. A fresh object
 * starts at 624, so its first draw renews the seeded block.
 */
#include "ferramentas/base/sorteio.h"

#include <bit>

void Sorteio::semear(uint32_t semente) {
    estado_[0] = semente;
    for (int i = 1; i < 624; ++i) estado_[i] = 1812433253U * (estado_[i - 1] ^ (estado_[i - 1] >> 30)) + i;
}

Sorteio Sorteio::simples(uint32_t semente) {
    Sorteio s;
    s.semear(semente);
    return s;
}

// Mersenne Twister (MT19937), seeded with the 32-bit words of the seed.
Sorteio::Sorteio(uint64_t semente) {
    semear(19650218U);

    const uint32_t chave[2] = {static_cast<uint32_t>(semente), static_cast<uint32_t>(semente >> 32)};
    const int palavras = chave[1] ? 2 : 1;
    int i = 1, j = 0;
    auto avancar = [&] {
        // Word 0 takes over the last word, so that i - 1 stays a valid index.
        if (++i >= 624) estado_[0] = estado_[623], i = 1;
    };
    for (int k = 0; k < 624; ++k) {
        estado_[i] = (estado_[i] ^ ((estado_[i - 1] ^ (estado_[i - 1] >> 30)) * 1664525U)) + chave[j] + j;
        avancar();
        if (++j >= palavras) j = 0;
    }
    for (int k = 0; k < 623; ++k) {
        estado_[i] = (estado_[i] ^ ((estado_[i - 1] ^ (estado_[i - 1] >> 30)) * 1566083941U)) - i;
        avancar();
    }
    estado_[0] = 0x80000000U;
}

uint32_t Sorteio::bits32() {
    if (proximo_ == 624) {
        for (int k = 0; k < 624; ++k) {
            // Renewed in place: from k = 227 on, k + 397 wraps round to words already new.
            const uint32_t y = (estado_[k] & 0x80000000U) | (estado_[(k + 1) % 624] & 0x7fffffffU);
            estado_[k] = estado_[(k + 397) % 624] ^ (y >> 1) ^ (y & 1 ? 0x9908b0dfU : 0U);
        }
        proximo_ = 0;
    }
    uint32_t y = estado_[proximo_++];
    y ^= y >> 11;
    y ^= (y << 7) & 0x9d2c5680U;
    y ^= (y << 15) & 0xefc60000U;
    return y ^ (y >> 18);
}

double Sorteio::real() {
    // 27 and 26 bits make a 53-bit fraction, all that a double holds.
    const uint32_t a = bits32() >> 5, b = bits32() >> 6;
    return (a * 67108864.0 + b) / 9007199254740992.0;
}

uint32_t Sorteio::abaixo_de(uint32_t n) {
    if (n == 0) return 0;
    const int bits = std::bit_width(n);
    uint32_t r;
    // For n = 6 three bits give 0 to 7; 6 and 7 are drawn again, which keeps the chances equal.
    do r = bits32() >> (32 - bits);
    while (r >= n);
    return r;
}

int Sorteio::inteiro(int a, int b) { return a + static_cast<int>(abaixo_de(static_cast<uint32_t>(b - a) + 1)); }
