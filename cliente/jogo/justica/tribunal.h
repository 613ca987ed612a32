// Tribunal is the trial as those live it who have a part in it: the accused, the judge, the jurors. When the court has
// come together they are taken there, wherever they are, and sit in their places until they press the last button
// of its window (janela_julgamento.cpp). Who lost his line in the middle finds his seat again.
#pragma once

#include <string>
#include <vector>

#include "cliente/jogador/jogador.h"
#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"

class Jogo;

class Tribunal : public No {
  public:
    explicit Tribunal(Jogo& jogo) : jogo_(jogo) {}

    bool em_sessao() const { return sessao_; }
    const std::string& papel() const { return papel_; }  // "reu", "juiz", "juri"
    const Valor& julgamento() const { return j_; }       // as the server tells it; null: none
    const Valor& fim() const { return fim_; }            // what came of it; null until then
    bool votou = false;
    void encerrar();  // he goes his way, or to jail

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    void convidar(const Valor& d);
    Tarefa<void> responder(Valor convite, bool aceita);
    void ouvir(const Valor& d);
    Tarefa<void> sentar();
    void rotular();
    Vec2 lugar() const;
    bool minha_vez() const;
    void abrir_janela();
    void encostar();
    Tarefa<void> conferir();

    Jogo& jogo_;
    std::string papel_;
    Valor j_, fim_;
    bool a_caminho_ = false, sessao_ = false, de_barco_ = false;
    Jogador::Amarra amarra_;
    Vec2 janela_;  // its size when it got its place
    double calado_s_ = 0;
};
