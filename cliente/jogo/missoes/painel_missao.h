// PainelMissao is the quests that the player follows, with what is still to be done, and the recipes that he
// has noted down. It lies in the region panel. Under fingers that has no room for more than one line:
// unfolded, it stands beside it.
#pragma once

#include <string>
#include <vector>

#include "motor/palco/controles/arranjos.h"

class Hud;

class PainelMissao : public Painel {
  public:
    explicit PainelMissao(Hud& hud);

    void ao_entrar() override;

  private:
    bool recolhida() const;
    void atualizar();
    void por_no_lugar(bool ao_lado);
    void topo(Coluna& em, size_t quantas);
    void uma_linha(Coluna& em, const Valor& q);
    void inteira(Coluna& em, const Valor& q);
    void conselho(Coluna& em, const Valor& q);
    void anotacoes(Coluna& em);
    void abrir_missoes();
    void trocar_seta();

    Hud& hud_;
    std::string mostrado_;  // what it was built from
};
