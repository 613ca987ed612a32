// Passos says whether the hero may walk, and how fast. Whoever holds him keeps a handle of his own: nobody
// can let go what another holds, and a skill that is cut off lets go by itself. The slowest counts.
//
//   const auto parado = jogo.jogador->passos.segurar();        // until it is gone
//   const auto lento = jogo.jogador->passos.segurar(0.6);      // he walks on, slower
//   jogo.jogador->passos.segurar_por(250);                     // for so long
//
// Stun, root, slow and haste of the record are read by Jogador itself.
#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "comum/js.h"

class Passos {
  public:
    using Mao = std::shared_ptr<const double>;

    [[nodiscard]] Mao segurar(double fator = 0) {
        Mao m = std::make_shared<const double>(fator);
        maos_.push_back(m);
        return m;
    }
    void segurar_por(double ms, double fator = 0) { prazos_.push_back({JS::agora() + ms, fator}); }

    // 0: he stands.
    double fator() {
        std::erase_if(maos_, [](const auto& m) { return m.expired(); });
        std::erase_if(prazos_, [agora = JS::agora()](const Prazo& p) { return p.ate <= agora; });
        double f = 1;
        for (const auto& m : maos_)
            if (const Mao v = m.lock()) f = std::min(f, *v);
        for (const Prazo& p : prazos_) f = std::min(f, p.fator);
        return f;
    }
    bool preso() { return fator() <= 0; }

  private:
    struct Prazo {
        double ate, fator;
    };
    std::vector<std::weak_ptr<const double>> maos_;
    std::vector<Prazo> prazos_;
};
