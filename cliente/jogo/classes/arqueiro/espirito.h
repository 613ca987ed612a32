// Espirito is the beast that a tamer calls: wolf, spider or boar. It fades in, hunts at his side, and goes
// when its time is over. Some of his skills send it off with a blow of its own kind.
#pragma once

#include "cliente/jogo/classes/companheiro.h"
#include "cliente/jogo/classes/uso.h"

class Espirito : public Companheiro {
  public:
    Espirito(Jogo& jogo, Uso evocacao, std::string tipo, Vec2 onde, double dura_ms);

    const std::string tipo;  // "lobo", "aranha", "javali"

    // Its next blow is a special one: {danoMult, raizMs, atordMs, raioM, lentoMs}. `estrelas` show whom it stuns.
    void avancar(const Alvo& m, const Valor& golpe, const Valor& estrelas = {});
    void enfurecer(double ms, double dano, double cadencia, double vive_mais_ms);
    void correr(double ms);
    void fortalecer(double ms);

    void golpear(const Alvo& m) override;
    void sumir(double ms = 300) override;
    void ao_quadro(double dt) override;

  private:
    void especial(const Alvo& m, double raw);

    Uso u_;
    const Valor do_tipo_;
    const double cada_ms_, surgiu_em_;
    Valor proximo_golpe_, estrelas_;
    double corre_ate_ = 0, forte_ate_ = 0, furia_ate_ = 0, furia_ = 1, furia_cadencia_ = 1;
};
