// LugaresDaMissao notices where the hero comes: into another region, or to a place that a quest sends him to.
#pragma once

#include <map>
#include <string>

#include "motor/palco/no.h"

class Jogo;

class LugaresDaMissao : public No {
  public:
    explicit LugaresDaMissao(Jogo& jogo) : jogo_(jogo) {}

    void ao_entrar() override;

  private:
    void olhar();

    Jogo& jogo_;
    std::string regiao_;
    std::map<std::string, int> chegando_;  // for how many looks he has been at that goal
};
