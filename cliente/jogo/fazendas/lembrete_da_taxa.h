// LembreteDaTaxa asks who may pay it (its owner, officers of its guild) and stands on a farm for the weekly tax, from
// the day on that it is due.
#pragma once

#include <map>
#include <string>

#include "motor/palco/controles/controle.h"
#include "motor/tempo/tarefa.h"

class Jogo;

class LembreteDaTaxa : public No {
  public:
    explicit LembreteDaTaxa(Jogo& jogo) : jogo_(jogo) {}
    void ao_entrar() override;

  private:
    void olhar();
    bool deve(const Valor& fazenda) const;
    void perguntar(const Valor& fazenda);
    Tarefa<void> pagar(std::string fazenda);

    Jogo& jogo_;
    std::map<std::string, double> lembrou_;  // of each farm, when last
    Ref<Controle> pergunta_;                 // on the screen, of that farm
    std::string de_qual_;
};
