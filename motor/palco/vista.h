// Camera is the eye that looks at the world, layer 0. Vista shows the same world a second time, into a
// picture: the minimap, the photo on the world map.
//
//   auto& camera = jogo.criar<Camera>();
//   camera.zoom = 2;                       // screen pixels per world pixel
//   camera.limites = Ret(0, 0, 73728, 65536);
//   camera.tornar_atual();
//   camera.posicao = jogador.posicao;      // the middle of the window
//
//   auto& mini = hud.criar<Vista>(Vec2(166, 166));
//   mini.centro = jogador.posicao, mini.zoom = 0.05;
//   mini.pedir();                          // one new picture with the next frame
//   pintor.imagem(mini.textura(), …);
#pragma once

#include <memory>
#include <optional>

#include "motor/palco/textura.h"
#include "motor/palco/visual.h"

class Camera : public Visual {
  public:
    double zoom = 1;
    Vec2 desvio;                 // added to its position: to look ahead, to shake
    std::optional<Ret> limites;  // nothing beyond is shown, unless the window is larger than that

    void tornar_atual();
    bool atual() const;
    Vec2 centro() const;  // where it looks, after the limits
    Ret visivel() const;  // the part of the world in the window

  private:
    friend class Palco;
    Transforma para_pixels(Vec2 pixels) const;
};

class Vista : public No {
  public:
    explicit Vista(Vec2 tamanho);  // in pixels of its picture
    ~Vista() override;

    Vec2 centro;
    double zoom = 1;  // pixels of the picture per world pixel
    Cor fundo = TRANSPARENTE;
    bool sempre = false;  // a new picture every frame

    void pedir() { pedida_ = true; }
    void por_tamanho(Vec2 tamanho);
    Vec2 tamanho() const { return tamanho_; }
    // Sharp pixels; empty until the first picture was asked for and drawn.
    const Textura& textura() const { return textura_; }

    void ao_entrar() override;

  private:
    friend class Palco;
    Vec2 tamanho_;
    bool pedida_ = false;
    struct Papel;
    std::unique_ptr<Papel> papel_;
    Textura textura_;
};
