// TerraDeCaca chooses the land to which a hero is led who looks for what is not in sight: monsters, animals,
// plants. It is near for somebody who walks, away from whom he cannot bear, and not where he has just found
// nobody.
//
//   if (const auto pe = terra.onde({.regiao = "REG_AER_10", .quem = "Rato"})) seta_para(*pe);
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "motor/palco/geometria.h"

class Jogo;

class TerraDeCaca {
  public:
    explicit TerraDeCaca(Jogo& jogo) : jogo_(jogo) {}

    static constexpr double MAIS_FORTE = 1;  // so many levels above his own he can bear

    struct Procura {
        std::string regiao, quem = {};  // where that family or monster lives
        bool longe = false;             // also beyond the sea
        bool por_elite = false;         // only where an elite may come to see who falls
    };
    // In pixels of the world. It stays the same while he walks, so that the arrow is steady.
    std::optional<Vec2> onde(const Procura& o);
    static std::optional<Vec2> meio(std::string_view regiao);  // likewise, when nothing better is known
    static bool vem_elite(std::string_view regiao, Vec2 tile);

  private:
    std::optional<Vec2> escolher(const Procura& o, const std::vector<Vec2>& vazias) const;
    static std::set<std::string, std::less<>> terras_fortes(std::string_view regiao);
    bool tem_monstros(Vec2 tile) const;

    Jogo& jogo_;
    std::map<std::string, std::optional<Vec2>> terras_;
    std::map<std::string, std::vector<Vec2>> vazias_;  // in tiles: nobody was there
};
