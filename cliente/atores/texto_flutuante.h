// TextoFlutuante is the short text that rises over a fight and fades: damage, healing, what was found.
//
//   TextoFlutuante::mostrar(*mundo.nomes, cabeca, "+12", "#7dff9a");
//   TextoFlutuante::critico(*mundo.nomes, cabeca, "184!");
#pragma once

#include <string_view>

#include "motor/palco/geometria.h"

class Visual;

class TextoFlutuante {
  public:
    static Visual& mostrar(Visual& pai, Vec2 pos, std::string_view texto, Cor cor);
    static Visual& critico(Visual& pai, Vec2 pos,
                           std::string_view numero);  // a burst of light and the number
};
