// TerceiraServidor is the third class of a hero, with its aura and its ultimate. What others see of it goes
// with his card.
#pragma once

#include "servidor/rede/rotas.h"

class Servidor;

class TerceiraServidor {
  public:
    explicit TerceiraServidor(Servidor& s);

    Valor pub(const Conexao::Ref& cx) const;  // {t3, aura} for his card, or null

    Valor tornar(const Conexao::Ref& cx, const Valor& m);
    Valor aura(const Conexao::Ref& cx, const Valor& m);
    Valor por_ultimate(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<TerceiraServidor> TIPOS[] = {{"classe:terceira", &TerceiraServidor::tornar},
                                                         {"aura:ligar", &TerceiraServidor::aura},
                                                         {"ult:por", &TerceiraServidor::por_ultimate}};

  private:
    Valor mudar(const Conexao::Ref& cx, const char* motivo, const char* chave, const Valor& valor);

    Servidor& s_;
};
