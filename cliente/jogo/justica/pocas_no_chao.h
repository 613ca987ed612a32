// PocasNoChao shows where somebody was murdered: a pool of blood, or the planks of a ship. Whoever was not the killer
// may press the "!" above it, and report him.
#pragma once

#include <set>
#include <vector>

#include "motor/palco/no.h"
#include "motor/palco/visual.h"
#include "motor/tempo/tarefa.h"

class Jogo;

class PocasNoChao : public No {
  public:
    explicit PocasNoChao(Jogo& jogo) : jogo_(jogo) {}

    void ao_entrar() override;

  private:
    void desenhar();
    void perguntar(const Valor& poca);
    Tarefa<void> buscar();
    Tarefa<void> denunciar(Valor poca);

    Jogo& jogo_;
    Valor pocas_ = lista();  // as the server tells them
    std::set<int64_t> denunciadas_;
    std::vector<Ref<Visual>> desenhos_;
};
