// Garagem is a character's boats and land vehicles: built or learnt once, and his for good. One boat is out at a
// time (`ship`); `barcosGuardados` keeps the others as he left them, with their damage, sails and cannons.
//
// The player's game writes `ship` too, so an answer that changes it brings the new one along.
#pragma once

#include <string>

#include "servidor/rede/rotas.h"

class Servidor;

class Garagem {
  public:
    explicit Garagem(Servidor& s) : s_(s) {}

    // Inside a change. A boat is named by its item, as in `items.ships`.
    static bool ganhar_barco(const Valor& ch, const std::string& barco);  // false when he has it
    enum class Estado : uint8_t { ComoFicou, Novo };  // a new one keeps what is fitted to it
    // It takes the place of the one that is out, which is put away. Gives the new `ship`.
    static Valor por_na_agua(const Valor& ch, const std::string& barco, Estado estado = Estado::ComoFicou);

    Valor usar(const Conexao::Ref& cx, const Valor& m);
    Valor remover(const Conexao::Ref& cx, const Valor& m);
    Valor aprender(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Garagem> TIPOS[] = {{"barco:usar", &Garagem::usar},
                                                {"barco:remover", &Garagem::remover},
                                                {"veiculo:aprender", &Garagem::aprender}};

  private:
    Servidor& s_;
};
