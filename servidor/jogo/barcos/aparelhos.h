// Aparelhos is what a ship's owner does to it with things from his bag: cannons and a radar are fitted and taken
// out again, a kit mends the hull. The ship is the server's own word (`Personagem::DO_SERVIDOR`), and a piece
// counts once it has left the bag.
#pragma once

#include "servidor/rede/rotas.h"

class Servidor;

class Aparelhos {
  public:
    explicit Aparelhos(Servidor& s) : s_(s) {}

    Valor instalar(const Conexao::Ref& cx, const Valor& m);  // {canhao: its place} or {radar: true}
    Valor reparar(const Conexao::Ref& cx, const Valor& m);   // {item}
    static constexpr Pedido<Aparelhos> TIPOS[] = {{"navio:instalar", &Aparelhos::instalar},
                                                  {"navio:reparar", &Aparelhos::reparar}};

  private:
    Servidor& s_;
};
