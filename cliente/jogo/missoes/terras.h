// Terras knows which land hangs together: where a walker can get without a ship, and where in a region he can
// stand. Places are in tiles.
//
//   if (Terras::ligadas(terras.em(eu), terras.em(alvo))) …
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "motor/palco/geometria.h"
#include "motor/valores/valor.h"

class Terras {
  public:
    explicit Terras(const Valor& guia);  // the contents of mapa/guia.json.gz; null: nothing is known
    static const Terras& do_mundo();

    uint32_t em(Vec2 tile) const;  // 0: water, or unknown
    // What is unknown counts as within reach.
    static bool ligadas(uint32_t a, uint32_t b) { return a == b || a == 0 || b == 0; }

    struct Lugar {
        Vec2 tile;
        bool firme;  // not a shore or a ford
    };
    std::vector<Lugar> da_regiao(std::string_view id) const;

  private:
    Valor regioes_;
    double lado_ = 1;  // of a cell, in tiles
    int largura_ = 0, altura_ = 0;
    std::vector<uint32_t> terras_;  // row by row
};
