// Vizinhanca finds who is near without asking everyone in the world. It cuts each map into squares as wide as
// one can see: whoever is in sight of a place stands in its square or in one of the eight around it.
//
// It only narrows the search down; the distance is for the caller to judge.
#pragma once

#include <cstdint>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "servidor/rede/conexao.h"

class Vizinhanca {
  public:
    using Grupo = std::vector<Conexao::Ref>;

    // Side of a square in pixels. Changing it empties everything.
    void por_lado(double px);
    double lado() const { return lado_; }

    void por(const Conexao::Ref& cx, std::string_view mapa, double x, double y);  // comes, or moved
    void tirar(const Conexao::Ref& cx);

    // Everyone in the squares around that place.
    Grupo em_volta(std::string_view mapa, double x, double y) const;
    // f(those in one square, everyone around them) for each square that holds somebody.
    template <class F>
    void cada_quadra(F f) const {
        Grupo em_volta;
        for (const auto& [quadra, grupo] : quadras_) {
            em_volta.clear();
            juntar(quadra, em_volta);
            f(grupo, em_volta);
        }
    }

  private:
    struct Quadra {
        size_t mapa = 0;  // hash of its name
        int32_t x = 0, y = 0;
        bool operator==(const Quadra&) const = default;
    };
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

    Quadra quadra_de(std::string_view mapa, double x, double y) const;
    void juntar(const Quadra& meio, Grupo& r) const;

    double lado_ = 0;
    std::unordered_map<Quadra, Grupo, Dispersao> quadras_;
};
