// Moradores says where in its region a monster lives. Around a town where heroes are born strength decides:
// the weakest live before its gates, and they grow with the way from it. Elsewhere families share the land in
// strips, the first one at its southern edge; along roads lives only the gentler one.
//
//   const Moradores dali(Lugares::regiao(id));
//   for (const Valor& modelo : dali.em(tile_x, tile_y)) …
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class Moradores {
  public:
    // On fewer tiles of a chunk nobody lives at all.
    static constexpr size_t TERRA_MINIMA = 154;

    explicit Moradores(const Valor& regiao);  // a record of `regions`

    // All whom one meets in a region, elites too: its `monsters`, but for those who keep to a dungeon that never
    // closes. They are where its door is.
    static std::vector<Valor> da_terra(const Valor& regiao);

    std::vector<Valor> em(double tile_x, double tile_y) const;             // of its `monsters`; no elites
    bool vive(std::string_view quem, double tile_x, double tile_y) const;  // a family, or one by name
    // Whether an elite may come when somebody falls there: none does near towns.
    bool vem_elite(double tile_x, double tile_y) const;

  private:
    struct Comum {
        Valor modelo;
        std::string familia;
        double nivel;
    };
    bool mora(const Comum& quem, double x, double y) const;
    double da_vila(double x, double y) const;
    size_t faixa(double y) const;  // which of the families has that row

    std::vector<Comum> todos_;
    std::vector<std::string> familias_;
    std::string mansa_;  // the family of the weakest
    std::vector<double> niveis_;  // each once, from the lowest; none away from the first towns
    size_t mansos_ = 0;           // so many of them are those of the first family
    double vila_x_ = 0, vila_y_ = 0;
    double norte_ = 0, sul_ = 0;  // in tiles
};
