// Viagens is the way of the totems: for money they carry a hero to another region, or from one capital to the
// next. Who has a package with him walks.
//
// The totem where he stands can be kept in mind: from then on his scroll (TeleServidor) leads there.
#pragma once

#include "comum/regras/oficios/regras_balcao.h"
#include "servidor/jogo/oficios/atendimento.h"

class Servidor;

class Viagens {
  public:
    explicit Viagens(Servidor& s) : s_(s) {}

    Valor salvar(const Atendimento& a);
    Valor a_regiao(const Atendimento& a);
    Valor a_capital(const Atendimento& a);  // one of the services that are paid for: BalcaoServidor
    static constexpr Servico<Viagens> TIPOS[] = {{"npc:tpSalvar", &Viagens::salvar, SEM_LOJA},
                                                 {"npc:teleRegiao", &Viagens::a_regiao, SEM_LOJA}};

  private:
    Valor viajar(const Atendimento& a, const std::string& regiao, Vec2 la);

    Servidor& s_;
};
