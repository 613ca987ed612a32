// EscuridaoCliente is where only light counts: it makes the night of the dark dungeon, tells what stands in a
// light and can be hurt, and knows Ghorn, who sells torches for fragments.
//
//   if (jogo.escuridao->bloqueia(alvo)) return;      // a blow into the dark; the player is told
#pragma once

#include <array>
#include <string>
#include <vector>

#include "cliente/jogo/monstros/mob.h"
#include "comum/regras/masmorras/regras_esc.h"
#include "motor/palco/no.h"

class Jogo;
class Letreiro;
class MasmorraSala;
class Painel;
class Rotulo;

class EscuridaoCliente : public No {
  public:
    explicit EscuridaoCliente(Jogo& jogo) : jogo_(jogo) {}

    void entrou(MasmorraSala& sala);  // called by the visit, like `sair`
    void sair();
    bool bloqueia(const Alvo& m);
    bool apagado(const Mob& m) const;  // only its eyes are seen
    bool vendedor_perto() const;
    void loja();
    void eclipse(const Valor& e);  // {ini, fim, pts, r}: until then only these points give light
    bool eclipse_ativo() const;

    double fragmentos() const;
    Valor cfg() const;  // of this dungeon; null outside

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    using Luz = RegrasEsc::Luz;
    std::vector<Luz> luzes() const;
    std::vector<std::array<double, 4>> furos() const;
    double fator() const;  // what the boss leaves of the hero's light
    void por_acampamento();
    void por_barra();
    void olhos(const Alvo& m);
    void chefe_veio(const Valor& d);

    Jogo& jogo_;
    Ref<MasmorraSala> sala_;  // null: he is elsewhere
    std::vector<Luz> luzes_, fagulhas_;
    double eclipse_ini_ = 0, eclipse_fim_ = 0;
    std::vector<Ref<Visual>> coisas_;  // of the camp, and sparks
    Ref<Rotulo> conta_, aviso_;
    double avisa_ate_ = 0;
};
