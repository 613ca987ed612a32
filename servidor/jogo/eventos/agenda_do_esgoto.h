// AgendaDoEsgoto plans when the sewer opens: twice a day, at hours that nobody can guess, never soon after the
// time before. It is stored, so a server that starts again keeps to it.
#pragma once

#include <vector>

#include "comum/acaso.h"
#include "motor/valores/valor.h"

struct AgendaDoEsgoto {
    struct Regras {
        double fuso_h = 0, intervalo_h = 8;  // of its clock, east of UTC; between two openings
        void campos(auto&& f) { f("fusoHoras", fuso_h), f("intervaloMinHoras", intervalo_h); }
    };

    std::vector<double> fila;  // openings to come, the next one first
    double dia = -1;           // the last day that was planned, by its first moment
    double ultimo = -1;        // the last opening that was planned

    // What has gone by is forgotten, and days are planned until two openings lie ahead.
    void completar(double agora, const Regras& r, Acaso& acaso);
    bool falta() const { return fila.size() < 2; }

    void campos(auto&& f) { f("fila", fila), f("dia", dia), f("ultimo", ultimo); }
};
