// Manutencao is the closed door while an administrator resets or restores the players' data: nobody creates,
// enters or saves a character meanwhile.
#pragma once

#include <functional>
#include <string>

#include "motor/tempo/sinal.h"
#include "motor/tempo/tarefa.h"
#include "servidor/rede/rotas.h"

class Manutencao {
  public:
    explicit Manutencao(RedeServidor& rede) : rede_(rede) {}

    // What is being done, as players read it ("restaurando os jogadores"); empty while the door is open.
    std::string ocupado;
    // Characters that stay in the world after their player left must go too, or their next save would
    // overwrite what was restored.
    std::function<void()> tirar_ausentes;
    // Everyone in the world is stored as he is now.
    std::function<void()> gravar_todos;
    // The players' data is another one now. Whoever keeps some of it in memory drops it, or reads it again.
    Sinal<> jogadores_trocados;

    // For requests that must wait: {guarda::conta, manutencao.guarda()}
    Guarda guarda() const;
    // Closes the line of everyone with an open character, and waits until they are saved and gone.
    Tarefa<void> tirar_todos(std::string texto);
    // The data was replaced: tells the modules, and closes the line of whoever was signed in to an account
    // that may be gone. Administrators stay.
    void trocou_jogadores(const std::string& texto);

  private:
    RedeServidor& rede_;
};
