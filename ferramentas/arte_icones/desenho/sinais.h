// Signs: one bright thing that says what a skill or an effect is about. They are drawn in 24-pixel units on a
// canvas of any size, so the same sign serves as a skill icon and as a 16-pixel status icon.
#pragma once

#include <string_view>
#include <vector>

#include "ferramentas/arte_icones/desenho/tela.h"

namespace icones {

std::vector<std::string_view> nomes_dos_sinais();
// On a canvas of the caller's, without outline.
void tracar_sinal(Tela& t, std::string_view nome, Tinta cor = NENHUMA, Tinta segunda = NENHUMA);
// The sign alone, with a dark outline all round. NENHUMA takes the sign's own colour.
Tela sinal(std::string_view nome, Tinta cor = NENHUMA, Tinta segunda = NENHUMA, int lado = 24);

// The dark field of a skill icon. School gives the colour; kind says what the skill is:
// golpe (an attack), area (on the ground), si (on oneself or friends), passiva (always on).
Tela campo(std::string_view escola, std::string_view tipo);
bool ha_escola(std::string_view escola);

}  // namespace icones
