// PainelDeEspera is what a player reads while there is nothing to play yet: what is being done, how much of
// it, a bar, and the steps of the way. It stands on the lower edge of the window.
//
//   painel_.emplace(*this, std::vector<std::string>{"Baixando", "Instalando"});
//   painel_->dizer("Baixando… 3 de 8 MB", "38%");
//   painel_->encher(0.38);
//   painel_->marcar(0, PainelDeEspera::Passo::Agora);
//   Estilo::btn_contorno(painel_->coluna(), "Voltar", …);             // more goes below
#pragma once

#include <string>
#include <vector>

#include "cliente/entrada/estilo.h"

class PainelDeEspera {
  public:
    enum class Passo : uint8_t { Falta, Agora, Feito };

    PainelDeEspera(No& em, std::vector<std::string> passos);

    void dizer(const std::string& o_que, const std::string& quanto);
    void perguntar(const std::string& texto);  // nothing moves until the player answers; `dizer` goes on
    void encher(double fracao);                // 0 to 1
    void vaivem(double onde);  // a piece that goes back and forth, for what cannot be measured: 0 to 1
    void marcar(size_t passo, Passo como);
    Coluna& coluna() { return *coluna_; }

  private:
    class Trilho;
    std::vector<std::string> passos_;
    void andar(bool sim);
    Coluna* coluna_;
    Rotulo *texto_, *quanto_;
    Trilho* trilho_;
    Fluxo* fila_;
    std::vector<Rotulo*> marcas_;
};
