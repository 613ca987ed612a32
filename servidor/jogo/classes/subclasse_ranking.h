// SubclasseRanking lets a hero choose what he becomes, and lists who is first (ranking.cpp).
//
// The choice is for good. His weapons go with it: each becomes its twin of the new class, with all that was
// made of it, or returns to the bag.
#pragma once

#include <string>
#include <vector>

#include "servidor/rede/rotas.h"

class Servidor;

class SubclasseRanking {
  public:
    explicit SubclasseRanking(Servidor& s) : s_(s) {}

    Valor escolher(const Conexao::Ref& cx, const Valor& m);
    Tarefa<Valor> ver(Conexao::Ref cx, Valor m);
    static constexpr Pedido<SubclasseRanking> TIPOS[] = {{"classe:escolher", &SubclasseRanking::escolher},
                                                         {"ranking:ver", &SubclasseRanking::ver}};

    void trocaram_jogadores() { montado_em_ = 0; }

    struct Lugar {
        int64_t id = 0;
        std::string nome, classe;
        double nivel = 1, v = 0;  // v: what the list counts
    };
    using Lista = std::vector<Lugar>;  // the best first

  private:
    Tarefa<void> montar();

    Servidor& s_;
    std::vector<Lista> listas_;  // in the order of their table
    double montado_em_ = 0;      // 0: not yet
    bool montando_ = false;
};
