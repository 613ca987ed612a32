// BalcaoServidor is what people in towns do for money: the bank with its vaults, the priest's blessings, the
// healer and others who are paid, the stable, and materials against materials.
#pragma once

#include "servidor/jogo/oficios/atendimento.h"

class Servidor;

class BalcaoServidor {
  public:
    explicit BalcaoServidor(Servidor& s) : s_(s) {}

    Valor dinheiro(const Atendimento& a);
    Valor cofre(const Atendimento& a);
    Valor comprar_espaco(const Atendimento& a);
    Valor expandir(const Atendimento& a);
    Valor bencao(const Atendimento& a);
    Valor pagar(const Atendimento& a);
    Valor montaria(const Atendimento& a);
    Valor lapidar(const Atendimento& a);
    Valor trocar(const Atendimento& a);
    static constexpr Servico<BalcaoServidor> TIPOS[] = {
        {"npc:dinheiro", &BalcaoServidor::dinheiro, "bank"},
        {"npc:cofre", &BalcaoServidor::cofre},
        {"npc:cofreEspaco", &BalcaoServidor::comprar_espaco, "bank"},
        {"npc:bancoExpandir", &BalcaoServidor::expandir, "bank"},
        {"npc:bencao", &BalcaoServidor::bencao, "bencao"},
        {"npc:pagar", &BalcaoServidor::pagar},
        {"npc:montaria", &BalcaoServidor::montaria, "montaria"},
        {"npc:lapidar", &BalcaoServidor::lapidar, "lapidar"},
        {"npc:trocar", &BalcaoServidor::trocar, "troca"}};

  private:
    static Valor consertar(const Atendimento& a);
    Valor reparar_navio(const Atendimento& a);
    Valor servir(const Atendimento& a, const std::string& qual, const Valor& servico);
    struct Falta {
        double vida = 0, mana = 0;
    };
    Falta o_que_falta(const Atendimento& a);

    Servidor& s_;
};
