// Benches at which a piece of the hero's own is worked on: all that he has at the left, the chosen one large at
// the right.
//
//   auto b = com_peca(janelas, corpo, e.peca, veste, "Nenhum equipamento.");
//   if (b.peca.ref.empty()) return;                        // he has none, and has been told
//   rot(b.dizeres, …);                                     // beside the piece
//   ficha(b.tudo, …);                                      // below it
#pragma once

#include <functional>
#include <string>

#include "cliente/jogo/itens/pecas.h"
#include "cliente/ui/oficina.h"

class JanelasHud;

struct ComPeca {
    PecaDoHeroi peca;
    Coluna &lista, &tudo, &dizeres, &sob_a_peca;  // `dizeres` beside it
    kit::Vitrine* vitrine = nullptr;
};
// `escolhida` keeps which one the player chose.
ComPeca com_peca(JanelasHud& janelas, Coluna& corpo, PecaDoHeroi& escolhida,
                 const std::function<bool(const Valor& it)>& serve, const char* nenhuma, double lado = 116);

// What the bench opens with until he chooses: the first that this is true of.
void comecar_com(PecaDoHeroi& escolhida, const std::function<bool(const Valor& it)>& convem);

bool veste(const Valor& it);  // gear, but no tools
// Why nobody works on it, or "": what shops have locked can only be worn or thrown away.
std::string intocavel(const Valor& it);
// "Raro • Nv 20 • mochila"
std::string sobre_a_peca(const PecaDoHeroi& p);
