// Carregando covers the screen from the moment a hero is on its way until the world around it is drawn. First
// the server has the word, and a bar goes back and forth; then the world is built, and the bar fills.
//
//   auto& c = palco().raiz().criar<Carregando>();
//   Carregando::etapa = "Entrando com o seu personagem";      // what the server is asked for now
//   c.conta_ok = true;                                        // the server has said yes
//   c.jogo = &jogo;                                           // it watches the world and goes by itself
//
// When the world does not come at all, the player can go back to the heroes (`desistiu`).
#pragma once

#include <array>
#include <optional>
#include <string>

#include "cliente/entrada/painel_de_espera.h"
#include "cliente/jogo/jogo.h"

class Carregando : public Controle {
  public:
    static std::string etapa;
    Ref<Jogo> jogo;
    bool conta_ok = false;
    Sinal<> pronto;    // the world stands; it fades now
    Sinal<> desistiu;  // the player does not want to wait any longer

    void ao_entrar() override;
    void ao_quadro(double dt) override;
    void fim();
    int64_t ms() const { return laco().agora() - t0_; }  // since it came

  private:
    static constexpr size_t PASSOS = 5;
    std::array<bool, PASSOS> feitos() const;
    void mostrar_espera(double s);
    void mostrar_mundo(const std::array<bool, PASSOS>& passos);
    void avisar(double s);

    Monotonico t0_;
    bool feito_ = false;
    std::optional<PainelDeEspera> painel_;
    Rotulo* aviso_ = nullptr;
    Botao* voltar_ = nullptr;
};
