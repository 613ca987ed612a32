// PaginaPersonagens is where the player's heroes stand and wait: one of them goes into the world.
#pragma once

#include "cliente/entrada/pagina_entrada.h"

class PaginaPersonagens : public PaginaEntrada {
  public:
    // `daqui`: the heroes of the chosen side, at least one; `na_conta`: how many the account has in all.
    PaginaPersonagens(TelaEntrada& entrada, Valor daqui, int na_conta);

    static std::string nome_da_classe(const Valor& id);

  protected:
    void montar() override;

  private:
    void montar_largo();
    void montar_em_pe();
    void montar_deitado();
    void titulo(No& em, double tam);
    void lista(Coluna& em);
    void fileira(No& em, Vec2 pes, double k, double ao_lado);
    void ficha(Coluna& em);
    void escolher(const Valor& p);
    void confirmar_apagar();
    Tarefa<void> apagar();

    Valor daqui_, escolhido_;
    int na_conta_;
    Ref<Controle> pergunta_;
};
