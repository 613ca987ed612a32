// Atendimento is a hero at a counter: who asks, what he asks for, and the record that the work may change. Take,
// pay and draw in any order: a refusal undoes all of it.
//
//   Valor BalcaoServidor::bencao(const Atendimento& a) {
//       if (const std::string nao = a.pagar(300); !nao.empty()) return recusa(nao);
//       …
//       return dic({{"pago", 300}});                              // fields of the answer
//   }
#pragma once

#include <string>
#include <string_view>

#include "servidor/rede/conexao.h"
#include "servidor/rede/resultado.h"

class Acaso;

struct Atendimento {
    const Conexao::Ref& cx;
    const Valor& ch;  // the copy that is changed
    const Valor& m;   // the request
    Valor loja;       // the shop's record; null for what needs none
    Acaso& acaso;

    // All of these give why not, or "".
    std::string faz(std::string_view servico) const;  // that flag of the shop
    std::string pagar(double quanto) const;
    std::string falta(const Valor& need) const;   // {item: how many}, as recipes name it
    std::string gastar(const Valor& need) const;  // takes them
    // Into the bag. Gear gets its rarity and lines first: they stand in `meta` afterwards.
    std::string dar(std::string_view id, double qtd = 1, const Valor& meta = {}) const;

    // A piece that he wears ("eq:arma") or has in the bag ("inv:3"). Old ones get their lines first. Change
    // `meta` in place.
    struct Peca {
        std::string nao, id;
        Valor meta;
    };
    Peca peca(const Valor& ref) const;
};

// One request beside the member that serves it. `exige` is the flag without which a shop does not do that.
inline constexpr const char *QUALQUER_LOJA = "", *SEM_LOJA = nullptr;
template <class M>
struct Servico {
    std::string_view tipo;
    Valor (M::*servir)(const Atendimento&);
    const char* exige = QUALQUER_LOJA;
};
