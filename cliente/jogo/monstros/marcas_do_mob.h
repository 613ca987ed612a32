// MarcasDoMob is what stands above a monster: its name, its life, and what works on it; and the ring under
// the one that the player has chosen.
#pragma once

#include <optional>
#include <utility>

#include "cliente/jogo/monstros/mob.h"

class Letreiro;

class MarcasDoMob : public Visual {
  public:
    explicit MarcasDoMob(const Mob& m);

    // `calado`: in a fight so near, his name would cover the hero.
    void mostrar(const Mob& m, bool perto, bool escolhido, bool calado);
    void ao_quadro(double dt) override;
    void desenhar(Pintor& p) override;

  private:
    void escrever(const Mob& m);
    double parte() const;  // of its life that is left
    void icones(Pintor& p, const Mob& m) const;

    Letreiro* nome_ = nullptr;
    std::pair<double, double> niveis_ = {};  // of the hero and it, when the name was written
    const Mob* m_ = nullptr;                 // while it is shown
    Vec2 barra_;
    Cor cheia_, fundo_;
    bool com_barra_ = false;
    double mostrada_ = 1;  // the share that the bar shows: it runs after the true one
};

class AnelDeAlvo : public Visual {
  public:
    void por(const Mob& m);
    void por(Vec2 pe, double altura, std::optional<Cor> cor = {});  // under any other figure
    void desenhar(Pintor& p) override;

  private:
    Vec2 raio_;
    std::optional<Cor> cor_;
};
