// Ruido is smooth chance over the whole world: the same place always has the same value. Coasts, woods and
// meadows take their irregular outlines from it.
#pragma once

#include <cstdint>
#include <vector>

class Ruido {
  public:
    // One knot every `passo` tiles.
    Ruido(uint32_t semente, double passo);

    double em(double x, double y) const;  // −1 … 1, in tiles
    // The same turned out of the rows and columns: for outlines, which would otherwise run straight.
    double solto(double x, double y) const;

  private:
    double passo_;
    int colunas_, linhas_;
    std::vector<float> nos_;
};

// Chance that depends on the place alone (and a number that tells one use from another).
uint32_t sorte_do_lugar(int x, int y, uint32_t uso);
