// Esfolar is what is left of a wild animal: whoever has a knife and knows how takes its hide, as often as the
// carcass allows.
#pragma once

#include "comum/regras/coleta/regras_coleta.h"
#include "servidor/rede/rotas.h"

class Servidor;
struct MobDoServidor;

class Esfolar {
  public:
    explicit Esfolar(Servidor& s) : s_(s) {}

    Valor esfolar(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Esfolar> TIPOS[] = {{"coureiro:esfolar", &Esfolar::esfolar}};

  private:
    void gastar(MobDoServidor& corpo, const RegrasColeta::Limite& limite, const std::string& quem);

    Servidor& s_;
};
