// The bench of all that is made by recipe alone: kitchen, cauldron, loom, scribe, carpenter, shipyard. They
// differ only in how they talk.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "cliente/ui/kit.h"

class JanelasHud;

struct Oficina {
    std::string receitas = "RECEITAS", botao = "⚒ CRIAR";
    std::function<std::vector<kit::Aba>(const Valor& receita)> tipos;      // under which it is found
    std::function<std::string(double qtd, const std::string& nome)> dito;  // once it is made
    std::function<void(Coluna& em, const Valor& def)> sobre = {};          // what it does
};
void bancada_de_receitas(JanelasHud& janelas, Coluna& corpo, const std::vector<Valor>& receitas,
                         const Oficina& oficina);

Oficina oficina_de_comida(bool pocoes);  // cozinha.cpp
