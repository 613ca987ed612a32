// MarcasDeMissao are the signs over people's heads: who has something for him, and who waits for him. Over his own
// stands his title.
#pragma once

#include "motor/palco/no.h"

class Jogo;

class MarcasDeMissao : public No {
  public:
    explicit MarcasDeMissao(Jogo& jogo) : jogo_(jogo) {}

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    void olhar();

    Jogo& jogo_;
};
