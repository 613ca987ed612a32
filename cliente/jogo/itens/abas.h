// The counters of people: what a shop sells and does, as tabs of one window. A room adds a line {id, builder}
// to the list in abas.cpp.
#pragma once

#include <functional>
#include <string>

#include "motor/valores/valor.h"

class Coluna;
class JanelasHud;

// The open one: janelas.estado<Balcao>().
struct Balcao {
    std::string loja, regiao, nome, aba = "comprar";
    Valor ficha;
};
using AbaNpc = void(JanelasHud&, Coluna&, const Balcao&);

void abrir_loja(JanelasHud& janelas, std::string loja, std::string regiao = {}, std::string aba = {},
                std::string nome = {});
// Adds `loja` to what is asked; the bag goes first.
void pedir_no_balcao(JanelasHud& janelas, std::string tipo, Valor dados,
                     std::function<void(const Valor&)> certo = {});
