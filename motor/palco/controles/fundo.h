// Fundo is what a control stands on: the box of a panel, a button or a field, and the room between its edge
// and what lies in it.
//
//   Fundo cartao{.caixa = {.fundo = "#1c1a29", .borda = "#704214", .largura = 2}, .degrau = 2, .margem = {12, 8}};
//   coluna.criar<Painel>(cartao);
//   Fundo{.textura = textura("assets/ui/quadro.png"), .remendo = 6, .margem = 10};    // corners keep their size
//
// Corners are round (`caixa.raio`) or stepped like the game's pictures (`degrau`).
#pragma once

#include "motor/palco/pintor.h"
#include "motor/palco/textura.h"

struct Fundo {
    Caixa caixa = {};
    double degrau = 0;  // corners go down two steps of this size
    // Of a frame with steps: dark lines on both sides of the border, and where the light from the upper left meets
    // it.
    Cor aro = TRANSPARENTE, borda_luz = TRANSPARENTE;
    Cor luz = TRANSPARENTE;  // a line of 2 points along the upper edge, inside the border
    Cor pe = TRANSPARENTE;   // the thickness of a raised button, seen below its face
    double pe_altura = 4;

    Textura textura = {};  // instead of the box
    Quatro remendo = {};   // its margins, in pixels, that are not stretched
    double textura_escala = 1;
    Cor tinta = {};

    Quatro margem = {};

    void desenhar(Pintor& p, const Ret& onde) const;
    // The same with the fill at a share of its opacity: things that are switched off.
    Fundo apagado(double k = 0.55) const;
    bool operator==(const Fundo&) const = default;
};

// A box with stepped corners, one colour fading into another.
void caixa_em_degraus(Pintor& p, const Ret& onde, double degrau, Cor cima, Cor baixo);
inline void caixa_em_degraus(Pintor& p, const Ret& onde, double degrau, Cor cor) {
    caixa_em_degraus(p, onde, degrau, cor, cor);
}
// Only its border, inside the rectangle.
void borda_em_degraus(Pintor& p, const Ret& onde, double degrau, Cor cor, double largura = 2);
