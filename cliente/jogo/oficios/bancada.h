// What the tabs of workshops are built of. What is chosen shows its own buttons in the window's foot.
//
//   auto b = bancada(corpo);
//   abas(b.tipos, …);                                     // kinds
//   ficha(b.receitas, r == escolhida, …);                 // recipes
//   const std::string falta = materiais(b.detalhe, janelas, precisa(r));
//   fazer_no_pe(janelas, "⚒ CRIAR", falta, [=] { … });
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "cliente/ui/kit.h"

class JanelasHud;

struct Bancada {
    Coluna &tipos, &receitas, &detalhe;  // side by side, or below each other where it is narrow
};
Bancada bancada(Coluna& corpo);

struct Precisa {
    std::string id;
    double quer = 1, tem = 0;
};
// "Falta Barra de Ferro", or "" when all is there.
std::string materiais(Coluna& em, JanelasHud& janelas, const std::vector<Precisa>& l);
// The one thing to do, in the window's foot; `falta` says why not.
void fazer_no_pe(JanelasHud& janelas, std::string texto, const std::string& falta,
                 std::function<void()> acao);
