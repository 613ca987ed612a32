/*
 * Checks the places given to attackers around a hero: each case lists offsets from one fixed
 * point, and the places that come back must match them in number, keep close to him and keep apart
 * from one another.
 */
#include "cliente/jogo/monstros/roda.h"

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

namespace {

constexpr Vec2 HEROI{1000, 500};

// Wherever they come from, also all from one point, they stand apart, near their side, and leave his back
// free.
TEST(Roda, NinguemEscondeNinguem) {
    const std::vector<std::vector<Vec2>> casos{
        {{0, -30}},
        {{30, 0}},
        {{3, 30}, {0, 30}, {-3, 30}},
        {{0, -20}, {0, -20}, {0, -20}, {0, -20}},
        {{30, 0}, {-30, 0}, {0, 30}, {0, -30}, {20, 20}},
    };
    for (const auto& caso : casos) {
        std::vector<Vec2> de;
        for (const Vec2 d : caso) de.push_back(HEROI + d);
        const auto la = lugares_na_roda(HEROI, de);
        ASSERT_EQ(la.size(), de.size());
        for (size_t i = 0; i < la.size(); ++i) {
            const Vec2 d = la[i] - HEROI;
            // y grows downwards, so the strip kept free is above him, 20 to either side.
            EXPECT_TRUE(d.y > 0 || std::abs(d.x) > 20) << d.x << ", " << d.y;
            EXPECT_LT(d.comprimento(), 50);
            for (size_t k = 0; k < i; ++k) EXPECT_GT(la[i].distancia(la[k]), 15) << i << " and " << k;
        }
    }
    // One who comes from 30 to the right is placed farther out than he stood.
    EXPECT_GT(lugares_na_roda(HEROI, std::vector{HEROI + Vec2(30, 2)})[0].x, HEROI.x + 30);
    EXPECT_TRUE(lugares_na_roda(HEROI, {}).empty());
}

}  // namespace
