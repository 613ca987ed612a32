// RegrasChefes is what both halves know of bosses alike. Players' games show what a boss does and judge their own heroes
// by it; the server reckons who may not keep quiet about a blow.
//
// `h` is the record of an ability in the table `bosses`, `chefe` that of the boss.
#pragma once

#include <cstdint>
#include <vector>

#include "comum/mira.h"
#include "motor/valores/valor.h"

class RegrasChefes {
  public:
    static constexpr double TIRO_TILES = 16;  // so far flies its plain bolt

    // The ground that "nova", "cone", "cruz", "marcas" and "investida" strike when their warning ends; nothing for other
    // abilities. The boss stands at `de` and aims at `la`. Marks may lie beyond the walls, all but the first.
    static std::vector<Mira> areas_do_golpe(const Valor& h, int64_t semente, Vec2 de, Vec2 la,
                                            bool fase2 = false);

    // So many times the damage of a blow it takes.
    static double sofre(const Valor& chefe, bool atordoado);
    // Who leaves it alone for longer gets none of its loot.
    static double pausa_ms();
};
