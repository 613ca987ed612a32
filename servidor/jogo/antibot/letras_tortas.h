// letras_tortas writes letters and digits as lines to paint: turned, pulled and never twice the same, so that people
// read them and programs stumble.
#pragma once

#include <string_view>

#include "motor/valores/valor.h"

class Acaso;

namespace letras_tortas {

// A word of such lines, [[x, y, x, y, …], …], in no order, with others between them. It fills LARGURA × ALTURA.
inline constexpr double LARGURA = 320, ALTURA = 80;
Valor palavra(std::string_view letras, Acaso& acaso);
// One of them, as high as `tamanho`, its middle at 0.
Valor sinal(char letra, double tamanho, Acaso& acaso);

}  // namespace letras_tortas
