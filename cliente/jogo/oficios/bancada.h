// What the tabs of workshops are built of: at the left what can be made, at the right one of it with what
// goes in, and the one button in the window's foot. `cliente/ui/oficina.h` has the pieces to show it with.
//
//   auto b = bancada(corpo);
//   filtros(b.tipos, …);                                   // kinds
//   slot_item(b.receitas, …);                              // recipes
//   const std::string falta = materiais(b.detalhe, janelas, precisa(r));
//   fazer_no_pe(janelas, "⚒ CRIAR", falta, [=] { … });
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "cliente/ui/kit.h"

class JanelasHud;

struct Bancada {
    Coluna &tipos, &receitas,
        &detalhe;  // the first two above each other, the third beside them where there is room
};
Bancada bancada(Coluna& corpo);

struct Precisa {
    std::string id;
    double quer = 1, tem = 0;
};
// "Falta Barra de Ferro", or "" when all is there.
std::string materiais(Coluna& em, JanelasHud& janelas, const std::vector<Precisa>& l);
// The one thing to do, at the right of the window's foot; `falta` says why not yet.
void fazer_no_pe(JanelasHud& janelas, std::string texto, const std::string& falta,
                 std::function<void()> acao);
