// Producao makes things of materials: in kitchens and workshops, at the furnace, of runes and enchantments. It
// also takes forged things apart. What smiths forge: Forja.
#pragma once

#include "servidor/jogo/oficios/atendimento.h"
#include "servidor/jogo/oficios/forja.h"

class Servidor;

class Producao {
  public:
    explicit Producao(Servidor& s) : s_(s), forja_(s) {}

    Valor produzir(const Atendimento& a);
    Valor fundir(const Atendimento& a);
    Valor joia(const Atendimento& a);
    Valor destruir(const Atendimento& a);
    static constexpr Servico<Producao> TIPOS[] = {{"npc:produzir", &Producao::produzir, "craft"},
                                                  {"npc:fundir", &Producao::fundir, "fundir"},
                                                  {"npc:joia", &Producao::joia},
                                                  {"npc:destruir", &Producao::destruir}};

  private:
    static Valor cozinhar(const Atendimento& a, const Valor& receita);
    // What comes of work: experience in its trade, and a deed that counts.
    Valor feito_de(const Atendimento& a, const Valor& receita, const Valor& feito, double xp,
                   std::string_view loja);

    Servidor& s_;
    Forja forja_;
};
