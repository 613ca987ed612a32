// The game's windows over the real world and without a server, filled with its own things, people and texts.
//
//   build/galeria --cena=mochila                    opens one; keys and menu open the rest, but for the book
//   build/robo roteiro.txt --cena=mochila           takes pictures of it
//
// Whoever plans a new window may draw it here first, made of the real kit: a builder fills an empty body, exactly
// as in the game, and what it shows comes from `ariana()`. When the window stands, its sketch goes.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/kit.h"

struct Esboco {
    const char *nome, *titulo;
    void (*montar)(Hud& hud);
    Vec2 tile{430, 1541};  // where the hero stands; at first the square of a fishing town
};
std::span<const Esboco> esbocos();
void mostrar_esboco(No& raiz, const Esboco& e);

// Somebody who has played for some weeks: level 24, with all that she wears, carries and has begun.
Valor ariana();
void oficios_de_ariana();  // her trades, and a bag full of what they need

// --- their builders ---

void gente_de_ariana(Hud& hud);  // her friends and her party
void esboco_jogando(Hud& hud);
