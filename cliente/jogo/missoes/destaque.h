// Destaque puts a light on the thing of the screen that the hero's quest wants next: the button of a window,
// the thing in the bag, the button that puts it on. Controls tell what they are for by a mark:
//
//   botao.marcar("dq", "menu:inventory");
//   slot.marcar("dq", "inv"), slot.marcar("dq_item", id);
//
// Buttons are also found by the beginning of their text. Which deed looks for what stands in destaque.cpp.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "motor/palco/controles/controle.h"

class Hud;

class Destaque : public Controle {
  public:
    explicit Destaque(Hud& hud);

    // Whether that thing is one that the goal asks for.
    static bool item_serve(std::string_view id, const Valor& objetivo);
    // He is to put something on, and has nothing like it in his bag any more.
    static bool falta_vestir(const Valor& objetivo);
    // The goal to help with; null when there is nothing to show.
    static Valor objetivo();
    std::vector<Controle*> procurar() const;

    void ao_quadro(double dt) override;
    void desenhar(Pintor& p) override;

  private:
    struct Passo;
    static std::span<const Passo> passos(std::string_view tipo);
    std::vector<Controle*> achar(const Passo& passo, const Valor& objetivo) const;

    Hud& hud_;
    std::vector<Ref<Controle>> alvos_;
    double desde_ = 0;
};
