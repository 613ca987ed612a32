// What kind of screen the player holds: a computer with keyboard and mouse, or a phone under the fingers. It
// is settled when the game starts.
//
// ORV_TOQUE=1 turns a computer into a phone, for trying out; ORV_DPR says how dense its screen is.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "motor/palco/geometria.h"

bool em_telefone();  // really one
bool em_toque();
// A sentence as this player can follow it. What keys and fingers do differently stands in braces:
// "{Aperte F|Toque no botão} para entrar." A key behind an action, "Pescar (F)", is left out for fingers.
// Whoever holds a gamepad reads its buttons, and clicks where it has none. Whatever `Jogo::dizer` and `negar` are
// given passes through here.
std::string sem_teclas(std::string texto);
// The button that does what a key does, or "". Null: he plays with the keys.
using NomeDaTecla = std::function<std::string(std::string_view tecla)>;
void chamar_teclas(NomeDaTecla nome);
// Screen pixels per point of a phone's screen.
double dpr();
// The size of the screen in such points.
Vec2 tela_css();
