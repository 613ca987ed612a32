// Figura shows a picture: an icon, a portrait, the painting behind a screen. It lets the pointer through.
//
//   linha.criar<Figura>(textura("assets/icones/espada.png"), Vec2(32, 32));
//   fundo.criar<Figura>(textura("assets/ui/palco.jpg").suave(), Vec2(), Ajuste::Cobrir).cobrir();
#pragma once

#include "motor/palco/controles/controle.h"

// Inteira: as large as fits, nothing cut off. Cobrir: no gap, what is too much is cut off. Esticar: over the
// whole place. Propria: at its own size, in the middle.
enum class Ajuste : uint8_t { Inteira, Cobrir, Esticar, Propria };

class Figura : public Controle {
  public:
    // Without a size it asks for as much room as the picture has.
    explicit Figura(Textura imagem = {}, Vec2 tamanho = {}, Ajuste ajuste = Ajuste::Inteira);
    void por_imagem(Textura imagem);
    const Textura& imagem() const { return imagem_; }
    Colagem como;  // colour and mirroring

    void desenhar(Pintor& p) override;

  protected:
    double medir_largura() const override { return propria_ ? imagem_.largura() : 0; }
    double medir_altura(double) const override { return propria_ ? imagem_.altura() : 0; }

  private:
    Textura imagem_;
    Ajuste ajuste_;
    bool propria_;
};
