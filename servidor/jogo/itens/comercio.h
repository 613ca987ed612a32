// Comercio is what people sell to a character and buy from it. Prices and rules are the shared ones
// (RegrasItens), so that a shop asks what it shows.
#pragma once

#include <string>

#include "servidor/rede/rotas.h"

class Servidor;

class Comercio {
  public:
    explicit Comercio(Servidor& s) : s_(s) {}

    Valor comprar(const Conexao::Ref& cx, const Valor& m);  // {ok, total}
    Valor vender(const Conexao::Ref& cx, const Valor& m);   // {ok, total, item}

    // Who asks for "loja:comprar" may mean the merchant in the sewer: pedidos.cpp.
    static constexpr Pedido<Comercio> TIPOS[] = {{"loja:vender", &Comercio::vender}};

  private:
    struct Compra;
    std::string pode_comprar(const Compra& c, const Valor& ch);
    std::string entregar(const Compra& c, const Valor& ch);
    void registrar(const Conexao::Ref& cx, const char* tipo, const std::string& item, double qtd,
                   double total, const std::string& loja);

    Servidor& s_;
};
