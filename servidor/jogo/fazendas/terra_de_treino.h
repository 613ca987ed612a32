// TerraDeTreino is the ground on which quests teach farming. A farm there is on loan: once the course is done it goes
// back with its first tax. While newcomers of that side find hardly any room it goes back earlier: first of who has
// finished, the longest ago, then of who has been away in the middle of the course.
//
// Whatever he has there returns to him. Who bought such land at an auction keeps it like any other.
#pragma once

#include <vector>

#include "motor/valores/valor.h"

class Servidor;

class TerraDeTreino {
  public:
    explicit TerraDeTreino(Servidor& s) : s_(s) {}

    static bool emprestada(const Valor& fazenda);
    // When its owner handed in the last quest of the course; 0: not yet, or the farm is no loan.
    double curso_feito_em(const Valor& fazenda) const;
    void recolher(const Valor& fazenda, bool falta_lugar = false);
    void abrir_vagas();  // each minute

  private:
    void recolher_de(const Valor& cadeias, int quantas);

    Servidor& s_;
    double olhar_em_ = 0;
};
