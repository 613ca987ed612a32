// PetGuilda is a guild's companion: for half an hour it walks with the hero, strikes what he strikes, draws
// monsters to itself and strengthens him. The server owns its life and its end, this client where it goes.
#pragma once

#include <string>

#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"

class Ator;
class Jogo;
class MascoteDaGuilda;

class PetGuilda : public No {
  public:
    explicit PetGuilda(Jogo& jogo) : jogo_(jogo) { nome = "PetGuilda"; }

    void usar(std::string item);
    const Ator* ator() const;

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    Tarefa<void> invocar(std::string item);
    void nascer();
    void ferido(const Valor& m);
    void morreu();
    void foi_embora();

    Jogo& jogo_;
    Ref<MascoteDaGuilda> mascote_;
};
