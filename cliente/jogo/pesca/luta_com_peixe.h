// LutaComPeixe is the game between hero and fish: a cursor runs to and fro along a track, and who strikes
// while it is in the green takes life off the fish, twice as much in the red middle. After each try the green
// lies elsewhere. Who misses pulls at a slack line for a moment, and whoever pulls then waits anew: it takes
// an eye, not a fast finger.
//
//   LutaComPeixe luta(peixe, dano, acaso);
//   luta.andar(dt);
//   if (const auto g = luta.tentar(); g.critico) …
#pragma once

#include "comum/regras/pesca/regras_pesca.h"

class LutaComPeixe {
  public:
    LutaComPeixe(const RegrasPesca::Peixe& peixe, double dano, Acaso& acaso);

    struct Golpe {
        double dano = 0;  // 0: it missed
        bool critico = false;
        bool cedo = false;  // the line was slack: it was no try at all
    };
    Golpe tentar();
    void andar(double dt);

    bool venceu() const { return hp <= 0; }
    bool acabou_o_tempo() const { return passou > tempo; }
    bool frouxa() const { return frouxa_ > 0; }

    double hp = 1, max = 1;
    double cursor = 0;                           // along the track, 0 to 1, like the next
    double zona = 0, largura = 0, vermelho = 0;  // where the green begins, how wide it and its middle are
    double passou = 0, tempo = 0;                // seconds
    double dano = 0, critico = 2;

  private:
    void nova_zona();

    Acaso& acaso_;
    double rumo_ = 1, rapidez_ = 1;
    double frouxa_ = 0;  // seconds until the line is taut again
};
