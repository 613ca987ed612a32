// Acaso is the game's luck. Whoever draws takes an Acaso&, so that a test can say what comes:
//
//   if (acaso() < chance) …            a share in [0, 1)
//   acaso.inteiro(2, 4);               2, 3 or 4
//   Acaso roteiro({0.1, 0.99});        these, one after the other, and over again
//
// Rules draw in a fixed order, and only when something hangs on it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

class Acaso {
  public:
    Acaso();
    explicit Acaso(std::vector<double> roteiro) : roteiro_(std::move(roteiro)) {}

    double operator()();
    int64_t inteiro(int64_t de, int64_t ate);  // both included
    size_t qual(size_t n) {
        return static_cast<size_t>(inteiro(0, static_cast<int64_t>(n) - 1));
    }  // an index

    // How often it was asked.
    size_t sorteios() const { return sorteios_; }

  private:
    std::vector<double> roteiro_;
    uint64_t estado_ = 0;
    size_t sorteios_ = 0;
};
