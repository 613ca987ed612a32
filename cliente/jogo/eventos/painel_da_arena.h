// PainelDaArena stands above the arena's field: the two teams at their sides and the time between them, or in
// the hunt one's own points; below that, what one is there for. At the end it tells how it went.
#pragma once

#include "motor/palco/controles/arranjos.h"
#include "motor/valores/valor.h"

class PainelDaArena : public Painel {
  public:
    PainelDaArena();
    void andamento(const Valor& ev);                       // the record of "evento:estado"
    void acabou(const Valor& fim, const char* resultado);  // of "evento:fim"

  private:
    Coluna& limpo();
};
