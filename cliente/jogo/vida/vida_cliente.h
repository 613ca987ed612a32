// Still to be built; until then it changes nothing and forbids nothing.
//
// VidaCliente is the hero's life: what hurts it, what heals it, what the server hears of it.
//
//   jogo.vida->curar(0.05 * max_hp);
//   void antes_de_morrer() override { if (caiu() && …) jogo.vida->salvar("bkImortal", 0.2 * max_hp); }
#pragma once

#include "cliente/jogo/combate/golpe.h"

class Jogo;

class VidaCliente : public No {
  public:
    explicit VidaCliente(Jogo& jogo) : jogo_(jogo) {}

    void ferir(const Ferida& /*f*/) {}
    // What his life gained; at most up to full. Nothing while he lies dead. His received-healing bonus comes
    // on top by itself. `quieto`: no number.
    double curar(double /*quanto*/, bool /*quieto*/ = false) { return {}; }
    // The price of a skill: no hit, no reduction. It leaves at least `piso`.
    void gastar_vida(double /*quanto*/, double /*piso*/ = 1) {}
    // Out of `antes_de_morrer`: he stands up again with that much. `licenca` is the kind of the passive or
    // talent that allows it; the server looks it up (licencas.h) and does the same.
    void salvar(std::string_view /*licenca*/, double /*vida*/) {}

    bool morto = false;
    Alvo atacante;  // of the hit that is being taken, when a monster did it
    double ultimo_dano = 0;
    // No hit, no blow within the last so many ms.
    bool em_paz(double /*ms*/ = 5000) const { return true; }
    Sinal<> mudou;  // life, mana or shield

  private:
    Jogo& jogo_;
};
