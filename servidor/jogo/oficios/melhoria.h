// Melhoria changes a piece that a hero has: +N, new lines, fusion, runes and enchantments. Pieces that he wears
// are as good as those in the bag; what chance decides is drawn here.
#pragma once

#include "servidor/jogo/oficios/atendimento.h"

class Servidor;

class Melhoria {
  public:
    explicit Melhoria(Servidor&) {}

    Valor revelar(const Atendimento& a);
    Valor reforjar(const Atendimento& a);
    Valor melhorar(const Atendimento& a);
    Valor fusao(const Atendimento& a);
    Valor engastar(const Atendimento& a);
    Valor desengastar(const Atendimento& a);
    Valor encantar(const Atendimento& a);
    Valor desencantar(const Atendimento& a);
    static constexpr Servico<Melhoria> TIPOS[] = {
        {"npc:revelar", &Melhoria::revelar},
        {"npc:reforjar", &Melhoria::reforjar, "melhoria"},
        {"npc:melhorar", &Melhoria::melhorar, "melhoria"},
        {"npc:fusao", &Melhoria::fusao, "fusao"},
        {"npc:engastar", &Melhoria::engastar, "gemas"},
        {"npc:desengastar", &Melhoria::desengastar, "gemas"},
        {"npc:encantarItem", &Melhoria::encantar, "encantamentos"},
        {"npc:desencantar", &Melhoria::desencantar, "encantamentos"}};
};
