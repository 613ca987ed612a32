// The hero's gear as counters name it, to choose one from: what he wears first, then what lies in his bag.
//
//   const auto peca = escolher_peca(coluna, pecas_do_heroi(serve), e.ref, [&] { janelas.render("shop"); });
//   if (peca.ref.empty()) return nota(coluna, "Nenhum equipamento.");
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "motor/valores/valor.h"

class No;

struct PecaDoHeroi {
    std::string ref;   // "eq:arma", "inv:3"
    std::string onde;  // "Arma principal", "mochila"
    Valor it;          // {id, qty, meta}
    bool vestida() const { return ref.starts_with("eq:"); }
};
std::vector<PecaDoHeroi> pecas_do_heroi(const std::function<bool(const Valor& it)>& serve);

// Two grids, the worn ones first. Keeps in `ref` what the player chose, and gives that piece, else the first.
PecaDoHeroi escolher_peca(No& em, const std::vector<PecaDoHeroi>& pecas, std::string& ref,
                          std::function<void()> ao_escolher);
