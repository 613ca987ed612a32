// Furtividade hides the hero: monsters lose him. `entrar` is the rogue's art, with its ambush bonus, and with
// monsters that may notice; `sumir` is a short escape without any of that.
#pragma once

#include <string>

#include "cliente/jogo/combate/na_luta.h"

class Jogo;

class Furtividade : public No, public NaLuta {
  public:
    explicit Furtividade(Jogo& jogo) : jogo_(jogo) { nome = "Furtividade"; }

    // The invisibility skill whose numbers hold; `por`: the id of the one that he has used, if that is another.
    void entrar(const Valor& habilidade, double ms, const Valor& por = {});
    void sumir(double ms, const Valor& por = {});  // without one a passive hides him, or his party
    void aparecer();                        // ends an escape; art and all
    void revelar(std::string_view motivo);  // the art ends: "atacou", "levou dano"

    bool escondido() const { return ate_ > JS::agora(); }
    double ate() const { return ate_; }
    bool arte() const { return arte_ && escondido(); }  // told to the server as `inv`
    const std::string& por() const { return por_; }
    // Whatever strikes now was thrown before he hid: poison, traps and companions go on by themselves.
    bool so_o_de_antes() const { return escondido() && !revelando_; }

    double mult_golpe(const Alvo& m, double raw, const Golpe& g) override;
    double mult_sem_desvio(const Alvo& m, double raw) override;
    void ao_apanhar() override;
    void ao_quadro(double dt) override;

  private:
    double tocaia();
    void esquecer() const;
    void notar(double agora);
    void desbotar(double agora) const;
    void fim_da_arte();

    Jogo& jogo_;
    Valor habilidade_;  // of the art that runs
    std::string por_;
    double ate_ = 0, desde_ = 0, notam_em_ = 0;
    bool arte_ = false, revelando_ = false;
};
