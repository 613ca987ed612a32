// Balcao is what people in towns do for money: the bank with its vaults, the priest's blessings, the healer and
// others who are paid, the stable, and materials against materials.
#pragma once

#include "servidor/jogo/oficios/atendimento.h"

class Servidor;

// Each public member takes one Atendimento and answers with a Valor, and `TIPOS` ties it to the
// request type it serves.
class Balcao {
  public:
    // Keeps only a reference, so the Servidor must outlive this object.
    explicit Balcao(Servidor& s) : s_(s) {}

    Valor dinheiro(const Atendimento& a);
    Valor cofre(const Atendimento& a);
    Valor comprar_espaco(const Atendimento& a);
    Valor expandir(const Atendimento& a);
    Valor bencao(const Atendimento& a);
    Valor pagar(const Atendimento& a);
    Valor montaria(const Atendimento& a);
    Valor lapidar(const Atendimento& a);
    Valor trocar(const Atendimento& a);
    // The third column is the shop flag that the service demands. `cofre` and `pagar` name none
    // and so keep the default, QUALQUER_LOJA. A new service needs a row here as well as its
    // member.
    static constexpr Servico<Balcao> TIPOS[] = {{"npc:dinheiro", &Balcao::dinheiro, "bank"},
                                                {"npc:cofre", &Balcao::cofre},
                                                {"npc:cofreEspaco", &Balcao::comprar_espaco, "bank"},
                                                {"npc:bancoExpandir", &Balcao::expandir, "bank"},
                                                {"npc:bencao", &Balcao::bencao, "bencao"},
                                                {"npc:pagar", &Balcao::pagar},
                                                {"npc:montaria", &Balcao::montaria, "montaria"},
                                                {"npc:lapidar", &Balcao::lapidar, "lapidar"},
                                                {"npc:trocar", &Balcao::trocar, "troca"}};

  private:
    // Static, so it can work with nothing but the Atendimento; the two below it can reach `s_`.
    static Valor consertar(const Atendimento& a);
    Valor reparar_navio(const Atendimento& a);
    Valor servir(const Atendimento& a, const std::string& qual, const Valor& servico);
    // Both amounts start at zero, which stands for nothing missing.
    struct Falta {
        double vida = 0, mana = 0;
    };
    Falta o_que_falta(const Atendimento& a);

    Servidor& s_;
};
