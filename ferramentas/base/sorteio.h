// Sorteio gives the workshops their chance: the same seed gives the same picture, map or sound on every
// machine and for ever. (std:: distributions differ between libraries, so none is used.)
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

class Sorteio {
  public:
    explicit Sorteio(uint64_t semente);
    // The generator seeded by one word without mixing, as the noise fields of the world art want it.
    static Sorteio simples(uint32_t semente);

    double real();                                                // 0 <= x < 1
    double entre(double a, double b) { return a + (b - a) * real(); }
    int inteiro(int a, int b);                                    // a <= x <= b
    bool chance(double p) { return real() < p; }

    template <class T>
    const T& um_de(const std::vector<T>& lista) { return lista[abaixo_de(static_cast<uint32_t>(lista.size()))]; }

    uint32_t bits32();
    uint32_t abaixo_de(uint32_t n);                               // 0 <= x < n, every value as likely

  private:
    Sorteio() = default;
    void semear(uint32_t semente);
    uint32_t estado_[624];
    int proximo_ = 624;
};
