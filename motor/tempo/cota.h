// Cota is an allowance that fills up again with time: so many at once, then so many a second.
//
//   if (!cota.pode(laco().agora(), {.por_segundo = 40, .maximo = 80})) return refuse();
//   cota.gastar(1);
#pragma once

#include <algorithm>

#include "motor/tempo/relogio.h"

class Cota {
  public:
    struct Regra {
        double por_segundo, maximo;
    };
    explicit Cota(double cheia = 0, Monotonico desde = {}) : saldo_(cheia), t_(desde) {}

    // Is there as much left?
    bool pode(Monotonico agora, const Regra& r, double quanto = 1) {
        const double passou = static_cast<double>(std::max<int64_t>(0, agora - t_)) / 1000;
        if (saldo_ < r.maximo) saldo_ = std::min(r.maximo, saldo_ + passou * r.por_segundo);
        t_ = agora;
        return saldo_ >= quanto;
    }
    // May go below nothing: then it takes longer to fill up.
    void gastar(double quanto) { saldo_ -= quanto; }
    void dar(double quanto) { saldo_ += quanto; }

  private:
    double saldo_;
    Monotonico t_;
};
