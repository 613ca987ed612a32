// PainelUnidade shows the player's own character: the emblem of its class, name and level, life with what
// shields it, mana, and below it what works on it for a while. A press on the emblem aims at oneself.
#pragma once

#include <functional>
#include <string>

#include "motor/palco/controles/controle.h"

class BarraV3;
class Figura;
class Hud;
class Fluxo;
class Rotulo;

class PainelUnidade : public Controle {
  public:
    static constexpr Vec2 TAMANHO{308, 84};

    explicit PainelUnidade(Hud& hud);

    // Takes over the character as it is now.
    void personagem();
    void buffs();
    // With what works on the character below it: others hang further down.
    double altura() const;

    // What a press on the emblem does.
    std::function<void()> ao_apertar_rosto;

    // The picture of a class, for party members too; empty for an unknown one.
    static Textura icone_da_classe(std::string_view classe);

  private:
    void mostrar_buff(const Valor& buff, double agora);

    Hud& hud_;
    Figura* rosto_;
    Rotulo *nivel_, *nome_, *classe_;
    BarraV3 *vida_, *mana_;
    Fluxo* buffs_;
    std::string assinatura_;
};
