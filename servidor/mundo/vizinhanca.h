// Vizinhanca finds who is near without asking everyone in the world. It cuts each map into squares as wide as
// one can see: whoever is in sight of a place stands in its square or in one of the eight around it.
//
// It only narrows the search down; the distance is for the caller to judge.
#pragma once

#include <algorithm>
#include <compare>
#include <cstdint>
#include <cstdlib>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "servidor/rede/conexao.h"

class Vizinhanca {
  public:
    using Grupo = std::vector<Conexao::Ref>;
    struct Quadra {
        size_t mapa = 0;  // hash of its name
        int32_t y = 0, x = 0;
        auto operator<=>(const Quadra&) const = default;
    };

    // Side of a square in pixels. Changing it empties everything.
    void por_lado(double px);
    double lado() const { return lado_; }
    Quadra quadra_de(std::string_view mapa, double x, double y) const;

    // The same square, or one of the eight around it.
    static bool encostam(const Quadra& a, const Quadra& b) {
        return a.mapa == b.mapa && std::abs(a.y - b.y) <= 1 && std::abs(a.x - b.x) <= 1;
    }

    void por(const Conexao::Ref& cx, const Quadra& onde);  // comes, or moved
    void tirar(const Conexao::Ref& cx);
    static bool esta_em(const Conexao::Ref& cx, const Quadra& onde);

    // Everyone in the squares that lie within `px` of that place.
    Grupo em_volta(std::string_view mapa, double x, double y, double px) const;
    // Those in a square and the eight around it, from any list in the order of its members' `quadra`:
    // f(each).
    template <class T, class F>
    static void cada_em_volta(const std::vector<T>& lista, const Quadra& meio, F f) {
        for (int32_t y = meio.y - 1; y <= meio.y + 1; ++y) {
            // Squares of a row follow each other.
            const Quadra ultima{meio.mapa, y, meio.x + 1};
            auto it = std::ranges::lower_bound(lista, Quadra{meio.mapa, y, meio.x - 1}, {}, &T::quadra);
            for (; it != lista.end() && it->quadra <= ultima; ++it) f(*it);
        }
    }

  private:
    struct Dispersao {
        size_t operator()(const Quadra& q) const {
            const auto xy =
                static_cast<uint64_t>(static_cast<uint32_t>(q.x)) << 32 | static_cast<uint32_t>(q.y);
            return (q.mapa ^ xy) * 0x9E3779B97F4A7C15ull >> 7;
        }
    };
    // Where a connection stands now.
    struct Lugar {
        Quadra quadra;
        bool dentro = false;
    };

    double lado_ = 0;
    std::unordered_map<Quadra, Grupo, Dispersao> quadras_;
};
