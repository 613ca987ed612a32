// Companheiro is whoever fights at the hero's side: spirit pet, imp, skeleton, bear, illusion, clone. It has
// a figure, walks with him, finds a monster, strikes it now and then, and goes when its time is over.
#pragma once

#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/pets/pet_seguir.h"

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
        double ao_lado = 0;     // so far beside whom it fights, away from the hero, px
        int lugar = 0;          // beside him
        bool grupo_ve = false;  // the party's clients show it too
    };
    Companheiro(Jogo& jogo, Como como);

    Vec2 pos;
    Alvo alvo;
    bool indo = false;  // it is on its way out: counts no more
    const Ator* ator() const { return ator_.get(); }
    // Of one without a figure: the picture that shows it now, by name, and how it hangs there.
    struct Quadro {
        std::string nome{};
        Vec2 ancora{0.5, 0.5};
        double escala = 1;
        bool espelhado = false;
    };
    virtual Quadro quadro() const { return {}; }
    bool grupo_ve() const { return como.grupo_ve && !indo; }
    double resta() const;  // ms

    virtual void golpear(const Alvo& m) = 0;
    virtual Alvo escolher();  // the hero's target, else the nearest that fights
    virtual void sumir(double ms = 300);
    void ao_entrar() override;
    void ao_sair() override;
    void ao_quadro(double dt) override;

  protected:
    // For one without a figure of its own (`figura` is empty): "walk", "idle" or "attack", and where to.
    virtual void animar(std::string_view qual, Vec2 rumo);
    void mover(Vec2 para, double px);
    void ja() { bate_em_ = 0; }  // its next blow waits for nothing

    Jogo& jogo;
    Como como;
    Ref<Ator> ator_;

  private:
    void vestir();

    PetSeguir::Seguidor seguidor_;
    double nasceu_ = 0, olhou_em_ = 0, bate_em_ = 0;
};
