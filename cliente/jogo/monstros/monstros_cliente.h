// Still to be built; until then it changes nothing and forbids nothing.
//
// MonstrosCliente mirrors the monsters around the hero. Here is what a fight calls; the mirror itself, the
// messages and the drawing belong to its room.
#pragma once

#include <vector>

#include "cliente/jogo/combate/golpe.h"

// A decoy of the hero's: how long one report keeps it, and how far (px) and how long it draws monsters.
enum class Isca { CLONE, URSO, ISCA, PET, ULT };
struct Chama {
    double ms = 1500, raio = 0, provoca_ms = 0;
};

class Jogo;

class MonstrosCliente : public No {
  public:
    explicit MonstrosCliente(Jogo& jogo) : jogo_(jogo) {}

    std::vector<Alvo> mobs;  // walk over a copy when you strike: the dead leave it
    Alvo selecionado;

    // Lowers its life and reports that. A hit is cut at what the server would accept of it now.
    void tirar_vida(const Alvo& /*m*/, double /*quanto*/) {}
    void matar(const Alvo& /*m*/) {}  // a server's monster waits for the confirmation

    // Moves it there, stops before water and tells the server. Bosses stay.
    void empurrao(const Alvo& /*m*/, Vec2 /*para*/, double /*ms*/ = 300) {}

    // Every frame while it stands: the reports are thinned out here.
    void isca(Isca /*tipo*/, Vec2 /*onde*/, Chama /*c*/ = {}) {}
    void isca_fim(Isca /*tipo*/) {}

  private:
    Jogo& jogo_;
};
