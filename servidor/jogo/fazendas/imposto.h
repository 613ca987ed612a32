// Imposto is what land costs: a price for each term, due when the term is over. Who has not paid when the grace
// after it is over, too, loses his farm and gets its scroll back.
//
// On a quest's training ground who has done the course does not pay: the land goes back instead (TerraDeTreino).
#pragma once

#include "servidor/rede/rotas.h"

class Servidor;

class Imposto {
  public:
    explicit Imposto(Servidor& s) : s_(s) {}

    static double ciclo_ms();
    static double prazo_ms();  // of grace
    static double preco(std::string_view tipo);

    void cobrar();  // takes the farms of who did not pay

    Valor pagar(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Imposto> TIPOS[] = {{"fazenda:taxa", &Imposto::pagar}};

  private:
    void perder(const Valor& fazenda);

    Servidor& s_;
};
