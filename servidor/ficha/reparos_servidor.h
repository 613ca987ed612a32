// ReparosServidor gives players back what a change of the game, or an old fault, would have cost them: things
// whose kind was retired, and vehicles and boats that their hero has earned but no longer lists.
#pragma once

#include <string>

#include "motor/tempo/vida.h"
#include "servidor/rede/conexao.h"

class Banco;
class RedeServidor;

class ReparosServidor {
  public:
    ReparosServidor(Banco& banco, RedeServidor& rede);

    // At every start: retired items, wherever they are stored, become those that the table `itensTrocados`
    // names. Gives {table: rows changed}, or null when nothing could be replaced.
    Valor trocar_itens_antigos();

    // For a hero who comes in. What the log and its quests prove to be its own stands in its lists again, and
    // its player is told. What it rides proves something only in a record that an earlier server wrote: the
    // player's game could claim any. Gives {veiculos, barcos}, or null when nothing was missing;
    // else the hero has to be stored.
    Valor reparo_veiculos(const Conexao::Ref& cx);

  private:
    struct Posses;
    void ler_registros(const Conexao::Ref& cx, Posses& veiculos, Posses& barcos);
    void avisar(const Conexao::Ref& cx, const Valor& achados);

    Vida vida_;
    Banco& banco_;
    RedeServidor& rede_;
    int64_t desde_ = 0;  // when this server took the database over
};
