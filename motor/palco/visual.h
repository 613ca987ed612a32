// Visual is everything that can be seen: figures in the world, controls of a window, whole screens.
//
//   class Sombra : public Visual {
//       void desenhar(Pintor& p) override { p.disco({}, 12, Cor(0, 0, 0, 0.3)); }   // (0, 0) is `posicao`
//   };
//   auto& s = objetos.criar<Sombra>();
//   s.posicao = {320, 640};
//
// What is drawn over what: first `camada`, then `ordem`, then the order in the tree; with `ordenar_filhos`
// the children stand by their foot line instead. Everything is drawn anew each frame, so fields may be
// changed at any time; for a costly drawing see `desenho_guardado`.
//
// Layer 0 is the world, seen through the camera. A Visual with a `camada` of its own leaves the world: it and
// all below it are drawn on the screen, in interface points from the window's upper left corner.
#pragma once

#include <limits>
#include <optional>

#include "motor/palco/geometria.h"
#include "motor/palco/material.h"
#include "motor/palco/no.h"

class Pintor;

class Visual : public No {
  public:
    static constexpr int HERDADA = std::numeric_limits<int>::min();

    Vec2 posicao;
    Vec2 escala{1, 1};
    double rotacao = 0;  // radians, clockwise
    Vec2 pivo;           // the point that stays where it is while the Visual turns and grows

    bool visivel = true;   // with all below it
    double opacidade = 1;  // of the whole branch
    Cor tinta;             // colours the whole branch; beyond 1 it brightens
    bool aditivo = false;  // adds its own drawing as light
    Material material;     // for its own drawing

    int ordem = 0;                // added to its parent's
    bool ordenar_filhos = false;  // lower on the screen is drawn later: figures among trees and houses
    double adianta = 0;           // sorted as if it stood so much lower on the screen
    bool atras_do_pai = false;
    int camada = HERDADA;
    // Its point lies on a whole screen pixel, and all below it moves along: sharp pictures and letters that
    // walk through the world would shimmer otherwise.
    bool firme = false;

    // Draws itself; children come after it, on top.
    virtual void desenhar(Pintor&) {}
    // A rectangle beyond which neither it nor its children are seen; none by default.
    virtual std::optional<Ret> recorte() const { return {}; }
    // The part that `desenhar` fills, when it is known: what lies off the screen is then not asked to draw.
    virtual std::optional<Ret> moldura() const { return {}; }

    // The place it takes, without shadows and the like that stand out of it.
    virtual Ret area() const { return moldura().value_or(Ret()); }

    // --- the pointer ---

    // Ignora: the pointer goes through it. Passa: it gets events, then its parent, until one consumes them.
    // Para: nothing behind or above it gets them.
    enum class Ponteiro : uint8_t { Ignora, Passa, Para };
    Ponteiro ponteiro = Ponteiro::Ignora;
    virtual bool contem(Vec2 local) const;  // inside `moldura`, unless told otherwise
    virtual void ao_ponteiro(Evento&) {}
    virtual void ao_entrar_ponteiro() {}
    virtual void ao_sair_ponteiro() {}

    // --- the keyboard, while it has the focus (see Palco::focar) ---

    virtual void ao_tecla(Evento&) {}
    virtual void ao_focar(bool) {}

    // What a person reads on it: the robot finds controls by this.
    virtual std::string leitura() const { return {}; }

    Visual* visual() final { return this; }

    // --- where it is ---

    Transforma transforma() const;  // to the space of its parent
    // To the world, or to the screen when it stands on a layer of its own.
    Transforma transforma_global() const;
    Vec2 para_global(Vec2 local) const { return transforma_global() * local; }
    Vec2 para_local(Vec2 global) const { return transforma_global().inversa() * global; }
    Vec2 posicao_global() const { return para_global({}); }
    Visual* pai_visual() const;
    int camada_atual() const;
    bool visivel_na_cena() const;  // it and everything above it

    // Records what `desenhar` does and repeats it until `redesenhar` is called: for drawings of thousands of
    // pieces that seldom change.
    void desenho_guardado(bool sim);
    void redesenhar();

  private:
    friend class Palco;
    struct Guardado;
    std::shared_ptr<Guardado> guardado_;
};
