// Pesca is the line in the water, judged by the server. Which fish bites is settled with the cast; it hangs
// on the line until the player has landed or lost it. Who casts anew before that fish could have been landed
// draws no new luck: a rare one takes as many bites as it takes.
#pragma once

#include <string>
#include <vector>

#include "comum/regras/pesca/regras_pesca.h"
#include "servidor/rede/rotas.h"

class Servidor;

class Pesca {
  public:
    explicit Pesca(Servidor& s) : s_(s) {}

    Valor lancar(const Conexao::Ref& cx, const Valor& m);
    Valor fisgar(const Conexao::Ref& cx, const Valor& m);  // he has landed it
    Valor perder(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Pesca> TIPOS[] = {
        {"pesca:lancar", &Pesca::lancar}, {"pesca:fisgar", &Pesca::fisgar}, {"pesca:perder", &Pesca::perder}};

    static bool embarcado(const Conexao::Ref& cx);  // on his own ship, or on somebody's

  private:
    struct Linha {
        static constexpr bool DO_PERSONAGEM = true;
        std::string spot;  // "": nothing hangs on it
        RegrasPesca::Peixe peixe;
        double t = 0, morde = 0;  // of the cast; ms until it bites
    };
    struct Ritmo {
        static constexpr bool DO_PERSONAGEM = true;
        double ult = 0;  // when the last fish was landed, by the pace of the best hands
    };
    // What his next fish is drawn with, and since when.
    struct Sorte {
        static constexpr bool DO_PERSONAGEM = true;
        std::vector<double> numeros;
        double t = 0;
    };
    // Has his own boat room for another fish? On a friend's he cannot reach into it.
    bool cabe_a_bordo(const Conexao::Ref& cx, const Valor& ch) const;
    RegrasPesca::Peixe sortear(const Conexao::Ref& cx, const Valor& spot);
    std::string pode(const Conexao::Ref& cx, const Valor& spot) const;
    Valor pagar(const Conexao::Ref& cx, const Valor& ch);

    Servidor& s_;
};
