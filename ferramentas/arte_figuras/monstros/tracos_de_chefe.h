// What the lords of the dungeons share. They tower over everything else, so their faces are made of solids
// too, and each acts: `Solido::ato` says what he is doing.
#pragma once

#include <numbers>
#include <vector>

#include "ferramentas/arte_figuras/desenho/solido.h"

using Ato = Solido::Ato;

inline constexpr double VOLTA = 2 * std::numbers::pi;
inline constexpr double MAIOR = 1.4;  // than other monsters

// Directions are degrees here: 0 right, 90 down.
Vetor adiante(Vetor de, double rumo, double quanto);
// Both sides from the front, only this one in profile.
std::vector<double> lados(const Solido& m, double de_perfil);

// Eyes that glow: `brilho` is what is left of them in the dark. Wide before a blow, shut in pain.
void olhos(Solido& m, double longe, double de_perfil, double y, double raio, Tinta branco, Tinta brilho,
           Tinta palpebra = "ink-3");
void boca(Solido& m, double x, double y, double largura, double altura, int dentes = 0);

// A strip around x, each end half as wide as given: a shirt, a belt, a ribbon.
void tira(Solido& m, double x, Vetor topo, Vetor base, Tinta cor,
          Solido::DaParte como = {.tom = 4, .sombra = false});
void coroa(Solido& m, double x, double y, double largura, Tinta cor, Tinta pedra);
void cartola(Solido& m, double x, double y, double altura, Tinta fita);
void manto(Solido& m, double ombro, double largura, double barra, Tinta cor);
// Wings of skin; ribs run to some of their corners.
void asas(Solido& m, const std::vector<Vetor>& pontos, const std::vector<size_t>& costelas, Tinta cor);
void cristal(Solido& m, Vetor pe, double rumo, double longo, double meio, Tinta cor);
void poca(Solido& m, double largura, Tinta cor = "sea");

// A long thing in the main hand, and where it points.
struct Punho {
    Vetor mao;
    double rumo;

    Vetor ponta(double longe) const { return adiante(mao, rumo, longe); }
    Vetor ao_lado(double longe, double quanto) const { return adiante(ponta(longe), rumo + 90, quanto); }
    // A block across it: the head of a hammer.
    void bloco(Solido& m, double de, double ate, double meio, Tinta cor, int tom) const;
};
// Raised before a blow, down in front after it.
Punho brandir(Solido& m, Punho parado);
// Is what he raised behind his head? Then it is drawn first.
bool atras_da_cabeca(Solido& m);
// The trails of what came from above, and of a thrust at whoever looks on.
void golpe_de_cima(Solido& m, Tinta cor = "snow");
void estocada(Solido& m, double x);
