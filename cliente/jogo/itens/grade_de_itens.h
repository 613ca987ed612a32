// The hero's things to choose from: for trade, letters, auction, bribe, forge and chests. As many stand in a row as
// fit.
#pragma once

#include <functional>
#include <string>

#include "motor/valores/valor.h"

class JanelasHud;
class No;

constexpr double SLOT_NO_DEDO = 52;  // so large is a thing that a finger presses

struct EscolhaDeItens {
    std::string lista = "inventory";
    std::function<bool(const Valor& it)> serve = {};  // others are faint
    std::function<double(int lugar)> quantos = {};    // chosen of it: framed in gold
    std::function<void(int lugar)> apertou = {};      // right press or hold opens the card
    double tam = 40;  // under the mouse
};
void grade_de_itens(No& em, JanelasHud& janelas, EscolhaDeItens e);
