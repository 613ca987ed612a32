// ChefeCliente is the boss of the room in which the hero is, as the server plays it. It shows where the boss
// stands and what life it has left, and wakes its bar and its music; what the boss does is played by
// GolpesDoChefe, from the seed that everybody gets.
//
//   jogo.chefe->chamar("melada", ponto, arena);      // the hero has come into its room
//   jogo.chefe->sumir();                             // … and leaves it
#pragma once

#include <memory>
#include <string>

#include "cliente/jogo/chefes/chefe.h"
#include "motor/palco/no.h"

class BarraDoChefe;
class GolpesDoChefe;
class Jogo;

class ChefeCliente : public No {
  public:
    explicit ChefeCliente(Jogo& jogo);
    ~ChefeCliente() override;

    // An unknown one changes nothing.
    void chamar(const std::string& id, Vec2 ponto, const Ret& arena);
    void sumir();
    bool lutando() const;
    bool saque_a_vista() const { return static_cast<bool>(saque_); }  // it rises out of the one who fell here
    bool visao_lucida();                 // false: this boss knows no such thing
    bool morte_especial(const Alvo& m);  // minions and illusions; true: nothing more happens

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    void seguir(const Valor& d);
    void vida_dele(const Valor& d);
    void agir(const Valor& d);
    void caiu(const Valor& d);
    void desabar(const Valor& d);
    void acordar(const Valor& d);
    void desistir();
    void segunda_fase();
    void largar();  // all that it has set going
    void mostrar_barra();
    bool dele(const Valor& d) const;

    Jogo& jogo_;
    std::unique_ptr<Chefe> c_;  // null: none is here
    Ref<GolpesDoChefe> golpes_;
    Ref<BarraDoChefe> barra_;
    Ref<Visual> tonto_, saque_;
    double visao_em_ = 0;  // ready again
};
