/*
 * Draws shares from a randomly seeded generator, or from a script repeated in turn, and stretches
 * them over whole ranges.
 */
#include "comum/acaso.h"

#include <cmath>
#include <random>

Acaso::Acaso() {
    std::random_device semente;
    estado_ = (static_cast<uint64_t>(semente()) << 32) | semente();
}

double Acaso::operator()() {
    const size_t vez = sorteios_++;
    if (!roteiro_.empty()) return roteiro_[vez % roteiro_.size()];
    // SplitMix64; its upper 53 bits fill a real.
    uint64_t z = estado_ += 0x9e3779b97f4a7c15;
    z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9;
    z = (z ^ (z >> 27)) * 0x94d049bb133111eb;
    return static_cast<double>((z ^ (z >> 31)) >> 11) * 0x1p-53;
}

int64_t Acaso::inteiro(int64_t de, int64_t ate) {
    // From 2 to 4, a draw of 0.5 gives 2 + floor(1.5) = 3.
    return de + static_cast<int64_t>(std::floor((*this)() * static_cast<double>(ate - de + 1)));
}
