// Ships as sketches show them: at sea, and from above in a window.
#pragma once

#include <string>

#include "cliente/jogo/barcos/na_agua.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/ui/kit.h"
#include "motor/palco/sprite.h"

Valor tipo_de_navio(std::string_view tipo);  // its record in `barcos3`

// "parado", "navegando", "atirando" or "afundando"; `dir` as its sheets name it: "N", "NE", "L" …
SpriteAnimado& por_navio(Hud& hud, const std::string& tipo, Vec2 onde, const char* dir,
                         const char* estado = "navegando");

// A name over a ship; over one's own, what is left of its hull.
void por_nome_do_navio(Hud& hud, std::string nome, Vec2 onde, Cor cor, double casco = 0);

Textura quadro_do_navio(const std::string& tipo, const char* dir);

// The bar of whatever carries the hero, as the game's own bar shows it: `lista` names actions of the table
// `veiculoBarra`.
void por_barra_do_veiculo(Hud& hud, std::vector<std::string> lista, std::string carga = {});
