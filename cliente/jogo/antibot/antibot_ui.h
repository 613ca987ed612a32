// AntiBotUi asks the player to prove that he is a person. The server sends lines to paint and judges what he typed or
// where he tapped; here nobody knows the answer. While it is shown keyboard and pointer belong to it; a fight hides it.
#pragma once

#include <vector>

#include "motor/palco/controles/controle.h"

class Coluna;
class Hud;
class Linha;
class Rotulo;

class AntiBotUi : public Controle {
  public:
    explicit AntiBotUi(Hud& hud);

    void mostrar_desafio(const Valor& desafio);  // one that stands there already stays as it is

    void ao_entrar() override;
    void ao_evento_cru(Evento& e) override;

  private:
    Tarefa<void> apresentar();  // tells the server with what he answers
    Tarefa<void> responder(Valor resposta);
    Tarefa<void> outro();
    void montar(const Valor& desafio, const std::string& antes = "");
    void prazo(No& em);
    void codigo(Coluna& em, const Valor& dados);
    void numeros(Coluna& em, const Valor& dados);
    void pausar(const Valor& d);
    void fechar();
    void ajustar();

    Hud& hud_;
    Valor desafio_;
    std::vector<Vec2> toques_;
    bool enviando_ = false;
};
