// LeilaoServidor sells goods of players at a fixed price, whole or in part. What a seller has earned, and what
// nobody bought, waits in his box until he fetches it.
//
// Its rows are the truth; `Ofertas` finds them. Whoever changes a running offer changes both, in one transaction.
#pragma once

#include <cstdint>

#include "servidor/jogo/leilao/ofertas.h"
#include "servidor/rede/rotas.h"

class Servidor;

class LeilaoServidor {
  public:
    explicit LeilaoServidor(Servidor& s) : s_(s) { trocaram_jogadores(); }

    void trocaram_jogadores();  // reads all offers anew

    Valor regras(const Conexao::Ref& cx, const Valor& m);
    Valor listar(const Conexao::Ref& cx, const Valor& m);
    Valor meus(const Conexao::Ref& cx, const Valor& m);
    Valor vender(const Conexao::Ref& cx, const Valor& m);
    Valor comprar(const Conexao::Ref& cx, const Valor& m);
    Valor cancelar(const Conexao::Ref& cx, const Valor& m);
    Valor receber(const Conexao::Ref& cx, const Valor& m);

    static constexpr Pedido<LeilaoServidor> TIPOS[] = {
        {"leilao:regras", &LeilaoServidor::regras},   {"leilao:listar", &LeilaoServidor::listar},
        {"leilao:meus", &LeilaoServidor::meus},       {"leilao:vender", &LeilaoServidor::vender},
        {"leilao:comprar", &LeilaoServidor::comprar}, {"leilao:cancelar", &LeilaoServidor::cancelar},
        {"leilao:receber", &LeilaoServidor::receber}};

  private:
    Valor anuncio(int64_t id);
    void vencer();
    bool encerrar(const Valor& anuncio, const char* motivo);
    void fora_da_lista(const Valor& anuncio);
    bool entregar_parte(const Conexao::Ref& cx, const Valor& anuncio, double qtd, double recebido);
    void avisar(int64_t quem, const std::string& texto);

    Servidor& s_;
    Ofertas ofertas_;
};
