#include "servidor/mundo/vizinhanca.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace {

constexpr double LADO_MINIMO = 256;  // players may see less far, but squares without number help nobody

}  // namespace

void Vizinhanca::por_lado(double px) {
    lado_ = px;
    for (const auto& [quadra, grupo] : quadras_)
        for (const Conexao::Ref& cx : grupo) cx->largar_estado<Lugar>();
    quadras_.clear();
}

Vizinhanca::Quadra Vizinhanca::quadra_de(std::string_view mapa, double x, double y) const {
    const double lado = std::max(lado_, LADO_MINIMO);
    return {std::hash<std::string_view>()(mapa), static_cast<int32_t>(std::floor(y / lado)),
            static_cast<int32_t>(std::floor(x / lado))};
}

void Vizinhanca::por(const Conexao::Ref& cx, const Quadra& onde) {
    auto& lugar = cx->estado<Lugar>();
    if (lugar.dentro && lugar.quadra == onde) return;
    tirar(cx);
    quadras_[onde].push_back(cx);
    cx->estado<Lugar>() = {onde, true};
}

void Vizinhanca::tirar(const Conexao::Ref& cx) {
    const Lugar* lugar = cx->estado_ou_nada<Lugar>();
    if (!lugar || !lugar->dentro) return;
    const auto it = quadras_.find(lugar->quadra);
    std::erase(it->second, cx);
    if (it->second.empty()) quadras_.erase(it);
    cx->largar_estado<Lugar>();
}

Vizinhanca::Grupo Vizinhanca::em_volta(const Quadra& meio) const {
    Grupo r;
    for (int dy = -1; dy <= 1; ++dy)
        for (int dx = -1; dx <= 1; ++dx)
            if (const auto it = quadras_.find({meio.mapa, meio.y + dy, meio.x + dx}); it != quadras_.end())
                r.insert(r.end(), it->second.begin(), it->second.end());
    return r;
}
