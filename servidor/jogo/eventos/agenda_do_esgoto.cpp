/*
 * Draws two opening times for each day it plans and keeps those still to come in order, while
 * `ultimo` carries the least gap over midnight.
 */
#include "servidor/jogo/eventos/agenda_do_esgoto.h"
#include "comum/duracao.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr int DIAS_POR_VEZ = 10;

double comeco_do_dia(double ms, double fuso_h) {
    const double fuso = fuso_h * HORA_MS;
    return std::floor((ms + fuso) / DIA_MS) * DIA_MS - fuso;
}

std::array<double, 2> plano(double dia, double desde, double intervalo, Acaso& acaso) {
    const double fim = dia + DIA_MS, a = std::max(dia, desde);
    // With 8 hours between, `um` falls before 16:00 of a fresh day, which leaves `b` room before
    // midnight.
    const double um = a + acaso() * std::max(0.0, fim - intervalo - a), b = um + intervalo;
    const double dois = b + acaso() * std::max(0.0, fim - 1 - b);
    return {std::floor(um), std::floor(dois)};
}

}  // namespace

void AgendaDoEsgoto::completar(double agora, const Regras& r, Acaso& acaso) {
    std::erase_if(fila, [&](double t) { return t <= agora; });
    const double intervalo = r.intervalo_h * HORA_MS;
    // After a long pause ten days are caught up in one call, and the next call goes on from `dia`.
    for (int i = 0; i < DIAS_POR_VEZ && falta(); ++i) {
        dia = dia < 0 ? comeco_do_dia(agora, r.fuso_h) : dia + DIA_MS;
        const auto vezes = plano(dia, ultimo < 0 ? dia : ultimo + intervalo, intervalo, acaso);
        ultimo = vezes.back();
        for (const double t : vezes)
            if (t > agora) fila.push_back(t);
    }
}
