// RevideDeMonstros tells whom a monster could strike back, and by which way. Whoever shoots from a ship, out of a
// town or across a river is out of its reach: so it is out of his as well.
#pragma once

#include <optional>
#include <vector>

#include "servidor/jogo/monstros/mob.h"

class MonstrosServidor;

class RevideDeMonstros {
  public:
    explicit RevideDeMonstros(MonstrosServidor& m) : m_(m) {}

    bool pode(MobDoServidor& m, const Conexao::Ref& cx) const;
    // As ArmasDeMonstro says.
    std::optional<std::vector<Vec2>> caminho(const MobDoServidor& m, Vec2 la) const;
    bool em_linha(const MobDoServidor& m, Vec2 la) const;  // nothing is between it and that place

  private:
    MonstrosServidor& m_;
};
