// How others walk on a player's screen.
#include <gtest/gtest.h>

#include "cliente/jogo/outros/outros.h"

namespace {

// His game tells his place each 109 ms, the server tells everybody each 100: some places come twice.
constexpr double PX_POR_MS = 0.14;
// The whole division keeps the last place he told: at 0 and 100 ms it is the same 1000, at 200 ms
// it is the one from 109 ms, about 1015.
Vec2 contado(int64_t ms) { return {1000 + PX_POR_MS * static_cast<double>(ms / 109 * 109), 500}; }

}  // namespace

TEST(Rastro, WhoWalksOnDoesNotStumble) {
    Rastro rastro;
    double pior = 0;
    for (int64_t ms = 0; ms < 20000; ms += 100) {
        // His place is asked just before and just after the report, at the same moment, so the
        // difference is the leap alone and not his walking.
        const Vec2 antes = rastro.em({ms});
        rastro.receber(contado(ms), "right", {ms});
        // The first two seconds are left out, while the trail still learns his pace.
        if (ms > 2000) pior = std::max(pior, antes.distancia(rastro.em({ms})));
    }
    EXPECT_LT(pior, 5) << "px that he leaps at a report";
}

TEST(Rastro, WhoTurnsOrStopsIsSeenToDoSo) {
    Rastro rastro;
    for (int64_t ms = 0; ms <= 2000; ms += 100) rastro.receber(contado(ms), "right", {ms});
    const Vec2 parede = contado(2000);
    // He still faces right, but his place no longer changes, and that alone must bring him to rest
    // at the wall.
    for (int64_t ms = 2100; ms <= 3000; ms += 100) rastro.receber(parede, "right", {ms});
    EXPECT_LT(rastro.em({3050}).distancia(parede), 3) << "he walks against a wall";
    rastro.receber(parede + Vec2(0, 14), "down", {3100});
    rastro.receber(parede + Vec2(0, 28), "down", {3200});
    // After steps of 14 px each 100 ms he is carried on to about 42, although nothing was reported
    // since 28.
    EXPECT_LT(rastro.em({3300}).distancia(parede + Vec2(0, 42)), 8);
    rastro.receber(parede + Vec2(0, 30), "", {3300});
    // An empty direction means he stands: he is exactly at the last place told and is carried no
    // further.
    EXPECT_EQ(rastro.em({3400}), parede + Vec2(0, 30));
}
