// Prop is a thing that the map has put somewhere: a tree, a rock, a house, a lamp. Its picture, shadow and
// light come from the catalogue (`assets_catalog.props`); gathering finds its nodes by `pid` and remembers
// them by `oid`.
//
//   for (Prop* p : mundo.props_perto(jogador.posicao, 84))
//       if (!p->oid.empty() && p->visivel) …
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "motor/palco/textura.h"
#include "motor/palco/visual.h"

class Mundo;

// What the catalogue says of all things of one kind.
struct Aparencia {
    Textura imagem;
    double escala = 1;
    Vec2 ancora{0.5, 1};              // the point of the picture that stands on the foot point
    std::vector<Textura> dia, noite;  // moving pictures; the second ones after dark
    double dia_fps = 7, noite_fps = 7;
    size_t inicio = 0;           // where in them this kind begins: neighbours run out of step
    Textura de_dia;              // houses and lamps: this by day, the first of `dia` after dark
    std::vector<Vec2> chamines;  // of a house, seen from its foot point: smoke rises there
    std::shared_ptr<const Aparencia> fumaca;
    double luz_raio = 0, luz_dy = 0;  // a lamp
    std::string categoria;
    int solido = 0;      // tiles that it blocks in the row of its foot; 0: none
    Ret sombra;          // an ellipse: its middle from the foot point, its half width and height
    Vec2 sombra_parede;  // of a house: where its wall begins, and how broad it is
    bool tem_sombra() const { return sombra.w > 0 || sombra_parede.y > 0; }

    // Null when the catalogue has no picture of it. `Mundo::aparencia` keeps what was read.
    static std::shared_ptr<const Aparencia> ler(const std::string& id, const Valor& props);
    const Textura& agora(bool dia_claro, double segundo) const;  // the picture to show then
};

class Prop : public Visual {
  public:
    // `depth`: the line by which it is sorted, wherever it is drawn.
    Prop(Mundo& mundo, std::shared_ptr<const Aparencia> aparencia, std::string id, Vec2 pe, double depth,
         double escala);

    const std::string pid;  // its kind: a key of the catalogue
    std::string oid;        // this very thing, in the whole world; "" for decoration
    const Vec2 pe;          // its foot point in pixels of the world
    Ref<Visual> toco;       // the stump that stands there while the tree is cut

    bool arvore() const { return aparencia_->categoria == "arvore"; }
    // In the world: the part that hides who stands behind it, of a tree its leaves.
    Ret cheio() const;
    const Aparencia& aparencia() const { return *aparencia_; }
    const std::shared_ptr<const Aparencia>& aparencia_ref() const { return aparencia_; }

    void ao_entrar() override;
    void ao_sair() override;
    void desenhar(Pintor& p) override;
    std::optional<Ret> moldura() const override;

  private:
    double segundo() const;

    Mundo* mundo_;
    std::shared_ptr<const Aparencia> aparencia_;
};
