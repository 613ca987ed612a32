// The hero's gear as counters name it, to choose one from: what he wears first, then what lies in his bag.
//
//   const auto peca = escolher_peca(coluna, pecas_do_heroi(serve), e.peca, [&] { janelas.render("shop"); });
//   if (peca.ref.empty()) return nota(coluna, "Nenhum equipamento.");
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "motor/valores/valor.h"

class No;

// Whoever keeps a place of the bag in mind makes sure of what lies there: it may have been put in order since.
bool mesma_coisa(const Valor& a, const Valor& b);  // however many

struct PecaDoHeroi {
    std::string ref;   // "eq:arma", "inv:3"
    std::string onde;  // "Arma principal", "mochila"
    Valor it;          // {id, qty, meta}
    bool vestida() const { return ref.starts_with("eq:"); }
};
std::vector<PecaDoHeroi> pecas_do_heroi(const std::function<bool(const Valor& it)>& serve);

// Two grids, the worn ones first. Keeps in `escolhida` what the player chose, wherever he has put it since; else
// the first. Without `it` the place counts: work has changed what lies there.
PecaDoHeroi escolher_peca(No& em, const std::vector<PecaDoHeroi>& pecas, PecaDoHeroi& escolhida,
                          std::function<void()> ao_escolher);
