// TravaToque lets a player put the stick and the round buttons where the thumbs reach them. Opened by the
// small lock in the corner, everything else is covered and a finger drags whole groups; closed, their places
// are kept.
//
//   trava.peca("acoes", slot, {250, 190});       // a button of a group, and where it lies in its parent
//
// Groups: "joy", the stick · "acoes", attack and skills · "bolas", potions, food and other small ones. What
// the player chose is a share of the screen, so it holds for every size; what lies beyond the edge is shown
// inside.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "motor/palco/controles/controle.h"

class Botao;
class Hud;

class TravaToque : public Controle {
  public:
    explicit TravaToque(Hud& hud);

    void peca(std::string_view grupo, Controle& c, Vec2 casa);
    // Puts every piece at home, moved by what the player chose.
    void aplicar();

    bool livre() const { return livre_; }
    void hud_cadeado(bool livre);
    void posicionar(Vec2 tela);
    // One of its pieces lies there, or comes back there. In the HUD's units.
    bool ocupa(const Ret& lugar) const;

    void desenhar(Pintor& p) override;
    void ao_ponteiro(Evento& e) override;

  private:
    struct Peca {
        size_t grupo;
        Ref<Controle> controle;
        Vec2 casa;
    };
    struct Arraste {
        size_t grupo;
        Vec2 aperto, fracao;
    };

    Ret na_raiz(const Peca& p) const { return na_raiz(p, p.controle->posicao); }
    Ret na_raiz(const Peca& p, Vec2 canto) const;
    bool fora(const Peca& p) const;  // hidden, or a stick that has gone to a finger
    double tamanho_de(const Peca& p) const;
    void comecar(Vec2 ponto);
    void voltar();

    Hud& hud_;
    std::vector<Peca> pecas_;
    std::optional<Arraste> arraste_;
    Botao *cadeado_, *volta_;
    bool livre_ = false;
};
