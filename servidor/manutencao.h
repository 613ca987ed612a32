// Manutencao is the closed door while an administrator resets or restores the players' data: nobody creates,
// enters or saves a character meanwhile.
#pragma once

#include <functional>
#include <string>

#include "motor/tempo/tarefa.h"
#include "servidor/rotas.h"

class Manutencao {
  public:
    explicit Manutencao(RedeServidor& rede) : rede_(rede) {}

    // What is being done, as players read it ("restaurando os jogadores"); empty while the door is open.
    std::string ocupado;
    // Characters that stay in the world after their player left must go too, or their next save would
    // overwrite what was restored.
    std::function<void()> tirar_ausentes;

    // For requests that must wait: {guarda::conta, manutencao.guarda()}
    Guarda guarda() const;
    // Closes the line of everyone with an open character, and waits until they are saved and gone.
    Tarefa<void> tirar_todos(std::string texto);

  private:
    RedeServidor& rede_;
};
