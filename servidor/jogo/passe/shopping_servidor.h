// ShoppingServidor is the shop for diamonds. They belong to the account, and all of its characters spend them. Who
// pays or gives diamonds elsewhere does it in his own transaction, and undoes it when they refuse:
//
//   if (!s_.shopping->debitar(conta, 50)) return "Diamantes insuficientes.";
//
// What is offered says RegrasShopping.
#pragma once

#include "servidor/rede/rotas.h"

class Servidor;

class ShoppingServidor {
  public:
    explicit ShoppingServidor(Servidor& s);

    int64_t saldo(int64_t conta);
    // inside the caller's transaction; false: undo it
    bool debitar(int64_t conta, int64_t n);
    bool creditar(int64_t conta, int64_t n);

    Valor ver(const Conexao::Ref& cx, const Valor& m);
    Valor comprar(const Conexao::Ref& cx, const Valor& m);

    static constexpr Pedido<ShoppingServidor> TIPOS[] = {{"shopping:ver", &ShoppingServidor::ver},
                                                         {"shopping:comprar", &ShoppingServidor::comprar}};

  private:
    struct Precos;
    void avisar(int64_t conta);
    Valor admin_ler();
    Valor admin_precos(const Conexao::Ref& cx, const Valor& m, const Precos& quais);
    Valor admin_diamantes(const Conexao::Ref& cx, const Valor& m);

    Servidor& s_;
};
