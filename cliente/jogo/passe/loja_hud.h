// The window "shopping": what diamonds buy. Each of its tabs is a function; all of them show one balance.
#pragma once

#include <string>

#include "cliente/jogo/janelas/copia.h"
#include "cliente/ui/kit.h"

class JanelasHud;

struct NaLoja {
    std::string aba = "pets";
    std::string produto, grupo, pacote;  // chosen
    Copia saldo;
};

// Diamond and amount.
void diamantes(No& em, double n, double tam, const char* se_nada = nullptr);
// Upright: a picture, a name, what is said of it, its price.
Coluna& cartaz(No& em, bool escolhido = false, std::function<void()> ao_escolher = {});
Rotulo& escrito(Coluna& em, std::string txt, double tam, Cor cor, int peso);
