// Terras knows which land hangs together: where a walker can get without a ship, and where in a region he can
// stand. Places are in tiles.
//
//   if (Terras::ligadas(terras.em(eu), terras.em(alvo))) …
//   const auto caminho = terras.a_pe(eu, alvo);   // how somebody walks there who keeps to no road
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <limits>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/palco/geometria.h"
#include "motor/valores/valor.h"

class Terras {
  public:
    explicit Terras(const Valor& guia);  // the contents of mapa/guia.json.gz; null: nothing is known
    static const Terras& do_mundo();

    static constexpr double SEM_FIM = std::numeric_limits<double>::infinity();

    uint32_t em(Vec2 tile) const;    // 0: water, or unknown
    bool alto_mar(Vec2 tile) const;  // no land is near
    // What is unknown counts as within reach.
    static bool ligadas(uint32_t a, uint32_t b) { return a == b || a == 0 || b == 0; }

    // The shortest way, from `de` to `ate`; empty where none is known, `de` alone when it is longer than that.
    std::vector<Vec2> a_pe(Vec2 de, Vec2 ate, double no_maximo = SEM_FIM) const;
    // … that keeps out of these regions, unless it would be very much longer.
    using Evita = std::function<bool(std::string_view regiao)>;
    std::vector<Vec2> a_pe(Vec2 de, Vec2 ate, const Evita& evita) const;
    std::vector<Vec2> por_mar(Vec2 de, Vec2 ate) const;  // round all land, with room for a ship
    static double comprimento(const std::vector<Vec2>& caminho);

    struct Lugar {
        Vec2 tile;
        bool firme;  // not a shore or a ford
    };
    std::vector<Lugar> da_regiao(std::string_view id) const;
    std::string_view regiao(Vec2 tile) const;  // "" beyond the shore

  private:
    struct Casa {
        int x, y;
        bool operator==(const Casa&) const = default;
    };
    static constexpr std::array<Casa, 8> VIZINHAS = {
        {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}}};
    Casa casa(Vec2 tile) const;
    size_t indice(Casa c) const {
        return static_cast<size_t>(c.y) * static_cast<size_t>(largura_) + static_cast<size_t>(c.x);
    }
    enum class Modo { APe, PorMar };
    using Pesos = std::vector<float>;  // so many times its length counts a step there, for each of `ids_`
    std::vector<Vec2> caminho(Modo modo, Vec2 de, Vec2 ate, double no_maximo, const Pesos& pesos) const;
    float peso(const Pesos& pesos, Casa c) const { return pesos.empty() ? 1 : pesos[de_quem_[indice(c)]]; }
    bool passa(Modo modo, Casa de, Casa ate) const;  // to a neighbour
    // Nothing stands in the way, nor does it lead into what he avoids.
    bool aberto(Modo modo, Vec2 de, Vec2 ate, const Pesos& pesos) const;
    std::optional<Casa> com_saida(Modo modo, Casa c) const;
    std::vector<Vec2> esticado(Modo modo, const std::vector<Vec2>& pontos, const Pesos& pesos) const;

    Valor regioes_;
    double lado_ = 1;  // of a cell, in tiles
    int largura_ = 0, altura_ = 0;
    std::vector<uint32_t> terras_;  // row by row
    std::string passagens_;         // to which neighbours a cell leads
    std::vector<bool> alto_mar_;    // no land in the cells around
    std::vector<std::string> ids_{""};
    std::vector<uint8_t> de_quem_;  // each cell's region, in `ids_`
};
