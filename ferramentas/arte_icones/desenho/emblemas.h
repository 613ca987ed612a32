// Menu icons, class emblems, the signs of the two peoples, their banners, and the stage of the entry screen.
#pragma once

#include <string_view>
#include <vector>

#include "ferramentas/arte_icones/desenho/tela.h"

namespace icones {

// personagem inventario skills profissoes quests bestiario mapa social veiculos shop config
Tela icone_de_menu(std::string_view qual);

// Zavivu: a round silver disc with sail, star and waves. Rerez: an angular golden shield, hammer before a
// flame.
enum class Povo { ZAVIVU, REREZ };
Tela emblema(Povo povo, int lado = 48);
Tela bandeira(Povo povo);  // 44 x 84, with the emblem

// Brass ring, coloured field, one sign of 24 x 24; the whole is 34 x 34.
Tela medalhao(Tinta campo, const Tela& sinal);
Tela emblema_de_classe(std::string_view classe);  // "MAGO", "DRUIDA" …
const std::vector<std::string_view>& classes_com_emblema();

// The banner on which the side choice writes: 256 x 440, emblem above, calm dark cloth from row 150 to row
// 396.
Tela estandarte(Povo povo);
Tela medalhao_dos_povos();  // both emblems in one ring, 136 x 136

// A sunrise between the harbour of the scholars and the forges of the smiths. It alone has its own sun.
Tela palco(int largura = 640, int altura = 360);
// Travellers round a fire by night; its lower middle is dark, for what is written over it.
Tela acampamento(int largura = 640, int altura = 360);
// The game's name: letters cast in gold.
Tela letreiro(const Mascara& letras);

}  // namespace icones
