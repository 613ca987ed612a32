// Filters that colour a sound, after the well-known second-order forms.
#pragma once

#include "ferramentas/som/sintese/som.h"

class Filtro {
  public:
    static Filtro passa_alta(double hz, double q = 0.707);
    static Filtro passa_faixa(double hz, double q);  // level 1 at the centre
    // Lifts or lowers everything above (`agudos`) or below the frequency.
    static Filtro agudos(double hz, double db);
    static Filtro graves(double hz, double db);

    double passar(double x) {
        const double y = b0_ * x + z1_;
        z1_ = b1_ * x - a1_ * y + z2_;
        z2_ = b2_ * x - a2_ * y;
        return y;
    }
    // A filter has a memory: every ear needs its own copy, so it is taken by value.
    void sobre(Mono& som) const;
    void sobre(Estereo& som) const { sobre(som.e), sobre(som.d); }

  private:
    Filtro(double b0, double b1, double b2, double a0, double a1, double a2);
    static Filtro prateleira(double hz, double db, double lado);

    double b0_, b1_, b2_, a1_, a2_, z1_ = 0, z2_ = 0;
};
