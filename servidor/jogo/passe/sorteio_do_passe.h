// SorteioDoPasse draws the missions of the season. Whoever draws again for the same hero, season and day gets the same
// ones: nobody finds easier missions by coming back.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class Temporada;

class SorteioDoPasse {
  public:
    // Where a mission stands: `tipo` "d" today's, "s" the week's, "t" its challenge; "dp" and "sp" come with the
    // premium track. `periodo` is a day of the season, or a week.
    struct Vaga {
        const char* tipo;
        int64_t periodo, lugar;
        std::string missao;
    };
    // All of today, and of all weeks until today.
    static std::vector<Vaga> sortear(int64_t quem, const Temporada& t, bool premium);

    static const Valor& missao(std::string_view id);  // null for one that the table no longer has

    // A row of shares in [0, 1) that its text decides.
    class Sorte {
      public:
        explicit Sorte(std::string_view texto) : estado_(semente(texto)) {}
        double operator()();
        static uint32_t semente(std::string_view texto);

      private:
        uint32_t estado_;
    };
};
