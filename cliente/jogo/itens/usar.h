// What can be done with a thing of the bag, by its kind.
//
//   cartao_item(janelas, id, meta, canto, acoes_do_lugar(janelas, lugar));
#pragma once

#include <string>
#include <vector>

#include "cliente/jogo/itens/cartao_item.h"

class Jogo;

// The buttons of what lies in that place of the bag, the main one first.
std::vector<AcaoDeItem> acoes_do_lugar(JanelasHud& janelas, int lugar);
void usar_item(JanelasHud& janelas, const std::string& id);
void abrir_bolsas(JanelasHud& janelas, const std::string& id, double quantas);  // shows what was in them

// The bubbles of the bar: what Q and E drink, R and G eat. Without a thing the bubble is emptied.
void por_na_bolinha(Jogo& jogo, const char* tipo, const std::string& id);  // "hp", "mana"
void por_na_bolinha(Jogo& jogo, size_t comida, const std::string& id);
