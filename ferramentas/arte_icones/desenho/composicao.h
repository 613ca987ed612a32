// Pictures described by a line of text, so that a new icon is a new line and not a new function.
//
//     espada aco                         a thing
//     elmo placa principal=rose          … in other colours
//     sinal gota grass                   a sign
//     fx 2 corte aco 7 11 giro=3.1       the third frame of an effect, its point in the middle
//     fx 3 em=12,19 cristais gelo 9 12   … or elsewhere
//     adaga aco espelhado | adaga ouro   layers, the last one on top
//     saco | comida cenoura miniatura=12,15   half as large, its middle there
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "ferramentas/arte_icones/desenho/tela.h"

namespace icones {

// Throws std::runtime_error with the reason when the line can't be drawn.
Tela compor(std::string_view linha);
// "fogo area | fx 3 em=12,15 explosao fogo 10 12": school and kind of the field, then the layers over it.
Tela icone_de_habilidade(std::string_view linha);

std::vector<std::string> palavras(std::string_view texto, char separador = ' ');

}  // namespace icones
