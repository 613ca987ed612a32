// What every room of the sound workshop shares: sound in memory, and the small sums of acoustics.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <string_view>
#include <vector>

constexpr int TAXA = 44100;  // instants a second
constexpr double VOLTA = 2 * std::numbers::pi;

using Mono = std::vector<float>;

struct Estereo {
    Mono e, d;  // left and right ear

    explicit Estereo(size_t instantes = 0) : e(instantes), d(instantes) {}
    explicit Estereo(Mono som) : e(som), d(std::move(som)) {}
    size_t tamanho() const { return e.size(); }
    void redimensionar(size_t instantes) { e.resize(instantes), d.resize(instantes); }
};

inline size_t instantes(double segundos) { return static_cast<size_t>(std::max(0.0, segundos) * TAXA); }
inline double de_db(double db) { return std::pow(10.0, db / 20); }
// Pitch as keys of a piano (69 = the A of 440 Hz).
inline double frequencia_de(double tecla) { return 440 * std::exp2((tecla - 69) / 12); }
// From 0 to 1 without a corner.
inline double suave(double x) {
    x = std::clamp(x, 0.0, 1.0);
    return x * x * (3 - 2 * x);
}
// The value at `x` (0 to 1) on a line drawn through evenly spaced points.
inline double na_linha(const std::vector<double>& pontos, double x) {
    const double onde = std::clamp(x, 0.0, 1.0) * static_cast<double>(pontos.size() - 1);
    const auto i = std::min(static_cast<size_t>(onde), pontos.size() - 1);
    const double resto = onde - static_cast<double>(i);
    return resto == 0 ? pontos[i] : pontos[i] + (pontos[i + 1] - pontos[i]) * resto;
}

// The same name draws the same chances on every machine.
inline uint64_t semente_de(std::string_view nome) {
    uint64_t h = 14695981039346656037ULL;
    for (const char c : nome) h = (h ^ static_cast<uint8_t>(c)) * 1099511628211ULL;
    return h;
}

// Multiplies by a line from `de` to `ate` over the given instants.
template <class Curva>
void moldar(Mono& som, size_t inicio, size_t fim, Curva curva) {
    for (size_t i = inicio; i < fim; ++i)
        som[i] *=
            static_cast<float>(curva(static_cast<double>(i - inicio) / static_cast<double>(fim - inicio)));
}
template <class Curva>
void moldar(Estereo& som, size_t inicio, size_t fim, Curva curva) {
    moldar(som.e, inicio, fim, curva);
    moldar(som.d, inicio, fim, curva);
}
