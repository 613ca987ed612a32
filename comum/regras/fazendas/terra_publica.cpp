/*
 * Turns down towns and kept areas first, which need only the tables of places, then asks the map
 * about the middle of the tile. Areas are sorted into buckets of 64 tiles, so that a tile is
 * compared only with those near it.
 */
#include "comum/regras/fazendas/terra_publica.h"

#include <cmath>
#include <map>
#include <utility>
#include <vector>

#include "comum/derivado.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/medidas.h"

namespace {

constexpr int BALDE = 64;  // tiles
struct Area {
    int x, y, w, h;
};
using Baldes = std::map<std::pair<int, int>, std::vector<Area>>;

// Rounds down, so tile -1 falls in bucket -1; whole-number division would put it in 0.
int balde(int tile) { return static_cast<int>(std::floor(tile / static_cast<double>(BALDE))); }

Baldes em_baldes() {
    Baldes r;
    const Valor areas = Lugares::areas();
    for (const Valor& a : areas.elementos()) {
        const auto n = [&](const char* k) { return static_cast<int>(a[k].real()); };
        const Area area{n("x"), n("y"), n("w"), n("h")};
        // An area goes into every bucket it touches, which is why em_area needs to look in only
        // one.
        for (int i = balde(area.x); i <= balde(area.x + area.w); ++i)
            for (int j = balde(area.y); j <= balde(area.y + area.h); ++j) r[{i, j}].push_back(area);
    }
    return r;
}

bool em_area(int i, int j) {
    static thread_local Derivado<Baldes> baldes(em_baldes);
    const Baldes& todos = baldes();
    const auto b = todos.find({balde(i), balde(j)});
    if (b == todos.end()) return false;
    for (const Area& a : b->second)
        if (a.x <= i && i < a.x + a.w && a.y <= j && j < a.y + a.h) return true;
    return false;
}

// Up to the corners of its square.
bool em_vila(int i, int j) {
    constexpr double AREA = 20;
    const Valor todas = Lugares::vilas();
    for (const auto& [id, v] : todas.itens())
        if (const double area = JS::ou(v["area"], AREA);
            std::abs(i - v["x"].real()) < area && std::abs(j - v["y"].real()) < area)
            return true;
    return false;
}

}  // namespace

bool terra_publica(Mapa& mapa, int i, int j) {
    if (em_vila(i, j) || em_area(i, j)) return false;
    // Until the map is ready, towns and areas alone decide.
    if (!mapa.pronto()) return true;
    const double x = (i + 0.5) * TILE, y = (j + 0.5) * TILE;
    return !mapa.bloqueado(x, y) && !mapa.agua(x, y);
}
