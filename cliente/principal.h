// Principal is the game as a player starts it: first the entry screens, then the world, and back again when
// the line breaks or the player wants another hero.
//
//   Palco janela({.titulo = "Orvanth"});
//   janela.raiz().criar<Principal>(argumentos);
//   while (janela.quadro()) {}
#pragma once

#include <memory>
#include <string>

#include "cliente/entrada/tela_entrada.h"

class Carregando;
class Jogo;

class Principal : public No {
  public:
    explicit Principal(Argumentos argumentos) : argumentos_(std::move(argumentos)) {}

    // Screen pixels for each point of the interface: what ORV_DENSIDADE says, else what the screen is like.
    static double densidade();

    // Leaves the world for the heroes of the account. `mesmo_heroi` goes in with the same one at once.
    void voltar(const std::string& aviso = "", bool mesmo_heroi = false, bool despedida = false);

    // The window has been closed: what was done since the last save goes to the server.
    void concluir();

    void ao_entrar() override;

  private:
    void mostrar_entrada(TelaEntrada::Volta volta);
    void cobrir_tela(bool sim);
    Tarefa<void> entrar(QuemEntrou e);
    void conexao_caiu();
    std::string por_que_caiu() const;

    Argumentos argumentos_;
    Ref<TelaEntrada> tela_;
    Ref<Carregando> carregando_;
    Ref<Jogo> jogo_;
    Ref<Controle> queda_;  // says that the line is gone,
    std::shared_ptr<const void> parado_;  // and meanwhile he stands
    int64_t heroi_ = 0;    // who was in the world last
    std::string lado_, ultimo_aviso_;
};
