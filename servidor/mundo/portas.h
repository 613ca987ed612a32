// Portas are the doors of the open world. Where a player's game says that its hero is in a house, he must
// have stood at its door: in there nothing wounds him, and a bed makes him whole.
//
// A room is called "int:<room>_<x>_<y>", after the tile of its door; upstairs too. Whoever takes heroes into
// a room in another way (a sewer, a court) lets them in here.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <utility>

#include "servidor/rede/conexao.h"

class Mapa;

class Portas {
  public:
    explicit Portas(Mapa& mapa);

    // Why he cannot be in that room; nothing when he can.
    const char* barrado(const Conexao::Ref& cx, std::string_view mapa) const;
    // Doors that come and go, as those of farmhouses do.
    std::function<bool(int x, int y)> outra;
    // Until then he may be in that room, though no door leads there: a court, a sewer.
    static void deixar(Conexao& cx, const std::string& sala, double ate);

  private:
    std::set<std::pair<int, int>> portas_;  // tiles
};
