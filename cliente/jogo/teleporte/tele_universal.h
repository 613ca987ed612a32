// TeleUniversal is the scroll that every hero has: he stands still while it charges, and it takes him to the
// totem that he saved, else to the nearest. It also looks after who stands on open water without a boat: he
// drowns.
#pragma once

#include <string>

#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"

class Jogo;

class TeleUniversal : public No {
  public:
    explicit TeleUniversal(Jogo& jogo) : jogo_(jogo) {}

    void usar();      // the second press gives up
    void cancelar();  // says nothing

    void ao_quadro(double dt) override;

  private:
    std::string impedido() const;
    Tarefa<void> carregar();
    Tarefa<void> ir();
    bool na_agua() const;

    Jogo& jogo_;
    bool pedindo_ = false;
    double olhar_em_ = 0;  // seconds
    int na_agua_ = 0;      // looks in a row
};
