/*
 * Keeps connections in a hash table of map squares and gathers those around a point. Each
 * connection carries its own square as state, so `por` and `tirar` find the old group without a
 * search; table and state must change together.
 */
#include "servidor/mundo/vizinhanca.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace {

constexpr double LADO_MINIMO = 256;      // players may see less far, but squares without number help nobody
constexpr double QUADRAS_MAX = 1 << 30;  // from the middle; a reach may have no end

}  // namespace

void Vizinhanca::por_lado(double px) {
    lado_ = px;
    // The states go before the table: `tirar` relies on them and would look for a square that is
    // gone.
    for (const auto& [quadra, grupo] : quadras_)
        for (const Conexao::Ref& cx : grupo) cx->largar_estado<Lugar>();
    quadras_.clear();
}

Vizinhanca::Quadra Vizinhanca::quadra_de(std::string_view mapa, double x, double y) const {
    const auto quadra = [lado = std::max(lado_, LADO_MINIMO)](double px) {
        // Rounds down, so with a side of 256, -1 falls in square -1 and 300 in square 1.
        return static_cast<int32_t>(std::clamp(std::floor(px / lado), -QUADRAS_MAX, QUADRAS_MAX));
    };
    return {std::hash<std::string_view>()(mapa), quadra(y), quadra(x)};
}

bool Vizinhanca::esta_em(const Conexao::Ref& cx, const Quadra& onde) {
    const Lugar* lugar = cx->estado_ou_nada<Lugar>();
    return lugar && lugar->dentro && lugar->quadra == onde;
}

void Vizinhanca::por(const Conexao::Ref& cx, const Quadra& onde) {
    if (esta_em(cx, onde)) return;
    tirar(cx);
    quadras_[onde].push_back(cx);
    cx->estado<Lugar>() = {onde, true};
}

void Vizinhanca::tirar(const Conexao::Ref& cx) {
    const Lugar* lugar = cx->estado_ou_nada<Lugar>();
    if (!lugar || !lugar->dentro) return;
    const auto it = quadras_.find(lugar->quadra);
    std::erase(it->second, cx);
    // Empty squares are removed, so the table's size is the number of occupied ones, which
    // `em_volta` counts on.
    if (it->second.empty()) quadras_.erase(it);
    cx->largar_estado<Lugar>();
}

Vizinhanca::Grupo Vizinhanca::em_volta(std::string_view mapa, double x, double y, double px) const {
    Grupo r;
    const Quadra de = quadra_de(mapa, x - px, y - px), ate = quadra_de(mapa, x + px, y + px);
    const auto juntar = [&r](const Grupo& g) { r.insert(r.end(), g.begin(), g.end()); };
    // In floating point, since a boundless reach overflows integers. A reach of 500 around 0 with
    // side 256 spans -2 to 1 each way, 16 squares; with fewer occupied, walking the table is
    // shorter.
    const double quantas = (ate.x - de.x + 1.0) * (ate.y - de.y + 1.0);
    if (quantas > static_cast<double>(quadras_.size())) {  // so far that most of them are empty
        for (const auto& [q, grupo] : quadras_)
            if (q.mapa == de.mapa && q.x >= de.x && q.x <= ate.x && q.y >= de.y && q.y <= ate.y)
                juntar(grupo);
        return r;
    }
    for (int32_t qy = de.y; qy <= ate.y; ++qy)
        for (int32_t qx = de.x; qx <= ate.x; ++qx)
            if (const auto it = quadras_.find({de.mapa, qy, qx}); it != quadras_.end()) juntar(it->second);
    return r;
}
