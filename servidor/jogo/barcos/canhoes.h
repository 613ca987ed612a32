// Canhoes is the fire of ships' cannons. Whoever mans one says where the ball shall fall; here it is decided
// whether it flies, and what it does to a monster or to another ship's hull.
#pragma once

#include <optional>
#include <string>

#include "servidor/rede/rotas.h"

class Servidor;

class Canhoes {
  public:
    explicit Canhoes(Servidor& s) : s_(s) {}

    Valor disparo(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Canhoes> TIPOS[] = {{"navio:disparo", &Canhoes::disparo}};

  private:
    struct Tiro {
        Conexao::Ref quem, dono, alvo;  // `alvo`: whose ship is hit; null
        Valor monstro;
        double x = 0, y = 0;  // where it falls
        double dano = 0;
    };
    std::string no_posto(const Tiro& t, const Valor& m);
    Valor recarregando(const Tiro& t) const;
    std::string apontar(Tiro& t, const Valor& m) const;
    std::string no_navio(Tiro& t, const Valor& m, bool com_ponto) const;
    double sortear(const Tiro& t) const;
    void mostrar(const Tiro& t) const;
    void atingir(const Tiro& t);
    void todos_agem(const Tiro& t) const;

    Servidor& s_;
};
