// SalasDeMonstros is the rooms of dungeons: who waits in them, where one may walk, and the gate that opens
// when nobody there is left alive.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "servidor/jogo/monstros/mob.h"

class MonstrosServidor;
class Servidor;

struct SalaDeMasmorra {
    std::string mapa, id;  // the dungeon
    Valor def;
    double ox = 0, oy = 0, C = 32;  // corner in the world's coordinates, side of a cell
    int64_t ciclo = 0;              // in which it was built; 0: it stays
    double visto = 0;
    bool portao_aberto = false, missao = false;
    // Behind its gate nobody is reached yet.
    bool fechada() const { return !portao_aberto && !def["portao"]["casas"].vazio(); }
};
using SalaRef = std::shared_ptr<SalaDeMasmorra>;

class SalasDeMonstros {
  public:
    SalasDeMonstros(Servidor& s, MonstrosServidor& m) : s_(s), m_(m) {}

    // Built when needed, and anew with each opening, but not while somebody in it fights; without `criar` null when
    // none stands. A rebuilt room is another object.
    SalaRef sala(const std::string& mapa, bool criar = true);
    bool andavel(const SalaDeMasmorra& s, double px, double py) const;
    void tick(double agora);
    void entrou(const Conexao::Ref& cx, const std::string& mapa);  // he is told of the gate
    void morreu(const MobRef& m, double agora);
    void renascer(const MobRef& m);

  private:
    SalaRef montar(const std::string& mapa, const std::string& id, const Valor& def, int64_t ciclo,
                   const Valor& missao);
    bool lutam(const std::string& mapa) const;
    int vivos(const SalaDeMasmorra& s) const;
    Valor portao(const SalaDeMasmorra& s) const;

    Servidor& s_;
    MonstrosServidor& m_;
    std::map<std::string, SalaRef> salas_;
};
