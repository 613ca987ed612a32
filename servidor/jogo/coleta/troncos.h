// TroncosDeRaio are trees that lightning struck. When the tree would have grown back a glowing trunk stands
// there, for whoever comes first.
//
// A quest may ask for one: then the first tree that its hero works at is struck at once, and he alone sees
// the trunk.
#pragma once

#include <string>
#include <unordered_map>

#include "servidor/jogo/coleta/nos.h"

class TroncosDeRaio {
  public:
    explicit TroncosDeRaio(Servidor& s) : s_(s) {}

    // A tree has just been emptied and is back at `ate`: perhaps it is struck.
    void sortear(const NosDeColeta::Peca& arvore, double ate);
    // He works at that tree; true when a quest of his wants it struck.
    bool para_missao(const Conexao::Ref& cx, const Valor& ch, const NosDeColeta::Peca& arvore);

    Valor ver(const Conexao::Ref& cx, const Valor& ch) const;  // {oid: since when}
    Valor pegar(const Conexao::Ref& cx, const Valor& ch, const Valor& m);

  private:
    struct Tronco {
        double desde = 0, x = 0, y = 0;
    };
    struct DaMissao {
        static constexpr bool DO_PERSONAGEM = true;
        std::string oid;  // "": there was none yet
        Tronco tronco;
        bool pego = false;
    };
    const DaMissao* da_missao(const Conexao::Ref& cx, const Valor& ch) const;  // null: none to be seen

    Servidor& s_;
    std::unordered_map<std::string, Tronco> todos_;
};
