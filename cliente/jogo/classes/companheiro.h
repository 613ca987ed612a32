// Companheiro is whoever fights at the hero's side: spirit pet, imp, skeleton, bear, illusion, clone. It has
// a figure, walks with him, finds a monster, strikes it now and then, and goes when its time is over.
#pragma once

#include "cliente/jogo/monstros/monstros_cliente.h"

class Jogo;

class Companheiro : public No {
  public:
    struct Como {
        std::string figura;
        Vec2 onde;
        double dura_ms = 0;              // 0: until somebody sends it away
        double vel = 120, alcance = 38;  // px
        double busca = 290;              // how far from the hero it looks for a fight, px
        double cada_ms = 1200;
        int lugar = 0;          // beside him
        bool grupo_ve = false;  // the party's clients show it too
    };
    Companheiro(Jogo& jogo, Como como);

    Vec2 pos;
    Alvo alvo;
    bool indo = false;  // it is on its way out: counts no more

    virtual void golpear(const Alvo& m) = 0;
    virtual Alvo escolher();  // the hero's target, else the nearest that fights
    virtual void sumir(double ms = 300);
    void ao_quadro(double dt) override;

  protected:
    Jogo& jogo;
    Como como;
    Ator* ator_ = nullptr;
};
