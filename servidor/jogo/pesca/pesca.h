// Pesca is the line in the water, judged by the server. Which fish bites is settled with the cast; it hangs
// on the line until the player has landed or lost it.
#pragma once

#include <string>

#include "comum/regras/coleta/regras_coleta.h"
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
        RegrasColeta::Peixe peixe;
        double t = 0;  // of the cast
    };
    std::string pode(const Conexao::Ref& cx, const Valor& spot) const;
    Valor pagar(const Conexao::Ref& cx, const Valor& ch);

    Servidor& s_;
};
