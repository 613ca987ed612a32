// Still to be built; until then it changes nothing and forbids nothing.
//
// MonstrosServidor is the monsters of the world and of dungeon rooms: where they are born, whom they chase,
// how they strike.
//
//   if (const auto m = s_.monstros->mob(id); m && !m->morto) s_.monstros->atingido(m, cx, dano);
#pragma once

#include <memory>
#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

class MonstrosServidor {
  public:
    explicit MonstrosServidor(Servidor& s) : s_(s) {}

    struct Mob {
        std::string id, nome, dono, mapa;
        Valor tipo;  // as `RegrasCombate::tipo` gives it
        double nivel = 1, x = 0, y = 0, hp = 0, max = 0;
        bool elite = false, morto = false, sem_drop = false, missao = false;
    };
    struct Sala {
        std::string mapa;
        Valor def;
        double ox = 0, oy = 0, ciclo = 0;
    };
    using MobRef = std::shared_ptr<Mob>;

    MobRef mob(const std::string& /*mid*/) { return {}; }  // combat lowers its `hp`
    void atingido(const MobRef& /*m*/, const Conexao::Ref& /*cx*/, double /*dano*/) {}
    void morreu(const MobRef& /*m*/, const Conexao::Ref& /*cx*/) {}
    // healing draws anger
    void curou(const Conexao::Ref& /*quem*/, const Conexao::Ref& /*a_quem*/, double /*n*/) {}
    // Built when needed; without `criar` null when none stands. A rebuilt room is another object.
    std::shared_ptr<Sala> sala(const std::string& /*mapa*/, bool /*criar*/ = true) { return {}; }
    bool ignora(const Conexao::Ref& /*cx*/) { return {}; }  // dead, or not to be attacked
    int atualizar_tipos() { return {}; }                    // monsters that changed with their tables

    void saiu(const Conexao::Ref& /*cx*/) {}  // when he has left

  private:
    Servidor& s_;
};
