// CrimeCliente is the hero before the law. While he is in jail it keeps him in his cell, and lets him out in the town
// of his trial. What others did lies about as `pocas`, and where he judges or is judged is the `tribunal`.
//
//   if (CrimeCliente::preso()) …
//   if (jogo.crime->em_sessao()) …                      // a court holds him
#pragma once

#include <string>
#include <string_view>

#include "cliente/jogo/combate/na_luta.h"
#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"

class Coluna;
class Jogo;
class Tribunal;

class CrimeCliente : public No, public NaLuta {
  public:
    explicit CrimeCliente(Jogo& jogo) : jogo_(jogo) { nome = "Crime"; }

    Tribunal* tribunal = nullptr;

    static bool preso();
    bool em_sessao() const;
    void cumprir_pena();  // from the court into the cell

    bool bloqueia_janela(std::string_view id);  // and says why
    bool bloqueia_chat(std::string_view canal);
    bool antes_de_usar(const Valor& sk) override;  // nobody casts in court or cell
    void fila_do_juri(Coluna& em);                 // the jailer's panel (fila_do_juri.cpp)

    void ao_entrar() override;

  private:
    bool na_cela() const;
    void a_cada_segundo();
    Tarefa<void> prender();
    void trancar();
    void soltar();

    Jogo& jogo_;
    bool a_caminho_ = false;
};
