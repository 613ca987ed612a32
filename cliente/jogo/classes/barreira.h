// Barreira is the hero's shield: one pool that hits use up before his life. What is given for a time leaves
// it when the time is over; gifts add up, and a new one never shortens an old one.
//
//   jogo.barreira->dar(0.1 * max_hp, 5000, {.nome = "Barreira Mental"});
//   jogo.barreira->dar(sobra);                                              // until it is used up
#pragma once

#include <functional>

#include "cliente/jogo/combate/na_luta.h"

struct ComoBarreira {
    std::string nome = "Barreira";   // on the buff bar, with the points
    Valor quebra{};                  // the skill record whose pictures show it break
    std::function<void()> ao_fim{};  // once, when its time is over or it is used up
    bool troca = false;              // ends the one that runs first, without its end action
};

class Jogo;

class Barreira : public No, public NaLuta {
  public:
    explicit Barreira(Jogo& jogo) : jogo_(jogo) { nome = "Barreira"; }

    void dar(double pontos, double ms = 0, const ComoBarreira& como = {});
    double resta() const;  // ms; 0 when no timed one runs
    double pontos() const { return resta() > 0 ? pontos_ : 0; }

    void ao_absorver(double quanto) override;
    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    void acabar(bool trocada);
    void escrever() const;

    Jogo& jogo_;
    ComoBarreira como_;
    double pontos_ = 0, ate_ = 0;  // of what was given for a time; 0: there is none
};
