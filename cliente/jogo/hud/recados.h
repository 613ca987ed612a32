// Recados are lines that stand over the world until they have been read, the newest below. What is said again takes
// the place of the first time, and one refusal that of another.
#pragma once

#include <string>

#include "cliente/ui/kit.h"

class Recados : public Coluna {
  public:
    Recados();

    // Its words are written into what comes back, which goes by itself.
    Painel& novo(const Fundo& fundo, const std::string& texto, bool nega, double segundos);
    void tirar(double mais_velhos_s = 0);
    void desdizer(const std::string& texto);
};
