// Urso is the druid's bear, made of leaves and light. Monsters turn on it instead of him; it is drawn from
// pictures of its own.
#pragma once

#include <functional>

#include "cliente/jogo/classes/companheiro.h"
#include "cliente/jogo/classes/uso.h"

class Sprite;

class Urso : public Companheiro {
  public:
    using Golpe = std::function<void(const Alvo&)>;
    Urso(Jogo& jogo, Uso u, Vec2 onde, double dura_ms, Golpe golpe);

    void golpear(const Alvo& m) override;
    void sumir(double ms = 800) override;
    void ao_entrar() override;
    void ao_sair() override;
    void ao_quadro(double dt) override;
    Quadro quadro() const override;
    bool para_a_esquerda() const { return esquerda_; }

  protected:
    void animar(std::string_view qual, Vec2 rumo) override;

  private:
    void desenhar(double agora);

    Uso u_;
    Golpe golpe_;
    Ref<Sprite> corpo_;
    std::string quadro_, faz_ = "SURGE";
    double surgiu_em_, desde_ = 0, foi_em_ = 0;
    bool esquerda_ = false;
};
