// How a room reads its settings: a struct names each key of the table once, beside the member that holds what
// counts while the table says nothing.
//
//   struct Regras {
//       double distancia_px = 320, itens_max = 12;
//       bool ativa = true;
//       void campos(auto&& f) {
//           f("ativa", ativa), f("distanciaPx", distancia_px);
//           f.ou("itensMax", itens_max);  // a 0 says nothing either, as with JS::ou
//       }
//   };
//   const Regras& regras() { return ajustes<Regras>("servidor", "social", "troca"); }
//
// An administrator may publish tables while people play: ask at the moment of use, and keep no reference.
#pragma once

#include "comum/dados.h"
#include "comum/derivado.h"
#include "motor/valores/espelho.h"

// Each struct has one place in the tables.
template <class T, class... Chaves>
const T& ajustes(const char* tabela, Chaves... chaves) {
    static thread_local Derivado<T> lidos([=] {
        Valor onde = dados().obter(tabela);
        ((onde = Valor(onde[chaves])), ...);
        T r;
        de_valor(r, onde);
        return r;
    });
    return lidos();
}
