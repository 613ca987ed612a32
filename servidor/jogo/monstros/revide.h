// RevideDeMonstros tells whom a monster could strike back, and by which way. Whoever shoots from a ship, out of a
// town or across a river is out of its reach: so it is out of his as well.
#pragma once

#include <optional>
#include <vector>

#include "servidor/jogo/monstros/mob.h"

class MonstrosServidor;

class RevideDeMonstros {
  public:
    static constexpr double PRESO_ESTICA = 1.8;  // where no way is left, it strikes so many times as far

    explicit RevideDeMonstros(MonstrosServidor& m) : m_(m) {}

    bool pode(MobDoServidor& m, const Conexao::Ref& cx) const;
    // The tiles over which it comes to where it strikes him, the next one last: none when nothing is between them.
    // Nothing: it cannot.
    std::optional<std::vector<PontoDeMob>> caminho(const MobDoServidor& m, PontoDeMob la) const;
    // Nothing is between it and that place, or as near to it as that.
    bool em_linha(const MobDoServidor& m, PontoDeMob la, double alcance = 0) const;

  private:
    MonstrosServidor& m_;
};
