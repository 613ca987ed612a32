// ItensServidor serves a player's bag: what he puts on and takes off, how it is sorted, how many places it
// has. It also says where people are within reach: nobody buys, heals or forges out in the wild.
//
// Buying and selling is `Comercio`.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "servidor/jogo/itens/comercio.h"
#include "servidor/rede/rotas.h"

class ItensServidor {
  public:
    explicit ItensServidor(Servidor& s) : comercio(s), s_(s) {}

    // May he ask for that where he stands? Why not, or "". The type is the route's, never the message's own.
    std::string longe_do_npc(const Conexao::Ref& cx, const Valor& m, const std::string& tipo);
    struct Lugar {
        std::vector<std::string> cidades;  // their ids
        std::string assentamento;          // a town, a fishing village or farm land; "" in the wild
    };
    // at these pixels; margin in tiles
    Lugar lugar(double px, double py, double margem = 0);

    Valor equipar(const Conexao::Ref& cx, const Valor& m);
    Valor tirar(const Conexao::Ref& cx, const Valor& m);
    Valor mover(const Conexao::Ref& cx, const Valor& m);
    Valor organizar(const Conexao::Ref& cx, const Valor& m);
    Valor comprar_espaco(const Conexao::Ref& cx, const Valor& m);

    static constexpr Pedido<ItensServidor> TIPOS[] = {{"inv:equipar", &ItensServidor::equipar},
                                                      {"inv:tirar", &ItensServidor::tirar},
                                                      {"inv:mover", &ItensServidor::mover},
                                                      {"inv:organizar", &ItensServidor::organizar},
                                                      {"mochila:espaco", &ItensServidor::comprar_espaco}};

    Comercio comercio;

  private:
    Valor na_mochila(const Conexao::Ref& cx, const char* tipo,
                     const std::function<std::string(const Valor& ch)>& mudanca);

    Servidor& s_;
};
