/*
 * Works out filter coefficients from a frequency and a width or gain, and runs a filter over a
 * whole sound. The factories go through the private constructor, which divides by a0 once so that
 * passar need not for every instant.
 */
#include "ferramentas/som/sintese/filtros.h"

Filtro::Filtro(double b0, double b1, double b2, double a0, double a1, double a2)
    : b0_(b0 / a0), b1_(b1 / a0), b2_(b2 / a0), a1_(a1 / a0), a2_(a2 / a0) {}

Filtro Filtro::passa_alta(double hz, double q) {
    const double w = VOLTA * hz / TAXA, alfa = std::sin(w) / 2 / q, c = std::cos(w);
    return {(1 + c) / 2, -1 - c, (1 + c) / 2, 1 + alfa, -2 * c, 1 - alfa};
}

Filtro Filtro::passa_faixa(double hz, double q) {
    const double w = VOLTA * hz / TAXA, alfa = std::sin(w) / 2 / q, c = std::cos(w);
    return {alfa, 0, -alfa, 1 + alfa, -2 * c, 1 - alfa};
}

Filtro Filtro::agudos(double hz, double db) { return prateleira(hz, db, -1); }
Filtro Filtro::graves(double hz, double db) { return prateleira(hz, db, 1); }

// One formula serves both shelves: `lado` flips the sign of the cosine and of the middle terms. At
// 0 dB `a` is 1, both halves agree and the sound passes unchanged.
Filtro Filtro::prateleira(double hz, double db, double lado) {
    const double a = std::pow(10, db / 40), w = VOLTA * hz / TAXA, c = std::cos(w) * lado;
    const double r = std::sqrt(a) * std::sin(w) / 0.707;
    return {a * ((a + 1) - (a - 1) * c + r),     lado * 2 * a * ((a - 1) - (a + 1) * c),
            a * ((a + 1) - (a - 1) * c - r),     (a + 1) + (a - 1) * c + r,
            lado * -2 * ((a - 1) + (a + 1) * c), (a + 1) + (a - 1) * c - r};
}

void Filtro::sobre(Mono& som) const {
    Filtro f = *this;
    for (float& x : som) x = static_cast<float>(f.passar(x));
}
