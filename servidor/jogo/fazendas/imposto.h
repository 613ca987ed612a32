// Imposto is what land costs: a price for each term, due when the term is over. Who has not paid when the grace
// after it is over, too, loses his farm and gets its scroll back. For a guild's farm its officers pay as well.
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
    static bool vencido(const Valor& fazenda);  // due now

    void cobrar();  // takes the farms of who did not pay

    Valor pagar(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Imposto> TIPOS[] = {{"fazenda:taxa", &Imposto::pagar}};

  private:
    bool pode_pagar(int64_t quem, const Valor& fazenda);
    void perder(const Valor& fazenda);

    Servidor& s_;
};
